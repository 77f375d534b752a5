/*
 * Ties the cup to the lobby: it registers entry steps, the choice of the next level and a cheat
 * panel, and holds the tasks that open and close a cup. Entering the lobby leads to ShowPopup,
 * which either finishes the old cup or starts a new one. Both tasks wait on popups, during which
 * the player may leave or the cloud may change the cup. So they check the lobby's token, and then
 * the cup's own state, before they change anything.
 */
#include "engine/core/Clock.h"
#include "engine/core/Words.h"
#include "foundation/utility/TimeTracker.h"
#include "game/app/ConstantText.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/events/marshmallow_cup/CupPopups.h"
#include "game/events/marshmallow_cup/CupViews.h"
#include "game/events/marshmallow_cup/MarshmallowCup.h"
#include "game/flow/level_popups/widgets/TitleHolder.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/ui/animations/UIHideController.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/makers/FennixManager.h"

using Q7NModule::Core::ScreenMultiLock;

// ---- what it enters

static const EntryStep opensAndClosesTheCup("MarshmallowCup",
                                            {.First = EntryPhase::Invitations + 150, .FromLevel = EntryPhase::Invitations + 150},
                                            [] { return Cup().ShowPopup(); });
// In place, only an ended cup is dealt with. A new one is not offered here, unlike in the step
// above.
static const EntryStep closesTheCup("MarshmallowCup", {.InPlace = EntryPhase::Events + 120}, []() -> Task<>
{
    if (Cup().NeedFinish()) co_await Cup().ShowPopup();
});
// The name is given only while a finished cup waits to be closed; nullptr means that there is
// nothing to announce.
static const ListEntry crownsTheChampion(Invitations::Alone, Invitations::Cause::Result,
                                         [] { return Cup().NeedFinish() ? "MarshmallowCup" : nullptr; });

static void ShowReadyPopup()
{
    const int stage = Cup().NextLevelID();
    if (stage < 1) throw std::runtime_error("the cup has no level to play");
    NextToPlay::Ask(Custom::LevelPlayMode::MarshmallowCup, stage).Start();
}

static const ListEntry isPlayedNext(NextToPlay::Choices, 40, []() -> std::optional<NextToPlay>
{
    if (!Cup().NowPlaying()) return std::nullopt;
    // The label counts from one: with 4 levels cleared it is the title of level 5. An ended cup
    // has no next level to name.
    return NextToPlay{.theme = DynamicThemeHelper::Theme::MarshmallowCup,
                      .label = Cup().NeedFinish() ? Localized("Finished") : TitleHolder::TitleOf(Cup().ClearedCount() + 1),
                      .open = ShowReadyPopup,
                      .place = Localized("CUP_TITLE")};
});
static const ListEntry hasItsArena(NextToPlay::Backdrops, 0, [] { return Cup().NowPlaying() ? "MarshmallowCupBG" : nullptr; });

static const ListEntry waitsBehindTheLastLevel(NextToPlay::CanStartAfterLastLevel, 10, [] { return Cup().CanStart(); });
static const ListEntry goesOnBehindTheLastLevel(NextToPlay::AfterLastLevel, 10, []() -> std::function<void()>
{
    // An empty function stands for no way on, so an ended cup does not lead into another level.
    if (!Cup().HasQualification() || Cup().NeedFinish()) return {};
    return ShowReadyPopup;
});

