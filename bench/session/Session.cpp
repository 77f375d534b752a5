/*
 * Plays the game without a person and prints how long it keeps him waiting and how much memory it
 * takes. The tests cover the start and the lobby, the scrolling rankings, the way from one level
 * to the next, and an hour of play. Costs are differences between two readings of WorkedSeconds,
 * while Frame tells the time that passes in play. During the hour DrawEachFrame adds to the shared
 * waits, and TellMemory prints and empties them at each report.
 */
#include "bench/session/Work.h"
#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "engine/device/Memory.h"
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Window.h"
#include "engine/net/Http.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/rankings/RankedRow.h"
#include "game/ui/PopupUtility.h"
#include "match3/play/PlayGameController.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"

#include <fstream>

using namespace Engine;

namespace
{

/// A line of the system's account of this process.
long Megabytes(std::string_view name)
{
    std::ifstream status("/proc/self/status");
    // A line reads like "VmRSS:   204800 kB". The colon is skipped, stol passes over the blanks
    // and stops at the unit, and 204800 / 1024 gives 200. A name that isn't found gives 0.
    for (std::string line; std::getline(status, line);)
        if (line.starts_with(name)) return std::stol(line.substr(name.size() + 1)) / 1024;
    return 0;
}

/// A part of the start, and how many of its frames are waits that the game is meant to have, on the fastest machine too: half a second for
/// the logo, a frame between two heavy steps, a look each frame at whether a popup is open.
struct Stretch
{
    const char* name;
    // Asked before each frame, so a stretch that is already over takes no frames.
    bool (*isOver)();
    int meant;
    int frames = 0;
    double work = 0;
};

std::vector<Stretch> StretchesOfTheStart()
{
    // The order matters: each stretch begins where the one before it ended. The last one
    // dereferences LevelPage::Instance, which the main scene's stretch has waited for.
    return {
        {"the splash", [] { return Scenes::Active().Name() == "Splash"; }, 0},
        {"the logo and the first steps", [] { return Director::IsDirectorPreInitialized; }, 30 + 9},
        {"the platform", [] { return Director::IsDirectorInitialized; }, 2},
        {"the services' check", [] { return SwitchSceneManager::HasInstance(); }, 1},
        {"the main scene", [] { return bool(LevelPage::Instance); }, 0},
        {"the lobby's parts", [] { return !LevelPageEnterTask::CurrentTasks->empty(); }, 7},
        {"its entry", [] { return LevelPage::Instance->IsEnterProcessEnd(); }, 2},
    };
}

/// What keeps the player waiting.
struct Waits
{
    // Sums since the last report, in seconds where they are times; loading is the work of all
    // levels counted in levels.
    int slowFrames = 0, levels = 0;
    double longest = 0, loading = 0;
} waits;

// Draws within the task itself, so that the cost of drawing is part of the work it measures. It
// has no end of its own.
Task<> DrawEachFrame()
{
    constexpr double slow = 0.05;
    double before = WorkedSeconds(), loading = 0;
    while (true)
    {
        co_await Frame.Next(FramePhase::Late);
        Window::Draw();
        // This reading becomes the start of the next span, so the work of steps between two passes
        // is counted as well.
        const double work = WorkedSeconds() - std::exchange(before, WorkedSeconds());
        waits.longest = std::max(waits.longest, work);
        if (work > slow) ++waits.slowFrames;
        // Work adds up over the frames of a loading and is settled in the first frame after it.
        // The sum is emptied whichever page is shown, but counts only for a level: three frames of
        // 0.1 s before the Play page add 0.3 s and one level, before the lobby nothing.
        if (SwitchSceneManager::OnLoading) loading += work;
        else if (const double whole = std::exchange(loading, 0); whole > 0 && SwitchSceneManager::ShownPage() == PageType::Play)
        {
            waits.loading += whole;
            ++waits.levels;
        }
    }
}

class Session : public GameTest
{
protected:
    static void TellMemory()
    {
        // Shifting by 20 bits turns bytes into megabytes, to match what Megabytes returns.
        fmt::print("minute {:2.0f}, level {}: {} MB ({} of them files, {} at most), heap {} MB, art {} MB\n", Frame.Time / 60,
                   Custom::PlayerInfo::HighestClearedLevelIndex() + 1, Megabytes("VmRSS"), Megabytes("RssFile"), Megabytes("VmHWM"),
                   Memory::AllocatedBytes() >> 20, Atlas::Bytes() >> 20);
        // Taken and emptied in one go, so each report covers only the time since the one before.
        const Waits since = std::exchange(waits, {});
        fmt::print("    {} frames of over 50 ms, {:.0f} ms at most", since.slowFrames, since.longest * 1000);
        // Without a loaded level there is nothing to divide by. With 0.9 s over 3 levels it prints
        // 300 ms.
        if (since.levels > 0) fmt::print("; a level loads in {:.0f} ms", since.loading * 1000 / since.levels);
        fmt::print("\n");
        std::fflush(stdout);
    }

