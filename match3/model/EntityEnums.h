#pragma once

#include "match3/model/EntityIndex.h"

namespace Gildrake
{

/// An entity's level in the stack of its tile: the higher, the further in front.
// clang-format off
NAMED_ENUM(Layer,
    NONE = 0,
    CREATOR = 100,
    PUZZLE = 200,
    SHADE = 300,
    SPREAD = 350,
    CONVEYOR = 400,
    ROAD = 500,
    GUIDE = 600,
    PANEL = 1000,
    PORTAL = 1001,
    REVERSE_GRAVITY_PORTAL = 1002,
    PIECE = 10000,
    ATTACHMENT = 12000,
    COVER = 15000,
    LOCK = 20000,
    LOCK_FRONT = 20050,
    PASS_THROUGH = 20100,
    PASS_THROUGH_FRONT = 20300,
    TOP_WALL = 20500,
    RIGHT_WALL = 20501,
    FOLLOWER = 21000,
    TREASURE_GOAL = 21001,
    CLIMBER_CHANGER = 21002,
    BOSS = 21003,
    END = 21004
)
// clang-format on
inline constexpr int LayerCount = 25;

/// Where an entity is in its life in play.
NAMED_ENUM(MatchState, READY, HIT, USE_ABILITY, WILL_DESTROY, DESTROYED)

/// What caused a hit.
NAMED_ENUM(HitType, NONE, MATCH, ABILITY, RAINBOW, ARRIVED, LINE, FLY_AWAY, INFINITE, SINGLE_ACTIVATION, RAINBOW_CONVERT, CHAIN_MERGE,
           SINGLE_TOUCH_ACTIVATION)

/// Where an entity is drawn.
enum class DrawMode : int { GAME, EDITOR, EDITOR_FOR_PLACEMENT, MISSION, MISSION_FOR_PLACEMENT };

}
