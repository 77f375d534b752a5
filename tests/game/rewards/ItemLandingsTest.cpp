/*
 * Checks in the running lobby where gained items fly to and when input is free again. The first
 * test opens six reward popups in turn, claims each and compares the landing point with the claim
 * button, while the lobby must stay on the event tab. The other two start a gain directly and look
 * at the screen lock and at the coin bar drawn over an open popup.
 */
#include "engine/scene/Template.h"
#include "game/lobby/LevelPage.h"
#include "game/rewards/GainAnimateHelper.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/popups/PopupManager.h"
#include "ui_framework/TypedScreen.h"

using namespace Engine;
using namespace Q7NModule::Thimbrel;

/// These popups hide the lobby's play button, on which items land else.
TEST_F(GameTest, WonItemsLandOnTheButtonThatClaimsThemAndTheLobbyStaysWhereItIs)
{
    PrepareCleared(100);
    Play([]
    {
        WaitForLobby();
        Tap("EventTab");
        WaitUntil([] { return LevelPage::Instance->CurrentTabType() == CustomTabType::Event; });
        for (const std::string name : {"UltimateSundaeRewardPopup", "BirthdayEventRewardPopup", "DailyEventGainItemPopup",
                                       "BalloonRaceRewardPopup", "HeroRushGainItemPopup", "MilestoneRewardPopup"})
        {
            SCOPED_TRACE(name);
            // The prototype's own samples supply the parameters, so the loop needs no setup per
            // popup; the last sample is taken, and its prepare step may be empty.
            const auto sample = Template::Named(name)->Prototype().Get<ITypedScreen>()->UntypedSamples().back();
            if (sample.prepare) sample.prepare();
            PopupManager::Show(name, sample.param);
            Tap(name + "/Claim");
            const Vector3 landing = WaitFor("PlayButtonitemGet").Position();
            EXPECT_LT((landing - WaitFor(name + "/Claim").Position()).Length(), 1);
            WaitUntilGone(name);
            EXPECT_EQ(LevelPage::Instance->CurrentTabType(), CustomTabType::Event);
            // Without this wait the next round could find the landing node of the popup before it
            // and measure the wrong place.
            WaitUntilGone("PlayButtonitemGet");
        }
    });
}

/// What waits for them goes on in the very frame; the lobby's next step would find the screen locked.
TEST_F(GameTest, TheScreenIsFreeOnceGiftsHaveLanded)
{
    PrepareCleared(100);
    Play([]
    {
        WaitForLobby();
        // Static, so that both lambdas can use it without captures; empty means that the gain has
        // not finished yet.
        static std::optional<bool> wasLocked;
        const auto gain = []() -> Task<>
        {
            co_await GainAnimateHelper::ShowWithoutGain({RewardInfo::Hammer(1)});
            // Read as soon as the await resumes, with no frame between, so a lock released even
            // one frame late would be stored as true.
            wasLocked = Q7NModule::Core::ScreenMultiLock::IsLock();
        };
        gain().Start();
        WaitUntil([] { return wasLocked.has_value(); });
        EXPECT_FALSE(*wasLocked);
    });
}

TEST_F(GameTest, CoinsFlyIntoTheBarOfThePopupThatTheyLieOver)
{
    PrepareCleared(100);
    Play([]
    {
        WaitForLobby();
        const auto sample = Template::Named("DailyEventMainPopup")->Prototype().Get<ITypedScreen>()->UntypedSamples().front();
        sample.prepare();
        PopupManager::Show("DailyEventMainPopup", sample.param);
        WaitUntil([] { return CanTap("DailyEventMainPopup/Play"); });
        // Taken before the gain starts, to compare the popup's own bar with the one that the
        // animation draws.
        const Vector3 bar = Find("DailyEventMainPopup/Coins")->Position();
        GainAnimateHelper::ShowWithoutGainOverlayPopup({RewardInfo::Coin(20)}).Start();
        EXPECT_LT((WaitFor("GainItemAnimatePopup/CoinBar").Position() - bar).Length(), 1);
        Wait(0.9);
        Shoot("coins_over_show");
    });
}
