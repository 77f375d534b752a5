/*
 * Implements a spreader of two types, one laying covers and one throwing candies, which throws no
 * more than the goal lacks beyond what already lies on the board. CheckHit turns away useless hits
 * and hands the throw to CountHit. Spread then waits for the view if it must, runs the ability,
 * refreshes the views and calls Deactivate once nothing is lacking. Two flags steer this:
 * lockSpread ties a waiting throw to the view, and isActive is switched off for a whole type
 * together.
 */
#include "game/rules/spreaders/CustomPermanentPieceSpreader.h"

#include "engine/core/Clock.h"
#include "engine/core/Patience.h"
#include "game/rules/abilities/CustomSpreadDurableCoverAbility.h"
#include "game/rules/blockers/CustomMovableBlockerPiece.h"
#include "game/rules/definition/BlockerKind.h"
#include "game/rules/overlays/CustomDurableCover.h"
#include "match3/play/FindMission.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

CustomPermanentPieceSpreader::TYPE CustomPermanentPieceSpreader::Type() const
{
    // Display types 0 and 1 pass and become DurableCover and Candy. A 2 is refused here, before
    // the cast could turn it into a TYPE without a name.
    if (!IsCandy() && DisplayType() != int(TYPE::DurableCover))
        throw std::out_of_range(fmt::format("there is no spreader of type {}", DisplayType()));
    return TYPE(DisplayType());
}

Ref<Entity> CustomPermanentPieceSpreader::SpreadEntity() const
{
    // What is made here must be recognised by Throws. Otherwise thrown pieces would not be counted
    // as lying on the board, and the spreaders would throw more than the goal needs.
    if (IsCandy()) return New<CustomMovableBlockerPiece>(2, CustomMovableBlockerPiece::TYPE::Candy);
    return New<CustomDurableCover>(CustomDurableCover::Type::Fixed, 1);
}

bool CustomPermanentPieceSpreader::Throws(const Entity& entity) const
{
    if (IsCandy())
        return entity.Index() == EntityIndex::MOVABLE_BLOCKER_PIECE && entity.DisplayType() == int(CustomMovableBlockerPiece::TYPE::Candy);
    return entity.Index() == EntityIndex::DURABLE_COVER && entity.DisplayType() == int(CustomDurableCover::Type::Fixed);
}

int CustomPermanentPieceSpreader::GetSpreadableCount(const IPlayGameController& controller) const
{
    const Mission* mission = FindMission(controller, [this](const Entity& wanted) { return Throws(wanted); });
    // Without a fitting mission the count starts at 0. With 10 still to collect and 8 on the board
    // the result is 2, and with 12 on the board it is -2. Callers must therefore test for less
    // than 1, not for exactly 0.
    int count = mission ? mission->GetRemainCount(controller) : 0;
    for (const Tile* tile : controller.PlayingTiles())
        for (const Entity* entity : tile->Entities()) count -= Throws(*entity);
    return count;
}

bool CustomPermanentPieceSpreader::IsAchievableMission(const Tile* tile, const Entity& missionEntity) const
{
    return isActive && Throws(missionEntity);
}

void CustomPermanentPieceSpreader::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    Refill();
    lockSpread = false;
    // Only a controller of a running game can tell what the missions lack. With any other
    // controller isActive keeps the value it had.
    if (const auto* played = dynamic_cast<const IPlayGameController*>(&controller)) isActive = GetSpreadableCount(*played) >= 1;
}

HitResult CustomPermanentPieceSpreader::CheckHit(const IncomingHit& hit)
{
    // The goal is counted anew for each hit, because pieces from elsewhere may have covered it
    // without anyone calling Deactivate. The lock refuses hits while a throw is still waiting for
    // its view.
    if (!isActive || lockSpread || GetSpreadableCount(hit.controller) <= 0) return HitResult::NONE;
    if (IsCandy()) AddResistanceFromAbility(hit.controller, hit.ability);
    return CountHit([&] { Spread(hit.controller).Start(); });
}

