#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

namespace Custom
{

/// A board view that can be shaken.
class IBoardShaker
{
public:
    virtual void ShakeBoard(float power) = 0; // 1 is a hard hit
    virtual void ShakeBoardAndUI() = 0;

protected:
    ~IBoardShaker() = default;
};

/// Where effects of the board are put.
class IEffectRootProvider
{
public:
    virtual Node& EffectRoot() const = 0;

protected:
    ~IEffectRootProvider() = default;
};

}
