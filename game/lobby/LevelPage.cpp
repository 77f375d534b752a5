/*
 * Runs the lobby page from entry to leaving. An entry is spread over several frames: tabs and
 * episode view, side bar, then the queued entry steps, after which touch is given back and
 * isEnterProcessEnd is set. Leaving cancels the token that Lobby shares, and with it what still
 * waits on that token. A redraw in place is a leave followed by an entry on the same page, so both
 * halves must bear being repeated. Redraws after a data sync or a change of theme first wait until
 * nothing holds them.
 */
#include "game/lobby/LevelPage.h"

#include "engine/core/Patience.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/Define.h"
#include "game/data/Extensions.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/SimpleSound.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/SeasonThemeHelper.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/settings/ExitPopup.h"
#include "game/lobby/settings/SettingPopup.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rewards/GainItemAnimatePopup.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;
using Q7NModule::Core::IsScreenLocked, Q7NModule::Core::ScreenLock;
using Q7NModule::Utility::ANRLoggingTimeTracker;
using RegularEventInvoker::Worker;

REGISTER(LevelPage, {"Cheat", "Redraw", "Reload Scene"}, {"Cheat", "Add10000Coins", "Add 10000 Coins"},
         {"Cheat", "ReduceInfinityHeart1Hour", "Reduce InfinityHeart 1 Hour"}, {"Cheat", "UseHeart", "Use Heart"},
         {"Cheat", "ShowSentLog", "Show Sent Log"}, {"Cheat", "ResetDailyEvent", "Reset DailyEvent Shown Popups"},
         {"Cheat", "ShowTimeTrackLog", "Show TimeTrack Log"}, {"Cheat", "ResetPopupOpenRecords", "Reset Popup Open Record"},
         {"Cheat", "TestGetRuntimeMemory", "Test Get Runtime Memory"}, {"Cheat", "PrintAvailableRam", "Test my available ram"},
         {"Cheat", "TestFunc", "Ask the advanced players' question"}, {"Cheat", "TestFunc2", "Open the next daily popup"},
         {"Cheat", "TestFunc3", "Open the next level's popup"})

static const ListEntry lobbyRoute(SwitchSceneManager::Pages, PageType::Level, []
{ return PageRoute{.pageName = "LevelPage", .needsPools = false, .Music = BgmNameHelper::GetMainBgm}; });

void LevelPage::OnCreated()
{
    Instance = this;
    Lobby::Instance = this;
    // Made once with the page, so a redraw in place keeps these parts. A name without a fitting
    // template is reported, and the next one is still made.
    for (const std::string& name : TopBarParts.Answers()) MakeLobbyPart<Component>(name, *topBar);
}

void LevelPage::OnEnabled()
{
    CustomPageHandler::OnEnabled();
    Q7NLogger::Log("Called LevelPage:OnEnable() | Enter Count: {}", EnterCount);
    DataSyncMediator::OnDataSyncCompleted.Add(*this, &LevelPage::OnDataSyncSuccess);
    Worker::OnDayChanged.Add(*this, &LevelPage::OnDayChanged); // not with each entry: the new day itself ends the one that runs
}

void LevelPage::OnDisabled()
{
    CustomPageHandler::OnDisabled();
    Q7NLogger::Log("Called LevelPage:OnDisable()");
    DataSyncMediator::OnDataSyncCompleted.Remove(*this);
    Worker::OnDayChanged.Remove(*this);
    // It may go without being left. No step may go on among what is being destroyed below it.
    if (!Instance || Instance.IfAlive() == this) CancellationTokenSource.Cancel();
}

void LevelPage::OnFocus(bool hasFocus)
{
    if (hasFocus) GainedFocus.Run();
}

static const ListEntry turnsToThePlayButton(GainItemAnimatePopup::FlyToPlayButton, 10, []
{
    if (Lobby::Instance) Lobby::Instance->GoToHome();
});

LevelEpisodeView& LevelPage::EpisodeView() const { return *levelEpisodeView; }
TabHome& LevelPage::Home() const { return *tabHome; }

// ---- entering