    /// He taps the bonus time away, and the play button before the lobby is ready for it.
    static void Hurry()
    {
        const auto level = Custom::CurrentGameData::PlayController();
        if (level && level->GetCurrentStateIndex() == Gildrake::GameStateIndex::BONUS) return TapAt({360, 640});
        // The visit for which play was last tapped, so there is one early tap for each. It is set
        // only once the button is found; until then each call tries again.
        static int entry = 0;
        if (!LevelPage::Instance || LevelPage::Instance->IsEnterProcessEnd() || entry == LevelPage::EnterCount) return;
        const Ptr<Node> play = Find("Start/Play");
        if (!play) return;
        entry = LevelPage::EnterCount;
        TapAt(OnScreen(*play));
    }

    static std::string Reachable()
    {
        std::string paths;
        for (const Node* control : WithinReach()) paths += "\n    " + control->Path();
        return paths;
    }

    /// On each visit to the lobby he looks into one of its places.
    static bool LooksAround()
    {
        static int visit = 0;
        if (!LevelPage::Instance || !PopupUtility::IsNoPopup() || visit == LevelPage::EnterCount) return false;
        // Marked before the places are known: a visit with nothing in reach is used up too.
        visit = LevelPage::EnterCount;
        const std::vector<Node*> places = WithinReach();
        if (places.empty()) return false;
        TapAt(OnScreen(*places[size_t(Random::Range(0, int(places.size())))]));
        return true;
    }

