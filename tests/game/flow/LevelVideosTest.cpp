/*
 * Plays levels through the game's own popups and checks what watched videos give there: extra
 * moves once the moves have run out, and a booster or moves before a level starts. A test sets the
 * progress, then runs one or more sessions whose lambda does the tapping, so what a later session
 * finds is what the game itself has kept. The two helpers of the fixture lead to the two popups
 * and wait for a loaded video on the way. A missing video button is therefore a decision of the
 * game and not a lack of videos.
 */
#include "engine/sound/AudioSource.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/UserLevelData.h"
#include "game/flow/level_popups/AdvicePopups.h"
#include "game/flow/level_popups/ContinueCoolTimeHandler.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/level_popups/ReadyPopup.h"
#include "game/levels/CurrentGameData.h"
#include "game/lobby/LevelPage.h"
#include "match3/play/PlayGameController.h"
#include "sandbox/Command.h"
#include "tests/game/economy/ads/Watching.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

struct LevelVideos : GameTest
{
    // Asks the current play controller afresh, so it needs a level in play; the tests read it
    // after WaitForTurn.
    static int Moves() { return CurrentGameData::PlayController()->AllowedMove(); }

    /// Level 6, after so many failures.
    static void OpenReadyPopup(int fails)
    {
        WaitForLobby();
        WaitForAVideo();
        // The count is written directly, without losing a level, and before the tap, so the popup
        // opens with it in place.
        FailCount::Set(6, fails);
        Tap("Start/Play");
        WaitUntil([] { return CanTap("ReadyPopup/Play") || CanTap("NewFriend"); });
        if (IsShown("NewFriend")) Tap("NewFriend");
    }
    static void RunOutOfMoves(int level)
    {
        // Done before the level is entered, so the key for the booster this level unlocks is
        // already set on entry.
        BoosterHelper::SetFreeUnlockBoosterKey(BoosterHelper::GetUnlockedPlayBoosterOn(level));
        EnterLevel(level);
        // Comes before the loss: a popup opened without a loaded video could lack the button for
        // that reason alone.
        WaitForAVideo();
        LoseLevel();
        WaitFor("ContinuePopup");
        Wait(1);
    }
};

// Levels 18 and 19 are the two sides of the limit: the same loss offers no video on 18 and one on
// 19. Compared with the other tests, one video gives 2 moves, two give 3 and three give 5.
TEST_F(LevelVideos, FromLevel19ThreeOfThemGiveFiveMovesOnceInAPlay)
{
    PrepareCleared(17);
    Play([]
    {
        RunOutOfMoves(18);
        EXPECT_FALSE(IsShown("ContinuePopup/Video"));
    });
    UsePhone("further");
    PrepareCleared(18);
    Play([]
    {
        RunOutOfMoves(19);
        Shoot("level_popups/video_offer");
        Tap("ContinuePopup/Video");
        // A video left early must not count: the popup is still there afterwards, the count is
        // still 0, and the same button starts another video.
        SkipVideo();
        Wait(2);
        PressBack();
        Wait(1);
        Shoot("level_popups/video_warning");
        EXPECT_EQ(ContinueManager::ShowVideoCountOnThisPlay(), 0);
        Tap("ContinuePopup/Video");
        WatchVideo();
        // Two rounds on top of the video already watched make three.
        for (int more = 0; more < 2; ++more)
        {
            WaitUntil([] { return IsShown("VideoContinuePopup"); });
            Wait(3);
            if (more == 0) Shoot("level_popups/video_more");
            Tap("VideoContinuePopup/Video");
            WatchVideo();
        }
        Tap("VideoContinuePopup/Done/Play");
        WaitForTurn();
        EXPECT_EQ(Moves(), 5);
        LoseLevel();
        // The second loss in the same play brings the popup back without its video button, as the
        // videos were used up by the first.
        WaitFor("ContinuePopup/Second");
        EXPECT_FALSE(IsShown("ContinuePopup/Video"));
    });
}

