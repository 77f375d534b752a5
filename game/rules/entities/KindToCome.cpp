/*
 * Logs an error with class name and tile position once such a piece is loaded.
 */
#include "game/rules/entities/KindToCome.h"

namespace Custom
{

void KindToCome::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    Q7NLogger::LogError("{} on tile {}, {}: the game has no such piece yet", ClassName(), tile.X(), tile.Y());
}

}
