/*
 * Works the level editor inside the real game with mouse, keys and inspector controls, then checks
 * the board, the level's text and the files on disk. Saved() is the usual yardstick: two equal
 * texts mean that an edit was taken back in full or that nothing was touched. A test enters the
 * editor before it uses Editor() or the helpers built on it, because they reach through
 * EditPage::Instance, which is gone during a trial. The input helpers pass Step on, so that frames
 * go by and the game notices the input. Files written in one Play are found by the next Play of
 * the same test.
 */
#include "tools/editor/EditPage.h"
#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "engine/drawing/Window.h"
#include "engine/interface/InputField.h"
#include "engine/store/Folders.h"
#include "foundation/config/Configuration.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "game/analytics/LogHelper.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/rules/blockers/CustomCollectColorPiece.h"
#include "game/rules/blockers/CustomDirectionClearBlockerPiece.h"
#include "game/rules/blockers/CustomFixedBlockerPiece.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/definition/CustomLevelInitializer.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/ui/PopupUtility.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/matching/Creator.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/TileModifiers.h"
#include "match3/view/InputHandler.h"
#include "platform/consent/account/SessionExpiredHelper.h"
#include "sandbox/Journal.h"
#include "tests/Await.h"
#include "tests/Finger.h"
#include "tests/game/modes/minigame/MiniGamePlayer.h"
#include "tools/editor/CopyAndPasteHandler.h"
#include "tools/editor/EditorPopups.h"
#include "tools/editor/LevelFile.h"
#include "tools/editor/SettingEditors.h"
#include "tools/levels/LevelSketch.h"
#include "tools/makers/SheetManager.h"

using namespace Engine;
using namespace Custom;
using Q7NModule::VQConsent::SessionExpiredHelper;

namespace
{

/// The real editor, with a mouse and a keyboard.
class EditPageTest : public GameTest
{
protected:
    EditPageTest() { PrepareCleared(20); }

    // Ask for it again after a trial instead of keeping the reference: the page goes away when
    // play begins, and Instance is set again on the way back.
    static EditPage& Editor() { return *EditPage::Instance; }
    static EditGameController& Level() { return Editor().Inspector().Controller(); }
    // This is the text of the level as it stands in the editor, not what lies in the file, so
    // edits show in it before they are saved.
    static std::string Saved() { return Editor().Inspector().CurrentLevelData(); }
    // The numbers name a cell of the present board. After a column has been taken off at the left,
    // what stood at x 5 is found at x 4.
    static Tile& At(int x, int y) { return *Ptr(Level().GetTile(x, y)); }
    static Vector2 OnBoard(const Tile& tile) { return OnScreen(Editor().Board().GetTileView(tile)->GetNode()); }

    // The number is set before the page opens, because the editor opens the level that was set
    // last.
    static void Enter(int level = 12)
    {
        EditInspector::SetLevelIndex(level);
        EnterWithTheLastNumber();
    }
    // Used alone in a later session, this shows which number the editor has remembered.
    static void EnterWithTheLastNumber()
    {
        WaitForLobby();
        BecomeTester();
        SwitchSceneManager::SwitchPage(PageType::Edit);
        WaitForEditor();
    }
    static void WaitForEditor()
    {
        // The page can be there while the switch to it is still loading, so both are asked. The
        // few frames after that let the views come up before anything is clicked.
        WaitUntil([] { return EditPage::Instance && !SwitchSceneManager::OnLoading; });
        Step(3);
    }

    static void EnterPlay()
    {
        // The editor has to be gone first, or the wait for a turn would begin while the old page
        // is still up.
        WaitUntil([] { return !EditPage::Instance && !SwitchSceneManager::OnLoading; });
        WaitForTurn();
    }

    /// Marks what the palette has of this class, the first of several.
    template <class T> static void Choose(const std::function<bool(const T&)>& fits = [](const T&) { return true; })
    {
        // The first tool that is of class T and fits is clicked, and the loop is left there. FAIL
        // returns only from this method, so the test itself goes on with whatever was marked
        // before.
        for (const Weak<View::EntityView>& tool : Editor().Palette().Tools())
            if (const T* entity = tool->GetEntity()->As<T>(); entity && fits(*entity)) return Click(tool->GetNode());
        FAIL() << "the palette has none";
    }
    static void Click(const Node& node) { Finger::Click(OnScreen(node), Finger::LeftButton, Step); }
    // What a click does depends on what is marked. With a tool marked the left button lays it
    // down, with none it selects the cell, and the right button takes a piece off.
    static void Paint(int x, int y, int button = Finger::LeftButton) { Finger::Click(OnBoard(At(x, y)), button, Step); }
    // The keys of one list are held together, as in Command and Z. To hold a key over several
    // actions, use Finger::HeldKeys, which lets go at the end of its scope.
    static void Press(const std::vector<Key>& keys) { Finger::PressKeys(keys, Step); }

    // ---- the inspector
    static EditInspectorUI& Panel() { return *Editor().GetNode().GetBelow<EditInspectorUI>(); }
    static void Show(InspectorTab tab)
    {
        Control<Toggle>(NameOf(tab)).SetOn(true);
        Step(3);
    }
    template <class T> static T& Control(std::string_view name, int which = 0) // on the line that says so
    {
        // Finds a control by the words beside it. The counter goes down only on labels with the
        // same text: with which = 1 the first "How many" makes it 0 and is passed over, and the
        // second is taken. A label that lies inside its button or toggle finds the control above
        // itself; otherwise the control is looked for under the label's parent.
        for (const Text* text : Panel().GetNode().GetAllBelow<Text>())
        {
            if (text->GetText() != name || which-- > 0) continue;
            if (T* control = text->GetNode().GetAbove<T>()) return *control;
            return *text->GetNode().Parent()->GetBelow<T>();
        }
        // A reference must be returned, so a missing label can only be told by an exception, which
        // ends the test.
        throw std::runtime_error(fmt::format("there is no {}", name));
    }
    static void Push(std::string_view name, int which = 0)
    {
        Control<Button>(name, which).Press();
        Step(3);
    }
    static void Open(std::string_view part)
    {
        // The toggle is set and not pressed, so a part that is open already stays open.
        Control<Toggle>(part).SetOn(true);
        Step(3);
    }
    static void Write(std::string_view name, const std::string& text, int which = 0)
    {
        InputField& field = Control<InputField>(name, which);
        // The field is left again at the end, because letters such as A are text and not shortcuts
        // while a field has the focus.
        field.Focus();
        field.SetValue(text);
        field.Unfocus();
        Step(3);
    }
};

TEST_F(EditPageTest, IsForTestersOnly)
{
    Play([]
    {
        WaitForLobby();
        SwitchSceneManager::SwitchPage(PageType::Edit);
        // A refused switch gives no sign to wait for. Sixty frames are enough for the page to show
        // up if it were let through.
        Step(60);
        WaitForLobby();
        EXPECT_FALSE(EditPage::Instance);
    });
}

TEST_F(EditPageTest, OpensAtOnceWhenTheProgramIsStartedForIt)
{
    // The player has to be a tester before the session begins, since the editor opens at once and
    // there is no lobby in which to become one.
    Prepare([] { BecomeTester(); });
    Play([]
    {
        EnvironmentArgumentHelper::ParseArguments(std::vector<std::string>{"LevelEditor"});
        WaitForEditor();
        Press({Key::A});
        WaitForTurn();
        EXPECT_EQ(Find("PlayPage/Level/Board")->LocalPosition(), CustomPlayGameView::GameViewOffset) << "a trial opens as any level does";
        Shoot("editor-first-trial");
    });
}

TEST_F(EditPageTest, TheLobbyOpensTheLevelThatIsTypedThere)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        for (const CheatElements::StripButton& button : CheatElements::Strip.Answers())
            if (button.name == "Editor") button.click("12");
        WaitForEditor();
        EXPECT_EQ(EditInspector::LevelIndex(), 12);
    });
}