TEST_F(LevelVideos, ExpiredOnesLeaveTheOfferOpenAndOneToItsEndGivesTwoMoves)
{
    PrepareCleared(18);
    Play([]
    {
        RunOutOfMoves(19);
        Sandbox::Command::Run({"expire-ads"});
        Tap("ContinuePopup/Video");
        Tap("RewardAdFailPopup/Ok");
        WaitUntilGone("RewardAdFailPopup");
        // Neither the screen lock nor the paused sound may outlast a video that did not start, or
        // the player would be stuck or hear nothing.
        EXPECT_FALSE(Q7NModule::Core::ScreenLock::IsLock() || Engine::AudioSource::IsListenerPaused());
        WaitUntil([] { return CanTap("ContinuePopup/Coins"); });
        EXPECT_EQ(ContinueManager::ShowVideoCountOnThisPlay(), 0);

        // A second kind of failure with its own popup: the video exists but cannot be shown, and
        // the popup has a claim button instead of a plain Ok.
        Sandbox::Command::Run({"ads", "fail-to-show"}); // others have taken the place of the expired ones
        Tap("ContinuePopup/Video");
        Tap("RewardAdFailSorryPopup/Claim");
        WaitUntilGone("RewardAdFailSorryPopup");
        Tap("ContinuePopup/Video"); // which is grey by now
        EXPECT_EQ(TextOf("ToastMessageAnim"), "No video is available right now");
        Wait(0.3);
        Shoot("level_popups/video_grey");
        // Restores working videos, because the second half watches one to its end.
        Sandbox::Command::Run({"ads", "fine"});
    });
    UsePhone("further");
    PrepareCleared(18);
    Play([]
    {
        RunOutOfMoves(19);
        Tap("ContinuePopup/Video");
        WatchVideo();
        Tap("VideoContinuePopup/Play");
        WaitForTurn();
        EXPECT_EQ(Moves(), 2);
    });
}

TEST_F(LevelVideos, TheMovesOfWatchedVideosComeOnceThoughTheGameIsKilled)
{
    PrepareCleared(19);
    // Opens nothing first: the popup has to be there by itself after the restart, with the moves
    // still to be handed over.
    const auto goOn = []
    {
        Tap("VideoContinuePopup/Play");
        WaitForTurn();
        EXPECT_EQ(Moves(), 3);
    };
    PlayAndKill([]
    {
        EnterLevel(20);
        WaitForAVideo();
        WaitForTurn();
        // With one move left, a single real move runs the level out.
        CurrentGameData::PlayController()->SetAllowedMove(1);
        MakeMove();
        Tap("ContinuePopup/Video");
        WatchVideo();
        Wait(3);
        Tap("VideoContinuePopup/Video");
        // The session ends while the second video's sheet is still up, so the game is killed
        // before Play is tapped. Two videos were watched, hence the 3 moves expected next.
        WaitUntil([] { return CanTap("SheetPositive"); });
        Step(2);
    });
    PlayAndKill(goOn);
    Play([]
    {
        WaitForTurn();
        // Still 3 after the second kill: the moves were neither lost nor given again, which would
        // make 6.
        EXPECT_EQ(Moves(), 3);
        WaitForAVideo();
        LoseLevel();
        WaitFor("ContinuePopup/Second");
        EXPECT_FALSE(IsShown("ContinuePopup/Video"));
    });
}

