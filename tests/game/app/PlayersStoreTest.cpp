/*
 * Checks what saved progress survives: a kill at any moment, a store that is locked, damaged or
 * unwritable, a full disk, and a second game on the same folder. The games run through the
 * fixture's helpers, and several tests then open the data again, in Prepare or a further run, to
 * see what reached the disk. Where two processes overlap, Yield and GoOn pass the turn between
 * them, so the order of those calls is part of the test.
 */
#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/PlayPage.h"
#include "tests/GameTest.h"

#include <csignal>
#include <sqlite3.h>
#include <sys/resource.h>

namespace Custom
{

namespace
{

using testing::HasSubstr;

struct PlayersStoreTest : GameTest
{
    static void ExpectLevel(int level)
    {
        // The lobby plays the level after the highest cleared one: with 6 cleared it expects 7.
        WaitFor("LevelPage");
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex() + 1, level);
    }
    static std::string Notice() { return WaitFor("StoreNotice/Desc").Get<Text>()->Key(); }
    static void SkipBonusTime()
    {
        WaitUntil([] { return CurrentGameData::PlayController()->GetCurrentStateIndex() == GameStateIndex::BONUS; });
        Drag({360, 640}, {360, 640}, 0);
    }
};

TEST_F(PlayersStoreTest, AClearThatIsOnTheScreenOutlivesAKill)
{
    PrepareCleared(5);
    PlayAndKill([]
    {
        EnterLevel(6);
        WinLevel();
        SkipBonusTime();
        WaitFor("ClearPopup");
    });
    Play([] { ExpectLevel(7); });
}

TEST_F(PlayersStoreTest, AKillAtAnyFrameLeavesAllOfAClearOrNothing)
{
    PrepareCleared(5);
    const int states = KillAtAnyFrame([]
    {
        EnterLevel(6);
        WinLevel();
        // Ten steps after the win give kills both before and after the clear is stored.
        Step(10);
    }, [] { EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex() == 6, PlayerInfo::IsLevelFirstTryCleared(6)); });
    // With fewer than two states the kills would all fall on one side of the save, and the check
    // above would prove nothing.
    EXPECT_GE(states, 2);
    EXPECT_EQ(Prepare([] { return PlayerInfo::HighestClearedLevelIndex(); }), 6);
}

TEST_F(PlayersStoreTest, AFrameThatDoesNotEndLeavesNothingButAPauseKeepsAll)
{
    PlayAndKill([]
    {
        // The pause stores what the frame has written so far; the key set after it waits for the
        // end of the frame, which never comes.
        Store::Main().SetInt("paused", 1);
        Scenes::Pause(true);
        Store::Main().SetInt("unfinished", 1);
    });
    Prepare([]
    {
        EXPECT_TRUE(Store::Main().HasKey("paused"));
        EXPECT_FALSE(Store::Main().HasKey("unfinished"));
    });
}

TEST_F(PlayersStoreTest, AStoreThatIsLockedAtTheStartIsWaitedFor)
{
    PrepareCleared(19);
    GameProcess backup([]
    {
        sqlite3* database = nullptr;
        sqlite3_open((Folders::Data() / "store.db").c_str(), &database);
        EXPECT_EQ(sqlite3_exec(database, "PRAGMA locking_mode=EXCLUSIVE; BEGIN EXCLUSIVE", nullptr, nullptr, nullptr), SQLITE_OK);
        // The exclusive lock is held while the process rests here and falls when GoOn lets it end.
        Yield();
        return "";
    });
    GameProcess game = PlayMeanwhile([]
    {
        EXPECT_EQ(Notice(), "STORE_IN_USE");
        // A change made before the store can be read must not replace the progress in it, so 19 is
        // still expected at the end.
        PlayerInfo::UpdateFirstTryObject(1, true);
        Wait(2);
        EXPECT_FALSE(IsShown("Splash"));
        Yield();
        ExpectLevel(20);
    });
    // The lock has to go first, since the game waits for the lobby as soon as it goes on.
    backup.GoOn();
    game.GoOn();
    EXPECT_EQ(Prepare([] { return PlayerInfo::HighestClearedLevelIndex(); }), 19);
}

TEST_F(PlayersStoreTest, ASecondGameOnTheFolderIsToldAndRollsNothingBack)
{
    PrepareCleared(5);
    GameProcess first = PlayMeanwhile([]
    {
        Yield();
        PlayerInfo::UpdateFirstTryObject(8, true);
    });
    Play([]
    {
        EXPECT_EQ(Notice(), "STORE_IN_USE");
        PlayerInfo::UpdateFirstTryObject(6, true);
        Step();
        Shoot("store_in_use");
        Tap("StoreNotice/Ok");
        EXPECT_TRUE(Program::IsQuitting());
    });
    UsePhone("tablet");
    EXPECT_FALSE(PlayAndKill([] { return IsShown("StoreNotice"); }));
    UsePhone("phone");
    // Only now does the first game write its 8, which shows that its store still works after the
    // second has quit.
    first.GoOn();
    EXPECT_EQ(Prepare([] { return PlayerInfo::HighestClearedLevelIndex(); }), 8);
}

TEST_F(PlayersStoreTest, AFolderThatCannotBeMadeAndADamagedStoreAreTold)
{
    // Text in place of the SQLite header makes a file that exists but cannot be read as a
    // database.
    WriteFile(Folders::Data() / "store.db", std::string(5000, 'x'));
    PlayAndKill([]
    {
        EXPECT_EQ(Notice(), "STORE_DAMAGED");
        EXPECT_EQ(TextOf("StoreNotice/Ok"), "Play on"); // though the game has not read its texts yet
        Tap("StoreNotice/Ok");
        WaitUntilGone("StoreNotice");
    });
    // No folder can be made below a regular file.
    UsePhone("phone/store.db/below a file");
    EXPECT_EQ(PlayAndKill(Notice), "STORE_UNWRITABLE");
}

TEST_F(PlayersStoreTest, AFullDiskIsToldAndNothingIsConfirmedUntilThereIsRoom)
{
    PlayAndKill([]
    {
        static std::vector<bool> answers;
        const auto buy = []() -> Task<>
        {
            Store::Main().SetString("bought", std::string(400'000, 'b'));
            answers.push_back(co_await Store::Main().WhenSaved());
        };
        WaitForTurn();
        // Writing past the limit raises SIGXFSZ, which would end the process; ignored, it lets the
        // write fail with an error instead.
        signal(SIGXFSZ, SIG_IGN);
        // 400,000 bytes cannot fit under the soft limit of 200,000. The hard limit stays open so
        // that the soft one can be raised again.
        rlimit limit{200'000, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
        buy().Start();
        EXPECT_TRUE(answers.empty());
        EXPECT_EQ(Notice(), "STORE_UNWRITABLE");

        limit.rlim_cur = RLIM_INFINITY;
        setrlimit(RLIMIT_FSIZE, &limit);
        WaitUntilGone("StoreNotice");
        buy().Start();
        Step();
        EXPECT_THAT(answers, testing::ElementsAre(false, true));
    });
    EXPECT_TRUE(Prepare([] { return Store::Main().HasKey("bought"); }));
}

}

}
