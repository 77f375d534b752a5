#pragma once

#include "engine/text/Text.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/social/teams/TeamUIBase.h"

class TeamChatUI;

/// The lobby's tab of the teams: locked, without a connection, for a player without a team, or his team's chat.
class TeamTabView : public Engine::Component, public ITabContent
{
    DESCRIBE(TeamTabView, Engine::Component, loadingUi, noConnection, lockUI, unLockText, soloGO, groupGO, tabs, views, chatUI, OnClickTab,
             Refresh)

public:
    enum class TabIndex { Join, Search, Create };

    void Init() override;
    void Refresh() override { Load().Start(); }
    void RequestHeart() override { AskForLives().Start(); }
    void OnClickTab(int index);

private:
    Engine::Task<> Load();
    Engine::Task<> AskForLives();
    void RedrawUIActivation();
    void OnChangeDBConnection(bool isConnected);
    void Show(const Engine::Weak<Engine::Node>& state);
    TeamUIBase& Current() const { return *views.at(size_t(currentTabIndex)); }

    Engine::Weak<Engine::Node> loadingUi, noConnection, lockUI, soloGO, groupGO;
    Engine::Weak<Engine::Text> unLockText;
    std::vector<Engine::Weak<Engine::Node>> tabs; // their buttons, each with an On and an Off
    std::vector<Engine::Weak<TeamUIBase>> views;
    Engine::Weak<TeamChatUI> chatUI;
    TabIndex currentTabIndex = TabIndex::Search;
    bool isLoading = false;
};