/// A program that has no page for it.
TEST_F(EditPageTest, AnyHostCanShowTheEditor)
{
    // It writes down its callbacks in the order they come, so that one comparison at the end
    // covers which were called, how often and when.
    struct Host final : Object, IEditViewInitializer
    {
        std::string heard;
        Ref<IGameInitializer> GameInitializer() override { return New<CustomGameInitializer>(); }
        Ref<ILevelInitializer> LevelInitializer() override { return New<CustomLevelInitializer>(); }
        void Play(EditView&) override { heard += "play "; }
        void OnEnterEditView(EditView&) override { heard += "enter "; }
        void OnInitialize(EditView& view) override { heard += fmt::format("initialize {} ", view.Controller().Tiles().size()); }
        void OnLeaveEditView(EditView&) override { heard += "leave"; }
    };
    Play([]
    {
        WaitForLobby();
        // No host has been named yet, so the call has nothing to show the editor with and leaves
        // no view.
        LevelEditorHelper::ShowEditor();
        EXPECT_FALSE(LevelEditorHelper::View()) << "nobody shows it";

        BecomeTester();
        EditInspector::SetLevelIndex(4);
        const Ref<Host> host = New<Host>();
        LevelEditorHelper::Initialize(*host);
        LevelEditorHelper::ShowEditor();
        // The second call finds the editor open and only logs that. The host hears "enter" a
        // single time.
        LevelEditorHelper::ShowEditor();
        EXPECT_TRUE(WasLogged("이미 열려있습니다."));
        Step(5);
        EXPECT_EQ(EditInspector::LevelIndex(), 1) << "a new level, which is saved at once";
        EXPECT_TRUE(std::filesystem::exists(LevelFile::Of("", 1)));
        Shoot("editor-upright");
        EditTool& palette = LevelEditorHelper::View()->Palette();
        palette.SelectEntity(*palette.Tools().front());
        Press({Key::Escape});
        EXPECT_FALSE(palette.GetCurrentEntityView());
        // With a host, this key calls the host's Play and changes no page, which leaves the editor
        // open until DestroyEditor.
        Press({Key::A});
        LevelEditorHelper::DestroyEditor();
        EXPECT_FALSE(LevelEditorHelper::View());
        // The 0 tells that OnInitialize comes before the board has any tiles, so a host must not
        // count on them there.
        EXPECT_EQ(host->heard, "enter initialize 0 play leave");
    });
}

TEST_F(EditPageTest, Looks)
{
    Play([]
    {
        Enter();
        const std::string before = Saved();
        Shoot("editor");
        for (const InspectorTab tab :
             {InspectorTab::Goals, InspectorTab::Board, InspectorTab::Pieces, InspectorTab::Falls, InspectorTab::Cameras})
        {
            Show(tab);
            Shoot(fmt::format("editor-{}", NameOf(tab)));
        }
        // Going through the tabs must not change the level, although each of them builds controls
        // from its values.
        EXPECT_EQ(Saved(), before);
        for (const Weak<View::EntityView>& tool : Editor().Palette().Tools())
        {
            Input::Move(OnScreen(tool->GetNode()));
            Step(); // each has a word
        }
        Shoot("editor-described");
        Show(InspectorTab::Level);
        Control<DropDown>("Levels").Open();
        Step(3);
        Shoot("editor-folders");
        // The click lands on the board while the list is open. It has to close the list.
        Finger::Click(OnBoard(At(4, 4)), Finger::LeftButton, Step);
        EXPECT_FALSE(Control<DropDown>("Levels").IsOpen());
        Show(InspectorTab::Goals);
        Push("Goal 2");
        Step(40);
        Shoot("editor-pick-goal");
        Tap("GoalPopup/Close");
        Step(30);
        // The pointer is only moved there: C acts on the cell under it, without a click or a
        // selection.
        Input::Move(OnBoard(At(7, 9)));
        Press({Key::C});
        Step(40);
        Shoot("editor-pick-creator");
    });
}

/// A hole, a creator, a 2x2 piece over them, and a paste.
TEST_F(EditPageTest, WhatIsDoneToABoardCanBeTakenBack)
{
    Play([]
    {
        Enter();
        const std::string before = Saved();
        // The palette's tool for a hole is the modifier that makes a tile invisible, so the class
        // alone does not single it out.
        Choose<TileModifier>([](const TileModifier& modifier) { return !modifier.Visible(); });
        Paint(4, 4);
        EXPECT_FALSE(At(4, 4).Visible());
        Choose<DefaultCreator>();
        Paint(5, 4);
        EXPECT_TRUE(At(5, 4).HasCreator());
        Choose<CustomHitAllPiece>();
        Paint(3, 2);
        // A 2x2 piece painted at (3, 2) lies on x 3 to 4 and y 2 to 3, and any of these four cells
        // leads to it. That is why the right click on (4, 3) below removes it from (3, 2) as well.
        for (const auto& [x, y] : {std::pair(3, 2), {4, 2}, {3, 3}, {4, 3}}) EXPECT_TRUE(At(x, y).GetEntity<CustomHitAllPiece>());
        Paint(4, 3, Finger::RightButton);
        EXPECT_FALSE(At(3, 2).GetEntity<CustomHitAllPiece>()) << "the right button takes it off, wherever it is touched";
        Paint(3, 2);
        Shoot("editor-painted");

        Press({Key::Escape});
        Paint(3, 2); // with nothing marked, a click selects
        {
            // Shift stretches the selection from (3, 2) to (5, 4), which makes nine cells. Without
            // it the second click would begin a new selection.
            const Finger::HeldKeys shift({Key::LeftShift}, Step);
            Paint(5, 4);
        }
        Press({Key::LeftCommand, Key::C});
        // The copy's corner moves from (3, 2) to (1, 4), so every cell goes 2 left and 2 down. The
        // hole goes from (4, 4) to (2, 6), the creator from (5, 4) to (3, 6), and the piece covers
        // (2, 5).
        Paint(1, 4);
        Press({Key::LeftCommand, Key::V});
        EXPECT_TRUE(At(2, 5).GetEntity<CustomHitAllPiece>());
        EXPECT_FALSE(At(2, 6).Visible());
        EXPECT_TRUE(At(3, 6).HasCreator());
        Shoot("editor-pasted");

        const std::string after = Saved();
        EXPECT_NE(before, after);
        // There were six edits: hole, creator, piece, its removal, piece and paste. Eight presses
        // are more than enough, and the surplus must do nothing at either end of the history.
        for (int i = 0; i < 8; ++i) Press({Key::LeftCommand, Key::Z});
        EXPECT_EQ(Saved(), before);
        for (int i = 0; i < 8; ++i) Press({Key::LeftCommand, Key::LeftShift, Key::Z});
        EXPECT_EQ(Saved(), after);
    });
}

