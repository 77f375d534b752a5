#pragma once

#include "game/ui/Popup.h"

/// Asks whether the player really leaves the level, and tells what that costs. True when he does.
class PlayExitPopup : public Popup<Nothing, bool>
{
    DESCRIBE(PlayExitPopup, BasePopupHandler, failInfoRoot, notLoseRoot, dailyEventRoot, OnClickQuit, OnClickPlayOn)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

    void OnClickQuit() { QuitPopup(true); }
    void OnClickPlayOn() { QuitPopup(false); }

private:
    void QuitPopup(bool quitGame);

    Engine::Weak<Engine::Node> failInfoRoot, notLoseRoot, dailyEventRoot;
};
