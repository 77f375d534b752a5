/*
 * Checks the menu of a running level and what surrounds leaving it, such as the music switch, the
 * ways to close it, the language of the labels and the offers to continue. Most tests drive the
 * real page by taps and waits; some call the level's controller or ContinueManager directly to
 * reach a moment that is hard to play to. Settings have to survive a restart, and a level that was
 * left must no longer affect the lobby or the progress.
 */
#include "engine/core/Clock.h"
#include "engine/device/DeviceLanguage.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "game/data/UserLevelData.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/play/PlayGameController.h"
#include "sandbox/Settings.h"
#include "tests/GameTest.h"

namespace Custom
{

struct LevelMenuTest : GameTest
{
    static bool IsMusicHeard()
    {
        // The music source hangs below the kept scene, so it is searched there and not on the
        // page. Only playing counts; the volume is not looked at.
        for (const AudioSource* source : Scenes::Kept().Root().GetAllBelow<AudioSource>())
            if (source->IsPlaying() && source->Clip()->Name() == "bgm_play") return true;
        return false;
    }
};

TEST_F(LevelMenuTest, MusicThatWasSwitchedOffIsOffAfterARestart)
{
    PlayAndKill([]
    {
        WaitForTurn();
        EXPECT_TRUE(IsMusicHeard());
        Tap("Gear");
        Step(5);
        Shoot("menu_opening");
        Wait(0.3);
        Tap("Settings/Music");
        EXPECT_FALSE(IsMusicHeard());
        Wait(0.3);
        Shoot("menu_open");
    });
    Play([]
    {
        EnterLevel(1);
        WaitForTurn();
        EXPECT_FALSE(IsMusicHeard());
        PressBack();
        Wait(0.3);
        EXPECT_TRUE(IsShown("Settings/Music/Off"));
        Tap("Settings/Music");
        EXPECT_TRUE(IsMusicHeard());
    });
}

TEST_F(LevelMenuTest, ClosesOnATapBesideItOnTheBackKeyAndWithTheLevel)
{
    Play([]
    {
        // The first way presses and releases at one point beside the menu. Losing the level has to
        // stay last, since the other ways need a level that goes on.
        const std::function<void()> ways[] = {[] { Drag({200, 600}, {200, 600}, 1); }, PressBack, [] { Tap("Gear"); }, [] { LoseLevel(); }};
        WaitForTurn();
        for (const auto& close : ways)
        {
            Tap("Gear");
            WaitFor("Settings/Quit");
            Wait(0.5);
            close();
            WaitUntilGone("Settings/Quit");
            Wait(0.5);
        }
    });
}

TEST_F(LevelMenuTest, LeavingWhileTheLastMoveIsLostOffersNoContinueInTheLobby)
{
    PrepareCleared(20);
    Play([]
    {
        EnterLevel(21);
        LoseLevel();
        Tap("Gear");
        Tap("Settings/Quit");
        // The ribbon appears while the question about leaving is still open. Leave is tapped only
        // then, so the loss is already under way and its continue offer must be dropped.
        WaitFor("OutOfMoveRibbonPopup");
        Tap("PlayExitPopup/Leave");
        WaitForLobby();
        EXPECT_FALSE(IsShown("ContinuePopup"));
    });
}

TEST_F(LevelMenuTest, AGoalThatIsReachedAfterLeavingCountsNoMore)
{
    PrepareCleared(20);
    Play([]
    {
        EnterLevel(21);
        WaitForTurn();
        CurrentGameData::PlaySceneHandler->GoToLevelPageForce();
        // The controller still exists just after the page was told to leave, so a late success can
        // reach it. It must not book level 21.
        CurrentGameData::PlayController()->PushState(GameStateIndex::SUCCESS); // its last pieces have fallen
        WaitForLobby();
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 20);
    });
}

TEST_F(LevelMenuTest, TheLevelSpeaksTheDevicesLanguageWhenItCan)
{
    // There are no French texts, so fr falls back to the English label.
    for (const auto& [tag, moves] : {std::pair{"ko", "이동"}, {"fr", "Moves"}, {"ja", "手数"}, {"es", "Jugadas"}})
    {
        UsePhone(tag);
        Prepare([&] { Sandbox::Settings::Set("language", tag); });
        Play([&]
        {
            WaitForTurn();
            EXPECT_EQ(TextOf("Moves/Label"), moves);
        });
    }
}

TEST_F(LevelMenuTest, ContinuesGrowDearerAndGiveMoreAfterFails)
{
    Prepare([]
    {
        ContinueManager::OnLevelStart(CurrentGameData::LevelIndex() = 7);
        // Each row makes one more offer. The cost starts at 900 and grows by 1000 up to 4900, with
        // one more booster each time up to four. Moves depend on the fails alone: 5 + 10 * fails,
        // at most 225, so 3 fails give 35 and both 22 and 23 give 225. The flag is on where one
        // fail fewer would give less, hence off for 0 and for 23.
        for (const auto& [fails, cost, boosters, moves, isRaised] : {std::tuple{0, 900, 0u, 5, false},
                                                                     {3, 1900, 1u, 35, true},
                                                                     {22, 2900, 2u, 225, true},
                                                                     {23, 3900, 3u, 225, false},
                                                                     {1, 4900, 4u, 15, true},
                                                                     {0, 4900, 4u, 5, false}})
        {
            FailCount::Set(7, fails);
            ContinueManager::OnOutOfMoveLevel();
            const ContinueInfo offer = ContinueManager::GetContinueReward();
            EXPECT_EQ(std::tuple(offer.Cost, offer.BoosterIndices.size(), offer.AddMove, offer.IsMoveIncreasedPoint),
                      std::tuple(cost, boosters, moves, isRaised));
        }
        EXPECT_EQ(ContinueManager::GetChanceInfoZone(), "continue_6_1");
        EXPECT_EQ(ContinueManager::RemainVideoCoolTime(), TimeSpan());
    });
}

TEST_F(LevelMenuTest, TheMovesOfVideosAreShownAsTheirBadgesArrive)
{
    Play([]
    {
        WaitForTurn();
        PlayerInfo::WinStreakWithoutContinue = 3;
        CurrentGameData::PlayController()->SetAllowedMove(0);
        for (int video = 0; video < 3; ++video) ContinueManager::OnShowVideo();
        ContinueManager::ApplyContinueOnController(5);
        const Task<> flight = ContinueManager::ShowVideoMoveAnimation(CurrentGameData::View<CustomPlayGameView>());
        Wait(0.8);
        Shoot("video_moves");
        EXPECT_FALSE(CanTap("Gear"));
        std::string shown;
        WaitUntil([&]
        {
            // Adds the label only when it differs from the last one noted, so the string lists the
            // values passed through: 0, then 2, 3 and 5 as the badges of three videos land.
            if (const std::string left = TextOf("Moves/Left"); !shown.ends_with(left)) shown += left;
            return flight.IsDone() && CanTap("Gear") && shown.ends_with("5");
        });
        EXPECT_EQ(shown, "0235");
        EXPECT_EQ(PlayerInfo::WinStreakWithoutContinue(), 0);
    });
}

}
