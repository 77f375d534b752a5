/*
 * Opens the whole Engine namespace inside Gildrake, and forward-declares model types for headers
 * that only point to them.
 */
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"

namespace Gildrake
{

using namespace Engine;

class Ability;
class Board;
class Entity;
class GlobalSetting;
class IEditGameController;
class IGameController;
class IGameInitializer;
class IPlayGameController;
class IPlayGameView;
class Mission;
class Tile;
struct Parameter;

}
