/*
 * Finds the tile a boss jumps to. CreateMoveData first marks the lanes of the other bosses, then
 * looks straight ahead, and failing that looks for a place near an edge, perhaps with the
 * direction reversed. Both searches ask CanPlace, which reads the marked lanes, so the map must be
 * rebuilt before either of them runs. A boss that was just created skips the search ahead and has
 * no starting tile.
 */
#include "match3/spare/BossMoveStrategy.h"

#include "foundation/utility/CollectionExtension.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/GlobalSettings.h"
#include "match3/play/GildrakeRandom.h"

using namespace Engine;

namespace Gildrake
{

std::optional<JumpMoveData> BossMoveStrategy::CreateMoveData(IPlayGameController& controller, BossPiece& bossPiece,
                                                             const std::vector<Ref<BossPiece>>& allBosses)
{
    const BossGlobalSetting& bossSetting = BossPiece::SettingOf(controller);
    occupiedTileMap = CalculateOccupiedTileMap(controller, bossPiece, allBosses);

    JumpMoveData jump{.targetEntity = Ref<Entity>(&bossPiece), .fromTile = {}, .toTile = {}, .initialDirection = bossPiece.Direction()};
    Direction direction = bossPiece.Direction();
    if (!bossPiece.justCreated)
    {
        jump.fromTile = Ref<Tile>(controller.GetTile(bossPiece.X(), bossPiece.Y()));
        jump.toTile = Ref<Tile>(SearchFromCurrentBossDirection(controller, bossPiece));
        if (jump.toTile) return jump;
        // The setting works as a percentage: at 30, draws from 0 to 29 reverse the boss. The draw
        // happens just when the way ahead is closed.
        if (controller.Random().Next(0, 100) < bossSetting.parameter.directionChangeProbability) direction = Opposite(direction);
    }

    jump.toTile = Ref<Tile>(SearchFromNewDirection(controller, bossPiece, direction));
    jump.newMoveDirection = direction;
    if (jump.toTile) return jump;
    EditorLogger::LogError("Cannot find new spawn tile!!");
    return {};
}

std::vector<bool> BossMoveStrategy::CalculateOccupiedTileMap(const IGameController& controller, const BossPiece& me,
                                                             const std::vector<Ref<BossPiece>>& allBosses)
{
    std::vector<bool> occupied(controller.Tiles().size());
    for (const Ref<BossPiece>& boss : allBosses)
    {
        // A boss that has no straight direction claims no lane, and the one that is moving must
        // not block itself.
        if (boss.Get() == &me || !IsStraight(boss->Direction())) continue;
        const bool isUpright = boss->Direction() == Direction::UP || boss->Direction() == Direction::DOWN;
        // A lane is as wide as its boss and runs across the whole board: one of width 2 at X 3
        // that heads up takes columns 3 and 4 at full height.
        for (const Tile* tile : isUpright ? controller.GetRectAreaTiles(boss->X(), 0, boss->Width(), controller.Height())
                                          : controller.GetRectAreaTiles(0, boss->Y(), controller.Width(), boss->Height()))
            if (tile) occupied[size_t(tile->Index())] = true;
    }
    return occupied;
}

/// The level's length of a jump, or as little further as it must.
Tile* BossMoveStrategy::SearchFromCurrentBossDirection(IPlayGameController& controller, const BossPiece& bossPiece) const
{
    const Tile* root = controller.GetTile(bossPiece.X(), bossPiece.Y());
    // The cap keeps a huge level value within reach of the board's size; a jump of width plus
    // height leaves the board in any case.
    const int length = std::min(BossPiece::SettingOf(controller).parameter.moveTiles, controller.Width() + controller.Height());
    for (Tile* tile = controller.GetTile(root, bossPiece.Direction(), length); tile; tile = tile->Neighbour(bossPiece.Direction()))
    {
        // Leaving the board or the camera ends the search, since going further cannot bring the
        // boss back in. A spot that is merely blocked moves the search one tile on.
        for (const Tile* covered : controller.GetRectAreaTiles(tile->X(), tile->Y(), bossPiece.Width(), bossPiece.Height()))
            if (!covered || !controller.IsInsideCurrentCamera(*covered)) return nullptr;
        if (CanPlace(controller, bossPiece, tile->X(), tile->Y())) return tile;
    }
    return nullptr;
}

/// As near to the edge behind it as it fits, in any lane.
Tile* BossMoveStrategy::SearchFromNewDirection(IPlayGameController& controller, const BossPiece& bossPiece,
                                               Direction newBossDirection) const
{
    // Counts the root positions at which the boss fits: width 2 on 9 columns gives 8, from 0 to 7.
    // Below 1 the boss is larger than the board.
    const int columns = controller.Width() - bossPiece.Width() + 1, rows = controller.Height() - bossPiece.Height() + 1;
    if (!IsStraight(newBossDirection) || columns < 1 || rows < 1) return nullptr;
    const bool isUpright = newBossDirection == Direction::UP || newBossDirection == Direction::DOWN;
    const bool beginsLow = newBossDirection == Direction::UP || newBossDirection == Direction::RIGHT;

    // Shuffled once, then tried in full at each depth. Nearness to the edge thus comes before the
    // lane, and chance picks among lanes that are equally near.
    const std::vector<int> lanes = Q7NModule::Utility::Shuffle(std::views::iota(0, isUpright ? columns : rows));
    const int depth = isUpright ? rows : columns;
    for (int step = 0; step < depth; ++step)
        for (const int lane : lanes)
        {
            // Heading up or right starts at 0, heading down or left at the far end: with a depth
            // of 8, step 0 gives 7 and step 1 gives 6.
            const int along = beginsLow ? step : depth - 1 - step;
            const int x = isUpright ? lane : along, y = isUpright ? along : lane;
            if (CanPlace(controller, bossPiece, x, y)) return controller.GetTile(x, y);
        }
    return nullptr;
}

bool BossMoveStrategy::CanPlace(IPlayGameController& controller, const BossPiece& bossPiece, int x, int y) const
{
    for (const Tile* tile : controller.GetRectAreaTiles(x, y, bossPiece.Width(), bossPiece.Height()))
    {
        // The null test must come first, as the index and the other tests read the tile. One unfit
        // tile under the boss rules out the whole spot.
        if (!tile || occupiedTileMap[size_t(tile->Index())] || tile->IsLocked()) return false;
        if (!controller.IsInsideCurrentCamera(*tile) || tile->PreventBossMove() || !tile->Visible()) return false;
    }
    return true;
}

}
