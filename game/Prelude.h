#pragma once

// The one header that opens namespaces: the game speaks the words of the engine and of the board framework without their prefixes.

#include "match3/model/Declarations.h"

namespace Custom
{

using namespace Engine;
using namespace Gildrake;

}
