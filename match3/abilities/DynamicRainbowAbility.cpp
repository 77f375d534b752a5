/*
 * Runs a rainbow as one coroutine that finds a tile, claims it, shows a beam to it and only then
 * looks for the next, so the board can change between two beams. Subclasses supply the search and
 * the ending through virtual methods. The claims gather in one list that lives as long as the run,
 * and the merge kind's ending lets go of them as it hits the tiles.
 */
#include "match3/abilities/DynamicRainbowAbility.h"

#include "match3/abilities/Rainbow.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Task<> DynamicRainbowAbility::SendBeams(IPlayGameController& controller, ColorIndex searchColor)
{
    // The view may go while the beams run.
    auto handler = [&] { return controller.View().As<IDynamicRainbowAbilityHandler>(); };

    BeamedTiles beamed;
    if (const auto view = handler()) co_await view->OnAppearDynamicRainbow(*this);
    for (const RainbowTarget& target : FindTargets(controller, searchColor))
    {
        Tile& tile = *target.tile;
        // Read before the tile is added, so the first beam gets 0 and the third gets 2.
        const int order = int(beamed.size());
        // The claim comes before the wait for the view. CanAffectTile asks Rainbow::CanClaim, so
        // without it a later search step could pick this tile again.
        beamed.push_back({tile, Rainbow::Claim(tile)});
        if (const auto view = handler()) co_await view->OnRainbowBeam({TileOnActivated(), &tile, tile.Piece(), order});
        OnBeamLanded(controller, target);
    }
    if (const auto view = handler()) co_await view->OnDisappearDynamicRainbow(*this);
    OnBeamsEnded(controller, beamed, searchColor);
}

Task<> DynamicRainbowByMergeAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Tile& rainbow = Rainbow::TileOf(targets);
    SetTileOnActivated(&rainbow);
    // The spread must be settled before the beams go out, because OnBeamsEnded passes HasSpread()
    // to the hits.
    MergeSpread(targets.at(1)->CanInfectSpread() || targets.at(2)->CanInfectSpread());
    rainbow.DestroyEntity(Layer::PIECE);
    // Lives until this coroutine ends, so it spans all beams and the start of the final hits.
    const TileHold hold = rainbow.HoldDrop();
    co_await SendBeams(controller, color);
}

bool DynamicRainbowByMergeAbility::HasConvertTargetEntity(const Tile& tile) const
{
    return tile.HasEntity(EntityIndex::NORMAL_PIECE) || tile.HasEntity(EntityIndex::CHAMELEON_PIECE);
}

bool DynamicRainbowByMergeAbility::CanAffectTile(const Tile& tile, ColorIndex searchColor) const
{
    return Rainbow::HasColor(tile, searchColor) && HasConvertTargetEntity(tile) && Rainbow::CanClaim(tile);
}

Generator<RainbowTarget> DynamicRainbowByMergeAbility::EnumerateAffectedTiles(IPlayGameController& controller, ColorIndex searchColor)
{
    return Rainbow::Search(controller, searchColor, [this, searchColor](Tile& tile)
    { return CanAffectTile(tile, searchColor) ? std::optional(RainbowTarget{&tile}) : std::nullopt; });
}

void DynamicRainbowByMergeAbility::OnBeamsEnded(IPlayGameController& controller, BeamedTiles& affectedTiles, ColorIndex searchColor)
{
    Tile& start = *Ptr<Tile>(TileOnActivated());
    if (SplashOnActivatedTile()) start.SendSplashHit(controller, HitType::RAINBOW, start.Piece(), this);
    for (BeamedTile& beamed : affectedTiles)
    {
        // Each claim is let go just before its own tile is hit, so the tiles further down the list
        // are still claimed while the earlier hits start.
        beamed.claim.Release();
        beamed.tile.Hit(controller, HitType::RAINBOW, this, HasSpread()).Start();
    }
}

}
