/*
 * Runs the course that the mini games share: a fixed schedule over the map's levels, the offer,
 * the start, the win and the reports. What a player has done is left to the derived class, which
 * is asked through NextLevel, IsDueAfter and GetCounts and told through OnEnter, BookWin and Skip.
 * Reports read those same answers, so they have to be sent before a step that changes them.
 */
#include "game/modes/minigame/MiniGame.h"

#include "engine/core/Words.h"
#include "engine/resources/Resources.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/app/LevelRoad.h"
#include "game/data/Define.h"
#include "game/data/QualitySettingHandler.h"
#include "game/economy/shop/store/StoreData.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/NextToPlay.h"
#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGamePopups.h"
#include "game/rewards/RewardManager.h"

using namespace Custom;

// Games are booked and reported under this number, the same kind that the schedule takes.
int MiniGame::Place() { return PlayerInfo::HighestClearedLevelIndex(); }

// ---- the schedule: they take turns, and come more rarely with time

LevelPlayMode MiniGame::ScheduledAfter(int clearedLevel)
{
    using enum LevelPlayMode;
    if (!StoreData::IsRich() && Optimization::QualitySettingHandler::IsLowSpecAndroidDevice()) return Normal;
    if (clearedLevel < 1 || clearedLevel >= LevelEpisodeData::MaxLevel()) return Normal;

    // Within a stretch a game comes at each step from first on, and even and odd steps take turns.
    // From 30: level 30 is step 0 and gives MiniGame, 50 is step 1 and gives MiniGame2, 60 lies
    // between steps and gives Normal. The columns are swapped later so that the turns go on across
    // the borders: 3010 ends with MiniGame2, 3050 has MiniGame, 3090 MiniGame2.
    constexpr struct
    {
        int first, last, step;
        LevelPlayMode even, odd;
    } stretches[] = {{7, 7, 1, MiniGame, MiniGame},
                     {15, 15, 1, MiniGame2, MiniGame2},
                     {30, 3010, 20, MiniGame, MiniGame2},
                     {3050, 3050, 1, MiniGame, MiniGame},
                     {3090, 3490, 40, MiniGame2, MiniGame},
                     {3550, 3550, 1, MiniGame, MiniGame},
                     {3610, std::numeric_limits<int>::max(), 60, MiniGame2, MiniGame}};
    for (const auto& [first, last, step, even, odd] : stretches)
    {
        // The stretches must not overlap, as the first that fits decides. Levels in the gaps, such
        // as 3020, end up at Normal.
        if (clearedLevel < first || clearedLevel > last) continue;
        const int since = clearedLevel - first;
        return since % step != 0 ? Normal : since / step % 2 == 0 ? even : odd;
    }
    return Normal;
}

// ---- into a game

Task<> MiniGame::Offer()
{
    const Ref<PlayPageParam> level = MakeParam();
    const MiniGameChoice choice = co_await PopupUtility::ShowByNameAsync<MiniGameReadyPopup>(PopupFor("Ready"), level);
    if (choice == MiniGameChoice::Play) Play(level);
    // With an answer other than Play or Skip nothing is booked, so the game stays due.
    if (choice != MiniGameChoice::Skip) co_return;
    Skip();
    // Comes after Skip, which has changed what IsDueAfter answers.
    NextToPlay::Changed();
}

void MiniGame::Play(Ref<PlayPageParam> level)
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get(fmt::format("{}Helper.PlayLevel", Name));
    // A missing level is only logged here; whether the game opens is up to LevelRoad::Start.
    if (Kind == LevelPlayMode::MiniGame && !(level && level->levelBytes))
        LogHelper::SendAssertLog("MiniGameController.TryLoadLevelBinary",
                                 fmt::format("Cannot load binary file of {0} level!!", NextLevel()));
    if (Kind == LevelPlayMode::MiniGame2 && !level) LogHelper::SendVerboseLog("MiniGame2Controller.PlayLevel : param is null");
    if (!LevelRoad::Start(std::move(level))) return; // a game that did not open is still to be played
    OnEnter();
    Report("enter");
}

