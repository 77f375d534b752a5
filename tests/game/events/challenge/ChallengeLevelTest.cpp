/*
 * Plays challenge levels through the lobby and the level, then checks the rules of their manager
 * with a dummy. Most of the game tests start from 116 cleared levels, where a chance is open, and
 * follow one answer to it: skip, win, loss or a kill on the way. What must last is checked after a
 * restart.
 */
#include "game/events/challenge/ChallengeLevelTest.h"
#include "game/boosters/BoosterHelper.h"
#include "game/events/challenge/ChallengeLevelHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/NextToPlay.h"
#include "match3/view/EntityView.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"
#include "tests/game/analytics/Reported.h"
#include "tests/GameTest.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using Q7NModule::HeartSystem::HeartSystemHelper, Q7NPlatform::Store::Wallet;

struct ChallengeLevel : GameTest
{
    void SetUp() override { AllowEvents({"ChallengeLevel"}); }
    static void TapPlayButton() { NextToPlay::ShowReadyPopupAtIcon(); }
};

TEST_F(ChallengeLevel, ComesAtTheSixteenthLevelOfAnEpisode)
{
    PrepareCleared(1);
    Play([]
    {
        WaitForLobby();
        const IChallengeLevelInitializer& challenge = ChallengeLevelHelper::Manager().Initializer;
        std::vector<int> candidates;
        for (int cleared = 0; cleared <= LevelEpisodeData::MaxLevel(); ++cleared)
            if (challenge.CanBeCandidate(cleared)) candidates.push_back(cleared);
        // One candidate every 20 levels from 116 to 296 makes ten, as many as there are challenge
        // levels. A longer map brings an eleventh candidate, and both checks fail until there is a
        // level for it.
        EXPECT_EQ(candidates, (std::vector{116, 136, 156, 176, 196, 216, 236, 256, 276, 296}));
        EXPECT_EQ(candidates.size(), size_t(challenge.ChallengeLevelCount())) << "draw more";
    });
}

TEST_F(ChallengeLevel, ASkippedOneComesAgainAndAWonOnePaysOnce)
{
    PrepareCleared(116);
    Play([]
    {
        WaitForLobby();
        Shoot("challenge/lobby");
        TapPlayButton();
        // The tutorial needs an unknown number of taps. The first one is made in any case, before
        // the loop relies on the popup being shown.
        for (int i = 0; IsShown("UITutorialPopup") || i == 0; ++i) TapAt({360, 1200}), Wait(0.5);
        Shoot("challenge/ready");
        Tap("ChallengeLevelReadyPopup/Skip");
        WaitUntil([] { return !ChallengeLevelHelper::CanShowChance(); });
        TapPlayButton();
        WaitFor("ReadyPopup");
        // The row may still be on its way, so the count would be too low without this wait.
        Reported::WaitForAll();
        EXPECT_EQ(Reported::Rows("challenge").size(), 1u);
    });
    PrepareCleared(136);
    // The run is killed with the clear popup still open, so the gifts must have been stored by
    // then. It hands over the coins from before the win.
    const int coins = PlayAndKill([]
    {
        WaitForLobby();
        TapPlayButton();
        Tap("ChallengeLevelReadyPopup/Play");
        WaitForTurn();
        Wait(1);
        Shoot("challenge/level");
        EXPECT_TRUE(Q7NModule::VQPool::Pool::GetUsingItems("GlowEffect").empty()) << "the quick hint is for the first level of the map";
        EXPECT_EQ(CurrentGameData::Kind().mode, LevelPlayMode::Challenge);
        // The skipped chance at 116 used up no level, so the first one comes again at 136.
        EXPECT_EQ(CurrentGameData::LevelIndex(), 1);
        const int before = Wallet::GetItemCount(ItemId::Coin);
        WinLevel();
        WaitFor("ChallengeLevelClearPopup");
        Wait(1.5);
        Shoot("challenge/clear");
        return before;
    });
    Play([coins]
    {
        WaitForLobby();
        EXPECT_EQ(Wallet::GetItemCount(ItemId::Coin), coins + 500);
        // Some of the 15 minutes pass during the restart, hence the tolerance of one.
        EXPECT_NEAR(HeartSystemHelper::GetInfinityTimeSpan().TotalMinutes(), 15, 1);
        EXPECT_NEAR(BoosterHelper::GetInfiniteBoosterRemainTime(BoosterType::RAINBOW).TotalMinutes(), 15, 1);
        EXPECT_FALSE(ChallengeLevelHelper::CanShowChance());
        EXPECT_EQ(ChallengeLevelHelper::NextLevel(), 2);
    });
}

/// Skip lies where the lobby's button was.
TEST_F(ChallengeLevel, ADoubleTapOnTheLobbysButtonDoesNotSkipIt)
{
    PrepareCleared(116);
    // The tutorial would take the taps that are meant for the buttons.
    Prepare([] { ChallengeLevelHelper::HasShownTutorial = true; });
    Play([]
    {
        WaitForLobby();
        // The place is kept and not the button, so that later taps hit whatever has opened there.
        const Vector2 finger = OnScreen(*Find("Start/Play"));
        for (int tap = 0; tap < 4; ++tap) TapAt(finger), Wait(0.15);
        Wait(1);
        EXPECT_TRUE(ChallengeLevelHelper::CanShowChance());
        // After a pause the same place does skip, which proves that the earlier taps were on the
        // button and were ignored.
        TapAt(finger);
        WaitUntil([] { return !ChallengeLevelHelper::CanShowChance(); });
    });
}

