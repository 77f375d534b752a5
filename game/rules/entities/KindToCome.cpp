#include "game/rules/entities/KindToCome.h"

#include "engine/core/Log.h"

namespace Custom
{

void KindToCome::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    Log::Error(fmt::format("{} on tile {}, {}: the game has no such piece yet", ClassName(), tile.X(), tile.Y()));
}

}
