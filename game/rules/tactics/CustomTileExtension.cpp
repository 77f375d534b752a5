/*
 * Holds helpers without state of their own for timing effects by distance, pushing pieces aside,
 * finding a tile from a scene node and judging what a tile holds. The delays build on GetDistance
 * and run on the controller's clock. The shock wave takes both its speed and its animation from
 * the board view, so it does nothing without a view that has that role.
 */
#include "game/rules/tactics/CustomTileExtension.h"

#include "engine/scene/Layers.h"
#include "game/data/Extensions.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GameState.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

int CustomTileExtension::GetDistance(const Tile& current, const Tile& other)
{
    // From column 1, row 2 to column 4, row 0 it is 3 + 2 = 5 steps; a diagonal neighbour is 2
    // away, not 1.
    return std::abs(current.X() - other.X()) + std::abs(current.Y() - other.Y());
}

static double WholeMilliseconds(float seconds) { return Extensions::ToMilliseconds(seconds) / 1000.0; }

Task<> CustomTileExtension::DelayFromDistance(IPlayGameController& controller, const Tile& tile, const Tile& originTile,
                                              float delayPerDistance, float maxDelay)
{
    // With 0.05 per step and a limit of 0.3, a tile 4 steps away waits 0.2 and one 8 steps away
    // waits 0.3 instead of 0.4.
    const float delay = std::min(delayPerDistance * float(GetDistance(tile, originTile)), maxDelay);
    co_await controller.GetClock().Delay(WholeMilliseconds(delay));
}

Task<> CustomTileExtension::DoShockWaveMove(IPlayGameController& controller, Tile& tile, Ptr<Tile> originTile, int distanceOffset,
                                            float strengthMultiplier)
{
    if (!originTile || tile.IsLocked() || !tile.CanMove()) co_return;
    const Ptr<IShockWaveView> board = controller.View().As<IShockWaveView>();
    if (!board) co_return;
    // With an offset of 2, a tile 1 step away starts at once and one 5 steps away waits for 3.
    // Without the lower bound the near tile would get a negative delay.
    const int steps = std::max(0, GetDistance(*originTile, tile) - distanceOffset);
    if (steps > 0) co_await controller.GetClock().Delay(WholeMilliseconds(board->ShockWaveSecondsPerTile() * float(steps)));

    // The view may have gone during the delay, so the pointer fetched above is not used again.
    if (!controller.View()) co_return;
    const TileHold hold = tile.HoldDrop();
    // The cast to a reference throws if the view no longer has the shock wave role.
    co_await Show(controller, [&](IPlayGameView& view)
    { return dynamic_cast<IShockWaveView&>(view).AnimateShockWave(tile, *originTile, strengthMultiplier); });
}

int CustomTileExtension::GetTileIndexByObject(const Node* target)
{
    static const int tileLayer = Layers::Number("TileView");
    int index = NoTile;
    // The node's name is the tile's number as text. If any of the three tests fails, NoTile is
    // returned, whatever the parser may have left in index.
    return target && target->Layer() == tileLayer && FromText(index, target->Name()) ? index : NoTile;
}

bool CustomTileExtension::IsSpecialPiece(const Entity& entity)
{
    switch (entity.Index())
    {
    case EntityIndex::LINE_PIECE:
    case EntityIndex::BOMB_PIECE:
    case EntityIndex::RAINBOW_PIECE:
    case EntityIndex::FLY_AWAY_PIECE: return true;
    default: return false;
    }
}

bool CustomTileExtension::CanUseBooster(const Tile* tile)
{
    // A tile with a creator is refused even when a piece stands on it. Tiles without a piece still
    // qualify below through a lock, a roll-up or a shade.
    if (!tile || !tile->Visible() || tile->HasCreator()) return false;
    return tile->Piece() || tile->HasLayer(Layer::LOCK) || tile->HasEntity(EntityIndex::ROLL_UP) ||
           tile->HasEntity(EntityIndex::NORMAL_SHADE);
}

void CustomTileExtension::CheckDropAndMatchForce(IPlayGameController& controller)
{
    // The marks are set before the state is pushed, so that they are in place when it starts.
    for (Tile* tile : controller.PlayingTiles())
        if (tile->GetColor() != ColorIndex::NONE) tile->SetChecked(true);
    controller.PushState(GameStateIndex::PLAY);
}

}
