/*
 * Sets up a player of known progress, day and wallet before the game runs, then gives the script
 * short steps that wait for a popup, picture it, close it or buy in it.
 */
#pragma once

#include "engine/core/Calendar.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "platform/core/Profile.h"
#include "tests/game/economy/Owning.h"
#include "tests/game/economy/shop/Buying.h"

/// A game in which offers open by themselves.
struct OffersTest : GameTest
{
    OffersTest() { AllowOffers(); }

    static int Coins() { return Wallet::GetItemCount("coin"); }

    /// A player without coins who has met the piggy bank, on that day.
    static void Begin(int cleared, Engine::DateTime day = Ground::StartTime(), int daysSinceInstall = 0)
    {
        Engine::Calendar::FollowFrames(day);
        PrepareCleared(cleared);
        Prepare([&]
        {
            Own("coin", 0);
            // With daysSinceInstall 3 the install falls three days before the day the calendar
            // starts from; 0 puts it on that day.
            Vorteq::Profile::SetInstallTime(day.AddDays(-daysSinceInstall));
            PlayerPrefsHelper::SetBool("PIGGY_BANK_HAVE_EVER_SEEN_TUTORIAL_POPUP", true);
            PlayerPrefsHelper::SetBool("HAVE_EVER_SEEN_PiggyBankTutorialPopup_KEY", true);
        });
    }

    static int FirstLevelThatIs(Custom::Difficulty difficulty)
    {
        for (int level = 1; level < 1000; ++level)
            if (Custom::LevelDifficultyHelper::Instance().GetLevelDifficulty(level) == difficulty) return level;
        throw std::runtime_error("no level is so hard");
    }

    /// Leaves a picture when SCREENS is set.
    static void Look(const std::string& what)
    {
        // Waits even without SCREENS, so the script needs the node in either mode.
        WaitFor(what);
        if (!std::getenv("SCREENS")) return;
        Wait(0.8);
        std::string name = what;
        std::ranges::replace(name, '/', '_');
        // The line is where the running test begins, so two tests of one file that picture the
        // same node write different files.
        Shoot(fmt::format("offers/{}_{}", name, testing::UnitTest::GetInstance()->current_test_info()->line()));
    }

    static void Dismiss(const std::string& popup)
    {
        Tap(popup + "/Close");
        WaitUntilGone(popup);
    }

    static void BuyIn(const std::string& popup)
    {
        Look(popup);
        Tap(popup + "/Buy");
        Tap(PaySheet::Buy);
        // The result popup is left to the caller.
        WaitUntilGone(popup);
    }
};
