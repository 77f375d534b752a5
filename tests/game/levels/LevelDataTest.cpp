/*
 * Tests how levels and their tables are found, read, kept in memory and packed. The fixture
 * installs the sandbox and writes small assets; a test then calls static helpers and checks both
 * what they return and the state they leave behind, such as the current postfix, the failure store
 * or the prepared views. Much of that state is shared between calls, so the order of statements
 * within a test matters. Work that spans frames is driven by stepping the program from the test.
 */
#include "engine/core/Program.h"
#include "engine/core/Threads.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/UserLevelData.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/PlayerInfo.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/PlayGameController.h"
#include "platform/core/Profile.h"
#include "platform/datasets/DataSetManager.h"
#include "sandbox/Sandbox.h"
#include "tests/foundation/FoundationTest.h"
#include "tests/Ground.h"
#include "tests/match3/formats/AllKinds.h"
#include "tests/match3/formats/RecordBytesText.h"
#include "tests/match3/InstantView.h"
#include "tests/match3/SampleGame.h"
#include "tools/levels/LevelPacker.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

namespace
{

class LevelDataTest : public FoundationTest
{
protected:
    LevelDataTest() { Sandbox::Install(); }
    ~LevelDataTest() override { Sandbox::Remove(); }
    void WriteLevel(const std::string& path, std::string_view text) { WriteAsset("Assets/Data/binary/" + path, text); }
    // A missing asset becomes the word "nothing", so a failed lookup is compared as text and null
    // is not dereferenced.
    static std::string TextOf(const Ref<TextAsset>& file) { return file.Get() ? file->text : "nothing"; }
};

TEST_F(LevelDataTest, ALevelComesFromItsDataSetOrTheMasterSet)
{
    WriteLevel("MASTER/000_NORMAL/000_NORMAL/12.bytes", "master 12");
    WriteLevel("MASTER/000_NORMAL/000_NORMAL/13.bytes", "master 13");
    WriteLevel("SetB/000_NORMAL/000_NORMAL/12.bytes", "b 12");
    WriteLevel("SetB/Event/Pack/12.bytes", "event 12");

    EXPECT_EQ(LevelDownloadHelper::GetDatasetBundleName("SetB"), "dataset/setb");
    // Nothing has been loaded yet, so this is the starting value. The loads below move the postfix
    // to the set that supplied the file.
    EXPECT_EQ(LevelDownloadHelper::GetCurrentLevelPostfix(), "MASTER");
    EXPECT_EQ(TextOf(LevelDownloadHelper::LoadDefaultLevelTextAsset("SetB", 12)), "b 12");
    EXPECT_EQ(TextOf(LevelDownloadHelper::LoadCustomPathLevelTextAsset("SetB", 12, "Event", "Pack")), "event 12");
    EXPECT_EQ(LevelDownloadHelper::GetCurrentLevelPostfix(), "SetB");

    // SetB has no level 13 in any folder, so the master file is used, and the postfix goes back to
    // MASTER although SetB was asked for.
    EXPECT_EQ(TextOf(LevelDownloadHelper::LoadCustomPathLevelTextAsset("SetB", 13, "Event", "Pack")), "master 13");
    EXPECT_EQ(LevelDownloadHelper::GetCurrentLevelPostfix(), "MASTER");
    EXPECT_EQ(TextOf(LevelDownloadHelper::LoadDefaultLevelTextAsset("SetB", 9999)), "nothing");
    EXPECT_FALSE(LevelDownloadHelper::LoadTutorialMask("p", 5, 0).Get());
}

TEST_F(LevelDataTest, ARestoredLevelBeginsAnewFromTheDataSetInForce)
{
    WriteAsset("datasetmanager.json",
               R"({"dataSets": [{"postfix": "MASTER", "portion": 1, "isLevelSet": true}, {"postfix": "SetB", "portion": 0}]})");
    // The two levels differ just in one number, 20 against 30, so comparing the bytes tells which
    // data set was read.
    const std::string master = BytesOf("[1 1 1 [t t 1 0 1 [1 0 <[3]>]] 20 0 0 'Jo']"),
                      other = BytesOf("[1 1 1 [t t 1 0 1 [1 0 <[3]>]] 30 0 0 'Jo']");
    WriteLevel("MASTER/000_NORMAL/000_NORMAL/12.bytes", master);
    WriteLevel("SetB/000_NORMAL/000_NORMAL/12.bytes", other);
    DataSetManager::SetManualPostfix("SetB");
    const Ref<PlayPageParam> level = PlayPageParam::OfLevel(12);
    // OfLevel still gives the master bytes while SetB is set by hand. Anew looks the level up
    // again, which is why it returns SetB's bytes, and its result does not carry over the recovery
    // flag.
    EXPECT_EQ(level->levelBytes, master);
    level->isRecovery = true;
    EXPECT_EQ(level->Anew()->levelBytes, other);
    EXPECT_FALSE(level->Anew()->isRecovery);

    WriteLevel("MASTER/000_NORMAL/000_NORMAL/13.bytes", master);
    // The file exists in SetB but holds no level. Being present is not enough: Of has to fall back
    // to the master bytes for text that cannot be read.
    WriteLevel("SetB/000_NORMAL/000_NORMAL/13.bytes", "damaged");
    EXPECT_EQ(PlayPageParam::Of(LevelPlayMode::Normal, 13, "SetB")->levelBytes, master);
}

TEST_F(LevelDataTest, DifficultiesComeFromTheTableOfTheDataSet)
{
    const ExpectedFailure expected("JsonError");
    LevelDifficultyHelper& table = LevelDifficultyHelper::Instance();
    WriteLevel("MASTER/LevelsDifficulty.txt", "damaged");
    table.LoadAllLevelsDifficulty();
    EXPECT_EQ(table.GetLevelDifficulty(1), Difficulty::NORMAL);

    // Entries are stored from zero while levels count from one: level 3 reads the third entry, 2,
    // which is SUPER_HARD. SetB has a single entry, so it knows level 1 alone.
    WriteLevel("MASTER/LevelsDifficulty.txt", "[0,1,2,1]");
    WriteLevel("SetB/LevelsDifficulty.txt", "[2]");
    table.LoadAllLevelsDifficulty();
    table.LoadLevelsDifficulty("SetB");
    // The returned asset is ignored. The call matters for the postfix it leaves, since that
    // decides which table the lookups below consult first.
    LevelDownloadHelper::LoadDefaultLevelTextAsset("MASTER", 1);
    EXPECT_EQ(table.GetLevelDifficulty(1), Difficulty::NORMAL);
    EXPECT_EQ(table.GetLevelDifficulty(3), Difficulty::SUPER_HARD);
    // -1 and 0 lie before the first level and 5 lies past the four entries; all of them count as
    // NORMAL.
    for (int level : {-1, 0, 5}) EXPECT_EQ(table.GetLevelDifficulty(level), Difficulty::NORMAL);

    Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT);
    LevelDownloadHelper::SetCurrentLevelPostfixOnEditor("SetB");
    EXPECT_EQ(table.GetLevelDifficulty(1), Difficulty::SUPER_HARD);
    EXPECT_EQ(table.GetLevelDifficulty(2), Difficulty::HARD); // only the master set knows it