TEST_F(EditPageTest, WhatWasCopiedCanBePastedIntoAnotherLevel)
{
    Play([]
    {
        Enter(12);
        Choose<TileModifier>([](const TileModifier& modifier) { return !modifier.Visible(); });
        Paint(4, 4);
        Press({Key::Escape});
        Paint(4, 4);
        Press({Key::LeftCommand, Key::C});
        // Marked as unchanged, the level can be left without the question whether to save it,
        // which would stand in the way of the bracket key.
        Editor().Inspector().SetModified(false);
        Press({Key::RightBracket});
        Step(3);
        ASSERT_EQ(EditInspector::LevelIndex(), 13);

        // The target has to be visible beforehand, or the pasted hole would prove nothing.
        const Tile& target = **std::ranges::find_if(Level().Tiles(), [](const Tile* tile) { return tile->Visible(); });
        Paint(target.X(), target.Y());
        Press({Key::LeftCommand, Key::V});
        EXPECT_FALSE(target.Visible());
    });
}

/// All that the palette has, over whatever lies there by then. It can also be drawn.
TEST_F(EditPageTest, EachPieceCanBeTakenBackAndTakenOver)
{
    Play([]
    {
        Enter();
        // The seed makes the cells, and with them the list of states, the same in every run.
        Random::SetSeed(5);
        std::vector<std::string> states{Saved()};
        for (const Weak<View::EntityView>& tool : Editor().Palette().Tools())
        {
            Editor().Palette().SelectEntity(*tool);
            Paint(Random::Range(0, 9), Random::Range(0, 10));
            // Only a text that differs from the last one counts as a state. A tool may well change
            // nothing where it lands.
            if (const std::string now = Saved(); now != states.back()) states.push_back(now);
        }
        EXPECT_GT(states.size(), 100u);
        // A second controller is filled from the sketch of this level, so that the drawing can be
        // compared without touching the board that is being edited.
        const auto drawn = New<EditGameController>(Level().Initializer(), nullptr);
        LevelSketch::Load(*drawn, LevelSketch::Of(Level())); // as a page of the book
        for (size_t i = 0; i < Level().Tiles().size(); ++i) EXPECT_EQ(drawn->Tiles()[i]->Visible(), Level().Tiles()[i]->Visible()) << i;
        const size_t steps = Editor().Palette().Tools().size(); // those that changed nothing too
        // Walks back from the last state but one; with three states i is 1, then 0. Steps are
        // undone until the text is no longer states[i + 1], and then it must be exactly states[i].
        // Steps that changed nothing need extra presses, and the number of tools keeps a broken
        // undo from looping forever.
        for (size_t i = states.size() - 1; i-- > 0;)
        {
            for (size_t step = 0; step < steps && Saved() == states[i + 1]; ++step) Press({Key::LeftCommand, Key::Z});
            ASSERT_TRUE(Saved() == states[i]) << i;
        }
        for (size_t step = 0; step < steps; ++step) Press({Key::LeftCommand, Key::LeftShift, Key::Z});
        EXPECT_TRUE(Saved() == states.back());
    });
}

TEST_F(EditPageTest, TheSameEditIsDoneTwiceOnlyAfterItWasTakenBack)
{
    Play([]
    {
        Enter();
        Choose<CustomHitAllPiece>();
        Paint(3, 2);
        // This takes the piece off behind the back of the history, where the edit still counts as
        // done. The same Paint is therefore ignored until Command and Z has taken the step back.
        At(3, 2).GetEntity<CustomHitAllPiece>()->UndoApply(Level(), At(3, 2));
        Paint(3, 2);
        EXPECT_FALSE(At(3, 2).GetEntity<CustomHitAllPiece>());
        Press({Key::LeftCommand, Key::Z});
        Paint(3, 2);
        EXPECT_TRUE(At(3, 2).GetEntity<CustomHitAllPiece>());
    });
}

TEST_F(EditPageTest, AStepThatFailsHalfwayCanBeTakenBack)
{
    Play([]
    {
        Enter();
        const std::string before = Saved();
        // The exception thrown on purpose below is announced here, so that it does not count as a
        // failure of the test.
        const ExpectedFailure expected("halfway");
        // Do has to keep the step even though its function throws: the tile is hidden already, and
        // without a step nothing could bring it back.
        Editor().Board().Do([]
        {
            At(4, 4).SetVisible(false);
            throw std::runtime_error("halfway");
        });
        EXPECT_NE(Saved(), before);
        Press({Key::LeftCommand, Key::Z});
        EXPECT_EQ(Saved(), before);
    });
}

TEST_F(EditPageTest, KeysReachWhatLiesOnTheBoard)
{
    Play([]
    {
        Enter();
        // It asks the piece's own view node, because hiding concerns only the view and leaves the
        // level as it is.
        const auto isSeen = [](int x, int y)
        { return Editor().Board().GetTileView(At(x, y))->GetEntityView(*At(x, y).Piece())->GetNode().IsActiveSelf(); };
        Press({Key::Up});
        EXPECT_FALSE(isSeen(4, 4));
        Choose<CustomHitAllPiece>();
        Paint(3, 2);
        EXPECT_TRUE(isSeen(4, 4)) << "whatever comes, nothing stays hidden";

        Choose<CustomDirectionClearBlockerPiece>();
        // The pointer stays on this cell after the click, and the keys below act on the piece
        // under it.
        Paint(6, 4);
        const auto* cannon = At(6, 4).GetEntity<CustomDirectionClearBlockerPiece>();
        const int durability = cannon->Durability();
        // D has to stay down while Left is pressed; the two together lower the durability by one.
        const Finger::HeldKeys held({Key::D}, Step);
        Press({Key::Left});
        EXPECT_EQ(cannon->Durability(), durability - 1);
    });
}

TEST_F(EditPageTest, KeysReachWhatLiesInThePalette)
{
    Play([]
    {
        Enter();
        const std::string before = Saved();
        Choose<CustomDirectionClearBlockerPiece>();
        const Finger::HeldKeys held({Key::R}, Step);
        // R with an arrow turns the piece that is marked in the palette. The level's text stays
        // the same until that piece is painted.
        Press({Key::Right});
        EXPECT_EQ(Saved(), before);
        Paint(4, 4);
        const auto* cannon = At(4, 4).GetEntity<CustomDirectionClearBlockerPiece>();
        ASSERT_TRUE(cannon);
        EXPECT_EQ(cannon->Direction(), Direction::RIGHT) << "a quarter turn";
        EXPECT_EQ(cannon->Width(), 2);
    });
}

