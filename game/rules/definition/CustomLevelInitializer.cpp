/*
 * Fills a controller with a playable level that needs no level file. Size, moves, tiles and
 * missions are set between InitializeBeforeLoad() and InitializeAfterLoad(); the global settings
 * are changed only after that pair.
 */
#include "game/rules/definition/CustomLevelInitializer.h"

#include "engine/core/Random.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "match3/matching/Creator.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/play/MissionKinds.h"

namespace Custom
{

static constexpr int DefaultMoves = 30, DefaultGoal = 100, DefaultColors = 4;

void CustomLevelInitializer::LoadDefaultLevel(IGameController& controller, int width, int height)
{
    controller.InitializeBeforeLoad();
    controller.SetWidth(width);
    controller.SetHeight(height);
    controller.SetAllowedMove(DefaultMoves);
    // The row with the highest y gets the creators and the others random pieces, so a height of 9
    // leaves 8 rows to play on.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) controller.GetBoard().Add(CreateDefaultTileData(controller, y == height - 1, x, y));

    auto mission = New<DestroyEntityMission>(New<CustomNormalPiece>(CustomColorIndex::RED));
    mission->SetGoal(DefaultGoal);
    controller.SetMissions({mission});
    controller.InitializeAfterLoad();

    Ptr(controller.GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE))->parameter.isAuto = true;

    // The first colours play, one of them more often.
    std::vector<NormalPieceColorPriority> priorities(CustomColorIndex::Count, NormalPieceColorPriority::NONE);
    std::fill_n(priorities.begin(), DefaultColors, NormalPieceColorPriority::LOW);
    // Overwrites one of the LOW entries. If chance gives 2, the list is LOW, LOW, HIGH, LOW, NONE,
    // NONE: green comes more often, purple and orange not at all.
    priorities[size_t(Random::Range(0, DefaultColors))] = NormalPieceColorPriority::HIGH;
    Ptr(controller.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE))->parameter.ColorPriorities = priorities;
}

Ref<Tile> CustomLevelInitializer::CreateDefaultTileData(IGameController& controller, bool makeCreator, int x, int y)
{
    Ref<Tile> tile = controller.CreateTile(x, y);
    // The creator holds on to the initializer's list, so the initializer must outlive the level.
    if (makeCreator) tile->AddOrUpdateEntity(New<DefaultCreator>(controller.Initializer().CreatorEntities()));
    else tile->AddOrUpdateEntity(New<CustomNormalPiece>(ColorIndex::RANDOM));
    // A creator's tile is neither seen nor passed through.
    tile->SetVisible(!makeCreator);
    tile->SetCanPassThroughPiece(!makeCreator);
    return tile;
}

}
