/*
 * Plays one level across midnight, so that a season pass runs out while an apple basket is being
 * filled, and follows the coins of both. The pass has its gift earned before the game starts, and
 * the apples are collected in the level. The order of the popups and the coins still held back
 * show that the two gifts are not paid out together.
 */
#include "engine/core/Calendar.h"
#include "game/events/season_pass/PassEvent.h"
#include "platform/store/Wallet.h"
#include "tests/game/events/apples/ApplesInTheGame.h"
#include "tests/GameTest.h"

namespace
{

using namespace Engine;

struct GiftsOfTwoEvents : GameTest
{
    GiftsOfTwoEvents() { AllowEvents({"Apples", "SeasonPass"}); }
    const ApplesInTheGame apples;
};

/// The pass ends on this night, with 100 coins behind its first door.
TEST_F(GiftsOfTwoEvents, ComeEachInTheirOwnTime)
{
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
        Tap("ApplesMainPopup/Close");
        EnterLevel(33);
        Collect(Custom::CustomColorIndex::RED, 20);
        // It is now 00:30 on 29 February: the pass ended in the middle of the level.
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