TEST_F(EditPageTest, AWonPlayTestLeadsBack)
{
    Play([]
    {
        Enter();
        Choose<TileModifier>([](const TileModifier& modifier) { return !modifier.Visible(); });
        Paint(4, 4);
        // Select takes the place in the list. The choice belongs to the trial, where it comes out
        // as the blue companion.
        Control<DropDown>("Who comes along").Select(3);
        Press({Key::A});
        Tap("MessageBoxPopup/Ok"); // the change is saved first
        const std::string played = Saved();
        EnterPlay();
        EXPECT_EQ(CharacterBoosterHelper::Companion(), CustomCharacterBoosterIndex::Blue);
        EXPECT_FALSE(CurrentGameData::Controller()->GetTile(4, 4)->Visible());
        Shoot("editor-play-test");
        // An item is noted as used during the trial, to see afterwards that the way back to the
        // editor forgets it.
        LogHelper::AddUsedItemOnClearInfoLogger("hammer");
        WinLevel();
        WaitForEditor();
        EXPECT_EQ(LogHelper::GetUsedItemCount("hammer"), 0) << "it was used in the trial";
        EXPECT_EQ(Saved(), played);
        Press({Key::LeftControl, Key::R});
        Tap("MessageBoxPopup/Ok");
        Step(30);
        EXPECT_NE(Saved(), played);
        // The trial plays what was saved and not what the editor shows, so the hole is there again
        // although the reset has removed it from the screen.
        Press({Key::A});
        EnterPlay();
        EXPECT_FALSE(CurrentGameData::Controller()->GetTile(4, 4)->Visible()) << "a reset that was not saved has changed nothing";
        LoseLevel();
        // Back is pressed until the offer to go on is gone, since one press may not be enough to
        // get past it.
        WaitFor("ContinuePopup");
        while (IsShown("ContinuePopup")) PressBack(), Step();
        Tap("FailPopup/Retry");
        Tap("ReadyPopup/Play");
        WaitForTurn();
        EXPECT_FALSE(CurrentGameData::Controller()->GetTile(4, 4)->Visible()) << "the same trial begins again";
        LogHelper::AddUsedItemOnClearInfoLogger("hammer");
        // This key leaves a running trial. The way back must clean up as it does after a win.
        Press({Key::E});
        WaitForEditor();
        EXPECT_EQ(LogHelper::GetUsedItemCount("hammer"), 0);
        EXPECT_EQ(Saved(), played);
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 20);
    });
    // A new session can know the hole only from the file on disk.
    Play([]
    {
        Enter();
        EXPECT_FALSE(At(4, 4).Visible()) << "it is in the maker's own file";
        // The editor is open already, so the new number has no effect until OpenLevel reads that
        // level.
        EditInspector::SetLevelIndex(1);
        Editor().Inspector().OpenLevel();
        Press({Key::A});
        EnterPlay();
        EXPECT_FALSE(CharacterBoosterHelper::IsActivated()) << "all are locked so early";
    });
}

/// A board in two parts, from nothing, with the editor's own controls.
TEST_F(EditPageTest, AMiniGameIsMadeHere)
{
    const std::string made = Play([]
    {
        Enter(300);
        // The number 300 has no level in this folder, so the choice must move it to one that has a
        // file.
        Control<DropDown>("Levels").Select(1);
        Step(3);
        EXPECT_FALSE(LevelFile::Find(EditInspector::SavePath(), EditInspector::LevelIndex()).empty()) << "there are not so many";
        // There is no level 77 here yet, and Go therefore begins a new one.
        Write("Number", "77");
        Push("Go");
        EXPECT_EQ(Level().Width(), 26) << "a new one begins with a board that can be played";

        Show(InspectorTab::Board);
        Write("Columns", "17");
        // The typed number changes nothing by itself; the button does the resizing.
        Push("Resize");
        EXPECT_EQ(Level().Width(), 17);
        Show(InspectorTab::Cameras);
        {
            const Finger::HeldKeys shift({Key::LeftShift}, Step);
            Finger::Click(OnBoard(At(3, 3)), Finger::LeftButton, Step);
            Shoot("editor-minigame");
        }
        Open("1 Camera"); // the third one has gone with its part of the board
        Write("How many", "3");
        Open("2 Camera");
        // Both parts are open now and each has a line "How many". The 1 picks the second of them.
        Write("How many", "4", 1);
        Show(InspectorTab::Goals);
        Write("How many", "3");
        Shoot("editor-minigame-goals");

        Press({Key::A});
        Tap("MessageBoxPopup/Ok");
        const std::string text = Saved();
        WaitFor("MiniGameTutorialPopup");
        Tap("MiniGameTutorialPopup/Go");
        // The mini game has its own sign of being ready, so EnterPlay, which waits for a turn on
        // an ordinary board, is of no use here.
        WaitUntil([] { return !EditPage::Instance && !SwitchSceneManager::OnLoading && MiniGamePlayer::IsReady(); });
        MiniGamePlayer::PlayUntil([] { return MiniGamePlayer::Page().IsGameEnd(); });
        WaitForEditor();
        // The comparison is made inside EXPECT_TRUE so that a failure does not print two whole
        // levels.
        EXPECT_TRUE(Saved() == text);
        Shoot("editor-minigame-back");
        return text;
    });
    Play([&]
    {
        // The number outlives the session but the folder does not: 77 first means the map's level,
        // until the other folder is chosen again.
        EnterWithTheLastNumber();
        EXPECT_EQ(EditInspector::LevelIndex(), 77);
        EXPECT_FALSE(Saved() == made) << "it is the map's level 77";
        Control<DropDown>("Levels").Select(1);
        Step(3);
        EXPECT_TRUE(Saved() == made);
    });
}

