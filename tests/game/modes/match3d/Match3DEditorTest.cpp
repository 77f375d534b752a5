/*
 * Tests the level editor and the size editor of the Match3D mode by working them as a maker does,
 * with clicks, keys, buttons and typed values. Enter goes from the lobby to an editor page, and
 * Shown waits for a page that has opened by another way. What is saved is checked in a second
 * Play, which starts the game again on the same files. A recurring rule is that changes are
 * neither lost without a question nor written over a file that can't be read.
 */
#include "game/modes/match3d/editor/Match3DSizeEditorPage.h"

#include "engine/drawing/Window.h"
#include "engine/interface/InputField.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "game/app/SwitchSceneManager.h"
#include "game/modes/match3d/Match3DPlayPage.h"
#include "platform/datasets/DataSetManager.h"
#include "tests/Finger.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

using namespace Engine;
using namespace Custom;

namespace
{

class Match3DEditorTest : public GameTest
{
protected:
    Match3DEditorTest() { PrepareCleared(40); }

    // The lobby has to be up before the page is switched, and the tester's rights are taken before
    // the editor opens.
    template <class P> static P& Enter(PageType page)
    {
        WaitForLobby();
        BecomeTester();
        SwitchSceneManager::SwitchPage(page);
        return Shown<P>();
    }
    template <class P> static P& Shown()
    {
        // The cast gives null while another page is current, so the wait below simply goes on.
        const auto page = [] { return dynamic_cast<P*>(Q7NModule::Thimbrel::PageManager::CurrentPage().Get()); };
        WaitUntil([&] { return page() && !SwitchSceneManager::OnLoading; });
        Step(3);
        // Looked up again after the steps. The reference holds until the next change of page, so
        // take a new one from Shown then.
        return *page();
    }
    static void Click(const SweetPreview& sweet, int button = Finger::LeftButton)
    {
        Finger::Click(OnScreen(sweet.GetNode()), button, Step);
    }
    // Compares the whole kind within one list, because the same kind can be in the catalogue and
    // in the box at once.
    static SweetPreview& Sweet(std::string_view list, std::string_view kind)
    {
        for (SweetPreview* one : Find(list)->GetAllBelow<SweetPreview>())
            if (one->Kind() == kind) return *one;
        throw std::runtime_error(fmt::format("there is no {} in the {}", kind, list));
    }
    // Presses the button directly instead of through the pointer, so it also works while a popup
    // lies in front. A later test needs that to raise two questions in a row.
    static void Push(std::string_view name)
    {
        for (Button* button : Find("Rows")->GetAllBelow<Button>())
            if (const Text* text = button->GetNode().GetBelow<Text>(); text && text->GetText() == name) return button->Press();
        throw std::runtime_error(fmt::format("there is no button {}", name));
    }

