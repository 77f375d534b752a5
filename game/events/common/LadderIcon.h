#pragma once

#include "game/events/common/EventViews.h"
#include "game/events/common/LadderGauge.h"

/// An event's icon at the edge of the lobby, which fills with what levels have earned.
class LadderIcon final : public EventIcon
{
    DESCRIBE(LadderIcon, EventIcon, gauge, timer)

public:
    Task<> RedrawAsync() override;

    /// All that are on the screen, one after another.
    static Task<> FillAll();

private:
    Weak<LadderGauge> gauge;
    Weak<Node> timer;
};
