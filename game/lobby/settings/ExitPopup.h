#pragma once

#include "game/ui/Popup.h"

/// Asks whether the player wants to leave the game. True when he does.
class ExitPopup : public Popup<Nothing, bool>
{
    DESCRIBE(ExitPopup, BasePopupHandler, OnClickQuitPopup, OnClickQuitGame)

public:
    bool HandleClickOutside() const override { return true; }
    void OnClickQuitPopup() { Answer(false); }
    void OnClickQuitGame() { Answer(true); }

private:
    void Answer(bool quitGame);
};

struct ApplicationQuitHelper
{
    /// On Android the game only goes to the background, and comes back as it was. Elsewhere it ends.
    static void QuitApplication();
};
