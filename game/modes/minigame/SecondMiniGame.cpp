/*
 * Keeps the second mini game's progress and its place on the map in saved values, and gives the
 * base class its fixed setup. PassedLevelCount leads to the next level, LastPassedNormalLevelIndex
 * keeps it from coming twice at one map level, and UserData holds three counters as one JSON
 * record. A win is booked in BookWin, while skipping, giving up and quitting end in SkipLevelAt.
 */
#include "game/analytics/ReadRecord.h"
#include "game/data/SavedValue.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/modes/minigame/MiniGames.h"
#include "game/rules/definition/CustomGameInitializer.h"

namespace
{

struct MiniGame2UserData
{
    DESCRIBE_RECORD(MiniGame2UserData, failCount, skipCount, exitCount)
    int failCount = 0, skipCount = 0, exitCount = 0;
};

SavedValue<bool> ShownTutorial{"MiniGame2_ShownTutorial", InCloud};
SavedValue<int> PassedLevelCount{"MiniGame2_PassedLevelCount", InCloud, 0, Within<0, 100000>};
SavedValue<int> LastPassedNormalLevelIndex{"MiniGame2_LastPassedNormalLevelIndex", InCloud};
SavedValue<std::string> UserData{"MINI_GAME_2_USER_DATA", InCloud};

/// Two bottles to fill within a minute.
class SecondMiniGame final : public MiniGame
{
public:
    SecondMiniGame()
        : MiniGame({.Kind = Custom::LevelPlayMode::MiniGame2,
                    .Page = PageType::MiniGame2,
                    .Name = "MiniGame2",
                    .LevelSet = "004_MINIGAME2",
                    .Music = "minigame_bgm2",
                    .Background = LevelEpisodeData::GetMinigame2Bg,
                    .Rules = [] { return New<Custom::CustomGameInitializer>(); },
                    .Seconds = 60.5,
                    .HasRealClock = true,
                    .ShowsLostTrials = false})
    {}

    bool IsDueAfter(int clearedLevel) const override
    {
        // Once level 30 is booked, 30 < 30 is false, so it is not due there again. A forced game
        // passes by the schedule and this check.
        return isForced || (ScheduledAfter(clearedLevel) == Kind && LastPassedNormalLevelIndex() < clearedLevel);
    }
    int NextLevel() const override { return PassedLevelCount() + 1; }
    bool NeedShowTutorial() const override { return !ShownTutorial(); }
    void OnShownTutorial() override { ShownTutorial = true; }

    void Fail() override
    {
        ReportEnd(false);
        Count([](MiniGame2UserData& counts) { ++counts.failCount; });
    }
    // Giving up counts the level as passed: with 4 passed, NextLevel goes from 5 to 6. Skip leaves
    // it at 5.
    void GiveUpAfterFail() override { SkipLevelAt(Place(), true); }
    void Quit() override
    {
        ReportEnd(false);
        // Counted here, so SkipLevelAt gets false below and does not add a second one. Quitting
        // raises skipCount as well as exitCount.
        PassedLevelCount += 1;
        Count([](MiniGame2UserData& counts) { ++counts.exitCount; });
        SkipLevelAt(Place(), false);
    }
    void Skip() override { SkipLevelAt(Place(), false); }
    void ForceShowMinigame() override
    {
        // Held in memory only, until a win or a skip clears it.
        isForced = true;
        LastPassedNormalLevelIndex = -1;
    }

private:
    void BookWin() override
    {
        isForced = false;
        LastPassedNormalLevelIndex = Place();
        PassedLevelCount += 1;
        Count([](MiniGame2UserData& counts) { counts = {}; });
    }
    void SkipLevelAt(int normalLevelIndex, bool needToPassLevel)
    {
        Report("skip");
        if (needToPassLevel) PassedLevelCount += 1;
        isForced = false;
        LastPassedNormalLevelIndex = normalLevelIndex;
        Count([](MiniGame2UserData& counts) { ++counts.skipCount; });
    }

    void ResetData() override
    {
        PassedLevelCount = 0;
        Count([](MiniGame2UserData& counts) { counts.skipCount = 0; });
    }
    void CountAsPlayed(int normalLevelIndex) override { SkipLevelAt(normalLevelIndex, true); }

    static MiniGame2UserData Read() { return ReadRecord<MiniGame2UserData>(UserData(), "MiniGame2UserData.LoadOrCreate"); }
    template <class Change> static void Count(Change&& change)
    {
        // The record is stored as a whole, so it is read first to keep the counters that do not
        // change.
        MiniGame2UserData counts = Read();
        change(counts);
        UserData = WriteJson(ToJson(counts));
    }
    Counts GetCounts() const override
    {
        const MiniGame2UserData counts = Read();
        return {counts.failCount, counts.skipCount, counts.exitCount};
    }

    bool isForced = false; // by a tester, wherever he is on the map
};

}

MiniGame& MiniGames::Second()
{
    // Built at the first call and not destroyed at exit, so the reference stays valid while other
    // statics go.
    [[clang::no_destroy]] static SecondMiniGame game;
    return game;
}
