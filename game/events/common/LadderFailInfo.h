#pragma once

#include "engine/text/Text.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"

// What giving up a level would cost the player in a ladder event.

/// All that he has collected in it.
class LadderFailInfo : public FailInfo
{
    DESCRIBE(LadderFailInfo, FailInfo, event, count)

public:
    bool CanShow() const override;
    void Redraw() override;

protected:
    std::string event;

private:
    Weak<Text> count;
};

/// The rewards that this very level would have reached, with something left for the next.
class LadderGoalFailInfo final : public LadderFailInfo
{
    DESCRIBE(LadderGoalFailInfo, LadderFailInfo, goal)

public:
    bool CanShow() const override;
    void Redraw() override;

private:
    Weak<Text> goal;
};
