/*
 * Keeps the player's record of one mini game and answers from it whether the game is due and which
 * of its levels comes next. A game that was entered ends in BookWin or PassOver, which clear
 * enteredGame, note the place on the map and store the record as JSON. If the flag is still set
 * when the program starts, the game is ended as one that was quit.
 */
#include "game/analytics/ReadRecord.h"
#include "game/app/Director.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/SavedValue.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGames.h"

namespace
{

struct MiniGameUserData
{
    DESCRIBE_RECORD(MiniGameUserData, shownTutorial, skippedLevels, clearedLevels, exitCountForShowLevel, enteredGame, failCount, skipCount,
                    exitCount)
    bool shownTutorial = false;
    std::vector<int> skippedLevels, clearedLevels; // of the map
    int exitCountForShowLevel = 0; // played and not won: the next game has another level
    bool enteredGame = false;
    int failCount = 0, skipCount = 0, exitCount = 0;
};

const ValueAt<std::string> stored{"MINI_GAME_USER_DATA"};

MiniGameUserData LoadOrCreate() { return ReadRecord<MiniGameUserData>(stored(), "MiniGameUserData.LoadOrCreate"); }

/// A board in several parts, each with its goal and its half minute.
class FirstMiniGame final : public MiniGame
{
public:
    FirstMiniGame()
        : MiniGame({.Kind = Custom::LevelPlayMode::MiniGame,
                    .Page = PageType::MiniGame,
                    .Name = "MiniGame",
                    .LevelSet = "003_MINIGAME",
                    .Music = "mini game_bgm",
                    .Background = LevelEpisodeData::GetMinigameBg,
                    .Rules = []() -> Ref<Custom::CustomGameInitializer> { return New<MiniGameRules>(); },
                    .Seconds = 30.9,
                    .HasRealClock = false,
                    .ShowsLostTrials = true})
    {}

    bool IsDueAfter(int clearedLevel) const override
    {
        // Either list rules a place out, so a game is offered there until it is won, lost for
        // good, quit or skipped. After level 30 it is due by the schedule, but not once 30 is in
        // skippedLevels.
        return ScheduledAfter(clearedLevel) == Kind && !IsIn(data.clearedLevels, clearedLevel) && !IsIn(data.skippedLevels, clearedLevel);
    }
    // Wins and games given up both move on: 4 cleared and 2 not won give level 7. A skip adds to
    // neither, so the same level is offered at the next place.
    int NextLevel() const override { return int(data.clearedLevels.size()) + std::max(data.exitCountForShowLevel, 0) + 1; }
    bool NeedShowTutorial() const override { return !data.shownTutorial; }
    void OnShownTutorial() override
    {
        data.shownTutorial = true;
        Save();
    }

    void Fail() override
    {
        // Counted before the report, which thus includes this failure. enteredGame stays set, as
        // the game is over only with GiveUpAfterFail.
        ++data.failCount;
        Save();
        ReportEnd(false);
    }
    void GiveUpAfterFail() override { EndWithoutWin(); }
    void Quit() override
    {
        ++data.exitCount;
        // Must precede EndWithoutWin, which raises exitCountForShowLevel and so the NextLevel()
        // that the report names.
        ReportEnd(false);
        EndWithoutWin();
    }
    void Skip() override
    {
        ++data.skipCount;
        Report("skip");
        PassOver();
    }

    void ReadAgain() { data = LoadOrCreate(); }
    /// The program ended in the middle of a game.
    void EndInterrupted()
    {
        // The flag is known only from the stored text, since a new object starts with an empty
        // record.
        ReadAgain();
        if (data.enteredGame) Quit();
    }

private:
    static bool IsIn(const std::vector<int>& levels, int level) { return std::ranges::count(levels, level) > 0; }

    void OnEnter() override
    {
        data.enteredGame = true;
        Save();
    }
    void BookWin() override
    {
        data.exitCount = data.failCount = data.skipCount = 0;
        data.enteredGame = false;
        if (!IsIn(data.clearedLevels, Place())) data.clearedLevels.push_back(Place());
        Save();
    }
    void EndWithoutWin()
    {
        ++data.exitCountForShowLevel;
        PassOver();
    }
    void PassOver()
    {
        data.enteredGame = false;
        // Games lost or quit land here too, not only skipped ones.
        if (!IsIn(data.skippedLevels, Place())) data.skippedLevels.push_back(Place());
        Save();
    }

    /// Whoever is interrupted in his very first game has it offered again.
    void Save() const
    {
        // The tutorial flag and the counts wait for this as well. BookWin and PassOver fill their
        // list before they save, so their own call does store.
        if (!data.skippedLevels.empty() || !data.clearedLevels.empty()) stored = WriteJson(ToJson(data));
    }
    void ResetData() override
    {
        data.clearedLevels.clear();
        data.skippedLevels.clear();
        data.exitCountForShowLevel = 0;
    }
    void CountAsPlayed(int) override { Quit(); }
    Counts GetCounts() const override { return {data.failCount, data.skipCount, data.exitCount}; }

    MiniGameUserData data;
};

FirstMiniGame& Game()
{
    // Built at the first call, and its destructor is never run, so it can still be used while the
    // program shuts down.
    [[clang::no_destroy]] static FirstMiniGame game;
    return game;
}

// The second function brings data in line with the stored text; without it the next Save would
// write the older record over a text that has changed.
const DataSyncTarget syncs([](SyncDataContainer& container) { container.AddSyncData(stored.Key, DataType::String); },
                           [] { Game().ReadAgain(); });
const ListEntry endsInterrupted(Director::WithPlatform, Director::Late::MiniGame, [] { Game().EndInterrupted(); });

}

MiniGame& MiniGames::First() { return Game(); }
