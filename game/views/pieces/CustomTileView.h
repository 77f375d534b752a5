#pragma once

#include "game/rules/board/BoardViewRoles.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A cell of the board: its ground, and what is done to all views on it. It is a component on the root of the template "Tile".
class CustomTileView : public View::TileView, public IEffectRootProvider
{
    DESCRIBE(CustomTileView, View::TileView, effectRoot)

public:
    Node& EffectRoot() const override { return *effectRoot; }

    void OnCreate(IGameController& controller, Tile& tile, Vector3 position, DrawMode mode) override;
    void OnUpdateTile(Tile& tile, DrawMode mode) override;
    void DestroySelf() override;
    void CreateEntityViewsForNotExisting(DrawMode mode, View::TileView& startView, View::PlayGameView& view) override;

    /// While a column is to fall at one speed: before each step of the level, for the lowest tile of each column.
    void UpdateSpeed();

    /// What can move here gives way to an explosion. Ends when all is back in its place.
    Task<> AnimateShockWave(float strengthMultiplier, Vector3 originPosition);

    /// For developers: how much flyers like this tile.
    void UpdateDebugText();

private:
    Weak<Node> effectRoot;
    Weak<Text> debugText;
};

}