static const ListEntry cheats(CheatElements::All, CheatGroup::MarshmallowCup, []
{
    // Turns a setter of the cup into a callback for a panel row. The member pointer is captured by
    // value, because the callback outlives this call.
    const auto shownNumber = [](void (MarshmallowCup::*change)(int))
    {
        return [change](int number)
        {
            (Cup().*change)(number);
            CheatElements::ShowInLobby();
        };
    };
    const auto changeTier = [setTier = shownNumber(&MarshmallowCup::SetTier)](const std::string& typed)
    {
        int tier = 0; // without a number, to the first
        FromText(tier, Trim(typed));
        setTier(tier);
    };
    const auto thenEnterLobby = [](void (MarshmallowCup::*change)()) // which offers the next cup
    {
        return [change]
        {
            (Cup().*change)();
            Q7NModule::Fennix::FennixManager::CloseFennix();
            SwitchSceneManager::SwitchPage<LevelPage>(LevelPageParameters());
        };
    };
    // Hides the rows that change trophies or tiers while there is no cup. The last row has no such
    // condition, so it can be used at any time.
    const auto isInCup = [] { return Cup().HasQualification(); };
    return std::vector{PanelRow::Info(
                           []
    {
        const RewardLadder& prizes = Cup().Ladder();
        // The count runs over the whole cup, so what earlier tiers took is subtracted. If
        // GoalBefore(1) is 10, a player in tier 1 with 14 trophies is shown 4 towards that tier's
        // goal.
        const int tier = prizes.StepAt(Cup().EarnedCount()), earned = Cup().EarnedCount() - prizes.GoalBefore(tier);
        // Beyond the last step there is no goal to read, so 0 is shown and the index stays in
        // range.
        return fmt::format("Current Tier: {}\nCurrent Mission: {}/{}\n", tier, earned,
                           tier < int(prizes.steps.size()) ? prizes.steps[size_t(tier)].goal : 0);
    }),
                       PanelRow::Number("Get trophies", shownNumber(&MarshmallowCup::AddTrophyByCheat)).While(isInCup),
                       PanelRow::Entry("Change tier", changeTier).While(isInCup),
                       PanelRow::Buttons({{"Next prize", CheatElements::ThenShow(
                                                             []
    {
        const RewardLadder& prizes = Cup().Ladder();
        const int earned = Cup().EarnedCount();
        // Adds just what is missing up to the end of the present step: with 14 trophies and
        // GoalBefore of the next step at 30, it adds 16.
        Cup().AddTrophyByCheat(prizes.GoalBefore(prizes.StepAt(earned) + 1) - earned);
    })},
                                          {"Forget trophies", CheatElements::ThenShow([] { Cup().ClearTrophyCount(); })},
                                          {"Last tier", CheatElements::ThenShow([] { Cup().SetTier(int(Cup().Ladder().steps.size())); })}})
                           .While(isInCup),
                       PanelRow::Buttons({{"Complete event", thenEnterLobby(&MarshmallowCup::FinishEvent)},
                                          {"Clear user data", thenEnterLobby(&MarshmallowCup::ClearUserData)}})};
});

// ---- a cup begins

Task<> MarshmallowCup::ShowPopup()
{
    // An ended cup goes first, and one call does only one of the two. A new cup has to wait for a
    // later call.
    if (NeedFinish()) co_await FinishEventAsync();
    else if (CanStart()) co_await StartEventAsync();
}

/// The rest of the lobby is out of the way as long as it lives.
struct HiddenUI
{
    HiddenUI() { UIHideController::HideUI(); }
    // A copy would restore the UI a second time, and too early, when the first of the two is
    // destroyed.
    HiddenUI(const HiddenUI&) = delete;
    HiddenUI& operator=(const HiddenUI&) = delete;
    ~HiddenUI() { UIHideController::RestoreUI(); }
};

Task<> MarshmallowCup::ToHomeTab()
{
    if (Lobby::Instance->CurrentTabType() == CustomTabType::Home) co_return;
    // The lock lives in the task, so input stays blocked for the half second that is left for the
    // change of tab.
    const ScreenMultiLock lock;
    Lobby::Instance->GoToHome();
    co_await Frame.Delay(0.5, Lobby::WhileEntered());
}

Task<> MarshmallowCup::StartEventAsync()
{
    // Taken before the first wait, so that it belongs to this visit to the lobby. A token fetched
    // later could belong to the next visit, and the checks would then let an old task go on.
    const Cancellation::Token entered = Lobby::WhileEntered();
    co_await PopupUtility::ShowAsync<MarshmallowCupStartPopup>();
    entered.ThrowIfCancelled();
    co_await ToHomeTab();
    entered.ThrowIfCancelled();
    if (!CanStart()) co_return; // the cloud has brought the one that he plays on another phone
    co_await ShowMarshCupStartAnim();
    entered.ThrowIfCancelled();
    // Only a gift with something still to animate under Origin opens the popup. The start reward
    // is dereferenced here, so the event data must hold one whenever this branch is taken.
    if (GainAnimateHelper::NeedAnimate(Origin))
        co_await EventStartRewardPopup::ShowBooked({.title = "CUP_GIFT", .singleRewards = {*EventData().startReward}, .where = Origin},
                                                   "MarshmallowCupRewardedPopup");
    entered.ThrowIfCancelled();
    co_await ShowTutorial();
}

