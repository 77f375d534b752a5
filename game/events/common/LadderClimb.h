#pragma once

#include "engine/core/OrderedList.h"
#include "game/events/common/RewardLadder.h"
#include "game/Prelude.h"

/// A count that climbs a ladder of rewards, as gauges, lists and warnings see it. They know it by its name.
class LadderClimb
{
public:
    static LadderClimb& Of(std::string_view name); // throws when there is none

    virtual const RewardLadder& Ladder() const = 0;
    virtual int EarnedCount() const = 0;
    virtual int ShownCount() const = 0; // how much of that the lobby has shown
    virtual void MarkShown(int count) = 0;
    virtual int NewCount() const { return EarnedCount() - ShownCount(); } // flies in; may be more than the last step takes
    virtual bool CanEarn() const = 0;
    virtual int CollectedInLevel() const = 0; // what a win would add
    virtual void Explain() const = 0; // opens what tells about it
    virtual void PretendSteps(int count) = 0; // for pictures of its screens: it runs, and the player has filled so many

protected:
    explicit LadderClimb(std::string name);
    ~LadderClimb() = default;

private:
    using List = OrderedList<LadderClimb*()>;

    static inline List all;
    const std::string name;
    List::Entry entry;
};
