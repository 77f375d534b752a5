#pragma once

#include "game/flow/level_popups/HangingBadge.h"
#include "game/ui/Popup.h"

/// Asks whether the player really leaves the level, and tells what that costs. True when he does.
class PlayExitPopup : public Popup<Nothing, bool>
{
    DESCRIBE(PlayExitPopup, BasePopupHandler, OnClickQuit, OnClickPlayOn)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

    void OnClickQuit(); // the first time, a badge that is at stake warns
    void OnClickPlayOn() { QuitPopup(false); }

private:
    void QuitPopup(bool quitGame);

    PopupBadge badge;
    bool hasWarned = false;
};
