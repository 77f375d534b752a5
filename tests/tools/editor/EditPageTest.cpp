#include "tools/editor/EditPage.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/ui/PopupUtility.h"
#include "match3/matching/Creator.h"
#include "match3/model/TileModifiers.h"
#include "platform/core/Profile.h"
#include "tests/Finger.h"
#include "tests/GameTest.h"
#include "tools/editor/CopyAndPasteHandler.h"
#include "tools/editor/LevelFile.h"

using namespace Engine;
using namespace Custom;

namespace
{

/// The real editor, with a mouse and a keyboard.
class EditPageTest : public GameTest
{
protected:
    EditPageTest() { PrepareCleared(20); }

    static EditPage& Editor() { return *EditPage::Instance; }
    static EditGameController& Level() { return Editor().Inspector().Controller(); }
    static std::string Text() { return Editor().Inspector().CurrentLevelData(); }
    static Tile& At(int x, int y) { return *Ptr(Level().GetTile(x, y)); }
    static Vector2 OnBoard(const Tile& tile) { return OnScreen(Editor().Board().GetTileView(tile)->GetNode()); }

    static void Enter(int level = 12)
    {
        WaitForLobby();
        Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT | Vorteq::Profile::UserLv());
        EditInspector::SetLevelIndex(level);
        SwitchSceneManager::SwitchPage(PageType::Edit);
        WaitForEditor();
    }
    static void WaitForEditor()
    {
        WaitUntil([] { return EditPage::Instance && !SwitchSceneManager::OnLoading; });
        Step(3);
    }

    static void EnterPlay()
    {
        WaitUntil([] { return !EditPage::Instance && !SwitchSceneManager::OnLoading; });
        WaitForTurn();
    }

    /// Marks what the palette has of this class, the first of several.
    template <class T> static void Choose(const std::function<bool(const T&)>& fits = [](const T&) { return true; })
    {
        for (const Weak<View::EntityView>& tool : Editor().Palette().Tools())
            if (const T* entity = tool->GetEntity()->As<T>(); entity && fits(*entity)) return Click(tool->GetNode());
        FAIL() << "the palette has none";
    }
    static void Click(const Node& node) { Finger::Click(OnScreen(node), Finger::LeftButton, Step); }
    static void Paint(int x, int y, int button = Finger::LeftButton) { Finger::Click(OnBoard(At(x, y)), button, Step); }
    static void Press(const std::vector<Key>& keys) { Finger::PressKeys(keys, Step); }
};

TEST_F(EditPageTest, IsForTestersOnly)
{
    Play([]
    {
        WaitForLobby();
        SwitchSceneManager::SwitchPage(PageType::Edit);
        Step(60);
        WaitForLobby();
        EXPECT_FALSE(EditPage::Instance);
    });
}

TEST_F(EditPageTest, Looks)
{
    Play([]
    {
        Enter();
        Shoot("editor");
        for (const InspectorTab tab :
             {InspectorTab::Goals, InspectorTab::Board, InspectorTab::Pieces, InspectorTab::Falls, InspectorTab::Cameras})
        {
            Editor().GetNode().GetBelow<EditInspectorUI>()->Show(tab);
            Step(5);
            Shoot(fmt::format("editor-{}", NameOf(tab)));
        }
    });
}

/// A hole, a creator, a 2x2 piece over them, and a paste.
TEST_F(EditPageTest, WhatIsDoneToABoardCanBeTakenBack)
{
    Play([]
    {
        Enter();
        const std::string before = Text();
        Choose<TileModifier>([](const TileModifier& modifier) { return !modifier.Visible(); });
        Paint(4, 4);
        EXPECT_FALSE(At(4, 4).Visible());
        Choose<DefaultCreator>();
        Paint(5, 4);
        EXPECT_TRUE(At(5, 4).HasCreator());
        Choose<CustomHitAllPiece>();
        Paint(3, 2);
        for (const auto& [x, y] : {std::pair(3, 2), {4, 2}, {3, 3}, {4, 3}}) EXPECT_TRUE(At(x, y).GetEntity<CustomHitAllPiece>());
        Paint(4, 3, Finger::RightButton);
        EXPECT_FALSE(At(3, 2).GetEntity<CustomHitAllPiece>()) << "the right button takes it off, wherever it is touched";
        Paint(3, 2);
        Shoot("editor-painted");

        Press({Key::Escape});
        Paint(3, 2); // with nothing marked, a click selects
        {
            const Finger::HeldKeys shift({Key::LeftShift}, Step);
            Paint(5, 4);
        }
        Press({Key::LeftControl, Key::C});
        Paint(1, 4);
        Press({Key::LeftControl, Key::V});
        EXPECT_TRUE(At(2, 5).GetEntity<CustomHitAllPiece>());
        EXPECT_FALSE(At(2, 6).Visible());
        EXPECT_TRUE(At(3, 6).HasCreator());
        Shoot("editor-pasted");

        const std::string after = Text();
        EXPECT_NE(before, after);
        for (int i = 0; i < 8; ++i) Press({Key::LeftControl, Key::Z});
        EXPECT_EQ(Text(), before);
        for (int i = 0; i < 8; ++i) Press({Key::LeftControl, Key::LeftShift, Key::Z});
        EXPECT_EQ(Text(), after);
    });
}

TEST_F(EditPageTest, AWonPlayTestLeadsBack)
{
    Play([]
    {
        Enter();
        Choose<TileModifier>([](const TileModifier& modifier) { return !modifier.Visible(); });
        Paint(4, 4);
        Press({Key::A});
        Tap("MessageBoxPopup/Ok"); // the change is saved first
        const std::string played = Text();
        EnterPlay();
        EXPECT_FALSE(CurrentGameData::Controller()->GetTile(4, 4)->Visible());
        Shoot("editor-play-test");
        WinLevel();
        WaitForEditor();
        EXPECT_EQ(Text(), played);
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 20);
    });
    Play([]
    {
        Enter();
        EXPECT_FALSE(At(4, 4).Visible()) << "it is in the maker's own file";
    });
}

}
