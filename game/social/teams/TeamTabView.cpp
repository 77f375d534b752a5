#include "game/social/teams/TeamTabView.h"

#include "engine/core/Patience.h"
#include "engine/core/TellFailure.h"
#include "game/lobby/teams/TeamInfoHolder.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/Prelude.h"
#include "game/social/teams/TeamChatUI.h"
#include "game/ui/MessageBoxAnim.h"

using namespace Custom;

REGISTER(TeamTabView)
REGISTER(MyTeamUI)
REGISTER(MessageBox)

static const ListEntry fillsTheTeamTab(ContentTab::Contents, int(CustomTabType::Team), [] { return "TeamTabView"; });

void MyTeamUI::OnEnabled() { teamInfoHolder->Setup(Teams().TeamData()); }

/// What has been learnt meanwhile shows at once, even if the next answer fails.
void TeamTabView::OnEnabled()
{
    if (Teams().IsMyDataKnown()) SwitchViews();
    Teams().OnConnectionChanged.Add(*this, &TeamTabView::OnChangeDBConnection);
    Teams().OnMyDataValueChanged.Add(*this, [this](const auto&, const auto&) { RedrawUIActivation(); });
    Teams().OnSocketConnectedAction.Add(*this, [this]
    {
        if (!loadingUi->IsActiveSelf()) Refresh(); // the line has come back by itself
    });
}

void TeamTabView::OnDisabled()
{
    Teams().OnConnectionChanged.Remove(*this);
    Teams().OnMyDataValueChanged.Remove(*this);
    Teams().OnSocketConnectedAction.Remove(*this);
}

void TeamTabView::OnQuit()
{
    Q7NLogger::Log("TeamTabView.OnApplicationQuit");
    Teams().Clear();
}

void TeamTabView::Refresh()
{
    Q7NLogger::Log("TeamTabView.Refresh");
    loadingUi->SetActive(false);
    unLockText->SetText(Teams().GetUnlockText()); // the language may have changed
    for (TeamInfoHolder* panel : GetNode().GetAllBelow<TeamInfoHolder>(true)) panel->Setup(Teams().TeamData());
    if (!Teams().IsOpen()) return Show(lockUI);
    if (!Teams().IsTeamDBValid()) return Show(noConnection);
    Show(unLockUI);
    if (!Teams().IsSocketConnected()) return TryConnectSocket().Start();
    if (chatUI->IsActive()) chatUI->UpdateChat();
    UpdateMyInfo().Start();
}

void TeamTabView::RedrawUIActivation()
{
    if (!Teams().IsOpen()) return Show(lockUI);
    if (!Teams().Initialized()) return Show(noConnection);
    if (!Teams().IsSocketConnected())
    {
        Show(noConnection);
        return TryConnectSocket().Start();
    }
    const bool wasShown = Current().IsActive();
    Show(unLockUI);
    SwitchViews();
    if (wasShown && Current().IsActive()) Current().Redraw(); // one that appears fills itself
}

void TeamTabView::Show(const Weak<Node>& state)
{
    for (const Weak<Node>& each : {lockUI, unLockUI, noConnection}) each->SetActive(each.IfAlive() == state.IfAlive());
}

/// The form in which a team was founded stays: who leaves that team again would find nothing there.
void TeamTabView::SwitchViews()
{
    soloGO->SetActive(!Teams().HasTeam());
    groupGO->SetActive(Teams().HasTeam());
    for (size_t i = 0; i < views.size(); ++i)
    {
        const bool isCurrent = i == size_t(currentTabIndex);
        tabs.at(i)->Find("On")->SetActive(isCurrent);
        tabs.at(i)->Find("Off")->SetActive(!isCurrent);
        if (isCurrent) views[i]->Activate();
        else views[i]->Deactivate();
    }
}

Task<> TeamTabView::TryConnectSocket()
{
    const Cancellation::Token inUse = WhileInUse();
    loadingUi->SetActive(true);
    const bool isThere = co_await Teams().ManuallyConnectSocketAsync();
    inUse.ThrowIfCancelled();
    loadingUi->SetActive(false);
    if (isThere) Refresh();
    else Show(noConnection);
}

/// Whoever hears of the new data shows it. Without any, a member must not pass for somebody who has no team.
Task<> TeamTabView::UpdateMyInfo()
{
    const Cancellation::Token inUse = WhileInUse();
    loadingUi->SetActive(true);
    const auto tell = [](const std::exception& failure) { Q7NLogger::Log("TeamTabView.UpdateMyInfo : {}", failure.what()); };
    const bool isKnown = co_await TellFailure(Teams().UpdateMyInfoAsync(), tell) || Teams().IsMyDataKnown();
    inUse.ThrowIfCancelled();
    loadingUi->SetActive(false);
    if (!isKnown) Show(noConnection);
}

void TeamTabView::OnChangeDBConnection(bool isConnected)
{
    Q7NLogger::Log("team db debug TeamSceneHandler::OnChangeDBConnection {}", isConnected);
    if (isConnected) return RedrawUIActivation();
    MessageBoxAnim::Show("TEAM_DISCONNECTED", 1000, 1);
    Show(noConnection);
}

void TeamTabView::OnClickTab(int index)
{
    if (Teams().MayHaveNews()) Teams().UpdateMyInfoAsync().Start(); // the lists say where he still waits
    if (index == int(currentTabIndex)) return Current().Redraw();
    currentTabIndex = TabIndex(index);
    SwitchViews();
}

/// From outside the tab, which may only just begin to connect.
Task<> TeamTabView::AskForLives()
{
    Q7NLogger::Log("TeamTabView.RequestHeart");
    constexpr double longestLoad = 20;
    co_await AtMost(longestLoad, [this] { return !loadingUi->IsActiveSelf(); }, WhileInUse());
    if (Teams().HasTeam()) co_await chatUI->RequestHeartAsync();
}
