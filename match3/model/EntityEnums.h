#pragma once

#include "match3/model/EntityIndex.h"

namespace Gildrake
{

/// An entity's level in the stack of its tile: the higher, the further in front.
enum class Layer : int {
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
};
DESCRIBE_ENUM(Layer, NONE, CREATOR, PUZZLE, SHADE, SPREAD, CONVEYOR, ROAD, GUIDE, PANEL, PORTAL, REVERSE_GRAVITY_PORTAL, PIECE, ATTACHMENT,
              COVER, LOCK, LOCK_FRONT, PASS_THROUGH, PASS_THROUGH_FRONT, TOP_WALL, RIGHT_WALL, FOLLOWER, TREASURE_GOAL, CLIMBER_CHANGER,
              BOSS, END)
inline constexpr int LayerCount = 25;

/// Where an entity is in its life in play.
enum class MatchState : int { READY, HIT, USE_ABILITY, WILL_DESTROY, DESTROYED };
DESCRIBE_ENUM(MatchState, READY, HIT, USE_ABILITY, WILL_DESTROY, DESTROYED)

/// What caused a hit.
enum class HitType : int {
    NONE,
    MATCH,
    ABILITY,
    RAINBOW,
    ARRIVED,
    LINE,
    FLY_AWAY,
    INFINITE,
    SINGLE_ACTIVATION,
    RAINBOW_CONVERT,
    CHAIN_MERGE,
    SINGLE_TOUCH_ACTIVATION
};
DESCRIBE_ENUM(HitType, NONE, MATCH, ABILITY, RAINBOW, ARRIVED, LINE, FLY_AWAY, INFINITE, SINGLE_ACTIVATION, RAINBOW_CONVERT, CHAIN_MERGE,
              SINGLE_TOUCH_ACTIVATION)

/// Where an entity is drawn.
enum class DrawMode : int { GAME, EDITOR, EDITOR_FOR_PLACEMENT, MISSION, MISSION_FOR_PLACEMENT };

}
