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
    Engine::Weak<TeamInfoHolder> teamInfoHolder;
};

/// A box with an arrow, for a few words. It can be made as wide as they need.
class MessageBox : public Engine::Component
{
    DESCRIBE(MessageBox, Engine::Component, SetBoxWidth)

public:
    void SetBoxWidth(float width) { GetNode().SetSize({width, GetNode().Size().y}); }
};

/// The lobby's tab of the teams: locked, without a connection, for a player without a team, or his team's chat.
class TeamTabView : public Engine::Component, public ITabContent
{
    DESCRIBE(TeamTabView, Engine::Component, loadingUi, noConnection, lockUI, unLockText, unLockUI, soloGO, groupGO, tabs, views, chatUI,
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
    Engine::Task<> TryConnectSocket();
    Engine::Task<> UpdateMyInfo();
    Engine::Task<> AskForLives();
    void RedrawUIActivation();
    void OnChangeDBConnection(bool isConnected);
    void Show(const Engine::Weak<Engine::Node>& state); // locked, open, or without a connection
    void SwitchViews();
    TeamUIBase& Current() const { return *views.at(size_t(currentTabIndex)); }

    Engine::Weak<Engine::Node> loadingUi, noConnection, lockUI, unLockUI, soloGO, groupGO;
    Engine::Weak<Engine::Text> unLockText;
    std::vector<Engine::Weak<Engine::Node>> tabs; // their buttons, each with an On and an Off
    std::vector<Engine::Weak<TeamUIBase>> views;
    Engine::Weak<TeamChatUI> chatUI;
    TabIndex currentTabIndex = TabIndex::Search;
};