TEST_F(ChallengeLevel, PlayInAPopupThatOpenedByItselfLeadsToIt)
{
    PrepareCleared(116);
    Play([]
    {
        // The step asks for the ready popup while the lobby is being entered, without a tap on the
        // icon. The popup of the challenge must come in its place.
        const EntryStep wantsToPlay("UltimateSundaeEnd", {.First = EntryPhase::Events + 21},
                                    [] { return LevelPageEnterTask::AddShowReadyPopup(), Task<>::Done(); });
        WaitFor("ChallengeLevelReadyPopup");
    });
}

TEST_F(ChallengeLevel, OneThatHasNotOpenedIsOfferedAgain)
{
    PrepareCleared(116);
    Prepare([] { ChallengeLevelHelper::HasShownTutorial = true; });
    PlayAndKill([]
    {
        WaitForLobby();
        TapPlayButton();
        Tap("ChallengeLevelReadyPopup/Play");
        // The run ends as soon as the chance is taken, before the test has seen the level open.
        WaitUntil([] { return !ChallengeLevelHelper::CanShowChance(); });
    });
    PlayAndKill([]
    {
        WaitForLobby();
        EXPECT_EQ(ChallengeLevelHelper::NextLevel(), 1);
        TapPlayButton();
        Tap("ChallengeLevelReadyPopup/Play");
        WaitForTurn();
        MakeMove();
        WaitForTurn();
    });
    Play([]
    {
        // The move before the kill has saved the level, so this start leads straight into it, and
        // there is no lobby to wait for.
        WaitForTurn();
        EXPECT_EQ(CurrentGameData::Kind().mode, LevelPlayMode::Challenge);
        EXPECT_FALSE(ChallengeLevelHelper::CanShowChance());
    });
}

TEST_F(ChallengeLevel, ALostOneIsGone)
{
    PrepareCleared(116);
    Play([]
    {
        WaitForLobby();
        TapPlayButton();
        for (int i = 0; IsShown("UITutorialPopup") || i == 0; ++i) TapAt({360, 1200}), Wait(0.5);
        Tap("ChallengeLevelReadyPopup/Play");
        LoseLevel();
        WaitFor("ContinuePopup");
        while (IsShown("ContinuePopup")) PressBack(), Step();
        WaitFor("ChallengeLevelFailPopup");
        Wait(1);
        Shoot("challenge/fail");
        PressBack();
        WaitForLobby();
        EXPECT_FALSE(ChallengeLevelHelper::CanShowChance());
        // A lost challenge leaves the progress on the map as it was.
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 116);
    });
}

TEST_F(ChallengeLevel, AGoalToMergeTwoPiecesShowsBoth)
{
    PrepareCleared(116);
    Prepare([] { ChallengeLevelHelper::HasShownTutorial = true; });
    Play([]
    {
        WaitForLobby();
        ChallengeLevelHelper::Manager().SetExhaustCountForce(2);
        ChallengeLevelHelper::EnabledByCheat = true;
        TapPlayButton();
        Tap("ChallengeLevelReadyPopup/Play");
        WaitForTurn();
        std::vector<Gildrake::EntityIndex> shown;
        for (const auto* icon : WaitFor("Missions").GetAllBelow<Gildrake::View::EntityView>()) shown.push_back(icon->GetEntity()->Index());
        using enum Gildrake::EntityIndex;
        // The order is free but the number of each piece is not: three that fly away and one bomb.
        EXPECT_THAT(shown, testing::UnorderedElementsAre(FLY_AWAY_PIECE, FLY_AWAY_PIECE, FLY_AWAY_PIECE, BOMB_PIECE));
    });
}

TEST(ChallengeLevelManager, AChanceIsUsedUpByEitherAnswer)
{
    ChallengeLevelTest::BasicTest();
    const ChallengeLevelTest::DummyInitializer initializer;
    ChallengeLevelTest::DummyManager manager(initializer);
    int& cleared = ChallengeLevelTest::NormalLevelIndex;
    // Sets the level that the dummy reads, then asks. The level stays set afterwards, so the last
    // call in a chain decides where the next answer is given.
    const auto opensAt = [&](int level) { return cleared = level, manager.CanShowChance(); };
    // 106 is asked last, so the skip below happens there.
    EXPECT_TRUE(!opensAt(105) && !opensAt(107) && opensAt(106));
    manager.SkipChance();
    EXPECT_EQ(manager.ExhaustCount(), 0);
    // A skip closes 106 without raising the count, and 126 is the next to open. It is also where
    // the chance below is used up.
    EXPECT_TRUE(!opensAt(106) && opensAt(126));
    manager.ExhaustChance();
    EXPECT_EQ(manager.ExhaustCount(), 1);
    EXPECT_TRUE(!opensAt(106) && !opensAt(126) && opensAt(146));
    manager.SetExhaustCountForce(300);
    // The forced count is held between 0 and the ten levels there are: 300 becomes 10, and -3
    // below becomes 0.
    EXPECT_EQ(manager.ExhaustCount(), 10);
    cleared = 0;
    manager.Reset();
    EXPECT_TRUE(opensAt(106));
    manager.SetExhaustCountForce(-3);
    EXPECT_EQ(manager.ExhaustCount(), 0);
    // Forcing the count also notes the current level, here 106 from the last question, as the one
    // where a chance was used.
    EXPECT_EQ(manager.LastExhaustNormalLevelIndex(), 106);
}