    /// He makes a dozen moves in each level, wins it, and takes or closes whatever he is shown.
    static void DoWhatComesNext()
    {
        static int moves = 0;
        if (SwitchSceneManager::OnLoading || Q7NModule::Core::IsScreenLocked()) return;
        if (LooksAround()) return;
        if (const PageType page = SwitchSceneManager::ShownPage(); page != PageType::Level && page != PageType::Play)
            return Random::Range(0, 10) > 0 ? TapAt({360, 640}) : SwitchSceneManager::SwitchPage(PageType::Level); // a while in a mini game
        // The first of these that can be tapped wins, so their order is their rank.
        for (const char* button : {"Start/Play", "ReadyPopup/Play", "ClearPopup/Next", "Claim", "NewFriend", "NewEpisodePopup/Go",
                                   "Head/Close", "Throw", "HomeTab"})
            if (CanTap(button)) return Tap(button);
        // A popup with none of these buttons is left by the back key, or he would stay in front of
        // it.
        if (!PopupUtility::IsNoPopup()) return PressBack();
        const auto level = Custom::CurrentGameData::PlayController();
        if (!level) return PressBack();
        if (level->GetCurrentStateIndex() != Gildrake::GameStateIndex::READY) return;
        // Calls 1 to 12 make a move and the 13th wins the level. When AllowedMove is 2 or less he
        // wins at once, and the count starts anew either way.
        if (++moves <= 12 && level->AllowedMove() > 2) return MakeMove();
        moves = 0;
        WinLevel();
    }
};

TEST_F(Session, TheStartAndAFrameOfTheLobby)
{
    PrepareCleared(25);
    for (int run = 0; run < 3; ++run)
        PlayAndKill([]
        {
            // Starts from the work done before the first step, so that this belongs to the wait as
            // well.
            double taken = WorkedSeconds(); // a frame lasts its sixtieth of a second, or as long as its work
            int meant = 0;
            std::string list;
            for (Stretch& part : StretchesOfTheStart())
            {
                while (!part.isOver())
                {
                    const double before = WorkedSeconds();
                    Step();
                    const double work = WorkedSeconds() - before;
                    // At sixty frames a second, 5 ms of work still cost the player 16.7 ms, while
                    // 40 ms cost him 40.
                    taken += std::max<double>(work, Program::StepLength);
                    part.work += work;
                    ++part.frames;
                }
                meant += part.meant;
                list += fmt::format("    {:30} {:2} frames, {:2} of them meant; {:3.0f} ms of work\n", part.name, part.frames, part.meant,
                                    part.work * 1000);
            }
            // The meant frames add up to 51, which is 0.85 s at sixty a second. This local hides
            // the shared waits.
            const double waits = meant * Program::StepLength;
            fmt::print("the lobby can be touched after {:.3f} s: {:.3f} s of waits that are meant, and {:.3f} s; {:.3f} s of work\n{}",
                       taken, waits, taken - waits, WorkedSeconds(), list);

            constexpr int frames = 3600;
            const double before = WorkedSeconds();
            Step(frames);
            fmt::print("a frame of the lobby: {:.3f} ms\n", (WorkedSeconds() - before) * 1000 / frames);
            std::fflush(stdout);
        });
}

/// A list of a thousand, flung from its top on.
TEST_F(Session, AFrameOfTheRankingsWhileTheyScroll)
{
    PrepareCleared(25);
    PlayAndKill([]
    {
        constexpr int flings = 60, framesOfAFling = 40;
        WaitForLobby();
        Tap("LeaderBoardTab");
        WaitFor("RankingTab/List/Table/Content/RankingRow");
        Wait(1);
        double total = 0, worst = 0;
        for (int fling = 0; fling < flings; ++fling)
        {
            // The drag stays outside the measured steps; only the 60 times 40 frames after the
            // drags count.
            Drag({360, 400}, {360, 1000}, 4);
            for (int frame = 0; frame < framesOfAFling; ++frame)
            {
                const double before = WorkedSeconds();
                Step();
                const double work = WorkedSeconds() - before;
                total += work;
                worst = std::max(worst, work);
            }
        }
        // Read once at the end: how far the list stands from its origin, in heights of a row.
        const float rows = Find("RankingTab/List/Table/Content")->AnchoredPosition().y / Custom::RankedRow::Size.y;
        fmt::print("a frame of the rankings while {:.0f} rows go by: {:.3f} ms, {:.1f} ms at most\n", rows,
                   total * 1000 / flings / framesOfAFling, worst * 1000);
        std::fflush(stdout);
    });
}

/// From the last goal to the first move of the next level, by way of the lobby, for a player who taps as soon as he can.
TEST_F(Session, TheWayToTheNextMove)
{
    PrepareCleared(14);
    for (const bool skips : {false, true})
        PlayAndKill([skips]
        {
            EnterLevel(15);
            WaitForTurn();
            WinLevel();
            const double start = Frame.RealTime;
            std::string taps;
            // The level's index alone is not enough, as the player must also be able to move.
            while (Custom::CurrentGameData::LevelIndex() != 16 || !IsPlayersTurn())
            {
                Step();
                // Comes before the buttons below. Its own taps do not appear in the printed list.
                if (skips) Hurry();
                for (const char* button : {"ClearPopup/Next", "Start/Play", "ReadyPopup/Play"})
                {
                    if (!CanTap(button)) continue;
                    taps += fmt::format("    {:5.1f} s: {}\n", Frame.RealTime - start, button);
                    Tap(button);
                    // One button a frame at most, so the next is looked for only after another
                    // step.
                    break;
                }
            }
            fmt::print("to the next level's first move, {}: {:.1f} s\n{}", skips ? "in a hurry" : "all seen", Frame.RealTime - start, taps);
            std::fflush(stdout);
        });
}

/// Without a graphics card, the software that stands in for it and all textures count as the game's memory.
TEST_F(Session, AnHourOfPlay)
{
    // The last argument keeps a value that the environment already has.
    setenv("LP_NO_RAST", "1", 0); // that software does all but fill the pixels
    AllowOffers();
    AllowEvents();
    OweDailyRewards();
    PrepareCleared(25);
    PlayAndKill([]
    {
        if (const char* seed = std::getenv("SESSION_SEED")) Random::SetSeed(std::stoul(seed)); // another player
        ASSERT_TRUE(Window::Open({.width = 720, .height = 1280, .isOffscreen = true}));
        // Needs the open window, since it draws into it from its first pass on.
        DrawEachFrame().Start();
        // These are the minutes at which memory is told, not lengths. Minute 0 waits once without
        // playing and gives the figure to compare the others with.
        for (const int minute : {0, 1, 5, 15, 30, 45, 60})
        {
            const int before = Custom::PlayerInfo::HighestClearedLevelIndex();
            do {
                Wait(2);
                if (minute > 0) DoWhatComesNext();
            } while (Frame.Time < minute * 60);
            TellMemory();
            // From the fifth minute on, a level must have been cleared since the last report;
            // otherwise the test ends and names the controls within reach.
            ASSERT_TRUE(minute <= 1 || Custom::PlayerInfo::HighestClearedLevelIndex() > before) << "he is stuck among" << Reachable();
        }
    });
}

}

int main(int argc, char** argv)
{
    // Gets the arguments before GoogleTest takes its own flags out of them.
    Ground::Install({argv, argv + argc});
    testing::InitGoogleTest(&argc, argv);
    Http::WaitsForAnswers = true;
    AtStart::Run(StartStage::Earliest);
    // Kept, so that Finish still runs before the process ends with the tests' result.
    const int result = RUN_ALL_TESTS();
    Program::Finish();
    return result;
}
