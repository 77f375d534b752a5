/*
 * Turns pieces of one colour into pieces of another kind and sets them off. Merge comes first in
 * both forms: it settles the colours, the spread and the tile on which the ability counts as
 * activated, and later steps read these. One form then works through lists gathered at its start;
 * the other follows a search of the moving board and keeps its hits until the beams have ended.
 * The new pieces come from CreateEntity, which a derived class supplies.
 */
#include "match3/abilities/RainbowConvertAbility.h"

#include "match3/abilities/Rainbow.h"
#include "match3/abilities/SpecialPiece.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

static IRainbowConvertStrategy& Strategy(const IPlayGameController& controller)
{
    return controller.Initializer().RainbowConvertStrategy();
}

static void SetOff(IPlayGameController& controller, Ability& ability, Tile& tile, HitType hitType)
{
    DestroyPieceHitValidator downToThePiece;
    tile.HitWithValidator(controller, hitType, ability, ability.HasSpread(), downToThePiece).Start();
}

// ---- what both forms share

template <std::derived_from<Ability> Base>
ColorIndex RainbowConversion<Base>::GetTargetColor(IPlayGameController& controller, const Tile& target,
                                                   const std::vector<ColorIndex>& excludeColors) const
{
    const Entity* piece = target.Piece();
    const IColor* colored = piece ? piece->As<IColor>() : nullptr;
    // excludeColors bears on the strategy's pick alone: a piece with a real colour of its own gets
    // that colour even when it is excluded.
    if (colored && colored->Color().Value() >= 0) return colored->Color();
    return Strategy(controller).PickColor(controller, excludeColors);
}

template <std::derived_from<Ability> Base>
bool RainbowConversion<Base>::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets,
                                            std::vector<ColorIndex> excludeColors)
{
    // Each colour without pieces to convert is excluded before the next try. If the strategy picks
    // 2 in vain and then 4 with success, the second round returns true. A special piece of colour
    // 2 yields 2 again in the second round, and finding it among the excluded ends the loop.
    while (true)
    {
        const ColorIndex color = GetTargetColor(controller, *targets.at(1), excludeColors);
        if (color.Value() < 0 || std::ranges::count(excludeColors, color)) return false;
        if (!Strategy(controller).GetAffectedTilesForConvert(controller, color).empty()) return true;
        excludeColors.push_back(color);
    }
}

template <std::derived_from<Ability> Base>
auto RainbowConversion<Base>::Merge(IPlayGameController& controller, const std::vector<Tile*>& targets) -> Colors
{
    Tile& goal = *targets.at(0);
    Tile& special = *targets.at(1);
    Tile& rainbow = *targets.at(2);
    this->SetTileOnActivated(&goal);
    // Settled once and before the pieces move: the strategy may draw at random, so a second call
    // could give another colour.
    const ColorIndex target = GetTargetColor(controller, special);
    const Colors colors{target, special.CanSingleTouchActivation() ? ColorIndex::NO_COLOR : target};
    this->MergeSpread(special.CanInfectSpread() || rainbow.CanInfectSpread());

    // The rainbow has to go before the special piece moves. When goal is the rainbow's own tile,
    // the other order would destroy the piece that has just arrived.
    rainbow.DestroyEntity(Layer::PIECE);
    if (&goal != &special) goal.ChangeEntity(controller, special, Layer::PIECE);
    return colors;
}

template <std::derived_from<Ability> Base>
Task<> RainbowConversion<Base>::Convert(IPlayGameController& controller, Tile& tile, ColorIndex color)
{
    Ref<Entity> created = CreateEntity(controller, color);
    created->OnCreateInGame(controller);
    co_await tile.Convert(controller, std::move(created), color != ColorIndex::NO_COLOR);
}

// The template's bodies are in this source file, so a further Base needs its instantiation here
// and the matching extern line in the header.
template class RainbowConversion<Ability>;
template class RainbowConversion<DynamicRainbowAbility>;

// ---- all at once

