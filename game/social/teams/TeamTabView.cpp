#include "game/social/teams/TeamTabView.h"

#include "engine/core/Patience.h"
#include "engine/core/TellFailure.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/Prelude.h"
#include "game/social/teams/TeamChatUI.h"
#include "game/ui/MessageBoxAnim.h"

using namespace Custom;

REGISTER(TeamTabView)

static const ListEntry fillsTheTeamTab(ContentTab::Contents, int(CustomTabType::Team), [] { return "TeamTabView"; });

void TeamTabView::Init()
{
    Teams().OnConnectionChanged.Add(*this, &TeamTabView::OnChangeDBConnection);
    Teams().OnSocketConnectedAction.Add(*this, &TeamTabView::Refresh);
    Teams().OnMyDataValueChanged.Add(*this, [this](const auto&, const auto&)
    {
        const bool wasShown = Current().IsActive(); // a view that appears fills itself
        RedrawUIActivation();
        if (wasShown && Current().IsActive()) Current().Redraw();
    });
}

void TeamTabView::Show(const Weak<Node>& state)
{
    for (const Weak<Node>& each : {lockUI, noConnection, soloGO, groupGO}) each->SetActive(each.Get() == state.Get());
}

/// What is known already shows at once, and changes with the answers.
Task<> TeamTabView::Load()
{
    Q7NLogger::Log("TeamTabView.Refresh");
    unLockText->SetText(Teams().GetUnlockText()); // the language may have changed
    if (!Teams().IsOpen()) co_return Show(lockUI);
    if (std::exchange(isLoading, true)) co_return;
    if (Teams().IsMyDataKnown() && Teams().IsSocketConnected()) RedrawUIActivation();
    loadingUi->SetActive(true);
    const Cancellation::Token inUse = WhileInUse();
    const bool isThere = Teams().IsTeamDBValid() && (Teams().IsSocketConnected() || co_await Teams().ManuallyConnectSocketAsync());
    const auto tell = [](const std::exception& failure) { Q7NLogger::Log("TeamTabView.UpdateMyInfo : {}", failure.what()); };
    const bool isKnown = isThere && (co_await TellFailure(Teams().UpdateMyInfoAsync(), tell) || Teams().IsMyDataKnown());
    isLoading = false;
    inUse.ThrowIfCancelled();
    loadingUi->SetActive(false);
    if (isKnown) RedrawUIActivation();
    else Show(noConnection);
}

void TeamTabView::RedrawUIActivation()
{
    if (!Teams().IsOpen()) return Show(lockUI);
    if (!Teams().Initialized()) return Show(noConnection);
    if (!Teams().IsSocketConnected())
    {
        Show(noConnection);
        return Refresh();
    }
    Show(Teams().HasTeam() ? groupGO : soloGO);
    if (Teams().HasTeam()) return;
    for (size_t i = 0; i < views.size(); ++i)
    {
        const bool isCurrent = i == size_t(currentTabIndex);
        tabs.at(i)->Find("On")->SetActive(isCurrent);
        tabs.at(i)->Find("Off")->SetActive(!isCurrent);
        if (isCurrent) views[i]->Activate();
        else views[i]->Deactivate();
    }
}

void TeamTabView::OnChangeDBConnection(bool isConnected)
{
    Q7NLogger::Log("team db debug TeamSceneHandler::OnChangeDBConnection {}", isConnected);
    if (isConnected) return RedrawUIActivation();
    Show(noConnection);
    const bool isLookedAt = LevelPage::Instance && LevelPage::Instance->CurrentTabType() == CustomTabType::Team;
    if (isLookedAt) MessageBoxAnim::Show("TEAM_DISCONNECTED", 1000, 1);
}

void TeamTabView::OnClickTab(int index)
{
    if (index == int(currentTabIndex)) return Current().Redraw();
    currentTabIndex = TabIndex(index);
    RedrawUIActivation();
}

/// From outside the tab, which may only just begin to connect.
Task<> TeamTabView::AskForLives()
{
    Q7NLogger::Log("TeamTabView.RequestHeart");
    constexpr double longestLoad = 20;
    co_await AtMost(longestLoad, [this] { return !isLoading; }, WhileInUse());
    if (Teams().HasTeam()) co_await chatUI->RequestHeartAsync();
}
