/*
 * Looks up a level kind by its mode; a mode without an entry is logged and gets the defaults.
 */
#include "game/levels/LevelKind.h"

namespace Custom
{

LevelKind LevelKind::Of(LevelPlayMode mode)
{
    std::optional<LevelKind> kind = All.Call(mode);
    if (!kind) Q7NLogger::LogError("LevelKind: nobody has entered {}", NameOf(mode));
    LevelKind found = std::move(kind).value_or(LevelKind());
    found.mode = mode;
    return found;
}

}