Task<> CustomPermanentPieceSpreader::Spread(IPlayGameController& controller)
{
    if (IsCandy() && controller.View()) co_await WaitForView(controller).OrThrow();
    const Ref<Entity> thrown = SpreadEntity();
    thrown->OnCreateInGame(controller);
    // Counted after the wait, during which the board may have changed. A jar that could throw 3
    // throws only 2 when 2 are lacking.
    const int count = std::min(SpreadCount(), GetSpreadableCount(controller));
    co_await GetSpreadAbility(thrown, count)->Run(controller, {controller.GetTile(X(), Y())});
    UpdateAllViews(controller, thrown->Index());
    // Asked only after the ability was awaited, so that what it has put on the board is in the
    // count.
    if (GetSpreadableCount(controller) < 1) Deactivate(controller);
}

/// The turn does not end before the throw, and a view that never tells its moment does not keep it back for long.
Task<> CustomPermanentPieceSpreader::WaitForView(IPlayGameController& controller)
{
    constexpr double longest = 1;
    // The hold needs a name: it lasts until this coroutine ends, whereas a temporary would let go
    // at once and the pieces could drop during the wait.
    const TileHold hold = controller.GetTile(X(), Y())->HoldDrop();
    lockSpread = true;
    co_await AtMost(longest, [this] { return !lockSpread; }, controller.CancellationToken(), controller.GetClock());
    // When the limit ran out the view has not cleared the flag. Left set, it would make CheckHit
    // refuse hits from then on.
    lockSpread = false;
}

Ref<Ability> CustomPermanentPieceSpreader::GetSpreadAbility(Ref<Entity> createEntity, int spreadCount) const
{
    constexpr float spreadDelay = 0.3f, timeOut = 30;
    // Asks Type() and not IsCandy(), so an invalid display type throws here instead of passing for
    // a cover.
    if (Type() == TYPE::Candy)
        return New<CustomSpreadPieceAnywayAbility>(spreadCount, std::move(createEntity), std::vector<Tile*>(), timeOut);
    return New<CustomSpreadDurableCoverAbility>(spreadCount, std::move(createEntity), spreadDelay, std::vector<Tile*>(), timeOut);
}

void CustomPermanentPieceSpreader::UpdateAllViews(IPlayGameController& controller, EntityIndex index) const
{
    if (const Ptr<IPlayGameView> view = controller.View())
        for (Tile* tile : controller.PlayingTiles())
            if (Entity* entity = tile->GetEntity(index)) view->OnUpdateEntity(*tile, *entity);
}

/// Frogs leave. Jars close, and then all who aim at a spreader of either type look again.
void CustomPermanentPieceSpreader::Deactivate(IPlayGameController& controller) const
{
    for (Tile* tile : IsCandy() ? controller.Tiles() : controller.PlayingTiles())
    {
        // The Ref keeps the entity alive past DestroyEntity, since the fly-aways are notified
        // through it afterwards.
        const Ref<CustomPermanentPieceSpreader> other(tile->GetEntity<CustomPermanentPieceSpreader>());
        if (!other || (other->IsCandy() && !IsCandy())) continue;
        // Remembered before the flag is cleared, so that only spreaders that were still on are
        // reported to the controller as changed. The flag must be off before anyone looks again,
        // because the rating for rockets reads it.
        const bool wasActive = other->isActive;
        if (other->Type() == Type()) other->isActive = false;
        if (IsCandy()) tile->OnEntityChanged();
        else tile->DestroyEntity(*other);
        other->SendDestroyToComingFlyaway(controller);
        if (IsCandy() && wasActive) controller.OnChangeEntity(*tile, *other);
    }
}

static const ListEntry throwers(BlockerKind::All, EntityIndex::PERMANENT_PIECE_SPREADER, []
{
    return BlockerKind{.words = {{"gum-machine", 0}, {"candy-machine", 1}},
                       .prototype = New<CustomPermanentPieceSpreader>(CustomPermanentPieceSpreader::TYPE::DurableCover),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    {
        return candidate.As<CustomPermanentPieceSpreader>().IsActive() ? FlyawayPriorityGroup::MovableBlocker
                                                                       : FlyawayPriorityGroup::NeverTarget;
    }};
});

}