TEST_F(LevelVideos, AfterTwoLossesABoosterIsAdvisedUntilItWasRefusedTwice)
{
    PrepareCleared(5);
    Play([]
    {
        OpenReadyPopup(1);
        EXPECT_FALSE(IsShown("ReadyPopup/WithVideo") || FreeBoosterAdvicePopup::CanShow(6));
        Tap("ReadyPopup/Close");
        // The plus turns both lambdas into plain function pointers. Without it they have two
        // different types and the braced list cannot be deduced.
        for (const auto& refuse : {+[] { Tap("FreeBoosterAdvicePopup/NoThanks"); }, +[] { Wait(1), PressBack(); }})
        {
            OpenReadyPopup(2);
            EXPECT_TRUE(IsShown("ReadyPopup/VideoBooster") && !IsShown("ReadyPopup/VideoMoves"));
            Tap("ReadyPopup/Play");
            WaitFor("FreeBoosterAdvicePopup");
            refuse();
            WaitForTurn();
            GoToLobby();
        }
        // With a video at hand, the refusal below can be put down to the two refusals and not to a
        // missing video.
        WaitForAVideo();
        EXPECT_FALSE(FreeBoosterAdvicePopup::CanShow(6));
        FailCount::Set(6, 5);
        EXPECT_TRUE(FreeMovesHelper::CanShow(6)) << "the other offer keeps its own count";
    });
}

TEST_F(LevelVideos, AfterFiveLossesTheAdvisedVideoAddsTwoMovesAndThenRestsForHalfAnHour)
{
    PrepareCleared(5);
    Play([]
    {
        EnterLevel(6);
        // The comma makes the wait come first, so the count is read from a level that is ready. It
        // is the base for the plus 2 below.
        const int moves = (WaitForTurn(), Moves());
        GoToLobby();
        OpenReadyPopup(5);
        Wait(0.5);
        Shoot("level_popups/video_ready");
        Tap("ReadyPopup/Play");
        Tap("FreeMovesAdvicePopup/Video");
        WatchVideo();
        WaitForTurn();
        // The moves may arrive after the turn has begun, so the count is compared once no more can
        // be added.
        WaitUntil([] { return !FreeMovesHelper::CanAddMoves(); });
        EXPECT_EQ(Moves(), moves + 2);
        WaitForAVideo();
        EXPECT_FALSE(FreeMovesHelper::CanShow(6));
        Pass(TimeSpan::FromMinutes(30));
        WaitUntil([] { return FreeMovesHelper::CanShow(6); });
    });
}

TEST_F(LevelVideos, TheVideoBesideThePlayButtonBringsABoosterWithoutAdvice)
{
    PrepareCleared(5);
    Play([]
    {
        OpenReadyPopup(4);
        Tap("ReadyPopup/VideoBooster");
        WatchVideo();
        WaitUntil(BoosterHelper::IsAnyReadyBoosterSelected);
        // Play is not tapped here: the watched video leads into the level by itself, with the
        // booster selected.
        WaitForTurn();
        GoToLobby();
        OpenReadyPopup(4);
        EXPECT_FALSE(IsShown("ReadyPopup/WithVideo"));
    });
}

TEST_F(LevelVideos, TheCoolDownCountsAndHidesItselfAtItsEnd)
{
    Play([]
    {
        LoseLevel();
        Node& label = *WaitFor("ContinuePopup/Offer/Ways").Find("CoolTime");
        int ends = 0;
        label.Get<ContinueCoolTimeHandler>()->OnFinished.Add(label, [&] { ++ends; });
        // No end time has been set yet, so the label turns itself off as soon as it is switched
        // on.
        label.SetActive(true);
        EXPECT_FALSE(label.IsActiveSelf());
        // With an end five seconds ahead the label stays on, and the text begins with 00:0 because
        // fewer than ten seconds are left.
        PlayerPrefsHelper::SetDateTime("RISH_USER_CONTINUE_BY_VIDEO_COOLTIME", PlayerPrefsHelper::Now() + TimeSpan::FromSeconds(5));
        label.SetActive(true);
        EXPECT_TRUE(TextOf("CoolTime").starts_with("Refresh in 00:0"));
        WaitUntilGone("CoolTime");
        // Counted over both activations, so the callback ran once altogether.
        EXPECT_EQ(ends, 1);
    });
}

}
