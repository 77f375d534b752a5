/*
 * Runs pieces that are switched on one by one and leave as a group. CheckHit wears a piece down to
 * durability 0, which means on, and keeps it on the board until the whole group is on. The hit
 * that completes the group first hands out rocket targets in AimRockets and then reports
 * destruction, and OnBeforeDestroy takes the mates along. The flag isDestroyTriggered, shared
 * among the mates, keeps that chain from running in circles.
 */
#include "game/rules/blockers/CustomTurnOnPiece.h"

#include "game/data/Define.h"
#include "game/data/VibrationHelper.h"
#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/abilities/SpecialMerges.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/FlyAwayAttackData.h"
#include "match3/abilities/IFlyAwayPieceAttackStrategy.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

bool CustomTurnOnPiece::CanSplashHitByHitType(HitType hitType) const
{
    // A Special piece takes no splash, whatever the hit type.
    return EntityType() != Type::Special && TurnOnPiece::CanSplashHitByHitType(hitType);
}

HitResult CustomTurnOnPiece::HitOnLock(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    if (!controller.IsCloned() && Define::IsTesting()) Q7NLogger::Log("Rocket Hit on Lock");
    return Hit(controller, parentTile, hitType, hitAbility);
}

void CustomTurnOnPiece::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    isDestroyTriggered = false;
    // Rockets alone get the flying ability here; AimRockets later finds them by it.
    if (EntityType() != Type::Rocket) return;
    SetAbility(New<CustomDynamicFlyAwayAbility>(CustomDynamicFlyAwayAbility::FlyMode::TurnOnRocket, 1, nullptr,
                                                New<CustomRemoveShortCrossAbility>(true)));
}

HitResult CustomTurnOnPiece::CheckHit(const IncomingHit& hit)
{
    // The piece is on already and waits for its mates, so further hits change nothing.
    if (Durability() == 0) return HitResult::PREVENT;
    if (const HitResult result = WearDown(); !result.Destroyed) return result;

    // The piece itself is included, as it must count among those that are on and gets a target
    // too.
    const std::vector<Tile*> group = GetSameGroups(hit.controller, false);
    for (Tile* tile : group) tile->OnEntityChanged(); // what they are worth to a flyer has changed
    // In a group of three with durability 1, the first two hits end in this branch and leave their
    // pieces standing. The third passes it, and its destruction brings down the other two.
    if (!AreAllOn(group))
    {
        SendDestroyToComingFlyaway(hit.controller);
        return {true, false, true};
    }
    // Must come before the destruction is reported, because the mates' abilities start in
    // OnBeforeDestroy and need their targets by then.
    AimRockets(hit.controller, hit.parentTile, group);
    return {true, true, true};
}

/// All at once, so that no two take the same target, and none a mate. One for which no target is left looks for its own.
void CustomTurnOnPiece::AimRockets(IPlayGameController& controller, Tile& parentTile, const std::vector<Tile*>& group)
{
    auto* own = dynamic_cast<DynamicFlyAwayAbility*>(GetAbility());
    auto* strategy = dynamic_cast<IDynamicFlyawayAttackStrategy*>(&controller.Initializer().FlyAwayPieceAttackStrategy());
    // The piece hit last supplies the ability for the search. If it has none of this kind, no
    // targets are handed out to the group.
    if (!own || !strategy) return;

    const auto flights = strategy->GetDynamicFlyAwayData(controller, int(group.size()), group, own, &parentTile);
    // Tile and flight are paired by index, and there may be fewer flights than tiles: with 4 tiles
    // and 3 flights the fourth gets no target here. A mate without a flying ability leaves its
    // flight unused.
    for (size_t i = 0; i < std::min(group.size(), flights.size()); ++i)
        if (auto* ability = dynamic_cast<DynamicFlyAwayAbility*>(group[i]->GetEntityIncludeHide<TurnOnPiece>()->GetAbility()))
            ability->SetPreTarget(New<FlyAwayAttackData>(ability, group[i], flights[i]->TargetTile(), flights[i]->TargetEntity()));
}

void CustomTurnOnPiece::OnBeforeDestroy(IPlayGameController& controller)
{
    // Set before the loop, so that a mate destroyed below does not destroy this piece again.
    isDestroyTriggered = true;
    for (Tile* tile : GetSameGroups(controller, true))
    {
        auto* mate = tile->GetEntityIncludeHide<CustomTurnOnPiece>();
        // The exchange marks the mate and tells whether it was marked before, so each is destroyed
        // once. With A, B and C, A marks B before starting it; when B's own turn comes it finds A
        // marked and passes over it.
        if (mate && !std::exchange(mate->isDestroyTriggered, true)) tile->DestroyEntityWithAbility(controller, mate, HitType::NONE).Start();
    }
    // Without a view, nobody is there to feel it.
    if (controller.View()) VibrationHelper::VibrateRepeat(3, VibrationHelper::Interval::Short, VibrationHelper::Power::Medium);
}

std::vector<Tile*> CustomTurnOnPiece::GetSameGroups(const IPlayGameController& controller, bool exceptMyself) const
{
    std::vector<Tile*> tiles;
    for (Tile* tile : controller.PlayingTiles())
    {
        // Hidden pieces count as well, so a covered mate still holds its group back.
        const auto* piece = tile->GetEntityIncludeHide<TurnOnPiece>();
        if (piece && piece->Group() == Group() && !(exceptMyself && piece == this)) tiles.push_back(tile);
    }
    return tiles;
}

void CustomTurnOnPiece::Apply(IEditGameController& controller, Tile* tile)
{
    SetGroup(SelectedGroupOnEditor);
    TurnOnPiece::Apply(controller, tile);
}

bool CustomTurnOnPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (!TurnOnPiece::OnWheelScrollCombination(controller, tile, scrollAmount, keyCode)) return false;
    SelectedGroupOnEditor = Group();
    return true;
}

static FlyawayRating WorthOfSwitch(const FlyawayCandidate& candidate)
{
    const auto group = [](const Entity& other) { return other.As<CustomTurnOnPiece>()->Group(); };
    // The group's verdict comes first; the type and then the neighbours matter only when it leaves
    // the matter open.
    if (const auto decided = TileFlyawayCalculator::RateByGroup(candidate, group)) return *decided;
    if (candidate.As<CustomTurnOnPiece>().EntityType() == CustomTurnOnPiece::Type::Special) return FlyawayPriorityGroup::SpecialBlocker;
    return TileFlyawayCalculator::RateByNeighbours(candidate.tile);
}

static const ListEntry switches(BlockerKind::All, EntityIndex::TURN_ON_PIECE, []
{
    // The numbers follow the order of Type: Normal, Rocket, Special.
    return BlockerKind{.words = {{"switch", 0}, {"rocket-switch", 1}, {"duck", 2}},
                       .prototype = New<CustomTurnOnPiece>(CustomTurnOnPiece::Type::Normal, 1),
                       .worthToRockets = WorthOfSwitch};
});

}
