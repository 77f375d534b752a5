#pragma once

#include "match3/model/Declarations.h"

#include <boost/container/flat_map.hpp>

namespace Gildrake
{

class GameState;
enum class GameStateIndex;

/// The states of a level. In this order they hear of every entity that comes, is hit or goes.
using GameStates = boost::container::flat_map<GameStateIndex, Ref<GameState>>;

}