    WriteLevel("SetB/LevelsDifficulty.txt", "no table");
    table.LoadLevelsDifficulty("SetB");
    // A table that cannot be read leaves the earlier one in place. Had it been dropped, level 1
    // would come from the master set and be NORMAL.
    EXPECT_EQ(table.GetLevelDifficulty(1), Difficulty::SUPER_HARD);
}

TEST_F(LevelDataTest, FailuresAreCountedAndStored)
{
    EXPECT_EQ(FailCount::Get(7), 0);
    // Asking for a count must not create a record, so the key is still absent after Get.
    EXPECT_FALSE(Store::Main().HasKey("USER_LEVEL_DATA_CONTEXT_KEY_7"));
    for (int i = 0; i < 3; ++i) FailCount::Add(7);
    EXPECT_EQ(Store::Main().GetString("USER_LEVEL_DATA_CONTEXT_KEY_7", ""), R"({"levelOneBasedIndex":7,"failCount":3})");
    // The pool is emptied between counting and reading, so the 3 has to come back from the store.
    LevelInfoWrapper::ClearPool();
    EXPECT_EQ(FailCount::Get(7), 3);
    FailCount::Reset(7);
    EXPECT_EQ(UserLevelData::Load(7).failCount, 0);

    Store::Main().SetString("USER_LEVEL_DATA_CONTEXT_KEY_8", "broken");
    // Unreadable text gives a fresh record that still carries the index asked for, and the log
    // names the key.
    EXPECT_EQ(UserLevelData::Load(8).levelOneBasedIndex, 8);
    EXPECT_TRUE(Said("USER_LEVEL_DATA_CONTEXT_KEY_8"));
}