/// Whatever is done, only the level at hand is written, and what is written can be read.
TEST_F(EditPageTest, NoFileIsHurt)
{
    Play([]
    {
        Enter(12);
        const std::string folder = EditInspector::SavePath();
        // The walk begins at 12 and the bracket keys go one level at a time, so the cut-off file
        // at 11 and the empty one at 14 lie close enough to be run into. The one at 900 is a good
        // level that nothing should touch.
        WriteFile(LevelFile::Of(folder, 11), "{\"width\": 3, \"tiles\": [");
        WriteFile(LevelFile::Of(folder, 14), "");
        WriteFile(LevelFile::Of(folder, 900), Saved());
        // Takes a picture of a folder, with the path of every file and its whole text, so that two
        // pictures show what was written in between.
        const auto filesIn = [](const std::filesystem::path& root)
        {
            std::map<std::filesystem::path, std::string> all;
            for (const auto& entry : std::filesystem::recursive_directory_iterator(root))
                if (entry.is_regular_file()) all[entry.path()] = ReadFile(entry.path());
            return all;
        };
        const auto own = LevelFile::Of(folder, 1).parent_path(), shipped = Folders::Assets() / "levels";
        const auto shippedBefore = filesIn(shipped);

        const auto somewhere = [](int button)
        {
            // A tile can lie outside the view or under something else. The click is made only if
            // the board finds this very tile at that point, otherwise nothing is done.
            const Tile& tile = *Level().Tiles()[size_t(Random::Range(0, int(Level().Tiles().size())))];
            if (Editor().Board().TileAt(OnBoard(tile)).Get() == &tile) Finger::Click(OnBoard(tile), button, Step);
        };
        // One of these ten is drawn at every turn. Saving stands in the list twice, which gives it
        // two chances in ten.
        const std::function<void()> acts[] = {
            [&] // a piece
        {
            const auto& tools = Editor().Palette().Tools();
            Click(tools[size_t(Random::Range(0, int(tools.size())))]->GetNode());
            for (int i = 0; i < 4; ++i) somewhere(Finger::LeftButton);
            somewhere(Finger::RightButton);
        },
            [&] // a paste
        {
            Press({Key::Escape});
            somewhere(Finger::LeftButton);
            {
                const Finger::HeldKeys shift({Key::LeftShift}, Step);
                somewhere(Finger::LeftButton);
            }
            Press({Key::LeftCommand, Key::C});
            somewhere(Finger::LeftButton);
            Press({Key::LeftCommand, Key::V});
        },
            [] { Editor().Inspector().Resize(LevelUtility::ResizeOption(Random::Range(0, 8))); },
            [] { Press({Key::LeftCommand, Key::Z}); },
            [] { Press({Key::LeftCommand, Key::LeftShift, Key::Z}); },
            [] { Press({Random::Range(0, 2) ? Key::LeftBracket : Key::RightBracket}); },
            [] { Press({Key::LeftControl, Key::S}); },
            [] { Press({Key::LeftControl, Key::S}); },
            [] { Press({Key::LeftControl, Key::N}); },
            [] { Press({Key::LeftControl, Key::R}); },
        };
        const auto answer = []
        {
            // One answer can bring up another question, so this goes on until no box with an Ok is
            // left.
            while (const Ptr<Node> ok = Find("MessageBoxPopup/Ok"))
            {
                const Ptr<Node> no = Find("MessageBoxPopup/Cancel");
                // An offer to replace a file is always declined, which keeps other levels out of
                // it. Other questions are cancelled one time in three, and a box without Cancel
                // gets its Ok.
                const bool replaces = TextOf("MessageBoxPopup/Message").find("replace") != std::string::npos;
                (no && (replaces || Random::Range(0, 3) == 0) ? no : ok)->Get<Button>()->Press();
                Wait(0.5);
            }
        };

        Random::SetSeed(3);
        int written = 0;
        auto before = filesIn(own);
        for (int i = 0; i < 150; ++i)
        {
            // An act can save one level and then open another, so a written file may belong to the
            // number from before or to the one after.
            const auto former = LevelFile::Of(folder, EditInspector::LevelIndex());
            acts[Random::Range(0, int(std::size(acts)))]();
            answer();
            auto after = filesIn(own);
            for (const auto& [file, text] : after)
            {
                if (before.contains(file) && before[file] == text) continue;
                ++written;
                EXPECT_TRUE(file == former || file == LevelFile::Of(folder, EditInspector::LevelIndex())) << file;
                // What was written has to be readable as a level, even if the next step would
                // write over it.
                EXPECT_TRUE(LevelFile::IsLevel(Level().Initializer(), text)) << file;
            }
            before = std::move(after);
        }
        // Without a fair number of writes the checks in the loop would have had nothing to look
        // at.
        EXPECT_GT(written, 10);
        EXPECT_EQ(filesIn(shipped), shippedBefore);
        Shoot("editor-monkey");
    });
}

TEST_F(EditPageTest, NoMistakeCostsALevel)
{
    Play([]
    {
        Enter();
        const std::string folder = EditInspector::SavePath(), before = Saved(), damaged = "{\"width\": 3", others = "somebody's";
        const auto file = [](const std::string& in, int number) { return LevelFile::Of(in, number); };

        // The next level is cut off in the middle. The move must be given up before anything of
        // level 12 is replaced.
        WriteFile(file(folder, 13), damaged);
        Press({Key::RightBracket});
        WaitFor("MessageBoxPopup");
        EXPECT_TRUE(View::InputHandler::IsCovered());
        Tap("MessageBoxPopup/Ok");
        EXPECT_EQ(EditInspector::LevelIndex(), 12);
        EXPECT_TRUE(Saved() == before) << "a file that cannot be read changes nothing";

        Panel().Show(InspectorTab::Level);
        Step(3);
        Control<InputField>("Author").Focus();
        Step(1);
        Press({Key::A});
        EXPECT_TRUE(EditPage::Instance && !SwitchSceneManager::OnLoading) << "who writes plays nothing";
        {
            // With no field in use, Shift would swap the palette; here it is part of writing, so
            // the first tool must stay in view.
            const Finger::HeldKeys shift({Key::LeftShift}, Step);
            EXPECT_TRUE(Editor().Palette().Tools().front()->GetNode().IsActive()) << "nor does a capital swap the palette";
        }
        Write("Author", "Anna");
        EXPECT_TRUE(Editor().Inspector().Modified());

        // Another file has the same number in another folder. Saving there asks first, and Cancel
        // must leave its text alone.
        WriteFile(file("elsewhere", 12), others);
        Write("Folder", "elsewhere"); // that is how a level is copied
        Press({Key::LeftControl, Key::S});
        Tap("MessageBoxPopup/Cancel");
        EXPECT_EQ(ReadFile(file("elsewhere", 12)), others);
        Write("Folder", "copies");
        // This folder has no level 12, so there is nothing to replace and no question to answer.
        Press({Key::LeftControl, Key::S});
        EXPECT_EQ(ReadFile(file("copies", 12)), Saved());
        Push("Show the files");
        EXPECT_EQ(Sandbox::Journal::Read("file-browser").back().what, file("copies", 12).parent_path());

        Show(InspectorTab::Goals);
        // The level has two goals, and the free third slot is the one that the button fills.
        EXPECT_FALSE(Level().Missions().at(2));
        Push("One by chance");
        EXPECT_TRUE(Level().Missions().at(2));
        Control<Toggle>("All on the board").SetOn(false);
        Step(2);
        Write("How many", "99"); // and there are 16
        Press({Key::LeftControl, Key::N});
        Tap("MessageBoxPopup/Ok"); // to save it first, which the checks refuse
        // Two boxes of the same name follow each other, first the question and then the list of
        // faults. The frames between them keep the second tap from landing on the box that is just
        // closing.
        Step(30);
        Shoot("editor-refused");
        Tap("MessageBoxPopup/Ok");
        Step(30);
        // A refused save also stops the new level for which it was wanted, so number and changes
        // are as before.
        EXPECT_EQ(EditInspector::LevelIndex(), 12);
        EXPECT_TRUE(Editor().Inspector().Modified());
        EXPECT_EQ(Level().Author(), "Anna");
    });
}