void LevelPage::OnWillEnter()
{
    LogHelper::SendVerboseLog("LevelPage:OnWillEnter", true);
    const auto tracker = ANRLoggingTimeTracker::Get("LevelPage.OnWillEnter");
    Q7NLogger::Log("Called LevelPage:OnWillEnter({})", Param() ? "LevelPageParameters" : "");
    ++EnterCount;
    // Must come before OnWillEnterAsync takes its token: after a redraw in place it would
    // otherwise get the one that OnWillLeave has cancelled.
    CancellationTokenSource.Renew();
    LogHelper::SendConnectionLog("Enter_Main");
    SetEnableTouch(false); // a touch would meet a lobby that is only half set up

    // Removing before adding keeps a single handler, even if an entry follows another without a
    // leave between them.
    Worker::DoEveryHour.Remove(*this);
    Worker::DoEveryHour.Add(*this, &LevelPage::DoEveryHour);
    SeasonThemeHelper::OnThemeChanged.Remove(*this);
    // While entry steps are running the redraw waits for their end; later it waits only for what
    // holds it.
    SeasonThemeHelper::OnThemeChanged.Add(*this, [this] { (isEnterProcessEnd ? RedrawWhenFree() : RedrawAfterProcessing()).Start(); });
    SideBarController::Initialize();
}

/// A cloud save may come from a version with more levels.
static void KeepProgressOnTheMap()
{
    // With 500 levels cleared and a MaxLevel of 480, progress is set back to 480. A player at 480
    // or below is left as he is.
    const int cleared = PlayerInfo::HighestClearedLevelIndex(), last = LevelEpisodeData::ThemeInfo().MaxLevel;
    if (cleared <= last) return;
    LogHelper::SendCustomLog("set_max_level_force", {cleared, last});
    PlayerInfo::SetHighestClear(last, true);
}

// Each wait that gets the token is also a place where a cancelled entry stops, so a lobby that is
// left is not set up any further.
Task<> LevelPage::OnWillEnterAsync()
{
    const Cancellation::Token token = WhileEntered();
    // Holds back the hourly question and the redraws that wait for the entry, until
    // TaskQueueOnDidEnterPage sets it again.
    isEnterProcessEnd = false;
    co_await Frame.Next(token);
    // Stands before BeforeSetup, so that the features already read the corrected progress. Guard
    // keeps a failure here from ending the entry.
    Guard(KeepProgressOnTheMap);
    {
        const auto tracker = ANRLoggingTimeTracker::Get("BundleHelper.OnBeforeEnterLevelPage");
        BeforeSetup.Run();
    }
    co_await Frame.Next(token);
    co_await SetupUIAsync(token);
    co_await Frame.Next(token);
    AfterSetup.Run();
    co_await Frame.Next(token);
    {
        const auto tracker = ANRLoggingTimeTracker::Get("LevelPage.OnWillEnterAsync.PushHelper.RegisterOnLoadPush()");
        BeforeSideBar.Run();
    }
    co_await Frame.Next(token);
    {
        const auto tracker = ANRLoggingTimeTracker::Get("LevelPage.SideBarController.RedrawAllAsync");
        // Has a time limit, so that a slow side bar cannot keep the entry from finishing.
        co_await Extensions::SetMaxTime(SideBarController::RedrawAllAsync(), 5000);
    }
    // The side bar gets no token, so a leave during its redraw is noticed only here, before any
    // steps are queued.
    token.ThrowIfCancelled();

    Guard([&]
    {
        // The first entry of the program has no parameter and an EnterCount of 1, so it gets the
        // first-enter tasks. A redraw in place right after it raises the count to 2 and gets only
        // the redraw tasks.
        if (Param()) LevelPageEnterTask::SetEnterTasksFromPlayScene(*Param(), levelEpisodeView, tabHome);
        else if (EnterCount < 2) LevelPageEnterTask::SetFirstEnterTasks(levelEpisodeView, tabHome);
        else LevelPageEnterTask::SetJustRedrawTasks(levelEpisodeView, tabHome);
    });
    // Not awaited: this task ends a frame later, while the steps go on under the token.
    TaskQueueOnDidEnterPage(token).Start();
    co_await Frame.Next();
}

Task<> LevelPage::SetupUIAsync(Cancellation::Token token)
{
    Q7NLogger::Log("Called LevelPage:InitUI()");
    Guard([&]
    {
        // The swiper outlives an entry, so a redraw in place finds it initialized and only
        // refreshes it.
        if (tabSwiper->IsInit()) tabSwiper->Refresh();
        else tabSwiper->Initialize(CustomTabType::Home);
    });
    co_await Frame.Next(token);

    const LevelPageParameters played = Param().value_or(LevelPageParameters());
    // Back from map level 57 with 57 as the highest cleared, this is true; with 80 cleared it is
    // false. The test for at least 1 keeps 0 from matching 0 when nothing has been cleared.
    const bool isHighestClear = played.previousLevelIndex >= 1 && played.previousLevelIndex == PlayerInfo::HighestClearedLevelIndex() &&
                                LevelKind::Of(played.lastPlayMode).isOfTheMap;
    const auto tracker = ANRLoggingTimeTracker::Get("levelEpisodeView.Initialize");
    levelEpisodeView->Initialize(isHighestClear);
}