TEST_F(LevelDataTest, TheThemeTableIsReadOnce)
{
    const ExpectedFailure expected("JsonError");
    WriteLevel("MASTER/ThemeInfo.asset", "damaged");
    EXPECT_FALSE(LevelDownloadHelper::LoadThemeInfo());
    EXPECT_TRUE(Said("cachedThemeInfo is null!"));
    // The failed read above must not be remembered, or this good table would not be picked up.
    // Once one is read, later calls return the same object, and its level total, 40, is put into
    // the preferences.
    WriteLevel("MASTER/ThemeInfo.asset", R"({"DrawInfos":[{"LevelCount":40}]})");
    const ThemeInfo* info = LevelDownloadHelper::LoadThemeInfo();
    ASSERT_TRUE(info);
    EXPECT_EQ(LevelDownloadHelper::LoadThemeInfo(), info);
    EXPECT_EQ(PlayerPrefsHelper::GetInt("LEVEL_EPISODE_MAX_LEVEL"), 40);
}

/// Steps the program until the operation is over.
void Finish(const Task<>& operation)
{
    // The limit of 1000 frames turns an operation that does not end into a failed expectation
    // instead of a test that hangs.
    for (int frame = 0; frame < 1000 && !operation.IsDone(); ++frame)
    {
        Threads::Finish();
        Program::Step();
    }
    EXPECT_TRUE(operation.IsDone());
}

TEST_F(LevelDataTest, ALevelIsLoadedOverSomeFramesAndItsViewsAreMade)
{
    const Ref<AllKinds> game = New<AllKinds>();
    // Two tiles in a row: the first holds entities 1 and 102, the second another 1. That makes two
    // NormalPiece views and one NormalShade to prepare.
    const std::string bytes = BytesOf("[2 1 2 [t t - 2 [1 0 <[3]>] [102 0 <[1]>]] [t t - 1 [1 0 <[3]>]] 20 0 0 'Jo']");
    for (const std::string kind : {"NormalPiece", "NormalShade"}) WriteAsset("templates/" + kind + ".xml", "<node><Recycler/></node>");
    auto controller = New<EditGameController>(*game, nullptr);
    const Task<> loading = LevelDownloadHelper::LoadGameData(controller, bytes);
    EXPECT_FALSE(loading.IsDone());
    Finish(loading);
    EXPECT_EQ(Q7NModule::VQPool::Pool::GetPreparedItemCount("NormalPiece"), 2);
    EXPECT_EQ(Q7NModule::VQPool::Pool::GetPreparedItemCount("NormalShade"), 1);
    EXPECT_EQ(controller->GetTile(0, 0)->Right(), controller->GetTile(1, 0));

    controller = New<EditGameController>(*game, nullptr);
    // Text that is no level must still let the task finish, leaving the controller without tiles
    // and a message in the log.
    Finish(LevelDownloadHelper::LoadGameData(controller, "no level"));
    EXPECT_TRUE(controller->Tiles().empty());
    EXPECT_TRUE(Said("is no level"));
}

// A view whose readiness the test switches by hand, to hold InitOnPlay at the point where it waits
// for the view.
class SlowView : public InstantView, public IInitializedView
{
public:
    bool isInitialized = false;
    bool IsInitialized() const override { return isInitialized; }
};

