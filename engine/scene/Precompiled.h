#pragma once

// What nearly every file above the engine uses, compiled once.
#include "engine/core/Precompiled.h"

#include "engine/animation/Animation.h"
#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/scene/Template.h"
#include "engine/text/Text.h"