/// What could hold it up is watched, and not what the player sees for five seconds.
Task<> MarshmallowCup::ShowMarshCupStartAnim()
{
    const auto watch = [] { return Q7NModule::Utility::ANRLoggingTimeTracker::Get("MarshmallowCupHelper.ShowMarshCupStartAnim"); };
    const Cancellation::Token entered = Lobby::WhileEntered();
    TabHome::SetActiveTopBanner(true);
    const ScreenMultiLock lock;
    {
        // This block ends before the pauses below, so the rest of the lobby is back when the sound
        // plays. The screen lock outside it lasts to the end of the task.
        const HiddenUI hidden;
        {
            // The tracker covers StartEvent alone. A second one starts after the map is handed
            // over, so that wait counts in neither.
            const auto tracker = watch();
            StartEvent();
        }
        // The cup has to be started by now, for the map is handed over to it and the bars below
        // are redrawn from the new state.
        co_await LevelPageEnterTask::LevelEpisodeView->HandOverMap();
        entered.ThrowIfCancelled();
        const auto tracker = watch();
        HeartStatusBarHandler::RefreshAll();
        TabHome::RefreshTopBanner();
        SideBarController::RedrawAll();
    }
    co_await Frame.Delay(0.5, entered);
    SimpleSound::Play("UI_appear");
    co_await Frame.Delay(0.5, entered);
}

/// Once, with the banner that leads to the prizes.
Task<> MarshmallowCup::ShowTutorial()
{
    if (isTutorialPlayed()) co_return;
    const Ptr<MarshmallowCupBannerView> banner =
        TabHome::TopBannerController ? TabHome::TopBannerController->GetBanner<MarshmallowCupBannerView>() : nullptr;
    // Leaves before the flag is set, so the tutorial is still owed. The banner can exist without
    // being activated, hence both checks.
    if (!banner || !banner->IsActivated())
    {
        Q7NLogger::LogWarning("(MarshmallowCupHelper.ShowTutorial) there is no banner to point at; the next cup tries again");
        co_return;
    }
    UITutorial::Step step;
    step.showCurtain = true;
    step.enableTouchOnMask = true;
    step.showOnMask = &banner->GetNode();
    step.message = Const::Text::GetLocalizedString(Const::ConstantTextKey::MarshmallowCupTutorial);
    step.fingerPosition = banner->GetNode().Position();
    step.triggerKey = MarshmallowCupBannerView::TriggerKey;
    step.messagePosition = {0, 100};
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({step});
    // Set only after the popup has closed. If the wait is broken off by an exception, the tutorial
    // counts as not yet seen.
    isTutorialPlayed = true;
}

// ---- and ends

Task<> MarshmallowCup::FinishEventAsync()
{
    const Cancellation::Token entered = Lobby::WhileEntered();
    co_await PopupUtility::ShowAsync<MarshmallowCupFinishPopup>();
    entered.ThrowIfCancelled();
    if (!NeedFinish()) co_return; // the cloud has brought another cup
    // Before the change of page, so that the level page is built without the old cup.
    FinishEvent();
    SwitchSceneManager::SwitchPage(PageType::Level);
}

void MarshmallowCup::OnClickIcon()
{
    // Finishing is offered only from the normal map. While the cup is being played, a click always
    // switches back to the normal levels, even if the cup has ended.
    if (!NowPlaying() && NeedFinish()) return FinishEventAsync().Start();
    SetActivePlaying(!NowPlaying());
    SwitchSceneManager::SwitchPage(PageType::Level);
}

void MarshmallowCup::Explain() const { PopupUtility::Show<MarshmallowCupTutorialPopup>(); }
