/*
 * Turns hits on spreaders into abilities that throw an entity onto other tiles. They differ in
 * when they throw: at a hit while a mission still lacks the entity, when DoCheckSpread() finds the
 * durability used up, or when CountHit() calls back. They also differ in where, which the ability
 * decides: nearby, adjacent or random tiles. Tiles of the match that caused the hit are passed on
 * as ones to ignore, except by the adjacent spreader.
 */
#include "match3/blockers/PieceSpreaders.h"

#include "foundation/logging/Debugger.h"
#include "match3/model/GlobalSettings.h"
#include "match3/play/FindMission.h"
#include "match3/play/GameState.h"

using namespace Engine;

namespace Gildrake
{

using Q7NPlatform::Diagnostics::Debugger;

// ---- of a mission's entity

bool MissionEntitySpreader::CanSpreadable(const IGameController& controller) const
{
    const Entity* thrown = parameter.entity.Get();
    if (!thrown || thrown->Index() == EntityIndex::NONE) return false;
    const Mission* mission = FindMission(controller, [thrown](const Entity& wanted) { return wanted.CompareTo(thrown) == 0; });
    return Spreading::Lacking(controller, mission) >= 1;
}

HitResult MissionEntitySpreader::CheckHit(const IncomingHit& hit)
{
    if (IsBusy()) return HitResult::NONE;
    if (CanSpreadable(hit.controller)) Spread(hit.controller, hit.parentTile, hit.ability);
    // The hit is taken even if nothing was thrown, and it doesn't destroy the spreader.
    return {true, false, true};
}

void MissionEntitySpreader::Spread(IPlayGameController& controller, Tile& parentTile, Ability* hitAbility)
{
    // The parameter's entity stays the model for later hits, so a clone is what enters the game.
    const Ref<Entity> copy = parameter.entity->Clone();
    copy->OnCreateInGame(controller);
    std::vector<Tile*> ignoreTiles = Spreading::TilesOfMatch(hitAbility);
    // Tiles whose piece already has the same index are left out as well, so that no throw is spent
    // on them.
    for (Tile* tile : controller.PlayingTiles())
        if (tile->Piece() && tile->Piece()->Index() == copy->Index()) ignoreTiles.push_back(tile);
    New<SpreadPieceNearbyAbility>(1, copy, std::move(ignoreTiles), Spreading::TimeOut)->Run(controller, {&parentTile}).Start();
}

// ---- to the neighbours

HitResult SpecialHitAdjacentPieceSpreader::CheckHit(const IncomingHit& hit)
{
    if (IsBusy() || !IsActive(hit.controller)) return HitResult::NONE;
    if (Durability() == 0) return HitResult::PREVENT;
    SetMatchState(MatchState::HIT);
    SetDurability(Durability() - 1);
    // Only the step to 0 is reported to the tile. With durability 2, the first hit leaves 1
    // unreported and the second reports; further hits are refused until the refill.
    if (Durability() == 0) hit.parentTile.OnEntityChanged();
    return {true, false, true};
}

bool SpecialHitAdjacentPieceSpreader::DoCheckSpread(IPlayGameController& controller)
{
    if (!controller.IsCloned())
        Debugger::Verbose("SpecialHitAdjacentPieceSpreader.DoCheckSpread {} {}", Durability(), NameOf(controller.GetCurrentStateIndex()));
    if (Durability() != 0 || !IsActive(controller)) return false;
    Spread(controller).Start();
    // True means that a spread has begun, not that it is over.
    return true;
}

Task<> SpecialHitAdjacentPieceSpreader::Spread(IPlayGameController& controller)
{
    co_await Throw(controller, GenerateCount(), {});
    // The refill waits for the throw to end. Until then the durability stays at 0, and CheckHit()
    // refuses hits.
    Refill();
}

Ref<AbstractSpreadPieceAbility> SpecialHitAdjacentPieceSpreader::GetSpreadAbility(IPlayGameController& controller, int throwCount,
                                                                                  Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles)
{
    return New<SpreadPieceAdjacentAbility>(throwCount, std::move(createEntity), std::move(ignoreTiles), Spreading::TimeOut);
}

// ---- anywhere

HitResult PermanentNormalPieceSpreader::CheckHit(const IncomingHit& hit)
{
    return IsBusy() ? HitResult::NONE : CountHit([&] { Spread(hit.controller, hit.ability); });
}

void PermanentNormalPieceSpreader::Spread(IPlayGameController& controller, Ability* hitAbility)
{
    Throw(controller, ThrowCount(), Spreading::TilesOfMatch(hitAbility)).Start();
}

Ref<AbstractSpreadPieceAbility> PermanentNormalPieceSpreader::GetSpreadAbility(IPlayGameController& controller, int throwCount,
                                                                               Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles)
{
    // The tiles are copied here and not moved, because the next line still needs them.
    const auto ability = New<SpreadPieceRandomAbility>(throwCount, std::move(createEntity), ignoreTiles, Spreading::TimeOut);
    ability->IgnoreTiles = std::move(ignoreTiles); // its constructor keeps none
    return ability;
}

// ---- of the level's entity

HitResult PermanentPieceSpreader::CheckHit(const IncomingHit& hit)
{
    if (IsBusy()) return HitResult::NONE;
    AddResistanceFromAbility(hit.controller, hit.ability);
    return CountHit([&] { Spread(hit.controller, hit.ability).Start(); });
}

Task<> PermanentPieceSpreader::Spread(IPlayGameController& controller, Ptr<Ability> hitAbility)
{
    const Ptr setting = controller.GetGlobalSetting<SpreaderGlobalSetting>(GlobalSettingIndex::PIECE_SPREADER);
    // The entity belongs to a setting shared by the level, so it is cloned before it is changed.
    // One clone serves as the model for all DURABILITY_MAX() throws.
    const Ref<Entity> entity = setting->parameter.entity->Clone();
    entity->OnCreateInGame(controller);
    const auto ability =
        New<SpreadPieceNearbyAbility>(DURABILITY_MAX(), entity, Spreading::TilesOfMatch(hitAbility.Get()), Spreading::TimeOut);
    // Waiting here keeps the local reference to the ability alive until its run is over.
    co_await ability->Run(controller, {controller.GetTile(X(), Y())});
}

}
