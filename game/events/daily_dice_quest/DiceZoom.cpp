/*
 * Computes two layouts from the screen size and moves the world and the bottom bar between them.
 * Initialize has to run before any zoom: it calls Measure, which fills both layouts, and TryZoom
 * only reads them. A zoom sets the current type at its start, so whoever asks during the movement
 * is told where it is going.
 */
#include "game/events/daily_dice_quest/DiceZoom.h"

#include "game/ui/fitting/SimpleSafeArea.h"

namespace Custom::DailyDiceQuest
{

REGISTER(DiceZoom)

void DiceZoom::Initialize()
{
    SimpleSafeArea::ApplyForceAll(); // the upper bar has to be where it stays
    Measure();
    TryZoom(ZoomType::In, false).Start();
}

void DiceZoom::Measure()
{
    const Vector2 screen = GetNode().Size();
    const float half = screen.y / 2;
    const float topHeight = half - GetNode().ToLocal(top->ToWorld({0, top->LocalRect().y, 0})).y, bottomHeight = bottom->Size().y;
    const float room = screen.y - topHeight - bottomHeight;

    in.scale = std::max(1.f, std::min(room / boardSize.y, screen.x / boardSize.x));
    in.y = std::min(0.f, half - (topHeight + room / 2) - boardCenter);
    const float hidden = (in.scale * worldSize.y - screen.y) / 2; // above and below the screen
    // Holds the shift to what the world has to spare, or its edge would show: with in.y -120 and
    // hidden 100 it becomes -100.
    if (std::abs(in.y) > hidden) in.y += std::abs(in.y) - hidden;

    const float byWidth = screen.x / worldSize.x, byHeight = screen.y / worldSize.y;
    out.scale = std::max(byWidth, byHeight);
    const float under = boardTop * out.scale - (half - topHeight); // the upper bar
    out.y = byWidth >= byHeight && under > 0 ? -under : 0;
    out.bottomY = bottomHeight;
}

/// What is there at once counts as on its way for as long.
Task<bool> DiceZoom::TryZoom(ZoomType type, bool isAnim)
{
    if (isAnim && current == type) co_return false;
    current = type;
    // A later zoom raises zoomCount, so an earlier one that is still waiting finds another number
    // and answers false.
    const int number = ++zoomCount;
    const Layout& to = type == ZoomType::In ? in : out;
    if (!isAnim)
    {
        world->SetScale({to.scale, to.scale, 1});
        world->SetLocalPosition({0, to.y, 0});
        bottom->SetAnchoredPosition({0, to.bottomY, 0});
    }
    Sequence& zoom = Sequence::Make();
    zoom.Append(ScaleTo(*world, {to.scale, to.scale, 1}, animDuration).SetEase(EaseKind::Linear))
        .Join(MoveLocalTo(*world, {0, to.y, 0}, animDuration).SetEase(EaseKind::Linear))
        .Join(MoveAnchoredTo(*bottom, {0, to.bottomY, 0}, animDuration).SetEase(EaseKind::OutBack));
    const Task<> ended = zoom.Ended();
    zooming = zoom;
    co_await ended;
    co_return IsActive() && number == zoomCount;
}

}
