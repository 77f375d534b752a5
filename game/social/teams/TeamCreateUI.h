#pragma once

#include "game/lobby/teams/TeamEditHolder.h"
#include "game/social/teams/TeamUIBase.h"
#include "game/ui/Popup.h"

/// Founds a team, for coins: the template "TeamCreateForm", in the tab and in a popup.
class TeamCreateUI : public TeamUIBase
{
    DESCRIBE(TeamCreateUI, TeamUIBase, teamEditHolder, createButtonTM, isInPopup, OnClickCreate)

public:
    Event<const Q7NPlatform::Band::Team&> Founded;

    Task<> OnClickCreate();
    void Redraw() override;

protected:
    void OnCreated() override;
    void OnEnabled() override { Redraw(); }

private:
    Weak<TeamEditHolder> teamEditHolder;
    Weak<Text> createButtonTM;
    bool isInPopup = false; // there the words are looked at before he is asked for his name, and more strictly
};

/// Answers with the new team.
class TeamCreatePopup : public Popup<Nothing, std::optional<Q7NPlatform::Band::Team>>
{
    DESCRIBE(TeamCreatePopup, BasePopupHandler, form)

public:
    void OnWillEnter() override
    {
        form->Founded.Add(*this, [this](const auto& team) { Close(team); });
    }
    std::vector<Sample> Samples() const override;

private:
    Weak<TeamCreateUI> form;
};
