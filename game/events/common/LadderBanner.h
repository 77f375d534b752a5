#pragma once

#include "game/events/common/LadderGauge.h"
#include "game/lobby/banners/TopBannerController.h"

/// A ladder event's banner at the top of the lobby. Coming back from a level, the player sees there what it has earned.
class LadderBanner : public TopBannerBase
{
    DESCRIBE(LadderBanner, TopBannerBase, event, gauge, open, locked, OnClick)

public:
    void Initialize() override;
    Task<> InitializeAsync() override;
    void OnClick();

private:
    std::string event;
    Weak<LadderGauge> gauge;
    Weak<Node> open, locked; // its two faces
};
