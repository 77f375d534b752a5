#pragma once

#include "engine/core/Describe.h"

/// Keys of the store and of texts are made of these names.
enum class BoosterType : int { NONE, HAMMER, RAINBOW, BOMB, LINE, VERTICAL, HORIZONTAL, MINIBOMB, MAGICGLOVE };
DESCRIBE_ENUM(BoosterType, NONE, HAMMER, RAINBOW, BOMB, LINE, VERTICAL, HORIZONTAL, MINIBOMB, MAGICGLOVE)
