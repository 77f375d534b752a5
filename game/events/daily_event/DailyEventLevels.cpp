#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/events/daily_event/DailyEventLives.h"
#include "game/events/daily_event/DailyEventPopups.h"
#include "game/flow/level_popups/FailPopup.h"
#include "game/flow/level_popups/PlayExitPopup.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/rewards/Stake.h"

namespace Custom
{

static DailyEventLifeController& Lives() { return DailyEventLifeController::Instance(); }

struct StageOfDay
{
    std::string name; // the level keeps it when a win has changed what comes next
    bool wasLeft = false; // the player has seen there what his win has brought, and has gone
};

static std::string StageName(const PlayPageParam&)
{
    std::string& name = CurrentGameData::Part<StageOfDay>().name;
    if (name.empty()) name = DailyEvent::Instance().StageName();
    return name;
}

/// On which the player is asked whether he plays: midnight may pass while the level loads.
static std::optional<DateTime> dayOfChoice;

static void PayACard()
{
    DailyEvent::Instance().HoldDay(std::exchange(dayOfChoice, std::nullopt).value_or(DailyEvent::Instance().Today()));
    if (LevelLife::Pay(Lives())) GameSave::Stake::Add({RewardInfoType::COUNT, DailyEventLifeController::StakeId, 1});
}

static void BookWin(const GameEndResult& result)
{
    FailCount::Reset(CurrentGameData::Kind().RecordOf(result.playPageParam->oneBasedLevelIndex));
    DailyEvent::Instance().BookWin();
}

/// The event's colours stay only when the level begins: the next popup of the map would wear them, without its badge.
static Task<bool> ShowReadyPopup(int level)
{
    const DynamicThemeHelper::Theme before = DynamicThemeHelper::CurrentTheme();
    DynamicThemeHelper::SetTheme(DynamicThemeHelper::Theme::DailyEvent);
    dayOfChoice = DailyEvent::Instance().Today();
    const PlayButtonResult choice = co_await PopupUtility::ShowAsync<DailyEventReadyPopup>(level);
    if (choice.goToLevel) co_return true;
    DynamicThemeHelper::SetTheme(before);
    dayOfChoice.reset();
    co_return false;
}

static Task<WayOn> ShowWhatItBrought(GameEndResult, Cancellation::Token whileInLevel)
{
    co_await PopupUtility::ShowAsync<DailyEventClearPopup>();
    whileInLevel.ThrowIfCancelled();
    SimpleSound::PlayBGM(BgmNameHelper::GetMainBgm());
    co_await PopupUtility::ShowAsync<DailyEventMainPopup>(JustWon());
    whileInLevel.ThrowIfCancelled(); // he plays on
    CurrentGameData::Part<StageOfDay>().wasLeft = true;
    co_return WayOn();
}

static bool ComesFromTheStage()
{
    const std::optional<LevelPageParameters>& param = LevelPageEnterTask::Param;
    return param && param->lastPlayMode == LevelPlayMode::DailyEvent && !CurrentGameData::Part<StageOfDay>().wasLeft &&
           DailyEvent::Instance().Phase() == SeasonPhase::Running;
}

/// Back from a level that was not won, the player can try again. No other event invites him on the way.
static const ListEntry comesAlone(Invitations::Alone, Invitations::Cause::WayBack,
                                  [] { return ComesFromTheStage() ? "DailyEventCallBack" : nullptr; });
static const EntryStep goesOn("DailyEventCallBack", {.FromLevel = EntryPhase::Invitations + 80}, []() -> Task<>
{
    if (ComesFromTheStage()) co_await PopupUtility::ShowWithoutAnimationAsync<DailyEventMainPopup>(); // it is where he comes from
});

static const ListEntry levelsOfTheDay(LevelKind::All, LevelPlayMode::DailyEvent, []
{
    return LevelKind{.levelSet = "001_DAILY",
                     .package = "001_SEASON",
                     .StageName = StageName,
                     .Number = [](int) { return std::min(DailyEvent::Instance().TodayClearCount() + 1, DailyEvent::LevelCountPerWeek); },
                     .Theme = [](int) { return DynamicThemeHelper::Theme::DailyEvent; },
                     .Background = [](int) { return LevelEpisodeData::GetDailyEventBg(); },
                     .CanPay = [] { return Lives().HasAnyOrOffers(); },
                     .Pay = PayACard,
                     .GiveBack = [] { Lives().GainHeart(1, DailyEventLifeController::GainFrom::Unknown); },
                     .loss = {"MagicCard", "DailyEventLosesCard"},
                     .BoosterLevel = [](int) { return PlayerInfo::HighestClearedLevelIndex(); },
                     .AskToPlay = ShowReadyPopup,
                     .AfterWin = ShowWhatItBrought,
                     .AfterLoss = FailPopup::ShowFailPopup,
                     .AskToLeave = [] { return PopupUtility::ShowAsync<PlayExitPopup>(); },
                     .BookWin = BookWin};
});

}
