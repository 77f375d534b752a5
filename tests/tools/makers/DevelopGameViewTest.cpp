/*
 * Plays levels with the testers' view open and uses its buttons and hotkeys, then checks the
 * board, the marks on it, the wallet and the store. Both tests first show that an ordinary player
 * gets nothing, so BecomeTester has to come after those checks. The view and its keys belong to a
 * level, whereas the keys for the bag work in the lobby.
 */
#include "engine/drawing/Opacity.h"
#include "engine/input/Input.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "match3/play/PlayGameController.h"
#include "platform/store/Wallet.h"
#include "tests/Finger.h"
#include "tests/GameTest.h"
#include "ui_framework/makers/CheatManager.h"
#include "ui_framework/makers/HotKeys.h"
#include "ui_framework/pools/Pool.h"

#include <gmock/gmock.h>

using namespace Engine;
using Custom::CurrentGameData;
using Q7NModule::HotKeyView::HotKeyHelper;
using Q7NPlatform::Store::Wallet;
using testing::HasSubstr;

namespace
{

class DevelopGameViewTest : public GameTest
{
protected:
    DevelopGameViewTest() { PrepareCleared(20); }

    // Lets a frame pass after each change, so the second key goes down while the first is held.
    // The first is let go last.
    static void Press(Key with, Key key)
    {
        for (const Key one : {with, key})
        {
            Input::PressKey(one);
            Step();
        }
        for (const Key one : {key, with})
        {
            Input::ReleaseKey(one);
            Step();
        }
    }
};

TEST_F(DevelopGameViewTest, ATesterSeesTheFiguresOfHisLevel)
{
    Play([]
    {
        EnterLevel(3);
        WaitForTurn();
        EXPECT_FALSE(IsShown("DevelopGameView"));
        BecomeTester();
        EnterLevel(2);
        WaitForTurn();
        Press(Key::LeftAlt, Key::S);
        Press(Key::LeftAlt, Key::S);
        for (const auto& button : Q7NModule::Fennix::CheatManager::Buttons())
            if (button.name == "Show Figures") button.click();
        Wait(1);
        EXPECT_EQ(Find("DevelopGameView/Panel")->Get<Opacity>()->Alpha(), 1);
        MakeMove();
        WaitForTurn();
        EXPECT_THAT(TextOf("DevelopGameView/Figures"),
                    testing::AllOf(HasSubstr("Lv.2"), HasSubstr("MoveCount: 1 / "), HasSubstr("READY (")));
        Shoot("DevelopGameView");

        // The type of piece comes in through an empty std::type_identity value, because a lambda's
        // template argument cannot be named in a plain call.
        const auto count = []<class Booster>(std::type_identity<Booster>)
        {
            return std::ranges::count_if(CurrentGameData::PlayController()->PlayingTiles(),
                                         [](const Gildrake::Tile* tile) { return tile->Piece() && tile->Piece()->As<Booster>(); });
        };
        const std::type_identity<Custom::CustomFlyAwayPiece> flyer;
        const std::type_identity<Custom::CustomLinePiece> line;
        const auto flyers = count(flyer), lines = count(line);
        Tap("DevelopGameView/Create");
        EXPECT_EQ(count(flyer), flyers + 1);
        WaitForTurn();
        Tap("DevelopGameView/Booster");
        Tap("DevelopGameView/Create");
        // The line pieces were counted before the flyer was made, so making it and letting the
        // board settle must not have added or removed one.
        EXPECT_EQ(count(line), lines + 1);
        WaitForTurn();

        // Gathers the tiles that carry a mark, not the marks themselves, so two results can be
        // compared whatever order the pool gives them in.
        const auto marked = []
        {
            std::set<const Node*> tiles;
            for (const Node* mark : Q7NModule::VQPool::Pool::GetUsingItems("HighlightTileOnDebug")) tiles.insert(mark->Parent());
            return tiles;
        };
        Tap("DevelopGameView/Alone");
        const std::set<const Node*> best = marked();
        EXPECT_EQ(best.size(), 5u);
        // Asking again must mark the same five tiles, with none left over from elsewhere.
        Tap("DevelopGameView/Alone");
        EXPECT_EQ(marked(), best);
        Tap("DevelopGameView/Row");
        EXPECT_TRUE(IsShown("HighlightTileOnDebug"));
        Shoot("DevelopGameView-targets");
        Tap("DevelopGameView/Time");
        EXPECT_TRUE(WasLogged("1000 Time :: Average Tick"));

        Finger::PressKeys({Key::R}, Step); // the level begins anew
        WaitForTurn();
        Finger::PressKeys({Key::M}, Step);
        EXPECT_EQ(CurrentGameData::PlayController()->AllowedMove(), 5);

        GoToLobby();
        EXPECT_FALSE(IsShown("DevelopGameView")) << "it goes with its level";
        // The key that sets the moves to 5, used above, stands for the level's keys here.
        const auto isForLevels = [](const auto& key) { return key.method->name == "EditMoveCountAs5"; };
        EXPECT_TRUE(std::ranges::none_of(HotKeyHelper::KeyRegistries(), isForLevels)) << "and so do its keys";
    });
}

TEST_F(DevelopGameViewTest, KeysFillAndEmptyATestersBag)
{
    Play([]
    {
        WaitForLobby();
        const int coins = Wallet::GetItemCount("coin");
        // The digit goes down before Alt here, the other way round from Alt and S above.
        Press(Key::Digit1, Key::LeftAlt);
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins) << "he is no tester";
        BecomeTester();
        // The page starts to change after the first picture, so the second is taken on the way.
        // Each file must be there when Press returns, four steps after it began.
        for (const int number : {0, 1}) // also while the page changes
        {
            Press(Key::LeftControl, Key::P);
            EXPECT_TRUE(std::filesystem::exists(Folders::Data() / fmt::format("GameScreenShot/{}.png", number)));
            if (number == 0) SwitchSceneManager::SwitchPage(PageType::Level);
            Step(10);
        }
        WaitForLobby();
        for (int i = 0; i < 2; ++i) Press(Key::Digit1, Key::LeftAlt);
        // Each press gives 1000 coins, and the one made before he was a tester gave none.
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 2000);
        Press(Key::Digit0, Key::LeftAlt);
        for (const auto& item : *Wallet::inventory()) EXPECT_EQ(Wallet::GetItemCount(item.id), 0) << item.id;
        Engine::Store::Main().SetInt("anything", 1);
        Press(Key::Delete, Key::LeftAlt);
        EXPECT_FALSE(Engine::Store::Main().HasKey("anything"));
    });
}

}
