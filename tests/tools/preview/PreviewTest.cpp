/*
 * Tests previews of levels and screens from start to finish, including their refusals. Level texts
 * are written to the test's own folder and overwritten under the same name while the preview runs,
 * which is how a maker's edits are imitated. Errors are compared by their wording. The last test
 * covers the visitor, whose data folder lasts only as long as the object.
 */
#include "tools/preview/Preview.h"

#include "engine/core/Program.h"
#include "engine/store/Folders.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/play/PlayPage.h"
#include "game/rewards/CustomHeartController.h"
#include "sandbox/Settings.h"
#include "sandbox/Visitor.h"
#include "tests/GameTest.h"
#include "tools/editor/LevelFile.h"
#include "ui_framework/pages/PageManager.h"

using namespace Engine;

namespace
{

// The moves stand alone on the first line, so a test can swap that line and keep the rest.
constexpr std::string_view nuts = R"(moves 20
goal chocolate
N = chocolate durability=2
+++++++
???????
??NNN??
???????
)";

class PreviewTest : public GameTest
{
protected:
    // Overwrites a file of the same name, so a second call with "nuts.txt" changes the level being
    // previewed.
    static std::string File(std::string_view name, std::string_view text)
    {
        const std::filesystem::path file = Ground::Folder() / name;
        WriteFile(file, text);
        return file.string();
    }

    // Gives the text of the exception, or "it is shown" if none is thrown, so that a preview that
    // wrongly succeeds fails the comparison with a readable answer.
    static std::string WhyNot(void (*preview)(const std::string&), const std::string& what)
    {
        try
        {
            preview(what);
            return "it is shown";
        }
        catch (const std::exception& error)
        {
            return error.what();
        }
    }
};

TEST_F(PreviewTest, PlaysALevelAsOftenAsItIsDrawnAnew)
{
    PrepareCleared(30);
    Play([]
    {
        const std::string file = File("nuts.txt", nuts);
        Preview::OfLevel(file);
        Preview::WaitUntilShown([] { Step(); });
        EXPECT_TRUE(IsPlayersTurn());
        EXPECT_EQ(Custom::CurrentGameData::PlayController()->AllowedMove(), 20);
        Shoot("preview-level");

        // Noted before the loss, to be compared at the end.
        const int lives = HeartSystemHelper::GetCurrentHeartCount();
        // The part kept starts at the first line break, so only "moves 20" becomes "moves 9". The
        // copy to std::string is needed because a string_view cannot be joined with + here.
        File("nuts.txt", "moves 9" + std::string(nuts.substr(nuts.find('\n'))));
        LoseLevel();
        for (int page = 0; page < 2; ++page) Tap("ContinuePopup/Close"), Wait(1);
        Tap("FailPopup/Retry");
        Tap("ReadyPopup/Play");
        WaitForTurn();
        // Nine moves instead of 20 prove that the retry read the file again.
        EXPECT_EQ(Custom::CurrentGameData::PlayController()->AllowedMove(), 9);

        // A half-typed goal: the level cannot be built from this, and the preview has to wait in
        // the lobby instead of ending.
        File("nuts.txt", "moves 7\ngoal merin");
        WinLevel();
        WaitUntil(SwitchSceneManager::IsInLobby);
        Wait(2);
        EXPECT_FALSE(Program::IsQuitting()) << "he is still writing";
        File("nuts.txt", "\xEF\xBB\xBFmoves 7" + std::string(nuts.substr(nuts.find('\n')))); // as some editors begin a file
        // Nothing is tapped here. The repaired file alone must start the level, and the 7 moves
        // tell it from the earlier ones.
        WaitUntil([] { return IsPlayersTurn() && Custom::CurrentGameData::PlayController()->AllowedMove() == 7; });
        // One loss and one win have gone by, yet neither the lives nor the progress may have
        // changed.
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), lives);
        EXPECT_EQ(Custom::PlayerInfo::HighestClearedLevelIndex(), 30);
    });
}

/// No event is on in tests.
TEST_F(PreviewTest, OpensTheScreenOfAnEventThatIsNotOn)
{
    PrepareCleared(30);
    Play([]
    {
        Preview::OfScreen("MerrikRaceProgressPopup");
        Preview::WaitUntilShown([] { Step(); });
        EXPECT_TRUE(IsShown("MerrikRaceProgressPopup"));
        Shoot("preview-screen");
    });
}

TEST_F(PreviewTest, SaysWhatCannotBeShown)
{
    Play([]
    {
        using testing::EndsWith, testing::HasSubstr, testing::StartsWith;
        const std::string folder = Ground::Folder().string() + "/";
        EXPECT_EQ(WhyNot(Preview::OfLevel, folder + "none.txt"), folder + "none.txt: No such file or directory");
        EXPECT_EQ(WhyNot(Preview::OfLevel, folder), folder + ": Is a directory");
        EXPECT_THAT(WhyNot(Preview::OfLevel, File("nuts.txt", "moves 20\ngoal meringue\n???")),
                    EndsWith("nuts.txt: line 2: what is meringue?"));
        EXPECT_THAT(WhyNot(Preview::OfLevel, File("nuts.json", "{}")), EndsWith("nuts.json: this is no level"));
        // A bare number is looked up as a level of the book, not as a file.
        EXPECT_THAT(WhyNot(Preview::OfLevel, "9999"), HasSubstr("the book has no such level"));
        // The wrong case is not accepted but brings a suggestion; the name below resembles nothing
        // and gets none.
        EXPECT_THAT(WhyNot(Preview::OfScreen, "clearpopup"), StartsWith("there is no popup or page clearpopup; there is ClearPopup, "));
        EXPECT_EQ(WhyNot(Preview::OfScreen, "xyzxyzxyz"), "there is no popup or page xyzxyzxyz");
    });
}

TEST_F(PreviewTest, AVisitorHasTheDesksSettingsAndLeavesItsMakersWorksWhereTheyAre)
{
    Play([]
    {
        const std::filesystem::path own = Folders::Data();
        Sandbox::Settings::Set("language", "ko");
        const std::filesystem::path level = Custom::LevelFile::Of("levels", 1);
        // Declared outside the block because the path is still needed after the visitor is gone.
        std::filesystem::path his;
        {
            const Sandbox::Visitor visitor;
            his = Folders::Data();
            EXPECT_NE(his, own);
            EXPECT_EQ(Sandbox::Settings::Get("language"), "ko");
            // The data folder differs but the level file does not, so a maker's levels are still
            // found during a visit.
            EXPECT_EQ(Custom::LevelFile::Of("levels", 1), level);
            Sandbox::Settings::Set("language", "ja");
        }
        EXPECT_FALSE(std::filesystem::exists(his));
    });
}

}