TEST_F(EditPageTest, TellsWhatIsWrongBeforeItIsPlayed)
{
    Play([]
    {
        Enter();
        const auto open = [](const std::string& sketch)
        {
            // The moves and the goal are put in front of every sketch, so that a case has to bring
            // only its board. The file goes through the ordinary way of opening a level.
            WriteFile(LevelFile::Of(EditInspector::SavePath(), 12), LevelSketch::ToJson("moves 9\ngoal red 5\n" + sketch));
            Editor().Inspector().OpenLevel();
            Step(3);
        };
        // The two L cells make two locks that share order 1, which is what the advice is about.
        open("L = piece, color-lock color=red order=1 size=1x1\nLL?\n???\n");
        Press({Key::LeftControl, Key::S});
        Step(30);
        EXPECT_NE(TextOf("MessageBoxAnim").find("Two color-locks have the same order."), std::string::npos);
        Shoot("editor-advice");

        open("??????????????\n??????????????\n");
        Press({Key::A});
        WaitFor("MessageBoxPopup");
        EXPECT_NE(TextOf("MessageBoxPopup").find("The board has 14 columns"), std::string::npos);
        // The width is only advised against: after Ok the trial starts all the same.
        Tap("MessageBoxPopup/Ok");
        EnterPlay();
    });
}

/// As a feature would, whose goals or settings nobody else knows.
TEST_F(EditPageTest, AnEditorOfItsOwnAddsItsLines)
{
    struct Cascades final : GlobalSettingEditor
    {
        Cascades() : GlobalSettingEditor(GlobalSettingIndex::CASCADING) {}
        std::string text = "Cascades";
        EditedLevel::Rows DrawEditorUI(const EditedLevel&, GlobalSetting&) override
        {
            // The row's function reads the text through this, so it may be used only as long as
            // the editor object lives.
            return {Q7NModule::Fennix::PanelRow::Info([this] { return text; })};
        }
    };
    struct Collected final : MissionEditor
    {
        Collected() : MissionEditor(MissionIndex::DESTROY_ENTITY) {}
        std::string text = "By hand";
        EditedLevel::Rows DrawEditorInspector(const EditedLevel&, Mission&) override
        {
            return {Q7NModule::Fennix::PanelRow::Info([this] { return text; })};
        }
    };
    struct Broken final : MissionEditor
    {
        Broken() : MissionEditor(MissionIndex::DESTROY_ENTITY) {}
        EditedLevel::Rows DrawEditorInspector(const EditedLevel&, Mission&) override { throw std::runtime_error("it has no lines"); }
    };
    Play([]
    {
        // The entries have to be in the lists before the editor is entered and builds its panel
        // from them.
        const ListEntry cascades(EditorInitializer::GlobalSettingEditors, 1, [] { return Ref<GlobalSettingEditor>(New<Cascades>()); });
        // It is meant for the same kind of goal as the next entry and comes before it. Its
        // exception must cost only its own lines.
        const ListEntry broken(EditorInitializer::MissionEditors, 1, [] { return Ref<MissionEditor>(New<Broken>()); });
        const ListEntry collected(EditorInitializer::MissionEditors, 2, [] { return Ref<MissionEditor>(New<Collected>()); });
        const ExpectedFailure expected("it has no lines");
        Enter();
        const auto count = [](std::string_view line)
        { return std::ranges::count_if(Panel().GetNode().GetAllBelow<Text>(), [&](const Text* text) { return text->GetText() == line; }); };
        Show(InspectorTab::Board);
        EXPECT_EQ(count("Cascades"), 1);
        Show(InspectorTab::Goals);
        // The line stands once for each of the two goals of this level.
        EXPECT_EQ(count("By hand"), 2);
    });
}

/// Also a goal that the list does not offer, and what it has from the game's own lists until it is saved.
TEST_F(EditPageTest, WhatBelongsToALevelCanBeChanged)
{
    Play([]
    {
        Enter(4); // which wants flyers
        Show(InspectorTab::Goals);
        Push("Goal 1");
        Step(40);
        EXPECT_TRUE(View::InputHandler::IsCovered());
        Find("GoalPopup/Goals")->Child(0).Get<Button>()->Press(); // none
        // The choice reaches the level some frames after the press, and the popup covers the board
        // for a while longer. Both are waited for, or the next push would come too early.
        WaitUntil([] { return !Level().Missions().at(0); });
        WaitUntil([] { return !View::InputHandler::IsCovered(); });
        Step(3);
        Push("Goal 1");
        Step(40);
        Find("GoalPopup/Goals")->Child(1).Get<Button>()->Press(); // the first headline
        // A headline is a goal with the index NONE, which differs from the empty slot that the
        // choice above has left.
        WaitUntil([] { return Level().Missions().at(0) && Level().Missions().at(0)->Index() == MissionIndex::NONE; });
        WaitUntil([] { return !View::InputHandler::IsCovered(); });

        Show(InspectorTab::Board);
        Write("Columns", "7");
        Level().SetDescription("waffles in the corners");
        // False starts the level anew without taking over what the old one held, but the width
        // typed above is used for the new board.
        Editor().Inspector().InitializeLevel(false).Start();
        Step(3);
        EXPECT_EQ(Level().Width(), 7) << "it begins as large as he has written";
        EXPECT_FALSE(Level().Description());
        Show(InspectorTab::Goals);
        Choose<CustomFixedBlockerPiece>();
        Paint(3, 3);
        Push("One by chance");
        // Counts the slots that hold a goal, since empty ones stay in the list as null.
        EXPECT_EQ(std::ranges::count_if(Level().Missions(), &Ref<Mission>::Get), 2);
        EXPECT_EQ(GoalPopup::NameOf(*Level().Missions().at(1)), "waffle") << "of the only thing that is there";
        Show(InspectorTab::Pieces);
        Open("What machines throw");
        Control<DropDown>("Colour").Select(0);
        const auto colorOf = [](const Ref<Entity>& piece) { return Ptr(piece->As<IColor>())->Color(); };
        auto* machines = Level().GetGlobalSetting<SpreaderGlobalSetting>(GlobalSettingIndex::PIECE_SPREADER);
        // The colour is written to the level's own copy of the piece. Had the level shared the
        // entry in the game's list, the next check would find that one recoloured too.
        EXPECT_TRUE(colorOf(machines->parameter.entity) == ColorIndex(0));
        EXPECT_TRUE(colorOf(Level().Initializer().SpreaderEntities().at(0).entity) == ColorIndex::RANDOM) << "other levels keep theirs";
        // The machine now throws a piece that the list does not offer. The control has to show
        // that as no choice, -1, and must not put the first entry in its place by itself.
        machines->parameter.entity = Level().Initializer().CreatorEntities().at(0).entity; // which no machine has
        // The tab is shown again because the value was set past the panel, which has to read it
        // anew.
        Panel().Show(InspectorTab::Pieces);
        Step(3);
        EXPECT_EQ(Control<DropDown>("Piece").Selected(), -1);
        Control<DropDown>("Piece").Select(0);
        EXPECT_EQ(machines->parameter.entity->Index(), EntityIndex::NORMAL_PIECE);
    });
}