/// An entry that is cut short leaves the curtain to the one after it.
Task<> LevelPage::TaskQueueOnDidEnterPage(Cancellation::Token token)
{
    Q7NLogger::Log("Called LevelPage:TaskQueueOnEnterPage()");
    co_await Frame.Next(token);
    co_await LevelPageEnterTask::ProcessAllTasks(token);
    Guard(GainAnimateHelper::ClearAllCachedRewardInfos);
    DataSyncMediator::UpdateData(true);
    // After a cancel the next entry may already be under way. Lifting the curtain or setting
    // isEnterProcessEnd now would open its half-finished lobby to the player.
    if (token.IsCancelled() || !IsAlive())
    {
        Q7NLogger::Log("Called LevelPage.TaskQueueOnEnterPage :: Canceled");
        co_return;
    }
    // Whoever listens here still finds IsEnterProcessEnd() false and the curtain in place.
    AfterEntrySteps.Run();
    SetEnableTouch(true);
    isEnterProcessEnd = true;
}

void LevelPage::DoEveryHour()
{
    // An hour that begins during the entry steps is passed over and not made up for later.
    if (isEnterProcessEnd && !isDoneWithHours) isDoneWithHours = NewHour.FirstAnswer();
}

// ---- leaving

void LevelPage::OnWillLeave()
{
    LogHelper::SendVerboseLog("LevelPage:OnWillLeave", true);
    Q7NLogger::Log("Called LevelPage:OnWillLeave()");
    SeasonThemeHelper::OnThemeChanged.Remove(*this);
    CancellationTokenSource.Cancel(); // before the popups close: a step that waits for one must not go on
    // Leaving does not wait for the popups to close, which is why RedrawScene waits for them
    // itself before it enters again.
    CloseAllPopup().Start();
    Leaving.Run();
    Worker::DoEveryHour.Remove(*this);
    SimpleSound::StopBGM(1);
}

// The limit means that a popup which stays open can delay a redraw but not block it.
static auto WaitBrieflyForNoPopup() { return AtMost(0.5, PopupUtility::IsNoPopup); }

Task<> LevelPage::CloseAllPopup()
{
    if (PopupUtility::IsNoPopup()) co_return;
    // Held until this task ends. MayRedraw sees the lock, so other redraws wait meanwhile.
    const ScreenLock lock("Reloading...");
    PopupUtility::CloseAll();
    co_await WaitBrieflyForNoPopup();
}

// ---- in place

Task<> LevelPage::RedrawScene()
{
    using Q7NModule::Thimbrel::PageManager;
    // WhileEntered() would not do here: OnWillLeave below cancels that token, and this task would
    // stop halfway, with the lobby left and not entered again.
    const Cancellation::Token inUse = WhileInUse();
    if (PageManager::IsChanging()) co_await Frame.Until([] { return !PageManager::IsChanging(); }, inUse); // or its entry would fail
    OnWillLeave();
    co_await WaitBrieflyForNoPopup();
    inUse.ThrowIfCancelled();
    // The interface's OnWillEnter takes the page's parameter. An empty one makes the entry choose
    // its tasks by EnterCount, so the steps after the last level are not repeated.
    IHandler& page = *this;
    page.OnWillEnter({});
    co_await OnWillEnterAsync().OrThrow();
    page.OnDidEnter({});
}

static bool MayRedraw()
{
    return !PopupUtility::IsOpening<IHoldsLobbyRedraw>() && !Q7NModule::Thimbrel::PopupManager::IsChanging() && !IsScreenLocked();
}

/// One such popup follows another: in the frame in which that has closed it begins to load, under a lock.
static Task<> WaitWhileRedrawIsHeld()
{
    do {
        co_await Frame.Until(MayRedraw);
        co_await Frame.Next();
    } while (!MayRedraw());
}

