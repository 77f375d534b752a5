#pragma once

#include "engine/core/OrderedList.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// Of the lines that hold, the highest is shown.
enum class FailInfoOrder {
    Star = -1,
    Default,
    Heart,
    UltimateSundae,
    OtherEvents = UltimateSundae, // which have no place of their own here
    SeasonPass,
    SeasonPassAndUltimateSundae,
    ZurIvore,
    VizudAzere,
    ZurIvoreAndVizudAzere,
    Christmas,
    ZurIvoreAndChristmas,
    MarshmallowCup,
    MarshmallowCupAndChristmas,
    DailyEvent,
    DailyEventLast,
    ChallengeLevel,
    VizudAzereMaster,
    Trial
};

/// A line that tells what giving up would cost. It sits on the root of a template that builds on FailLine, and enters that into a list:
///     static const ListEntry heartLine(FailInfo::Lines, FailInfoOrder::Heart, [] { return "HeartFailInfo"; });
class FailInfo : public Component
{
    DESCRIBE(FailInfo, Component)

public:
    using List = OrderedList<std::string(), FailInfoOrder>;
    static inline List Lines; // of the first warning
    static inline List AdditionalLines; // of the second: this very level would have reached a goal

    virtual bool CanShow() const = 0;
    virtual void Redraw() {}
    virtual bool IsLastWord() const { return false; } // then there is no second warning
    bool ActivateIfCan();
};

/// Shows the one line of a list that matters most.
class FailInfoSelector : public Component
{
    DESCRIBE(FailInfoSelector, Component, isAdditional, defaultInfo)

public:
    void Setup(); // switches it on, too
    int ActivateCount() const;
    bool HasLastWord() const;

protected:
    void OnCreated() override;

private:
    bool isAdditional = false;
    Weak<Node> defaultInfo; // shown when no line is
    std::vector<Weak<FailInfo>> failInfos; // from the highest down
};
