/*
 * Counts the pieces an event collects during a level and shows them in groups on the board.
 * OnHit() asks the event through Collects(), and Collect() raises the count and adds the piece to
 * a burst of the same ability or hit type. The first piece of a burst starts ShowWhenQuiet(),
 * which waits for the hits to stop and then shows the sum.
 */
#include "game/events/common/CollectingHook.h"

#include "engine/text/Text.h"
#include "game/analytics/NamedFailure.h"
#include "game/ui/EffectHandler.h"
#include "match3/abilities/Ability.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/play/IPlayGameView.h"
#include "match3/view/TileView.h"

namespace Custom
{

void CollectingHook::Init(IPlayGameController& controller)
{
    InGameEventBase::Init(controller);
    Subjects()->SubscribeSubjects(*this);
}

void CollectingHook::Dispose()
{
    collectedCount = 0;
    // A ShowWhenQuiet() that is still waiting no longer finds its burst and ends without showing
    // it.
    bursts.clear();
    if (Subjects()) Subjects()->UnsubscribeSubjects(*this);
    InGameEventBase::Dispose();
}

void CollectingHook::OnHit(IPlayGameController& controller, Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility)
{
    if (!Collects(controller.GetCurrentStateIndex(), entity)) return;
    NameFailure(ShortName(typeid(*this)) + ".OnHit : ", [&] { Collect(controller, tile, hitType, hitAbility); });
}

static int Distance(const Tile& a, const Tile& b) { return std::abs(a.X() - b.X()) + std::abs(a.Y() - b.Y()); }

/// Nothing in a level without a view.
static Ptr<Node> PlaceOf(IPlayGameController& controller, Tile& tile)
{
    const auto view = controller.View() ? controller.View()->GetITileView(tile).As<View::TileView>() : nullptr;
    return view ? &view->GetNode() : nullptr;
}

void CollectingHook::Collect(IPlayGameController& controller, Tile& tile, HitType hitType, Ability* hitAbility)
{
    // Counted before the checks below, so pieces hit in the bonus state or without an effect still
    // count.
    ++collectedCount;
    if (EffectName().empty() || controller.GetCurrentStateIndex() == GameStateIndex::BONUS) return; // the win was booked without it
    const auto found = std::ranges::find_if(bursts, [&](const Ref<Burst>& burst)
    { return hitAbility ? burst->ability == hitAbility : burst->hitType == hitType; });
    if (found != bursts.end())
    {
        Burst& burst = **found;
        ++burst.count;
        burst.lastTime = Frame.RealTime;
        Tile* const center = hitAbility ? hitAbility->TileOnActivated() : nullptr;
        // With the ability's centre at (4, 4) and the burst shown at (4, 6), a hit at (4, 5) is
        // nearer, and the label moves to the centre itself. From there the distance is 0 and it
        // stays.
        if (!center || Distance(tile, *center) >= Distance(*burst.tile, *center)) return;
        burst.tile = center;
        burst.place = PlaceOf(controller, *center);
        return;
    }
    // A burst of an ability carries no hit type, so a later hit of that type without an ability
    // does not join it.
    const auto burst = New<Burst>(hitAbility, hitAbility ? HitType::NONE : hitType, tile, PlaceOf(controller, tile));
    bursts.push_back(burst);
    ShowWhenQuiet(burst, controller.CancellationToken()).Start();
}

Task<> CollectingHook::ShowWhenQuiet(Ref<Burst> burst, Cancellation::Token token)
{
    // Hits at 0, 0.2 and 0.4 seconds keep one burst open until just after 0.7, and it then shows
    // "+3".
    constexpr double quiet = 0.3, betweenLooks = 0.1;
    while (Frame.RealTime - burst->lastTime <= quiet) co_await Frame.Delay(betweenLooks, token);
    // Taken out before it is shown, so the next hit begins a new burst.
    if (std::erase(bursts, burst) == 0) // the level is over
        co_return LogHelper::SendVerboseLog("IngameMissionRemoveEffect.QueueCollectEffect : addedEffectData is null");
    if (!burst->place) co_return Q7NLogger::LogWarning("{}: there is no tile to show +{} on", EffectName(), burst->count);
    const Ptr<EffectHandler> effect = EffectHandler::CreateEffect(EffectName(), *burst->place);
    if (effect) effect->GetNode().GetBelow<Text>()->SetText(fmt::format("+{}", burst->count));
}

bool IsPlainPiece(const Entity& entity, ColorIndex color)
{
    return entity.Index() == EntityIndex::NORMAL_PIECE && NormalPiece::ColorOf(entity) == color;
}

}
