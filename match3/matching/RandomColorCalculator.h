#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// Gives a colour to the pieces that were placed without one, so that nothing matches at once and the player has a move.
class IRandomColorCalculator : public Object
{
public:
    virtual void Calculate(IPlayGameController& controller) = 0;
};

/// Tries the colours out on the board itself.
class Match3NoCloneRandomColorCalculator final : public IRandomColorCalculator
{
public:
    static constexpr int RANDOM_RETRY_COUNT = 100;
    void Calculate(IPlayGameController& controller) override;
};

/// Tries them out on a copy, and leaves the level's source of chance as it was.
class Match3RandomColorCalculator final : public IRandomColorCalculator
{
public:
    static constexpr int RANDOM_RETRY_COUNT = 100;
    void Calculate(IPlayGameController& controller) override;
};

/// For games of connected groups: there are no matches to avoid.
class SameMatchRandomColorCalculator final : public IRandomColorCalculator
{
public:
    static constexpr int RANDOM_RETRY_COUNT = 100;
    void Calculate(IPlayGameController& controller) override;
};

/// Leaves the pieces as they are.
class ZeroRandomColorCalculator final : public IRandomColorCalculator
{
public:
    void Calculate(IPlayGameController& controller) override {}
};

}
