#pragma once

#include "game/Prelude.h"
#include "match3/model/LevelUtility.h"

namespace Custom
{

/// What the level editor begins with.
class CustomLevelInitializer : public ILevelInitializer
{
public:
    void LoadDefaultLevel(IGameController& controller, int width, int height) override;
    // The tile comes back by Ref, so the caller decides how long to keep it; x and y follow the
    // flag.
    Ref<Tile> CreateDefaultTileData(IGameController& controller, bool makeCreator, int x, int y) override;
};

}
