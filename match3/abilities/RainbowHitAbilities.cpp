/*
 * Hits the tiles of one colour, which comes from the piece at the firing tile, from a draw over
 * the board, or from a value set beforehand. Each run gathers its tiles once, before it first
 * waits, so a piece that takes on the colour later is not added. The hits themselves are steps
 * that AffectTiles calls, directly or by way of Rainbow::Fire.
 */
#include "match3/abilities/RainbowHitAbilities.h"

#include "match3/abilities/Rainbow.h"
#include "match3/model/Shuffle.h"

using namespace Engine;

namespace Gildrake
{

// ---- the colour of the piece on which it fires

std::vector<Tile*> RainbowHitAbility::GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets) const
{
    const Entity* piece = targets.empty() ? nullptr : targets[0]->Piece();
    const IColor* colored = piece && piece->CanMatch() ? piece->As<IColor>() : nullptr;
    return colored ? Rainbow::TilesOfColor(controller, colored->Color()) : std::vector<Tile*>();
}

bool RainbowHitAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    return Ability::CanUseAbility(controller, targets) && !GetAffectedTiles(controller, targets).empty();
}

Task<> RainbowHitAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Tile& from = *targets.at(0);
    SetTileOnActivated(&from);
    std::vector<Tile*> affected = GetAffectedTiles(controller, targets);
    if (affected.empty()) co_return;
    // Kept until the wait below is over, so Rainbow::CanClaim turns the firing tile down
    // meanwhile.
    const TileHold claim = Rainbow::Claim(from);

    // The spread is read now, since the hits may change the firing tile before the later steps
    // run.
    auto activate = [this, &controller, spread = from.CanInfectSpread()](Tile& tile)
    { tile.Hit(controller, HitType::RAINBOW, this, spread).Start(); };
    co_await AffectTiles(controller, *this, targets, std::move(affected), Rainbow::Claim, activate);
}

// ---- any colour, or a given one

/// What the piece says of itself: a coloured blocker that keeps its colour to itself is none of a rainbow's business.
static ColorIndex ColorOfPiece(const Tile* tile) { return tile->Piece() ? tile->Piece()->GetColor() : ColorIndex::NONE; }

std::optional<std::vector<Tile*>> RainbowRandomAbility::GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    std::vector<Tile*> tiles;
    for (Tile* tile : controller.PlayingTiles())
        if (ColorOfPiece(tile).Value() >= 0 && !tile->PreventMatch()) tiles.push_back(tile);
    // No matchable tile gives no list at all, whereas a given colour that no tile has gives an
    // empty list.
    if (tiles.empty()) return {};

    const ColorIndex color = PickColor(tiles, controller);
    std::erase_if(tiles, [&](const Tile* tile) { return ColorOfPiece(tile) != color; });
    return tiles;
}

ColorIndex RainbowRandomAbility::PickColor(const std::vector<Tile*>& matchableTiles, IPlayGameController& controller)
{
    // Every tile has one entry, so tiles of colours 1, 1, 1 and 2 put colour 1 in front three
    // times out of four when the shuffle is even.
    return matchableTiles.empty() ? ColorIndex::NONE : ColorOfPiece(Shuffle(matchableTiles, controller.Random()).front());
}

bool RainbowRandomAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // Tests whether there is a list, not whether it holds tiles. Asking may use up random numbers,
    // and Run draws again, so its colour can differ from the one found here.
    return Ability::CanUseAbility(controller, targets) && GetAffectedTiles(controller, targets);
}

Task<> RainbowRandomAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Tile& from = *targets.at(0);
    SetTileOnActivated(&from);
    // Destroyed before the tiles are gathered, so the firing piece has no weight in the draw.
    from.DestroyEntity(Layer::PIECE);
    std::vector<Tile*> affected = GetAffectedTiles(controller, targets).value_or(std::vector<Tile*>());
    if (affected.empty())
    {
        Rainbow::WarnOfNoTiles();
        co_return;
    }
    auto activate = [this, &controller, &from, spread = from.CanInfectSpread()](Tile& tile)
    {
        // With a view, Fire puts the firing tile among the steps, so it arrives here like the
        // others. With the flag set it sends a splash in place of taking a hit.
        if (SplashOnActivatedTile() && &tile == &from) tile.SendSplashHit(controller, HitType::RAINBOW, tile.Piece(), this);
        else tile.Hit(controller, HitType::RAINBOW, this, spread).Start();
    };
    co_await Rainbow::Fire(controller, *this, targets, from, std::move(affected), KeepFromDropping, activate);
}

// ---- the colour of the merged piece

bool RainbowByMergeAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    const Entity* piece = targets.size() < 3 ? nullptr : targets[1]->Piece();
    const IColor* colored = piece ? piece->As<IColor>() : nullptr;
    // Judges the piece on the second tile, while Run clears the colour given through SetColor; the
    // caller has to keep the two in line.
    return colored && colored->Color().Value() >= 0;
}

Task<> RainbowByMergeAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    if (targets.size() < 3) co_return;
    // Has to come before the rainbow is destroyed, as it finds the tile by that piece.
    Tile& rainbow = Rainbow::TileOf(targets);
    // The rainbow may be second or third: {goal, rainbow, x} and {goal, x, rainbow} both make x
    // the other tile.
    Tile& other = targets[1] == &rainbow ? *targets[2] : *targets[1];
    rainbow.DestroyEntity(Layer::PIECE);

    std::vector<Tile*> affected = Rainbow::TilesOfColor(controller, color);
    if (affected.empty())
    {
        Rainbow::WarnOfNoTiles();
        co_return;
    }
    SetTileOnActivated(targets[0]);
    auto activate = [this, &controller, spread = rainbow.CanInfectSpread() || other.CanInfectSpread()](Tile& tile)
    { tile.Hit(controller, HitType::RAINBOW, this, spread).Start(); };
    // The view gets the merge tile, the rainbow and the other piece in this fixed order, whichever
    // way they were handed over.
    co_await Rainbow::Fire(controller, *this, {targets[0], &rainbow, &other}, rainbow, std::move(affected), Rainbow::Claim, activate);
}

}
