/*
 * Starts the solver through command words, as an unattended run would be, and checks how it ends.
 * Launch parses the words, plays until the program wants to quit and hands back the exit code; the
 * journal then shows what was recorded for each level. The codes seen here are 0 for a finished
 * run, 1 for one that could not play and 2 for words that were not understood. The last test needs
 * no running game and looks only at how the words find their handler.
 */
#include "engine/core/Program.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "platform/datasets/DataSetManager.h"
#include "sandbox/Journal.h"
#include "tests/GameTest.h"
#include "tools/solver/MLAgent.h"

using namespace Engine;
using Custom::LevelDownloadHelper, Q7NModule::DataSetManager::DataSetManager;
using Sandbox::Journal;

namespace
{

/// The program as a maker starts it at night: with words, and with nobody there.
class LaunchedRun : public GameTest
{
protected:
    LaunchedRun() { PrepareCleared(20); }

    // The strings are captured by copy, so the played function does not depend on the caller's
    // arguments. The run must quit by itself, or the wait does not end.
    static int Launch(const std::string& playCount, const std::string& levels = "1,2")
    {
        return Play([=]
        {
            EnvironmentArgumentHelper::ParseArguments(
                std::vector{"RunGroup=" + (Ground::Folder() / "nightly").string(), "Levels=" + levels, "PlayCount=" + playCount});
            WaitUntil(Program::IsQuitting);
            EXPECT_FALSE(IsShown("SplashView"));
            return EnvironmentArgumentHelper::ExitCode;
        });
    }
    // Lays an unreadable file at the path where the level is looked for, below a folder that is
    // then added as a source of downloaded resources. It has to be called before Launch, so that
    // the run meets the damaged level.
    static void DamageLevel(int level)
    {
        const std::filesystem::path file =
            Ground::Folder() / "damaged" / LevelDownloadHelper::GetLevelDataRootDirectory(DataSetManager::MasterSetName) /
            LevelDownloadHelper::NormalEventName / LevelDownloadHelper::NormalPackageName / fmt::format("{}.bytes", level);
        std::filesystem::create_directories(file.parent_path());
        WriteFile(file, "no level");
        Resources::Add(New<FolderSource>(Ground::Folder() / "damaged"), Resources::Priority::Downloaded);
    }
};

TEST_F(LaunchedRun, ReportsEachLevelAndEnds)
{
    DamageLevel(1);
    EXPECT_EQ(Launch("1", "1,2,9001-9002"), 0);
    std::string rows;
    for (const Journal::Entry& row : Journal::Read(Journal::SolverLog)) rows += row.what + " ";
    // In order: level 1 is damaged, 2 is won, 9001 and 9002 do not exist, and a total closes the
    // list. Cancelled levels do not spoil the exit code as long as one could be played.
    EXPECT_EQ(rows, "CANCEL WIN CANCEL CANCEL TOTAL ") << "a level that there is none of counts too";
}

TEST_F(LaunchedRun, IsNoSuccessWithoutALevel)
{
    EXPECT_EQ(Launch("1", "9001-9002"), 1);
    const ExpectedFailure expected("names no levels");
    // A range of absent levels is understood and gives 1, whereas "all" is not a list of levels
    // and gives 2.
    EXPECT_EQ(Launch("1", "all"), 2);
}

TEST_F(LaunchedRun, EndsWhileTheGameIsOpenElsewhere)
{
    // The other game is kept open for the whole launch and let go only after the exit code is
    // checked.
    GameProcess game = PlayMeanwhile([] { Yield(); });
    EXPECT_EQ(Launch("1"), 1);
    game.GoOn();
}

TEST_F(LaunchedRun, EndsAtOnceWhenItIsToldNoNumber)
{
    // Declared before the launch so that it covers the failure. The name appears in small letters
    // though it was given as PlayCount.
    const ExpectedFailure expected("playcount cannot be many");
    EXPECT_EQ(Launch("many"), 2);
    // The words are refused before anything is written: no journal entry and no folder for the
    // run.
    EXPECT_TRUE(Journal::Read(Journal::SolverLog).empty());
    EXPECT_FALSE(std::filesystem::exists(Ground::Folder() / "nightly"));
}

TEST(MLAgent, IsGivenTheGameWhereThereIsOne)
{
    EnvironmentArgumentHelper::ParseArguments(std::vector<std::string>{"MLAgent", "Memory=12"});
    // With no agent registered there is nobody to hand the words to, but that is no error.
    EXPECT_FALSE(EnvironmentArgumentHelper::HasValidHandler());
    EXPECT_TRUE(EnvironmentArgumentHelper::AreUnderstood()) << "the game is played as ever";
    std::string memory;
    // The entry registers the agent while it is in scope. The words need not be parsed again, and
    // the key is asked for in small letters although it was given as Memory.
    const ListEntry agent(MLAgentEnvironmentArgumentHandler::Agents, 10, [&](const auto& arguments) { memory = arguments.at("memory"); });
    EXPECT_TRUE(EnvironmentArgumentHelper::HasValidHandler());
    EnvironmentArgumentHelper::ActivateHandler();
    EXPECT_EQ(memory, "12");
}

}
