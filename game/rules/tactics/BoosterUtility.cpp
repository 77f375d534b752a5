/*
 * Picks the direction of a line piece by counting the tiles on which something serves a mission.
 * The best row within reach is compared with the best column within reach, and the piece is turned
 * towards the larger count.
 */
#include "game/rules/tactics/BoosterUtility.h"

#include "game/data/Define.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/Mission.h"

namespace Custom
{

using namespace Q7NModule::Utility;

static bool HasMission(const Tile* tile, const IPlayGameController& controller)
{
    // Positions without a tile and hidden tiles count for nothing. A tile with either collect lock
    // is left out as well, whatever else is on it.
    if (!tile || !tile->Visible() || tile->HasEntity(EntityIndex::COLLECT_COLOR_LOCK) || tile->HasEntity(EntityIndex::COLLECT_ENTITY_LOCK))
        return false;
    return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
    {
        const Entity* goal = mission ? mission->MissionEntity() : nullptr;
        // Dereferences the goal, so the null test in the return below has to stay in front of its
        // use.
        const auto countsForIt = [&](const Entity* entity) { return entity->IsAchievableMission(tile, *goal); };
        return goal && std::ranges::any_of(tile->Entities(), countsForIt);
    });
}

void BoosterUtility::SetSmartLineDirection(CustomLinePiece& linePiece, const Tile& boosterTile, const IPlayGameController& controller)
{
    const auto countRow = [&](int y)
    {
        int count = 0;
        // Skips the booster's column in neighbouring rows too, not just the booster's own tile.
        for (int x = 0; x < controller.Width(); ++x) count += x != boosterTile.X() && HasMission(controller.GetTile(x, y), controller);
        return count;
    };
    const auto countColumn = [&](int x)
    {
        int count = 0;
        for (int y = 0; y < controller.Height(); ++y) count += y != boosterTile.Y() && HasMission(controller.GetTile(x, y), controller);
        return count;
    };
    const auto canMoveBooster = [](const Tile* tile) { return tile && tile->Visible() && tile->CanMove(); };

    int horizontal = countRow(boosterTile.Y()), vertical = countColumn(boosterTile.X());
    // A step up or down changes the row but not the column, so these neighbours can only improve
    // the horizontal count. With 2 in the own row, 5 in the row above and 4 in the column, the
    // result is 5 against 4 and the piece turns horizontal.
    for (const Tile* tile : {boosterTile.Up(), boosterTile.Down()})
        if (canMoveBooster(tile)) horizontal = std::max(horizontal, countRow(tile->Y()));
    for (const Tile* tile : {boosterTile.Right(), boosterTile.Left()})
        if (canMoveBooster(tile)) vertical = std::max(vertical, countColumn(tile->X()));
    // A tie, also one of 0 to 0, leaves the piece as it is.
    if (horizontal == vertical) return;

    const LineDirection direction = vertical > horizontal ? LineDirection::VERTICAL : LineDirection::HORIZONTAL;
    if (::Define::IsTesting())
        Q7NLogger::Log("[Custom] 라인 부스터의 방향이 조정되었습니다 (V: {} | H: {}) | {} -> {}", vertical, horizontal,
                       NameOf(linePiece.LineDirection()), NameOf(direction));
    linePiece.SetLineDirection(direction);
}

}