    /// He gives no answer each time, and stays with his changes.
    template <class P> static void ExpectAQuestionAt(P& page, std::initializer_list<const char*> buttons)
    {
        // The page must have unsaved changes beforehand. Closing the message counts as no answer,
        // so the page has to be there still and modified still, which also leaves it ready for the
        // next way out.
        const auto expect = [&](const char* way)
        {
            WaitFor("MessageBoxPopup");
            Tap("MessageBoxPopup/Close");
            Wait(0.5);
            EXPECT_TRUE(IsShown(page.GetName()) && page.Modified()) << way;
        };
        for (const char* button : buttons)
        {
            Push(button);
            expect(button);
        }
        // Closing the window and the Escape key have to ask just like the buttons.
        Window::AskToClose();
        expect("the window");
        PressBack();
        expect("Escape");
    }
};

TEST_F(Match3DEditorTest, ABoxIsPackedPlayedAndStillThereAfterARestart)
{
    static constexpr const char* kind = "Zaf3_Melon";
    // Hands the old number of objects over to the second Play, which has nothing else to compare
    // the saved file with.
    const int before = Play([]
    {
        auto& page = Enter<Match3DLevelEditorPage>(PageType::Match3DLevelEdit);
        page.Controller().Load(4);
        Step(2);
        Shoot("match3d-editor");
        const int count = page.Controller().Edited().ObjectCount();
        EXPECT_FALSE(page.Controller().Contains(kind));
        Click(Sweet("Catalogue", kind));
        // A second apart, the clicks don't make a double click. The third one follows the second
        // at once, and the two together add three sweets.
        Wait(1);
        Click(Sweet("Catalogue", kind));
        EXPECT_FALSE(page.Controller().Contains(kind)) << "two slow clicks are none";
        Click(Sweet("Catalogue", kind));
        EXPECT_EQ(page.Controller().CountOf(kind), 3);
        page.Controller().InputFrontCount(kind, 2);
        // Within the box a single click is enough to add three more: 3 + 3 = 6.
        Click(Sweet("Box", kind));
        EXPECT_EQ(page.Controller().CountOf(kind), 6);
        const std::string goal = page.Controller().Edited().goals.at(0).kind;
        // Takes one goal away before adding the new one, so their number stays as it was.
        page.Controller().ToggleMission(goal, false);
        page.Controller().ToggleMission(kind, true);
        Step(2);
        // The right button takes three away, so 6 become 3. The goal was set while there were 6
        // and has to shrink along.
        Click(Sweet("Box", kind), Finger::RightButton);
        EXPECT_EQ(page.Controller().Edited().goals.back().count, 3) << "a goal wants what is there";
        page.SaveAndPlay();
        auto& play = Shown<Match3DPlayPage>();
        // Three more than at the start: two clicks added six and the right button took three back.
        EXPECT_EQ(play.Controller()->Sweets().size(), size_t(count + 3));
        Wait(5);
        Shoot("match3d-editor-played");
        play.GoToLevelPageForce();
        EXPECT_EQ(Shown<Match3DLevelEditorPage>().Controller().LevelIndex(), Match3D::Level::Count - 1) << "it opens the last one";
        return count;
    });
    Play([before]
    {
        WaitForLobby();
        EXPECT_EQ(Match3D::Level::Load(4).ObjectCount(), before + 3);
        EXPECT_EQ(Match3D::Level::Load(4).goals.back().kind, kind);
        // The two in front were asked for when there were three, and have to survive both the
        // later changes and the saving.
        EXPECT_EQ(Match3D::Level::Load(4).inFront.at(0).count, 2);
    });
}

TEST_F(Match3DEditorTest, ABoxOfAllKindsIsInSight)
{
    Play([]
    {
        Match3D::EditorController& controller = Enter<Match3DLevelEditorPage>(PageType::Match3DLevelEdit).Controller();
        // One group of each kind in the catalogue makes the fullest box that the editor has to
        // show.
        for (const std::string& kind : Match3D::EditorController::Catalogue()) controller.AddBoard(kind);
        Step(3);
        Shoot("match3d-editor-full");
        const std::string last = controller.Edited().objects.back().kind;
        // The click goes to a place on the screen, so it counts only if the last sweet can be
        // reached there.
        Click(Sweet("Box", last));
        EXPECT_EQ(controller.CountOf(last), 6);

        const Vector2 place = OnScreen(Sweet("Box", last).GetNode());
        Input::Press(place, Finger::RightButton);
        // Held for 0.6 seconds, the right button opens the panel instead of taking three sweets
        // away.
        Wait(0.6);
        Input::Release(place, Finger::RightButton);
        Step(3);
        EXPECT_TRUE(IsShown("FennixObject")) << "it has the way back to the lobby";
        EXPECT_EQ(controller.CountOf(last), 6) << "it was no click";
        Shoot("match3d-editor-panel");
    });
}

TEST_F(Match3DEditorTest, ItsLevelsAreThoseOfTheMasterSet)
{
    const std::filesystem::path shipped = Ground::Folder() / "shipped";
    std::filesystem::create_directories(shipped);
    // Two sets, of which only MASTER is marked as one with levels. The folder is added before
    // Play, so the game finds it when it starts.
    WriteFile(shipped / "datasetmanager.json",
              R"({"dataSets": [{"postfix": "MASTER", "portion": 1, "isLevelSet": true}, {"postfix": "B"}]})");
    Resources::Add(New<FolderSource>(shipped), Resources::Priority::Downloaded);
    Play([]
    {
        auto& page = Enter<Match3DLevelEditorPage>(PageType::Match3DLevelEdit);
        page.Controller().Load(4);
        // The player's own set is B now, but the editor may not offer it.
        DataSetManager::SetManualPostfix("B");
        EXPECT_EQ(DataSetManager::GetPostfix(), "B");
        DropDown& choice = *Find("Match3DLevelEditorPage/Rows")->GetBelow<DropDown>();
        EXPECT_EQ(choice.Options(), std::vector<std::string>{"MASTER"});
        // The list has one entry, so the choice is cleared first; otherwise choosing entry 0 would
        // change nothing.
        choice.Select(-1, false);
        choice.Select(0);
        Step(3);
        EXPECT_EQ(DataSetManager::GetPostfix(), "MASTER");
        EXPECT_EQ(page.Controller().LevelIndex(), 3);
    });
}

TEST_F(Match3DEditorTest, EveryWayOutAsksAboutWhatIsNotSaved)
{
    Play([]
    {
        auto& levels = Enter<Match3DLevelEditorPage>(PageType::Match3DLevelEdit);
        levels.Controller().Load(0);
        Push("Previous");
        levels.Controller().Edited().seconds += 1;
        // Now there are changes, but a button that leads nowhere has nothing to ask about.
        Push("Previous");
        Step(3);
        EXPECT_FALSE(IsShown("MessageBoxPopup")) << "there is no level before the first";
        levels.Controller().NewLevel();
        const int last = levels.Controller().LevelIndex();
        // The new level is the last one, so Next has to stay on it.
        Push("Next");
        EXPECT_EQ(levels.Controller().LevelIndex(), last);
        // Loading through the controller asks nothing; the questions belong to the ways out of the
        // page.
        levels.Controller().Load(0);
        levels.Controller().Edited().seconds += 1;
        ExpectAQuestionAt(levels, {"Next", "New", "Sizes", "To the lobby"});
        Push("To the lobby");
        WaitFor("MessageBoxPopup");
        Push("Next"); // the later question is the one that he answers
        Wait(1);
        // Cancel drops the changes and goes on, while Close stays. Next was pushed last, so it
        // leads from level 0 to level 1 and not to the lobby.
        Tap("MessageBoxPopup/Cancel");
        WaitUntil([&] { return levels.Controller().LevelIndex() == 1; });
        Wait(1);
        EXPECT_TRUE(IsShown("Match3DLevelEditorPage") && !IsShown("MessageBoxPopup"));
        InputField& author = *Find("Rows")->GetAllBelow<InputField>().at(1);
        // The field keeps its focus, so the new value has not been confirmed when Escape is
        // pressed.
        author.Focus();
        author.SetValue("Anna");
        PressBack();
        WaitFor("MessageBoxPopup"); // what he is still writing counts too
        Tap("MessageBoxPopup/Cancel");
        WaitForLobby();

        auto& sizes = Enter<Match3DSizeEditorPage>(PageType::Match3DSizeEdit);
        sizes.Edited().totalPlaySceneRatio += 1;
        ExpectAQuestionAt(sizes, {"Levels", "To the lobby"});
        Push("Levels");
        Tap("MessageBoxPopup/Cancel");
        Shown<Match3DLevelEditorPage>();
        // The editor was opened anew and has no changes, so it leaves without a question.
        Push("To the lobby");
        WaitForLobby();
    });
}

TEST_F(Match3DEditorTest, ALostFileIsNoSurprise)
{
    Play([]
    {
        auto& page = Enter<Match3DLevelEditorPage>(PageType::Match3DLevelEdit);
        // A directory with the name of the file makes the saving fail.
        std::filesystem::create_directories(Match3D::MakersFiles::Level(page.Controller().LevelIndex())); // where the file should go
        const ExpectedFailure expected("Is a directory");
        page.Controller().Edited().seconds += 1;
        Finger::PressKeys({Key::P}, Step);
        WaitFor("MessageBoxPopup");
        // With the message in front the key must do nothing, or a second failure would follow the
        // first.
        Finger::PressKeys({Key::P}, Step); // rests behind the popup
        Tap("MessageBoxPopup/Ok");
        Step(30);
        // After a failed save the changes still count as unsaved, and the page doesn't switch to
        // the game.
        EXPECT_TRUE(page.Controller().IsModified());
        EXPECT_FALSE(SwitchSceneManager::OnLoading);
    });
}

TEST_F(Match3DEditorTest, ADamagedBoxIsNotOverwritten)
{
    Play([]
    {
        // The index right after the last level. The text breaks off within a list, so it can't be
        // parsed.
        const std::filesystem::path last = Match3D::MakersFiles::Level(Match3D::Level::Count);
        const std::string damaged = "{\"seconds\": 90, \"objects\": [";
        std::filesystem::create_directories(last.parent_path());
        WriteFile(last, damaged);
        const ExpectedFailure expected("line 1, column");
        const auto hearOfIt = [&]
        {
            WaitFor("MessageBoxPopup");
            // The message has to name the file, so that the maker knows which one to mend.
            EXPECT_NE(TextOf("MessageBoxPopup/Message").find(last.filename().string()), std::string::npos);
            Tap("MessageBoxPopup/Ok");
            Wait(0.5);
        };
        auto& page = Enter<Match3DLevelEditorPage>(PageType::Match3DLevelEdit); // opens the last one
        hearOfIt();
        EXPECT_GT(Find("Catalogue")->ChildCount(), 0);
        // The damaged file keeps its index, Count, so the new level gets the one after it.
        EXPECT_EQ(page.Controller().LevelIndex(), Match3D::Level::Count + 1) << "a new one";
        EXPECT_EQ(page.Controller().Edited().seconds, 0) << "its maker sets the time";

        page.Controller().Load(Match3D::Level::Count - 1);
        // One step to the right of Count - 1 meets the damaged file again: it is reported, and the
        // editor stays where it was.
        page.Right().Start();
        hearOfIt();
        EXPECT_EQ(page.Controller().LevelIndex(), Match3D::Level::Count - 1);
        // This has to write the level that is shown, and leave the damaged text as it was, letter
        // for letter.
        page.Save();
        EXPECT_EQ(ReadFile(last), damaged);
    });
}

TEST_F(Match3DEditorTest, TheSizeOfASweetStays)
{
    static constexpr const char* kind = "Zaf3_Cookie";
    Play([]
    {
        auto& page = Enter<Match3DSizeEditorPage>(PageType::Match3DSizeEdit);
        page.Choose(kind);
        // None of these fits: 0 and -2 lie below the range of 0.1 to 5, and 1000 above it. They go
        // into both the common ratio and that of the kind, so both are checked after each entry.
        for (const char* typed : {"0", "-2", "1000"})
            for (InputField* size : Find("Rows")->GetAllBelow<InputField>())
            {
                size->Focus();
                size->SetValue(typed);
                size->Unfocus();
                const float all = page.Edited().totalPlaySceneRatio, one = page.Edited().Find(kind).playSceneScaleRatio;
                EXPECT_TRUE(std::min(all, one) >= 0.1f && std::max(all, one) <= 5) << typed;
            }
        page.Edited().totalPlaySceneRatio = 1;
        page.Edited().Of(kind).playSceneScaleRatio = 2;
        Step(2);
        Shoot("match3d-sizes");
        page.ChangeTab(Match3DSizeEditorPage::Tab::UI);
        Step(2);
        for (const Key key : {Key::Up, Key::Right}) // the arrows move it to the side at first
        {
            // The key is let go at the end of each round, so Up is no longer held when Right is
            // pressed.
            const Finger::HeldKeys held({key}, Step);
            Step(4);
            EXPECT_EQ(page.Edited().Find(kind).slotPosX > 3, key == Key::Right);
        }
        Shoot("match3d-sizes-tray");
        page.Save();
        // Changed after the saving and dropped by Cancel below, so the next start has to find 2
        // and not 3.
        page.Edited().Of(kind).playSceneScaleRatio = 3;
        // The keys are released when the object goes, which makes this one short press.
        const auto press = [](Key key) { const Finger::HeldKeys held({key}, Step); };
        press(Key::F1);
        press(Key::Escape);
        Wait(0.2);
        EXPECT_FALSE(IsShown("HotKeyView"));
        EXPECT_TRUE(IsShown("Match3DSizeEditorPage")) << "it closed only the list of keys";
        press(Key::Escape);
        WaitFor("MessageBoxPopup");
        Shoot("match3d-sizes-unsaved");
        Tap("MessageBoxPopup/Cancel");
        WaitForLobby();
    });
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Match3D::SizeDataLoader::Data().Find(kind).playSceneScaleRatio, 2);
        SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{1, Match3D::Level::Load(0)});
        Shown<Match3DPlayPage>();
        std::map<std::string, float> sizes;
        for (const Match3D::HeapObject* sweet : Find("Heap")->GetAllBelow<Match3D::HeapObject>())
            sizes[sweet->GetNode().Name()] = sweet->GetNode().Scale().x;
        // Dividing by another sweet takes out the scale that both share. Both kinds have to be in
        // the first box, or at() throws.
        EXPECT_NEAR(sizes.at(kind) / sizes.at("Zaf3_Strawberry"), 2, 0.01);
    });
}

}
