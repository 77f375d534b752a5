/*
 * Gives the framework's shuffle check a game type, with nothing changed.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/matching/CheckShuffleStep.h"

namespace Custom
{

class CustomCheckShuffleStep : public CheckShuffleStep
{};

}
