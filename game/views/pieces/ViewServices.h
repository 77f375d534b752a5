#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

namespace Custom
{

/// What the views on the board need of rooms above them. Each installs its answer at start-up; these hold without it.
struct ViewServices
{
    /// Yellow pieces are trophies of an event now.
    static inline std::function<bool()> HasTrophies = [] { return false; };

    // ---- developers' switches
    static inline std::function<bool()> IsDropSpeedEqual = [] { return false; }; // a column falls at one speed
    static inline std::function<bool()> IsFlyawayPriorityShown = [] { return false; };
};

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
