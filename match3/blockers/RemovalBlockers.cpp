/*
 * Decides what the last hit on a blocker sets off. Where Blocker counts the durability, CheckHit
 * lets it do so first and then reads Destroyed, to set an ability or to note the tile.
 * SquareExplosionPiece has its ability from construction on, and HitMissionBlockerPiece takes its
 * count from a mission.
 */
#include "match3/blockers/RemovalBlockers.h"

#include "match3/abilities/AddEntityAbility.h"
#include "match3/abilities/AddResistanceOnTileAbility.h"
#include "match3/abilities/FlyAwayAbility.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/play/FindMission.h"

using namespace Engine;

namespace Gildrake
{

HitResult MovableDestroyWithShadeBlockerPiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = Blocker::CheckHit(hit);
    // CreateAbility is given no hit, so the tile is noted here for GetAffectedTiles to use as the
    // centre.
    if (result.Destroyed) destroyedTileIndex = hit.parentTile.Index();
    return result;
}

Ref<Ability> MovableDestroyWithShadeBlockerPiece::CreateAbility(IPlayGameController& controller)
{
    constexpr int maxDurability = 2, addDurability = 2;
    return New<AddShadeAbility>(maxDurability, addDurability, GetAffectedTiles(controller));
}

std::vector<Tile*> MovableDestroyWithShadeBlockerPiece::GetAffectedTiles(IPlayGameController& controller) const
{
    std::vector<Tile*> tiles;
    // One that goes without being broken was given no tile, and leaves the shade where it stands.
    const Tile* center = destroyedTileIndex < 0 ? GetTile(controller) : controller.GetTile(destroyedTileIndex);
    // Without a centre the list stays empty, and the shade ability gets no tiles.
    if (center) TileSearchUtility::FindSquareTiles(controller, tiles, 1, center->X(), center->Y(), 1, 1, TileSearchUtility::None);
    return tiles;
}

SquareExplosionPiece::SquareExplosionPiece(int durability) : Blocker(EntityIndex::SQUARE_EXPLOSION_PIECE, durability)
{
    SetAbility(New<RemoveSquareAbility>());
}

HitResult LineResistancePiece::CheckHit(const IncomingHit& hit)
{
    if (!IsBusy() && Durability() < 1) return HitResult::NONE;
    const HitResult result = Blocker::CheckHit(hit);
    // A caller marks a splash, so only a line that strikes the piece itself counts, and only with
    // the hit that breaks it.
    if (result.Destroyed && hit.type == HitType::LINE && hit.ability && !hit.caller)
        SetAbility(New<AddResistanceOnTileAbility>(*hit.ability, hit.parentTile));
    return result;
}

HitResult FlyAwayBlockerPiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = Blocker::CheckHit(hit);
    // Built at the break, so it takes the count that the parameter holds then.
    if (result.Destroyed) SetAbility(New<FlyAwayAbility>(parameter.count));
    return result;
}

HitResult HitMissionBlockerPiece::CheckHit(const IncomingHit& hit)
{
    if (IsBusy()) return HitResult::PREVENT;
    const Mission* mission = FindMission(hit.controller, [](const Entity& wanted) { return wanted.As<HitMissionBlockerPiece>(); });
    // No mission reads as 0, the same as one that is fulfilled.
    const int remain = mission ? mission->GetRemainCount(hit.controller) : 0;
    if (remain < 1) return HitResult::NONE;
    // With 3 remaining the hit changes the piece without destroying it; with 1 the code goes on to
    // clear them all.
    if (remain > 1) return {true, false, true};

    // The piece that was hit is left out, because its own result below reports it destroyed.
    for (Tile* tile : hit.controller.Tiles())
        if (auto* other = tile->GetEntity<HitMissionBlockerPiece>(); other && other != this)
            tile->DestroyEntity(*other, HitType::NONE, true);
    return {true, true, true};
}

}
