/*
 * Gives rectangular blockers their effect on the tiles around or behind them. An effect is an
 * ability, which is either set on the piece, at construction or with the breaking hit, or started
 * from within CheckHit. The overrides of CheckHit leave the durability to their base class and act
 * on the result it returns.
 */
#include "match3/blockers/RectBlockers.h"

#include "match3/abilities/AddResistanceOnTileAbility.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/abilities/SwitchAbility.h"
#include "match3/matching/MatchAbility.h"
#include "match3/model/RectExtension.h"

using namespace Engine;

namespace Gildrake
{

HitResult FixedResistancePiece::CheckHit(const IncomingHit& hit)
{
    // A spent piece yields NONE, but a busy one still goes on to the base class, even at
    // durability 0.
    if (!IsBusy() && Durability() < 1) return HitResult::NONE;
    const HitResult result = RectBlocker::CheckHit(hit);
    // SplashHit passes a null ability, so a splash can wear the piece down but raises no shield.
    if (!result.Changed || !hit.ability) return result;
    for (Tile* tile : RectExtension::GetTiles(*this, hit.controller))
        if (const Ref<Ability> shield = GetResistanceAbility(*hit.ability, *tile)) shield->Run(hit.controller, {tile}).Start();
    return result;
}

Ref<Ability> FixedResistancePiece::GetResistanceAbility(Ability& hitAbility, Tile& tile) const
{
    return New<AddResistanceOnTileAbility>(hitAbility, tile);
}

HitAllPiece::HitAllPiece(int durability, int maxDurability, int width, int height)
    : RectBlocker(EntityIndex::HIT_ALL_PIECE, durability, width, height), maxDurability(maxDurability)
{
    SetAbility(New<HitAllAbility>());
}

// The cast gives null for a null ability too, so only a match gets false here.
bool SpinHitPiece::PreventMultiHitByAbility(Ability* hitAbility) const { return !dynamic_cast<MatchAbility*>(hitAbility); }

HitResult SpinHitPiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = WithRecovery::CheckHit(hit);
    if (!result.Destroyed) return result;
    // Called twice below, so that the list holds two separate abilities and not one object twice.
    const auto band = [&] { return New<RemoveAroundRectAbility>(X(), Y(), Width(), Height(), 2, TileSearchUtility::ExcludeCenter); };
    SetAbility(New<MultiAbility>(std::vector<Ref<Ability>>{band(), band()}));
    return result;
}

}
