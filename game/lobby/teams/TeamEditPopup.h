#pragma once

#include "game/lobby/teams/TeamEditHolder.h"
#include "game/ui/Popup.h"

/// Changes the player's own team, but for its name. True when something was saved.
class TeamEditPopup : public Popup<Nothing, bool>
{
    DESCRIBE(TeamEditPopup, BasePopupHandler, teamEditHolder, OnClickSave)

public:
    void OnWillEnter() override;
    Task<> OnClickSave();

private:
    Weak<TeamEditHolder> teamEditHolder;
};
