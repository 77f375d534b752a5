#pragma once

#include "game/events/common/EventViews.h"
#include "game/events/common/LadderGauge.h"

/// An event's icon at the edge of the lobby, which fills with what levels have earned.
class LadderIcon final : public EventIcon
{
    DESCRIBE(LadderIcon, EventIcon, gauge, timer)

public:
    Engine::Task<> RedrawAsync() override;

    /// All that are on the screen, one after another.
    static Engine::Task<> FillAll();

private:
    Engine::Weak<LadderGauge> gauge;
    Engine::Weak<Engine::Node> timer;
};
