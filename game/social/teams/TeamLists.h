#pragma once

#include "engine/interface/InputField.h"
#include "engine/text/Text.h"
#include "game/social/teams/TeamUIBase.h"
#include "platform/band/Records.h"
#include "ui_framework/pools/Recycler.h"
#include "ui_framework/widgets/TableView.h"

/// A team in a list, and whether the player has asked to join it: the template "Band_TeamListItem".
class TeamListItem : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(TeamListItem, Q7NModule::VQPool::Recycler, memberCount, teamName, teamWords, teamBadge, closed, pendingBtnRoot, viewBtnRoot,
             OnClickJoin)

public:
    static constexpr Vector2 Size{672, 136};

    void SetData(const Q7NPlatform::Band::Team& team, std::function<void(const std::string& teamId)> whenTapped);
    void OnClickJoin() { tapped(teamId); }

private:
    Weak<Text> memberCount, teamName, teamWords;
    Weak<Image> teamBadge;
    Weak<Node> closed, pendingBtnRoot, viewBtnRoot;
    std::string teamId;
    std::function<void(const std::string&)> tapped;
};

/// The teams that are recommended to a player without one.
class TeamListUI : public TeamUIBase
{
    DESCRIBE(TeamListUI, TeamUIBase, tableView, loading)

public:
    static constexpr int MostTeams = 100;

    void Redraw() override { LoadRecommended().Start(); }

protected:
    using Found = Q7NPlatform::Band::DBResult<std::vector<Q7NPlatform::Band::Team>>;

    void OnCreated() override;
    void OnEnabled() override { LoadRecommended().Start(); }
    void OnDisabled() override;

    Task<> LoadRecommended();
    /// Of several questions the newest counts, whichever answer comes first. This is cancelled with the next one.
    Cancellation::Token BeginQuestion();
    virtual void Show(const Found& found, const char* whenNone);
    virtual const char* Zone() const { return "ByTeams"; }
    virtual bool OpensPendingTeams() const { return false; } // else it only says that the team has not answered
    bool IsEmpty() const { return teams.empty(); }
    void RedrawRows() { tableView->RefreshAll(); } // where he has asked to join, and was refused

private:
    Task<> OnClickTeamButton(std::string teamId);

    Weak<Q7NModule::UI::Extensions::TableView> tableView;
    Weak<Node> loading;
    std::vector<Q7NPlatform::Band::Team> teams;
    Cancellation questions;
};

/// The same, until the player looks for a name. What he has found stays until he goes to another view. It says when there is none.
class TeamSearchUI : public TeamListUI
{
    DESCRIBE(TeamSearchUI, TeamListUI, searchText, suggestion, suggestionText, OnClickSearch, OnClickCreateTeam)

public:
    void Redraw() override
    {
        if (IsEmpty()) TeamListUI::Redraw();
        else RedrawRows();
    }
    Task<> OnClickSearch();
    void OnClickCreateTeam();

protected:
    void Show(const Found& found, const char* whenNone) override;
    const char* Zone() const override { return "BySearch"; }
    bool OpensPendingTeams() const override { return true; }

private:
    Weak<InputField> searchText;
    Weak<Node> suggestion;
    Weak<Text> suggestionText;
};