/// Another size is a step among the others, each of which finds its cells again.
TEST_F(EditPageTest, ASlipWithTheSizeCanBeTakenBack)
{
    Play([]
    {
        Enter();
        const std::string before = Saved();
        Choose<TileModifier>([](const TileModifier& modifier) { return !modifier.Visible(); });
        Paint(4, 4);
        const std::string painted = Saved();
        Show(InspectorTab::Board);
        for (const char* size : {"0", "100000"})
        {
            Write("Columns", size);
            Push("Resize");
            // A size out of range is brought to the nearest limit: 0 gives the smallest board and
            // 100000 the largest.
            EXPECT_EQ(Level().Width(), size[0] == '0' ? EditInspector::SmallestSize : EditInspector::LargestSize);
            Press({Key::LeftCommand, Key::Z});
            Step(3);
            EXPECT_EQ(Saved(), painted);
        }
        // The new column pushes everything one to the right, so the hole of (4, 4) is now at (5,
        // 4), and (0, 2) is a cell of the new column.
        Push("+ Left");
        Paint(0, 2);
        const std::string wider = Saved();
        Show(InspectorTab::Goals);
        Write("Moves", "33"); // no step, and so nothing takes it back
        // The three steps are the hole in the new column, the column itself and the first hole.
        // The moves were written last and yet stay at 33.
        for (int i = 0; i < 3; ++i) Press({Key::LeftControl, Key::Z});
        EXPECT_EQ(Level().GetAllowedMove(), 33);
        Write("Moves", "20");
        EXPECT_EQ(Level().Width(), 9);
        EXPECT_TRUE(At(4, 4).Visible());
        // Done again in order, the first hole is made at (4, 4) and moves to (5, 4) with the
        // column, before the last one is made at (0, 2).
        for (int i = 0; i < 3; ++i) Press({Key::LeftControl, Key::LeftShift, Key::Z});
        EXPECT_FALSE(At(5, 4).Visible());
        EXPECT_FALSE(At(0, 2).Visible());
        Shoot("editor-resized");
    });
}

/// The wheel, the pieces' popups and the other tabs leave no steps: nothing of theirs goes with a size that is taken back.
TEST_F(EditPageTest, ASizeThatIsTakenBackTakesNothingElseAlong)
{
    Play([]
    {
        Enter();
        const auto cannon = [](int x) { return Ptr(At(x, 2).GetEntity<CustomDirectionClearBlockerPiece>()); };
        const auto turnDown = [](int x)
        {
            Paint(x, 2, Finger::RightButton); // with nothing marked, it only points there
            const Finger::HeldKeys held({Key::D}, Step);
            Press({Key::Left});
        };
        const auto undo = []
        {
            Press({Key::LeftControl, Key::Z});
            Step(3);
        };
        const auto redo = []
        {
            Press({Key::LeftControl, Key::LeftShift, Key::Z});
            Step(3);
        };
        Choose<CustomDirectionClearBlockerPiece>();
        Paint(0, 2);
        Paint(5, 2);
        Press({Key::Escape});
        const int durability = cannon(5)->Durability();
        Show(InspectorTab::Cameras);
        for (int i = 0; i < 2; ++i) Push("Add a camera");
        auto& cameras = *Level().GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
        // The first camera sees only the leftmost column, so it loses its whole range when that
        // column goes. The second loses only a part of its own.
        cameras.parameter.cameraDetails.at(0).x = {0, 0};
        cameras.parameter.cameraDetails.at(1).x = {0, 4};

        Show(InspectorTab::Board);
        // The cannon at x 0 goes with its column, and the one at x 5 is now at x 4.
        Push("- Left");
        turnDown(4);
        EXPECT_EQ(cannon(4)->Durability(), durability - 1);
        undo();
        EXPECT_TRUE(cannon(0)) << "what had gone with its column is back";
        // The cannon was turned down at x 4 after the step. Undo must bring back the column
        // without bringing back the old durability.
        EXPECT_EQ(cannon(5)->Durability(), durability - 1);
        const auto& back = Level().GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA)->parameter.cameraDetails;
        ASSERT_EQ(back.size(), 2);
        EXPECT_EQ(back[0].x, MinMax(0, 0));
        EXPECT_EQ(back[1].x, MinMax(0, 4));
        turnDown(5);
        redo();
        // One was taken off before the undo and one after it. Redo keeps both and finds the cannon
        // at x 4 again.
        EXPECT_EQ(cannon(4)->Durability(), durability - 2);

        // Done again, a size is that of another board.
        Write("Columns", "2");
        Push("Resize");
        Push("- Left");
        undo();
        Push("- Right");
        // The "- Left" that was taken back is done again, though "- Right" has come in between.
        // The board has one column by then and cannot get smaller, so its width stays 1.
        redo();
        EXPECT_EQ(Level().Width(), 1);
        // These take back the repeated "- Left", which changed no width, then "- Right" from 1 to
        // 2, then the resize from 2 to 8. The cannon that the resize had cut off returns with its
        // lowered durability.
        for (int i = 0; i < 3; ++i) undo();
        EXPECT_EQ(Level().Width(), 8);
        EXPECT_EQ(cannon(4)->Durability(), durability - 2);
    });
}

