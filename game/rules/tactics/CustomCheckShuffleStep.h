#pragma once

#include "game/rules/Common.h"
#include "match3/matching/CheckShuffleStep.h"

namespace Custom
{

class CustomCheckShuffleStep : public CheckShuffleStep {};

}
