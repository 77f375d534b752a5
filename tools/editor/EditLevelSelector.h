#pragma once

#include "tools/editor/EditInspector.h"

namespace Custom
{

/// Gives a level that has no file yet what its folder asks for: the first board of a mini game, or its place among the hard levels.
struct EditLevelSelector
{
    static void CheckMiniGameLevel(EditInspector& inspector);
    static void CheckHardLevel(EditInspector& inspector);
};

}