/// What he is writing counts too.
TEST_F(EditPageTest, WhoClosesTheWindowIsAskedAboutHisWork)
{
    const auto paint = []
    {
        Enter();
        Choose<TileModifier>([](const TileModifier& modifier) { return !modifier.Visible(); });
        Paint(4, 4);
    };
    Play([&]
    {
        paint();
        Control<InputField>("Author").Focus();
        // The text is typed and the field is not left, so saving has to take it over from there.
        Input::Type("Anna");
        Window::AskToClose();
        WaitFor("MessageBoxPopup");
        Step(40);
        Shoot("editor-closed");
        EXPECT_FALSE(Program::IsQuitting());
        Tap("MessageBoxPopup/Ok");
        Window::AskToClose(); // he is impatient
        // Ok has only started the saving. Closing again in the meantime must not quit before the
        // file is written.
        EXPECT_FALSE(Program::IsQuitting()) << "it is not saved yet";
        WaitUntil(Program::IsQuitting);
    });
    Play([&]
    {
        // The hole and the author can come only from the file, which shows that both were saved
        // before the program ended.
        Enter();
        EXPECT_FALSE(At(4, 4).Visible());
        EXPECT_EQ(Level().Author(), "Anna");
        Window::AskToClose();
        WaitUntil(Program::IsQuitting); // there is nothing to ask about
    });
    Play([&]
    {
        paint();
        Editor().Leave();
        WaitFor("MessageBoxPopup");
        // Start lets the move run on without waiting for it, so its question competes with that of
        // Leave.
        Editor().Inspector().MoveNextLevel().Start();
        Window::AskToClose(); // the other questions have no answer then
        Step(10);
        Window::AskToClose(); // a double click
        Wait(1);
        EXPECT_TRUE(IsShown("MessageBoxPopup") && IsShown("EditPage"));
        Window::AskToClose();
        Step(10);
        EXPECT_FALSE(Program::IsQuitting()) << "he is still being asked";
        // Three wishes were made: leave, next level and close. Cancel gives up the changes, and it
        // is the last wish that is then carried out.
        Tap("MessageBoxPopup/Cancel");
        WaitUntil(Program::IsQuitting);
    });
    Play([&]
    {
        Enter();
        Show(InspectorTab::Goals);
        Control<Toggle>("All on the board").SetOn(false);
        Step(2);
        Write("How many", "99");
        Window::AskToClose();
        Tap("MessageBoxPopup/Ok");
        Wait(1);
        EXPECT_NE(TextOf("MessageBoxPopup").find("This level has faults"), std::string::npos);
        Window::AskToClose();
        // Ok was a wish to keep the work, and the faults have prevented that. Quitting now would
        // lose it.
        EXPECT_FALSE(Program::IsQuitting()) << "he has wanted to save it";
    });
    Play([&]
    {
        paint();
        // This popup lies over the question about the changes, so repeated clicks on the window's
        // close button cannot count as an answer to it.
        SessionExpiredHelper::Show().Start();
        for (int i = 0; i < 2; ++i)
        {
            Window::AskToClose();
            Wait(1);
        }
        Tap("SessionExpiredQuit/Confirm");
        Step(3);
        EXPECT_FALSE(Program::IsQuitting()) << "the question was hidden until now";
        // Closing the box answers neither yes nor no, so the editor stays and can ask again.
        Tap("MessageBoxPopup/Close");
        WaitUntilGone("MessageBoxPopup");
        Editor().Leave();
        WaitFor("MessageBoxPopup");
        Editor().Inspector().MoveNextLevel().Start();
        // Leaving was asked first, then the next level, then leaving again. Cancel must lead out
        // of the editor and not to level 13 or any other.
        Editor().Leave(); // the last way counts
        Tap("MessageBoxPopup/Cancel");
        WaitUntil([] { return SwitchSceneManager::OnLoading; });
        Window::AskToClose();
        WaitUntil(Program::IsQuitting); // he has answered already
    });
}

/// The import goes on while he draws.
TEST_F(EditPageTest, MovesFromTheSheetReachTheOpenLevelToo)
{
    const std::string sheetId = (Ground::Folder() / "sheets").string();
    Play([&]
    {
        // The game and this test use the same id, here a folder on disk, and so both work on one
        // sheet.
        Q7NModule::ConfigurationSystem::Configuration::Set<std::string>("LevelSheet_Id", sheetId);
        Enter(2);
        Choose<TileModifier>([](const TileModifier& modifier) { return !modifier.Visible(); });
        Paint(4, 4);
        const auto sheet = New<Q7NModule::GoogleSpreadSheet::GoogleSheetManager>(sheetId);
        // Writes downwards from row 2 in column 7, which is G. Row 1 holds the title, so row 2
        // belongs to level 1 and "many" in row 4 to level 3.
        const auto write = [&](std::vector<std::string> moves) { Await(sheet->SetColumn("Import", 2, 7, std::move(moves))); };
        Await(sheet->CreateSheet("Import"));
        write({"41", "42", "many"});
        Push("Moves from the sheet");
        Wait(1);
        EXPECT_TRUE(WasLogged("row 4 has no number of moves for level 3: \"many\""));
        Shoot("editor-sheet-refused");
        Tap("MessageBoxPopup/Ok"); // it waits until he has mended the sheet
        // Levels 1 and 2 had good numbers, but one bad row must stop the import before the first
        // file is written.
        EXPECT_FALSE(std::filesystem::exists(LevelFile::Of(EditInspector::SavePath(), 1)));
        write({"41", "42", "43"});
        // The numbers are right now and only the title is wrong: a column that holds something
        // else must not be taken for moves.
        Await(sheet->SetValue("Import", 1, 7, "height"));
        Push("Moves from the sheet");
        Wait(1);
        EXPECT_TRUE(WasLogged("the title of column G is \"height\", and should be \"Allowed Moves\""));
        Tap("MessageBoxPopup/Ok");
        Await(sheet->SetValue("Import", 1, 7, "Allowed Moves"));
        Push("Moves from the sheet");
        WaitUntil([] { return std::filesystem::exists(LevelFile::Of(EditInspector::SavePath(), 3)); });
        // The open level is changed in the editor too. If only its file had got the 42, the next
        // save would write the old number back.
        EXPECT_EQ(Level().GetAllowedMove(), 42);
        EXPECT_FALSE(At(4, 4).Visible()) << "what he has drawn stays";
        Press({Key::LeftControl, Key::S});
        // The import has written this file itself, so saving over it must not be taken for
        // replacing somebody else's work.
        EXPECT_FALSE(IsShown("MessageBoxPopup"));
        EXPECT_NE(ReadFile(LevelFile::Of(EditInspector::SavePath(), 2)).find("42"), std::string::npos);

        // Level 1 is read and has its 41 already, hence "1 levels read, 0 changed". At level 2 the
        // import stops, and level 3 is not touched.
        WriteFile(LevelFile::Of(EditInspector::SavePath(), 2), "damaged");
        Push("Moves from the sheet");
        Wait(1);
        EXPECT_TRUE(WasLogged("1 levels read, 0 changed. Level 2 and those after it are left as they were"));
    });
}

TEST_F(EditPageTest, ABoxOfMacaronsShowsItsColours)
{
    Play([]
    {
        Enter();
        Choose<CustomCollectColorPiece>();
        Paint(3, 3);
        Press({Key::C});
        Step(40);
        const auto& colors = At(3, 3).GetEntity<CustomCollectColorPiece>()->parameter.colorIndices;
        // The buttons are looked up again for every press, because each removal changes which of
        // them are there.
        const auto removals = []
        {
            std::vector<Button*> all;
            for (Button* button : Find("CollectColorPopup")->GetAllBelow<Button>())
                if (button->GetNode().Name() == "PanelRemove") all.push_back(button);
            return all;
        };
        // The loop ends when no colour can be removed any more. One has to be left by then,
        // without a button to remove it.
        while (!removals().empty() && !colors->empty())
        {
            removals().front()->Press();
            Step(3);
        }
        EXPECT_EQ(colors->size(), 1) << "nothing could break an empty one";
        PressBack();
        Step(30);
        Shoot("editor-macarons");
    });
}

}
