#include "engine/core/Calendar.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "game/events/common/LadderEvent.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/play/PlayPage.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "match3/abilities/NormalPiece.h"
#include "platform/store/Wallet.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

namespace
{

using namespace Engine;
using Q7NPlatform::Store::Wallet;

// ---- the event of docs/add-an-event.md

class RedCandies final : public Custom::CollectingHook
{
public:
    RedCandies() : CollectingHook("Apples") {}
    bool Collects(Custom::GameStateIndex state, const Custom::Entity& hit) const override
    {
        return state != Custom::GameStateIndex::BONUS && Custom::IsPlainPiece(hit, Custom::CustomColorIndex::RED);
    }
    std::string EffectName() const override { return "ApplesCount"; }
};

/// From Monday to Friday red candies are apples, and two baskets want to be filled.
class Apples final : public LadderEvent
{
public:
    Apples() : LadderEvent("Apples", "event_apples", 12, Seasons::Every(DateTime(2024, 1, 1), TimeSpan::FromDays(7), TimeSpan::FromDays(5)))
    {}
    const RewardLadder& LadderOf(int season) const override { return baskets; }

private:
    Ref<Custom::CollectingHook> MakeHook() const override { return New<RedCandies>(); }

    const RewardLadder baskets{{{20, {RewardInfo::Coin(100)}}, {40, {RewardInfo::Hammer(1), RewardInfo::Rainbow(1)}}}};
};

/// An event of the game is there from the start; this one comes with its test.
struct ApplesTest : GameTest
{
    ApplesTest()
    {
        Resources::Add(New<FolderSource>(Folders::Assets().parent_path() / "tests/game/events/apples/assets"),
                       Resources::Priority::Downloaded);
        AllowEvents({"Apples"});
    }

    Apples event;
    const decltype(SideBarController::Icons)::Entry hasIcon{SideBarController::Icons, 45, [] { return "ApplesIcon"; }};
    const decltype(TabEvent::Widgets)::Entry hasTile{TabEvent::Widgets, 45, [] { return "ApplesTile"; }};
};

// ---- what a player has of it

void Pick(int apples)
{
    using namespace Custom;
    const Ref<CustomPlayGameController> level = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>()->Controller();
    const auto apple = New<NormalPiece>(CustomColorIndex::RED);
    for (int i = 0; i < apples; ++i)
        level->GetSubjectManager().Send(&IPlayGameHitEvent::OnHit, *level, *level->Tiles()[40], *apple, HitType::MATCH, nullptr);
}

TEST_F(ApplesTest, ASmallEventIsOneFolder)
{
    PrepareCleared(32);
    const int hammers = PlayAndKill([]
    {
        Tap("ApplesStartPopup/Play");
        EXPECT_EQ(TextOf("ApplesMainPopup/Gauge/Bar"), "0/20");
        Wait(1);
        Shoot("events/apples_main");
        Tap("ApplesMainPopup/Play");
        WaitForLobby();
        EnterLevel(33);
        WaitForTurn();
        Pick(25);
        Wait(0.8);
        EXPECT_EQ(TextOf("ApplesCount/Count"), "+25");
        Shoot("events/apples_level");
        MakeMove(); // after which the level is saved
        WaitForTurn();
        return Wallet::GetItemCount("hammer");
    });
    Play([&]
    {
        WaitForTurn(); // in the same level
        Pick(20);
        const int coins = Wallet::GetItemCount("coin");
        WinLevel();
        Tap("ClearPopup/Next");
        WaitFor("ApplesIcon/Newcomer");
        Wait(0.6);
        Shoot("events/apples_gain");
        WaitForLobby();
        EXPECT_GE(Wallet::GetItemCount("coin"), coins + 100);
        EXPECT_THAT(TextOf("ApplesIcon/Gauge/Bar"), testing::MatchesRegex("(2[5-9]|3[0-9])/40")) << "with those of the move";
        Shoot("events/apples_icon");
        Tap("EventTab");
        Wait(0.5);
        Shoot("events/apples_tile");
        EXPECT_TRUE(IsShown("ApplesTile"));
    });
    PassDays(5);
    Play([&]
    {
        EXPECT_EQ(TextOf("ApplesEndPopup/Over"), "The harvest is over.");
        Tap("ApplesEndPopup/Ok");
        WaitForLobby();
        EXPECT_EQ(Wallet::GetItemCount("hammer"), hammers);
    });
}

/// The pass ends on this night, with 100 coins behind its first door.
TEST_F(ApplesTest, ItsGiftDoesNotComeWithThoseOfAnotherEvent)
{
    AllowEvents({"Apples", "SeasonPass"});
    Calendar::FollowFrames(DateTime(2024, 2, 28, 23, 30));
    PrepareCleared(32);
    Prepare([]
    {
        PlayerPrefsHelper::SetBool("SeasonPassDidShownTutorial", true);
        PassEvent::Instance().EarnKey();
    });
    Play([]
    {
        Tap("ApplesStartPopup/Play");
        Tap("ApplesMainPopup/Play");
        EnterLevel(33);
        WaitForTurn();
        Pick(20);
        Calendar::Pass(TimeSpan::FromHours(1));
        WinLevel();
        Tap("ClearPopup/Next");
        Tap("SeasonPassMainPopup/Close");
        WaitFor("GainItemAnimatePopup");
        WaitUntilGone("GainItemAnimatePopup");
        EXPECT_EQ(GainAnimateHelper::GetTotalCachedItemCount("coin"), 100) << "the basket's are still to rise out of it";
        WaitForLobby();
        EXPECT_EQ(GainAnimateHelper::GetTotalCachedItemCount("coin"), 0);
    });
}

}
