#include "engine/drawing/Opacity.h"
#include "engine/input/Input.h"
#include "engine/store/Store.h"
#include "game/levels/CurrentGameData.h"
#include "match3/play/PlayGameController.h"
#include "platform/core/Profile.h"
#include "platform/store/Wallet.h"
#include "tests/GameTest.h"

#include <gmock/gmock.h>

using namespace Engine;
using Custom::CurrentGameData;
using Q7NPlatform::Store::Wallet;
using testing::HasSubstr;

namespace
{

class DevelopGameViewTest : public GameTest
{
protected:
    DevelopGameViewTest() { PrepareCleared(20); }

    static void BecomeTester() { Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT | Vorteq::Profile::UserLv()); }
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
        EnterLevel(4);
        WaitForTurn();
        Press(Key::LeftAlt, Key::S);
        Wait(1);
        EXPECT_EQ(Find("DevelopGameView/Panel")->Get<Opacity>()->Alpha(), 1);
        MakeMove();
        WaitForTurn();
        EXPECT_THAT(TextOf("DevelopGameView/Figures"),
                    testing::AllOf(HasSubstr("Lv.4"), HasSubstr("MoveCount: 1 / "), HasSubstr("READY (")));
        Shoot("DevelopGameView");

        const auto countFlyers = []
        {
            return std::ranges::count_if(CurrentGameData::PlayController()->PlayingTiles(),
                                         [](const Gildrake::Tile* tile) { return tile->HasEntity(Gildrake::EntityIndex::FLY_AWAY_PIECE); });
        };
        const auto flyers = countFlyers();
        Tap("DevelopGameView/Create");
        EXPECT_EQ(countFlyers(), flyers + 1);
        WaitForTurn();
        Tap("DevelopGameView/Row");
        EXPECT_TRUE(IsShown("HighlightTileOnDebug"));
        Shoot("DevelopGameView-targets");
        Tap("DevelopGameView/Time");
        EXPECT_TRUE(WasLogged("1000 Time :: Average Tick"));

        GoToLobby();
        EXPECT_FALSE(IsShown("DevelopGameView")) << "it goes with its level";
    });
}

TEST_F(DevelopGameViewTest, KeysFillAndEmptyATestersBag)
{
    Play([]
    {
        WaitForLobby();
        const int coins = Wallet::GetItemCount("coin");
        Press(Key::Digit1, Key::LeftAlt);
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins) << "he is no tester";
        BecomeTester();
        for (int i = 0; i < 2; ++i) Press(Key::Digit1, Key::LeftAlt);
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 2000);
        Press(Key::Digit0, Key::LeftAlt);
        for (const auto& item : *Wallet::inventory()) EXPECT_EQ(Wallet::GetItemCount(item.id), 0) << item.id;
        Engine::Store::Main().SetInt("anything", 1);
        Press(Key::Delete, Key::LeftAlt);
        EXPECT_FALSE(Engine::Store::Main().HasKey("anything"));
    });
}

}
