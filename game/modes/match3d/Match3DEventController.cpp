/*
 * Keeps how far the player is in the weekend's episode, and ties it to the lobby, the side bar,
 * the event tab and the cheats. Entering the level page settles a weekend that is over and may
 * begin the next; accepting the invitation joins it and takes the next episode. A win raises the
 * cleared index and pays the chests that are reached. The state lies in saved indexes that start
 * at -1, and in a list of joined weekends from which an earlier state can be put back.
 */
#include "game/modes/match3d/Match3DEventController.h"

#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/QualitySettingHandler.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/modes/match3d/Match3DLevelPage.h"
#include "game/modes/match3d/Match3DPopups.h"
#include "ui_framework/pages/PageManager.h"

namespace Custom
{

static Match3DEventController weekend;

static const ListEntry goesOnWithTheWeekend(Director::WithPlatform, Director::Late::Match3DEvent, [] { weekend.OnProgramStart(); });
static const ListEntry beginsTheWeekend(Lobby::AfterSetup, Lobby::Setup::Seasons, [] { weekend.OnEnterLevelPage(); });
static const EntryStep offersTheWeekend("Match3DEvent", {.First = EntryPhase::End + 20, .FromLevel = EntryPhase::Invitations + 140},
                                        [] { return weekend.OfferOnce(); });
static const ListEntry hasIcon(SideBarController::Icons, 60, [] { return "Match3DEventIcon"; });
static const ListEntry hasTile(TabEvent::Widgets, 62, [] { return "Match3DEventTile"; });

static const ListEntry cheats(CheatElements::All, CheatGroup::Match3DEvent, []
{
    const auto redraw = []
    {
        auto* const road = dynamic_cast<Match3DLevelPage*>(Q7NModule::Thimbrel::PageManager::CurrentPage().Get());
        if (road) road->Refresh(weekend.Cleared());
    };
    const auto does = [redraw](void (*change)()) { return [=] { change(), redraw(); }; };
    const auto state = []
    {
        const int next = weekend.Chests().StepAt(weekend.Cleared()), rounds = int(weekend.Chests().steps.size());
        const std::string reward = next == rounds ? "완료! / done"
                                                  : fmt::format("리워드레벨 : {0} 클리어시 리워드 획득가능 / the next chest: level {0}",
                                                                weekend.Chests().GoalBefore(next + 1));
        return fmt::format("현재 레벨 / Level : {0}/{1} ({2})\n", weekend.FirstLevel() / Match3DEventController::MaxLevelCount + 1,
                           weekend.Cleared() + 1, reward) +
               fmt::format("현재 시즌 / Season : {0} (진행중 / is on: {1})", weekend.Season.CurrentIndex(),
                           weekend.Season.Current() ? "True" : "False");
    };
    return std::vector{PanelRow::Info(state),
                       PanelRow::Buttons({{"Clear a level", does([] { weekend.OnClearLevel(); })},
                                          {"Fail a level", does([] { weekend.OnFailLevel(); })},
                                          {"Reset", does([] { weekend.CheatReset(); })},
                                          {"Show the lesson again", does([] { weekend.CheckedTutorial = false; })}})};
});

Match3DEventController& Match3DEventController::Instance() { return weekend; }

Match3DEventController::Match3DEventController()
    : SeasonEvent("Match3DEvent", "event_zoziririd", 29,
                  Seasons::Every(DateTime(2024, 9, 7), TimeSpan::FromDays(7), TimeSpan::FromDays(2) + TimeSpan(1))) // with its last moment
{
    Season.WentBack.Add(*this, &Match3DEventController::GoBackTo);
}

/// Weekends that have not come yet have cost him neither an episode nor what he has cleared.
void Match3DEventController::GoBackTo(int season)
{
    std::vector<Joined> left = joined();
    // With weekends 4, 6 and 7 joined and the clock back in 6, one is dropped and the episode
    // index falls by one. The entry of 6 is then the last, and he goes on from its values. Back in
    // 5, two are dropped and he begins at -1.
    const int ahead = int(std::erase_if(left, [season](const Joined& one) { return one.season > season; }));
    const Joined last = left.empty() ? Joined() : left.back();
    joined = left;
    playingSeasonIndex = last.season;
    playingEpisodeIndex = playingEpisodeIndex() - ahead;
    clearedLevelIndex = last.season == season ? last.cleared : -1;
    rewardedStepIndex = last.season == season ? last.chest : -1;
    hasExposedPopup = false;
    // CanShowClearAnim cannot be true with this value, so the road plays no old win.
    shownLevelIndex = INT_MIN;
}

// ---- how he stands

bool Match3DEventController::IsUnlocked() const { return PlayerInfo::HighestClearedLevelIndex() >= UnlockLevel; }

// Narrows the phase of the base class. An episode that is done counts as settled while the weekend
// still runs. A weekend that is to come is closed on a weak device or after the fifth episode, but
// one that he has joined stays open on both, so that he can finish it.
SeasonPhase Match3DEventController::Phase() const
{
    const SeasonPhase phase = SeasonEvent::Phase();
    if (phase == SeasonPhase::Running && IsComplete()) return SeasonPhase::Settled;
    const bool isToCome = phase == SeasonPhase::Locked || phase == SeasonPhase::MayBegin;
    const bool isTooWeak = Optimization::QualitySettingHandler::IsLowSpecAndroidDevice(); // for more than he has joined
    if (isToCome && (isTooWeak || HadLastEpisode())) return SeasonPhase::Closed;
    return phase == SeasonPhase::Running && isTooWeak && !HasJoined() ? SeasonPhase::Closed : phase;
}

bool Match3DEventController::HasJoined() const
{
    // The last weekend that began must not be settled, and it must be the one he joined. When a
    // new one begins, his index is lower until he accepts.
    return Season.LastSettled() < Season.LastBegun() && playingSeasonIndex() >= Season.LastBegun();
}

// Stays on the last level when all are cleared. In the second episode with 7 cleared it is 20 + 7
// = 27, with 20 cleared 20 + 19 = 39.
int Match3DEventController::NextLevel() const { return FirstLevel() + std::min(Cleared(), MaxLevelCount - 1); }

const RewardLadder& Match3DEventController::Chests() const
{
    // Each number counts from the chest before: 3, 3 + 7 = 10 and 10 + 10 = 20.
    static const RewardLadder chests{{{3, {RewardInfo::Line(1)}},
                                      {7, {RewardInfo::HeartInfinite(15), RewardInfo::Bomb(1), RewardInfo::Rainbow(1)}},
                                      {10,
                                       {RewardInfo::HeartInfinite(30), RewardInfo::InfiniteLine(15), RewardInfo::InfiniteBomb(15),
                                        RewardInfo::InfiniteRainbow(15), RewardInfo::Hammer(1), RewardInfo::HoneyBrush(1),
                                        RewardInfo::HoneyStick(1), RewardInfo::MiniBomb(1), RewardInfo::MagicGlove(1)}}}};
    return chests;
}

bool Match3DEventController::CanShowFailInfo() const
{
    // With two cleared and no chest paid, next is 0 and the third level is its goal, so this is
    // true. Once the last chest is paid, next is 3 and the ladder has no goal to compare.
    const int next = rewardedStepIndex() + 1;
    return next < int(Chests().steps.size()) && Cleared() + 1 == Chests().GoalBefore(next + 1);
}

void Match3DEventController::OnClearLevel()
{
    if (!HasJoined()) return; // the server's clock has taken this weekend back
    if (!Assertion::Check(!IsComplete(),
                          fmt::format("Called OnClearLevel but already complete Match3D Event PlayingSeason({0}) CurrentSeason({1})",
                                      playingSeasonIndex(), Season.CurrentIndex())))
        return;
    // Has to come before the index is raised: the road is then exactly one behind, which is what
    // CanShowClearAnim looks for.
    OnShownAnim();
    clearedLevelIndex += 1;
    DataSyncMediator::UpdateData(true); // at the frame's end, with the chest
    PayChests();
}

// Goes on after the last chest that was paid, and stops at the first that cannot be. Going past it
// would put the index beyond it, and it would not be tried again. With 10 levels cleared and the
// index at -1 it pays chests 0 and 1.
void Match3DEventController::PayChests()
{
    for (int chest = rewardedStepIndex() + 1; chest < Chests().StepAt(Cleared()); ++chest)
        if (!Pay(Chests().steps[size_t(chest)].rewards, [&] { rewardedStepIndex = chest; })) return;
}

void Match3DEventController::CheatForceWinStreak(int count)
{
    clearedLevelIndex = std::clamp(count, 0, MaxLevelCount) - 1;
    OnShownAnim();
}

void Match3DEventController::CheatReset()
{
    for (const SavedKey* value : std::initializer_list<const SavedKey*>{&clearedLevelIndex, &rewardedStepIndex, &playingEpisodeIndex,
                                                                        &playingSeasonIndex, &joined, &hasExposedPopup, &isPlaying})
        value->Forget();
    shownLevelIndex = INT_MIN;
    Season.Reset();
}

// ---- the way from the lobby

void Match3DEventController::OnProgramStart()
{
    if (isPlaying()) OnFailLevel(); // it was interrupted
    PayChests(); // if one could not be paid before
}

void Match3DEventController::OnEnterLevelPage()
{
    LogHelper::SendVerboseLog("Match3DEventController.OnEnterLevelPage");
    if (Season.Owing())
    {
        LogHelper::SendVerboseLog("Match3DEventController.CheckSeasonFinalize");
        Season.Settle();
    }
    // Read before Begin moves it on, as the entry to be completed below is that of the weekend
    // before.
    const int before = Season.LastBegun();
    if (Phase() != SeasonPhase::MayBegin || !Season.Begin()) return;
    // Only if he had joined that weekend is its entry the last one. What he reached has to be
    // copied before the indexes are reset, since GoBackTo restores it from here.
    if (std::vector<Joined> all = joined(); !all.empty() && all.back().season == before)
    {
        all.back() = {before, clearedLevelIndex(), rewardedStepIndex()};
        joined = all;
    }
    clearedLevelIndex = -1;
    rewardedStepIndex = -1;
    hasExposedPopup = false;
    isPlaying = false;
    shownLevelIndex = INT_MIN;
}

Task<> Match3DEventController::OfferOnce()
{
    // The turn is asked for last, so that none is used up when there is nothing to offer.
    if (Phase() != SeasonPhase::Running || HasJoined() || hasExposedPopup() || !Invitations::TakeTurn()) co_return;
    hasExposedPopup = true;
    co_await Invite();
}

static void GoToTheRoad()
{
    constexpr float seconds = 2; // at least, to look at the sweets on the way
    SwitchSceneManager::SwitchPage<Match3DLevelPage>({}, {}, seconds);
}

Task<> Match3DEventController::Invite()
{
    LogHelper::SendVerboseLog("Match3DEventHelper.ShowStartPopup");
    if (!co_await PopupUtility::ShowAsync<Match3DInfoPopup>(Match3DNews::Open)) co_return;
    if (Phase() != SeasonPhase::Running) co_return; // it has ended meanwhile
    if (!HasJoined())
    {
        hasExposedPopup = true; // he may have come by himself
        playingEpisodeIndex += 1;
        playingSeasonIndex = Season.LastBegun();
        std::vector<Joined> all = joined();
        // Cleared and chest stay at -1 until the next weekend begins and fills them in.
        all.push_back({playingSeasonIndex()});
        joined = all;
        co_await LevelPageEnterTask::ShowStartReward("Zozir Irid", GainWhere::Match3D, MinutesOfLives);
    }
    GoToTheRoad();
}

void Match3DEventController::OpenMainPopup() const
{
    LogHelper::SendVerboseLog("Match3DEventHelper.OnClickIcon");
    // The method is const, so the invitation, which writes saved values, is called on the object
    // itself.
    if (HasJoined()) GoToTheRoad();
    else weekend.Invite().Start();
}

void Match3DEventController::OpenStartPopup() const { PopupUtility::Show<Match3DInfoPopup>(Match3DNews::Open); }

}