/// A new day closes what is open. But a purchase, a request or a gift that is under way comes to its end, with the thanks for it, and so
/// does the question which save is to be kept.
Task<> LevelPage::RedrawWhenFree()
{
    // Taken before the wait. If the lobby is left or drawn anew in the meantime, this redraw is
    // dropped, as the newer entry has already drawn things as they now stand.
    const Cancellation::Token entered = WhileEntered();
    if (!MayRedraw()) co_await WaitWhileRedrawIsHeld();
    if (!entered.IsCancelled() && IsAlive()) co_await RedrawScene();
}

Task<> LevelPage::OnAfterDataSyncInternal()
{
    Q7NLogger::Log("Called LevelPage:OnAfterDataSyncInternal()");
    if (!isEnterProcessEnd)
    {
        co_await PopupUtility::WaitForPopupsToCloseAsync();
        co_await Frame.Next();
        // The player is already on his way to another page, so there is no lobby to redraw.
        if (SwitchSceneManager::OnLoading) co_return;
        co_await Frame.Until([this] { return isEnterProcessEnd || !IsAlive(); }); // or a gift that comes once after an update is lost
    }
    co_await WaitWhileRedrawIsHeld();
    // Unlike RedrawWhenFree, this does not give up because another entry began during the wait;
    // only a page that is gone stops it.
    if (IsAlive()) co_await RedrawScene();
    else Q7NLogger::Log("LevelPage.OnAfterDataSyncInternal :: It's not in LevelPage");
}

/// What the entry has still to show would be dropped: on a slow line, the day's gift.
Task<> LevelPage::RedrawAfterProcessing()
{
    // Bound to the page and not to the entry, so a redraw in between does not end the wait.
    // RedrawWhenFree then takes the token of whichever entry is running.
    co_await Frame.Until([this] { return isEnterProcessEnd; }, WhileInUse());
    co_await Frame.Delay(0.2, WhileInUse()); // whoever has tapped "Play" in the last popup is about to be asked for his boosters
    co_await PopupUtility::WaitForPopupsToCloseAsync();
    co_await RedrawWhenFree();
}

// ---- the tabs

Q7NModule::TabType LevelPage::CurrentTabType() const
{
    // Until the swiper has a current tab the answer is Home, so GoToTab(Home) does nothing at that
    // time.
    return tabSwiper && tabSwiper->CurrentTab() ? tabSwiper->CurrentTab()->GetTabType() : CustomTabType::Home;
}

void LevelPage::GoToTab(Q7NModule::TabType type)
{
    if (CurrentTabType() != type) tabSwiper->GoToTab(type).Start();
}

void LevelPage::OnClickSetting()
{
    if (PopupUtility::CurrentPopup()) return;
    PopupUtility::Show<SettingPopup>();
}

void LevelPage::OnEscape()
{
    // The question whether to quit comes only over a bare lobby, not on top of a popup or during a
    // lock.
    if (!PopupUtility::IsNoPopup() || IsScreenLocked()) return;
    PopupUtility::Show<ExitPopup>({}, [](bool quitGame)
    {
        if (quitGame) ApplicationQuitHelper::QuitApplication();
    });
}

Task<> LevelPage::RequestHeart()
{
    // The change of tab is awaited, so that the request is made from the team tab once it has been
    // reached. If that tab is missing or of another type, this is reported and nothing is
    // requested.
    co_await tabSwiper->GoToTab(CustomTabType::Team);
    const Ptr<Q7NModule::TabInfo> info = tabSwiper->GetTabInfo(CustomTabType::Team);
    TabTeam* const teamTab = info ? dynamic_cast<TabTeam*>(info->tab.IfAlive()) : nullptr;
    if (Assertion::Check(teamTab != nullptr, "(RequestHeart) teamTab is null!")) teamTab->RequestHeart();
}

void LevelPage::GoToEventPage() { SwitchSceneManager::SwitchPage(PageType::Match3DLevel); }

// ---- starting a level

void LevelPage::GoToLevel(int index, bool solver)
{
    Q7NLogger::Log("Called LevelPage:GoToLevel({},{})", index, solver);
    Ref<PlayPageParam> level;
    {
        // The inner scope ends the time tracking before the level is started, so only the making
        // of the parameter is measured.
        const auto tracker = ANRLoggingTimeTracker::Get("LevelPage.CreateParam");
        level = PlayPageParam::OfLevel(index);
    }
    if (level) level->isSolver = solver;
    LevelRoad::Start(level);
}

void LevelPage::GoToLevelEditor()
{
    if (Define::IsTesting()) SwitchSceneManager::SwitchPage(PageType::Edit);
}
