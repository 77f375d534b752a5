/*
 * Works out a list of tiles and hands it to AffectTiles together with a way to keep each tile and
 * a step that hits it. The base class does this for whatever list GetAffectedTiles returns, and
 * subclasses mostly replace that list. Runs start the effect without awaiting it, so a finished
 * Run does not mean that the hits are over. The random and single-tile kinds have a Run of their
 * own and choose their own way to keep the tiles.
 */
#include "match3/abilities/HitAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/Shuffle.h"

using namespace Engine;

namespace Gildrake
{

void HitAbility::Activate(Tile& target, IPlayGameController& controller) { target.Hit(controller, HitType(), *this, HasSpread()).Start(); }

std::vector<Tile*> HitAbility::CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile)
{
    return GetAffectedTiles(controller, {&startTile}).value_or(std::vector<Tile*>());
}

bool HitAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // This tests whether there is a list, not whether it has tiles: an empty list still counts as
    // usable, and only nullopt says no.
    return Ability::CanUseAbility(controller, targets) && GetAffectedTiles(controller, targets);
}

Task<> HitAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    FireOnFirst(targets);
    std::optional<std::vector<Tile*>> affected = GetAffectedTiles(controller, targets);
    // Only nullopt stops here. An empty list goes on to AffectTiles.
    if (!affected)
    {
        if (EditorLogger::EnableLogWarning())
            EditorLogger::LogWarning(fmt::format("<color=yellow>AffectedTiles Not Found. {}</color>", *this));
        co_return;
    }
    const TileStep hit = [this, &controller](Tile& tile) { Activate(tile, controller); };
    AffectTiles(controller, *this, targets, *std::move(affected), [this](Tile& tile) { return Keep(tile); }, hit).Start();
}

TileHold HitAbility::Keep(Tile& tile) const { return KeepLocked(tile); }

std::optional<std::vector<Tile*>> HitAllAbility::GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    return controller.PlayingTiles();
}

bool HitRandomAbility::CanHit(const Tile& tile)
{
    return tile.Visible() && !tile.IsLocked() && !tile.IsLockedFlyAway() && !tile.HasCreator() && !tile.Entities().empty();
}

std::optional<std::vector<Tile*>> HitRandomAbility::GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    std::vector<Tile*> tiles;
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(tiles), [](const Tile* tile) { return CanHit(*tile); });
    tiles = Shuffle(tiles, controller.Random());
    // Cutting a shuffled list gives distinct tiles. With 10 candidates and a count of 3, three
    // remain; with 2 candidates both stay. A negative count is raised to 0, since the cast to
    // size_t would turn it into a huge size.
    if (int(tiles.size()) > hitTileCount) tiles.resize(size_t(std::max(0, hitTileCount)));
    return tiles;
}

Task<> HitRandomAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // Draws anew, so the tiles need not be those found when CanUseAbility asked. The targets play
    // no part in the choice, hence the empty list.
    std::vector<Tile*> affected = GetAffectedTiles(controller, {}).value_or(std::vector<Tile*>());
    const TileStep hit = [this, &controller](Tile& tile) { Activate(tile, controller); };
    // Keeps the tiles with KeepFromDropping and does not go through Keep, so overriding Keep has
    // no effect on this kind.
    AffectTiles(controller, *this, targets, std::move(affected), KeepFromDropping, hit).Start();
    co_return;
}

bool HitSameColorAbility::CanHit(const Entity& entity) const
{
    const IColor* colored = entity.As<IColor>();
    // A fill-colour piece is left out even when its colour matches.
    return colored && colored->Color() == color && entity.Index() != EntityIndex::FILL_COLOR_PIECE && entity.CanDestroy() &&
           entity.CanMove();
}

std::optional<std::vector<Tile*>> HitSameColorAbility::GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    std::vector<Tile*> tiles;
    for (Tile* tile : controller.PlayingTiles())
        if (tile->Piece() && CanHit(*tile->Piece())) tiles.push_back(tile);
    return tiles;
}

bool HitSameColorAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // The first target must hold a coloured piece, but its colour is not compared with the one
    // searched for, which comes from the constructor or SetColor.
    return HitAbility::CanUseAbility(controller, targets) && targets[0]->Piece() && targets[0]->Piece()->As<IColor>();
}

bool HitOneTileAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    return Ability::CanUseAbility(controller, targets) && !targets[0]->HasCreator() && targets[0]->Piece();
}

Task<> HitOneTileAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // Of the conditions in CanUseAbility only the missing target is checked here. A flyer whose
    // receiver has lost its piece by the time it lands still hits the tile.
    if (targets.empty()) co_return;
    SetTileOnActivated(targets[0]);
    AffectTiles(controller, *this, {}, {targets[0]}, KeepLocked, [this, &controller](Tile& tile)
    {
        tile.Hit(controller, hitType, *this, hitWithSpread).Start();
    }).Start();
}

}
