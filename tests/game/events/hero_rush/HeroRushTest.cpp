#include "game/events/hero_rush/HeroRush.h"
#include "engine/scene/Template.h"
#include "game/data/Items.h"
#include "game/events/hero_rush/RushButton.h"
#include "game/lobby/LevelPage.h"
#include "platform/band/Band.h"
#include "platform/ranking/MerrikHelper.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

using namespace Engine;
using Custom::HeroRush, Sandbox::Command;

namespace
{

struct HeroRushes : GameTest
{
    HeroRushes() { AllowEvents({"MerrikRush"}); }
    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Coin); }
    static void WinAndReturn(int level)
    {
        EnterLevel(level);
        WinLevel();
        Tap("ClearPopup/Next");
    }
};

TEST_F(HeroRushes, TheFirstOneLeadsFromTheNameOverTheIconToTheRules)
{
    PrepareCleared(40);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("HeroRushIcon"));
        WinAndReturn(41);
        Tap("HeroRushJoinPopup/Join");
        Tap("InputNamePopup/Close");
        WaitFor("UITutorialPopup");
        Tap("HeroRushIcon");
        WaitFor("UITutorialPopup");
        Tap("HeroRushMainPopup/Info");
        Tap("HeroRushTutorialPopup/Curtain");
        Tap("HeroRushMainPopup/Play");
        Tap("HavingFunPopup/Close");
        WaitForLobby();
        WinAndReturn(42);
        WaitForLobby();
        EXPECT_EQ(HeroRush::Instance()->MyRow()->Score, 1);
        WaitUntil([] { return TextOf("HeroRushIcon/Place") == fmt::format("#{}", HeroRush::Instance()->MyRow()->Rank); });
    });
    Pass(TimeSpan::FromMinutes(5));
    Play([]
    {
        WaitForLobby();
        Tap("HeroRushIcon");
        for (const Ref<Node>& row : WaitFor("HeroRushMainPopup/Table/Content").Children()) // some of his rivals have a team
            if (!IsShown("HeroRushMainPopup/Bubble")) TapAt(OnScreen(*row));
        Wait(0.3);
        Shoot("hero_rush/team");
        Tap("HeroRushMainPopup/Bubble");
        Tap("TeamInfoPopup/Close");
        Tap("HeroRushMainPopup/Play"); // no lesson lies over it
    });
}

TEST_F(HeroRushes, AButtonOnAnyScreenFollowsTheRush)
{
    using Custom::RushButton;
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        const Ref<Node> node = Template::Named("RushButton")->Make(LevelPage::Instance->GetNode());
        RushButton& button = *node->Get<RushButton>();
        std::string opened;
        button.ShowRushJoinPopup = [&] { opened += "join "; };
        button.ShowRushPopup = [&] { opened += "rush"; };
        WaitUntil([&] { return button.ButtonState() == RushButton::State::Joinable; });
        button.OnClickButton();
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        EXPECT_EQ(button.ButtonState(), RushButton::State::InProgress);
        button.OnClickButton();
        EXPECT_EQ(opened, "join rush");
        Command::Run({"season", "rush", "end"});
        Q7NPlatform::Merrik::MerrikHelper::ReserveUpdateCache(*HeroRush::Instance());
        Await(HeroRush::Instance()->Refresh());
        EXPECT_EQ(button.ButtonState(), RushButton::State::Claim);
    });
}

TEST_F(HeroRushes, TheFirstPlaceOpensItsChestOnce)
{
    PrepareCleared(60);
    const int before = Play([]
    {
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        for (int level = 0; level < 12; ++level) Await(HeroRush::Instance()->CountLevel());
        Command::Run({"season", "rush", "next"});
        return Coins();
    });
    Play([&]
    {
        Tap("HeroRushResultPopup/Claim");
        EXPECT_EQ(Coins(), before + 200) << "booked before he sees it";
        Tap("HeroRushGainItemPopup/Claim");
        WaitForLobby();
        EXPECT_FALSE(IsShown("HeroRushIcon"));
        EXPECT_TRUE(HeroRush::Instance()->CanJoin());
    });
    Play([&]
    {
        WaitForLobby();
        EXPECT_EQ(Coins(), before + 200);
    });
}

}