TEST_F(LevelDataTest, EverybodyFindsTheLevelThatIsPlayed)
{
    // No level has begun, so the index comes from here; after Begin it is taken from the
    // parameter, 12.
    PlayerInfo::UpdateFirstTryObject(17, false);
    EXPECT_EQ(CurrentGameData::LevelIndex(), 17);
    EXPECT_FALSE(CurrentGameData::CanShowStartAnim());

    const Ref<SampleGame> game = New<SampleGame>();
    const Ref<SlowView> view = New<SlowView>();
    const Ref<SampleLevel> level = New<SampleLevel>(*game, Ptr<IPlayGameView>(view.Get()), 1);
    const auto played = New<PlayPageParam>();
    played->oneBasedLevelIndex = 12;
    played->LevelPlayMode = LevelPlayMode::DailyEvent;
    CurrentGameData::Begin(played);
    // Parts are found by their type. This one belongs to the level begun above: it outlives Reset
    // but not the next Begin.
    struct Count
    {
        int value = 0;
    };
    CurrentGameData::Part<Count>().value = 3;
    const Task<> ready = CurrentGameData::InitOnPlay(level);
    // The controller can be had as soon as InitOnPlay returns, before the view is ready. Asking
    // for it as another type gives nothing.
    EXPECT_EQ(CurrentGameData::PlayController().Get(), level.Get());
    EXPECT_EQ(CurrentGameData::Controller<SampleLevel>().Get(), level.Get());
    EXPECT_FALSE(CurrentGameData::Controller<EditGameController>());
    Program::Steps(3);
    EXPECT_FALSE(CurrentGameData::IsInitialized());
    view->isInitialized = true;
    Program::Steps(1);
    EXPECT_TRUE(ready.IsDone() && CurrentGameData::IsInitialized());

    CurrentGameData::Reset();
    EXPECT_FALSE(CurrentGameData::Controller() || CurrentGameData::View() || CurrentGameData::Initializer());
    EXPECT_TRUE(CurrentGameData::LevelIndex() == 12 && CurrentGameData::Kind().mode == LevelPlayMode::DailyEvent);
    EXPECT_EQ(CurrentGameData::Part<Count>().value, 3);

    // the page is left before the view is ready
    view->isInitialized = false;
    const Task<> left = CurrentGameData::InitOnPlay(level);
    // Leaving must end the waiting task, or whoever awaits it would wait for a view that never
    // becomes ready. Ending this way does not count as initialized.
    CurrentGameData::Reset();
    Program::Steps(2);
    EXPECT_TRUE(left.IsDone());
    EXPECT_FALSE(CurrentGameData::IsInitialized());

    // Editing has no view to wait for, so it is initialized at once, and an edit controller is not
    // offered as a play controller.
    CurrentGameData::InitOnEdit(*New<EditGameController>(*game, nullptr));
    EXPECT_TRUE(CurrentGameData::IsInitialized());
    EXPECT_FALSE(CurrentGameData::PlayController());

    CurrentGameData::Begin(New<PlayPageParam>());
    EXPECT_EQ(CurrentGameData::Part<Count>().value, 0) << "it was the former level's";
    EXPECT_TRUE(CurrentGameData::CanShowStartAnim());
    CurrentGameData::PlayParam()->isSolver = true;
    EXPECT_FALSE(CurrentGameData::CanShowStartAnim());
}

TEST_F(LevelDataTest, TheBuildPacksWhatHasChanged)
{
    const Ref<AllKinds> game = New<AllKinds>();
    game->globalSettings.clear();
    const auto from = folder / "levels", to = folder / "packed";
    WriteFile(from / "MASTER/1.json",
              R"({"width":1,"height":1,"allowedMove":20,"author":"Jo","tiles":[{"visible":true,"canPassThroughPiece":true,
        "entities":[{"index":1,"extraParameter":"{\"Color\":3}"}]}]})");
    WriteFile(from / "MASTER/LevelsDifficulty.txt", "[0]");
    ASSERT_TRUE(LevelPacker::Pack(*game, from, to));
    EXPECT_EQ(HexText(ReadFile(to / "MASTER/1.bytes")), HexText(BytesOf("[1 1 1 [t t 1 0 1 [1 0 <[3]>]] 20 0 0 'Jo']")));
    EXPECT_EQ(ReadFile(to / "MASTER/LevelsDifficulty.txt"), "[0]");

    // The write time is the evidence that an unchanged level is not packed again. The second run
    // fails because of 2.json alone and must leave the good file untouched.
    const auto packed = std::filesystem::last_write_time(to / "MASTER/1.bytes");
    WriteFile(from / "MASTER/2.json", "no level");
    EXPECT_FALSE(LevelPacker::Pack(*game, from, to));
    EXPECT_TRUE(Said("2.json"));
    EXPECT_EQ(std::filesystem::last_write_time(to / "MASTER/1.bytes"), packed);
}

}

}
