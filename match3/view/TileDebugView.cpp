/*
 * Drives the overlay drawn on a tile: arrows, a label, two borders and a curtain that can be
 * painted. Initialize must come first, since it stores the numbers that the label prints and the
 * collider controller that the curtain switches; it also puts the parts into a quiet state. The
 * label alternates between two texts through one flag, which outlives hiding. The border's flicker
 * is a loop that runs until its token is cancelled or the overlay goes out of use.
 */
#include "match3/view/TileDebugView.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "match3/model/Tile.h"

using namespace Engine;

namespace Gildrake::View
{

REGISTER(TileDebugView)

void TileDebugView::Initialize(Tile& tile, IColliderController& tileCollider, DrawMode mode)
{
    colliderController = &tileCollider;
    ActivateDropDirectionArrows(tile.GravityDirections(), mode == DrawMode::EDITOR);
    x = tile.X();
    y = tile.Y();
    tileIndex = tile.Index();
    // This needs the three numbers set above. It also flips the flag, so on a new overlay the
    // first label shown is the coordinates, not the index.
    ToggleDebugText();
    ActivateCoordinateText(false);
    EnableTutorialCurtain(false);
    ActivateTutorialCurtain(false);
    ResetBorder();
    SetSecondBorderActive(false);
    SetCanvasLayer(SortingLayer::Game, std::numeric_limits<int>::min());
}

void TileDebugView::SetCanvasLayer(SortingLayer layer, int order)
{
    if (!canvas) return;
    canvas->SetOverrideSorting(true);
    canvas->SetSorting(layer, order);
}

void TileDebugView::ActivateDropDirectionArrows(std::span<const Direction> directions, bool isOn)
{
    // An arrow needs both the switch and its direction in the list, so isOn = false hides all four
    // whatever the tile says.
    const auto show = [&](const Weak<Image>& arrow, Direction direction)
    { arrow->GetNode().SetActive(isOn && std::ranges::find(directions, direction) != directions.end()); };
    show(dropDirectionArrowUp, Direction::UP);
    show(dropDirectionArrowRight, Direction::RIGHT);
    show(dropDirectionArrowDown, Direction::DOWN);
    show(dropDirectionArrowLeft, Direction::LEFT);
}

// ---- the label

void TileDebugView::ToggleDebugText()
{
    // For a tile at (2,5) with index 47, successive calls give " 47 ", "(2,5)", " 47 " and so on.
    coordinateText->SetText(toggleText ? fmt::format("({},{})", x, y) : fmt::format(" {} ", tileIndex));
    toggleText = !toggleText;
}

void TileDebugView::ActivateCoordinateText(bool isOn)
{
    if (isOn) ToggleDebugText();
    coordinateText->GetNode().SetActive(isOn);
}

void TileDebugView::CustomizeCoordinateText(const std::string& text)
{
    // The flag is left alone, so the next ActivateCoordinateText(true) replaces this text with
    // whichever of the two was due.
    coordinateText->GetNode().SetActive(true);
    coordinateText->SetText(text);
}

// ---- the border

void TileDebugView::SetBorderTingle(bool value)
{
    // Renewed on switching on as well as off, so that a loop begun earlier does not run on beside
    // the new one.
    tingle.Renew();
    isTingling = value;
    if (value) Tingle(tingle.GetToken()).Start();
}

/// Its dots jump to and fro.
Task<> TileDebugView::Tingle(Cancellation::Token token)
{
    const Cancellation::Token inUse = WhileInUse();
    while (!inUse.IsCancelled())
    {
        // Half a turn every 0.25 seconds, so the border is back at its first angle after half a
        // second.
        dottedBorder->GetNode().SetAngle(dottedBorder->GetNode().Angle() + 180);
        co_await Frame.Delay(0.25, token);
    }
}

void TileDebugView::ResetBorder()
{
    SetBorderTingle(false);
    SetBorderActive(false);
    SetBorderColor({1, 1, 1, 1});
}

// ---- the curtain

void TileDebugView::EnableTutorialCurtain(bool isOn)
{
    // Collider and curtain are switched opposite to each other, so only one of them takes the
    // pointer.
    colliderController->EnableCollider(!isOn);
    tutorialCurtainRoot->SetTouchable(isOn);
}

void TileDebugView::OnEnterTutorialCurtain()
{
    // The ids -1 and -2 stand for the left and right mouse buttons. With both held the left one
    // wins, and with neither the pointer passes over without changing anything.
    const auto isHeld = [](int button) { return std::ranges::find(Input::Touches(), button, &Touch::id) != Input::Touches().end(); };
    if (isHeld(-1)) ActivateTutorialCurtain(false);
    else if (isHeld(-2)) ActivateTutorialCurtain(true);
}

}