/// One without a file is played on the level that comes with the program.
Ref<PlayPageParam> MiniGame::MakeParam() const
{
    if (const Ref<PlayPageParam> level = PlayPageParam::Of(Kind, NextLevel())) return level;
    const std::string text = Resources::ReadText(fmt::format("{}DefaultLevelData", Name));
    if (text.empty()) return nullptr;
    const auto level = New<PlayPageParam>();
    // The built-in level carries the number that was wanted.
    level->oneBasedLevelIndex = NextLevel();
    level->levelString = text;
    level->LevelPlayMode = Kind;
    return level;
}

// Looks for the next place from the present one on where this game is due, and returns it, or -1
// if there is none below the last level or the program is not in testing. From 31, with nothing
// played ahead, that is 50 for MiniGame2 and 70 for MiniGame.
int MiniGame::SetNextMiniGameLevelForce()
{
    if (!::Define::IsTesting()) return -1;
    int next = Place();
    while (next < LevelEpisodeData::MaxLevel() && !IsDueAfter(next)) ++next;
    if (next >= LevelEpisodeData::MaxLevel()) return -1;
    // Done only after the search has succeeded, so a return of -1 leaves the record as it was.
    ResetData();
    for (int level = 1; level < next; ++level)
        if (ScheduledAfter(level) == Kind) CountAsPlayed(level);
    return next;
}

// ---- its end

void MiniGame::Win()
{
    // Has to come before BookWin, which for the first mini game sets the counts to 0 and moves
    // NextLevel() on.
    ReportEnd(true);
    BookWin();
    RewardManager::GiveReward(Reward(), false, Kind == LevelPlayMode::MiniGame ? "Minigame_level" : "Minigame2_level");
}

std::string MiniGame::EventName(std::string_view event) const { return fmt::format("{}_{}", InSmallLetters(Name), event); }

void MiniGame::Report(std::string_view event) const
{
    const Counts counts = GetCounts();
    // The values go out without names, so their order is their meaning.
    LogHelper::SendCustomLog(EventName(event), {NextLevel(), counts.fails, counts.skips, counts.exits, Place()});
}

void MiniGame::ReportEnd(bool isWin) const
{
    const auto controller = CurrentGameData::Controller<MiniGameController>();
    const auto goal = [&](size_t index) -> std::optional<std::string>
    {
        // A goal is reported as its kind and what remains of it, as in "name:3"; one that does not
        // exist is sent as no value.
        const Mission* mission = controller && index < controller->Missions().size() ? controller->Missions()[index].Get() : nullptr;
        if (!mission) return std::nullopt;
        const Entity* wanted = mission->MissionEntity();
        return fmt::format("{}:{}", wanted ? NameOf(wanted->Index()) : "", mission->GetRemainCount(*controller));
    };
    // Adds the part just finished to the parts done: 2 done and a completed mission are reported
    // as 3.
    const int lastPart = isWin && controller && controller->IsMissionCompleted(); // a tester may win without it
    const Counts counts = GetCounts();
    // Without a controller the time is sent as -1.0, the parts as -1 and the goals as no value.
    const std::string time = fmt::format("{:.1f}", controller ? controller->SecondsLeft() : -1.0), event = EventName("clearinfo");
    // The two kinds have different columns: the first sends the parts done and one goal, the other
    // two goals and no parts.
    if (Kind == LevelPlayMode::MiniGame)
        LogHelper::SendCustomLog(event, {NextLevel(), int(isWin), time, controller ? controller->DoneParts() + lastPart : -1, counts.fails,
                                         goal(0), counts.skips, counts.exits, Place()});
    else
        LogHelper::SendCustomLog(event,
                                 {NextLevel(), int(isWin), time, counts.fails, goal(0), goal(1), counts.skips, counts.exits, Place()});
}
