#pragma once

#include "engine/text/Text.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/social/teams/TeamUIBase.h"

class TeamChatUI;
class TeamInfoHolder;

/// The player's own team, whenever it comes into sight.
class MyTeamUI : public TeamUIBase
{
    DESCRIBE(MyTeamUI, TeamUIBase, teamInfoHolder)

protected:
    void OnEnabled() override;

private:
    Weak<TeamInfoHolder> teamInfoHolder;
};

/// A box with an arrow, for a few words. It can be made as wide as they need.
class MessageBox : public Component
{
    DESCRIBE(MessageBox, Component, SetBoxWidth)

public:
    void SetBoxWidth(float width) { GetNode().SetSize({width, GetNode().Size().y}); }
};

/// The lobby's tab of the teams: locked, without a connection, for a player without a team, or his team's chat.
class TeamTabView : public Component, public ITabContent
{
    DESCRIBE(TeamTabView, Component, loadingUi, noConnection, lockUI, unLockText, unLockUI, soloGO, groupGO, tabs, views, chatUI,
             OnClickTab, Refresh)

public:
    enum class TabIndex { Join, Search, Create };

    void Refresh() override;
    void RequestHeart() override { AskForLives().Start(); }
    void OnClickTab(int index);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnQuit() override;

private:
    Task<> TryConnectSocket();
    Task<> UpdateMyInfo();
    Task<> AskForLives();
    void RedrawUIActivation();
    void OnChangeDBConnection(bool isConnected);
    void Show(const Weak<Node>& state); // locked, open, or without a connection
    void SwitchViews();
    TeamUIBase& Current() const { return *views.at(size_t(currentTabIndex)); }

    Weak<Node> loadingUi, noConnection, lockUI, unLockUI, soloGO, groupGO;
    Weak<Text> unLockText;
    std::vector<Weak<Node>> tabs; // their buttons, each with an On and an Off
    std::vector<Weak<TeamUIBase>> views;
    Weak<TeamChatUI> chatUI;
    TabIndex currentTabIndex = TabIndex::Search;
};