Task<> RainbowConvertAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const Colors colors = Merge(controller, targets);
    if (colors.target.Value() < 0) co_return;

    // This member shrinks as Activate works through it; the local copy below stays whole for the
    // steps and the view.
    affectedTilesForConvert = Strategy(controller).GetAffectedTilesForConvert(controller, colors.target);
    std::vector<Tile*> affected = affectedTilesForConvert;
    // A strategy may name a tile in both lists; it is then converted and not entered a second time
    // for the hit.
    for (Tile* tile : Strategy(controller).GetAffectedTilesForHit(controller, colors.target))
        if (!std::ranges::count(affected, tile)) affected.push_back(tile);
    if (colors.created == ColorIndex::NO_COLOR && !std::ranges::count(affected, targets[0])) affected.push_back(targets[0]);

    std::vector<Tile*> steps = affected;
    // With {a, b} to convert and c to hit, the steps become {a, b, c, a, b}, which leaves a second
    // report for a and b.
    if (controller.View()) steps.insert(steps.end(), affectedTilesForConvert.begin(), affectedTilesForConvert.end());

    const TileHold holds[] = {targets[1]->HoldDrop(), targets[2]->HoldDrop()};
    co_await AffectTiles(controller, *this, std::move(steps), Rainbow::Claim, [this, &controller, color = colors.created](Tile& tile)
    { Activate(controller, tile, color); }, [this, targets, affected](IPlayGameView& view, TileStep report)
    { return view.OnPrepareAbility(*this, targets, affected, std::move(report)); });
}

void RainbowConvertAbility::Activate(IPlayGameController& controller, Tile& tile, ColorIndex color)
{
    // The erase tells a tile's two reports apart: the first finds the tile in the list and
    // converts it, the second finds it gone and sets it off. A tile that is only to be hit was not
    // in the list and goes off at once.
    if (std::erase(affectedTilesForConvert, &tile)) Convert(controller, tile, color).Start();
    else SetOff(controller, *this, tile, HitType::RAINBOW_CONVERT);
}

// ---- beam by beam

Task<> DynamicRainbowConvertAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const Colors colors = Merge(controller, targets);
    // OnBeamLanded reads this, so it must be set before the beams are sent.
    convertColor = colors.created;
    const TileHold hold = targets[0]->HoldDrop();
    co_await SendBeams(controller, colors.target);
}

Generator<RainbowTarget> DynamicRainbowConvertAbility::FindTargets(IPlayGameController& controller, ColorIndex searchColor)
{
    // Relies on Merge having moved the special piece to the activated tile, as that piece tells
    // the search which kind to look for.
    return Strategy(controller).EnumerateAffectedTiles(controller, *Ptr<Entity>(Ptr<Tile>(TileOnActivated())->Piece()), searchColor);
}

void DynamicRainbowConvertAbility::OnBeamLanded(IPlayGameController& controller, const RainbowTarget& target)
{
    // A target without convert is left as it is here and waits for HitConvertedPieces.
    if (target.convert) Convert(controller, *target.tile, convertColor).Start();
}

void DynamicRainbowConvertAbility::HitConvertedPieces(BeamedTiles& affectedTiles, IPlayGameController& controller,
                                                      ColorIndex convertTargetColor)
{
    if (convertTargetColor == ColorIndex::NO_COLOR) SetOff(controller, *this, *Ptr<Tile>(TileOnActivated()), HitType::RAINBOW);
    for (BeamedTile& beamed : affectedTiles)
    {
        // The claim ends just before its own tile is hit; tiles later in the list stay claimed
        // until their turn.
        beamed.claim.Release();
        SetOff(controller, *this, beamed.tile, HitType::RAINBOW_CONVERT);
    }
}

// ---- what they make

Ref<Entity> CreateConvertedPiece(IPlayGameController& controller, EntityIndex index, ColorIndex color)
{
    // Only a line draws a random number here, and it does so before the piece is created, even if
    // none comes of it.
    const bool isLine = index == EntityIndex::LINE_PIECE;
    const LineDirection direction = isLine ? LineDirection(controller.Random().Next(0, 2)) : LineDirection::HORIZONTAL;
    Ref<Entity> piece = controller.CreateEntity(index);
    IColor* colored = piece ? piece->As<IColor>() : nullptr;
    if (!colored) return nullptr;
    colored->SetColor(color);
    // The cast to a reference throws std::bad_cast if the game's piece for this index is not a
    // LinePiece.
    if (isLine) dynamic_cast<LinePiece&>(*piece).SetLineDirection(direction);
    return piece;
}

}
