/*
 * Plays the timed mini games from the lobby to their end and checks when they come, what they pay
 * and what is saved. Enter goes through the ready popup and the lesson to a board that waits for
 * input; from there the tests move by the hint, by hand, or push the end state themselves. Each
 * outcome is then read from the coins, IsDue and NextLevel. Scripts that kill the game are
 * followed by a second one that looks at what was kept.
 */
#include "game/modes/minigame/MiniGame.h"

#include "game/data/PlayerPrefsHelper.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/modes/minigame/MiniGamePopups.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/play/MissionKinds.h"
#include "platform/store/Wallet.h"
#include "tests/game/modes/minigame/MiniGamePlayer.h"

namespace
{

using Custom::LevelPlayMode;

class MiniGames : public GameTest, protected MiniGamePlayer
{
protected:
    // The flag is static, so it is set before each test and not left to an earlier one.
    MiniGames() { MiniGame::areOffered = true; }

    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount("coin"); }
    // The name is the prefix of the game's popups, "MiniGame" or "MiniGame2". The player must have
    // cleared a level after which that game is due, or the ready popup does not come. On return
    // the board is READY and takes a move.
    static void Enter(const std::string& game)
    {
        WaitForLobby();
        Tap("Start/Play");
        WaitFor(game + "ReadyPopup");
        Step(40);
        Shoot(game + "_1_ready");
        Tap(game + "ReadyPopup/Play");
        WaitFor(game + "TutorialPopup");
        Step(40);
        Shoot(game + "_2_lesson");
        Tap(game + "TutorialPopup/Go");
        WaitUntil(IsReady);
    }
    static void ExpectThatBombsShakeTheBoard()
    {
        MiniGameView& view = Page().GameView();
        const Engine::Vector3 place = view.GetNode().LocalPosition();
        const auto blast = Engine::New<Gildrake::RemoveAroundAbility>(3, Gildrake::TileSearchUtility::FindSquareOption::ExcludeVertices);
        // The ability is only shown, not carried out: the callback for the tiles does nothing, so
        // the board keeps its pieces for the test that goes on.
        view.OnPrepareAbility(*blast, {Page().Controller()->PlayingTiles().front()}, {}, [](Gildrake::Tile&) {}).Start();
        Step(3);
        EXPECT_NE(view.GetNode().LocalPosition(), place);
        Step(40);
        // Compared exactly, so the shake has to put the old place back and not merely come near
        // it.
        EXPECT_EQ(view.GetNode().LocalPosition(), place);
    }
    // Only the first goal is held open and then set to wantedThen. Where the game has further
    // goals, the caller must have met them before, or the move cannot decide anything.
    static void EndTimeInAMove(int framesAfterTheSwap, int wantedThen);
    /// He has won the first game after level 7, and is where it comes again.
    static void PrepareSecondPlace()
    {
        PrepareCleared(30);
        Prepare([] { PlayerPrefsHelper::SetString("MINI_GAME_USER_DATA", R"({"clearedLevels": [7]})"); });
    }
};

}

TEST_F(MiniGames, TakeTurnsAndComeMoreRarelyWithTime)
{
    LevelEpisodeData::SetMaxLevel(4000);
    // The places lie 20 apart at 30 and 50, 40 apart from 3010 to 3130, and 60 apart from 3490 to
    // 3670. The Normal rows test the levels between them and the edges, down to a negative count.
    const std::pair<int, LevelPlayMode> table[] = {
        {-5, LevelPlayMode::Normal},      {0, LevelPlayMode::Normal},       {7, LevelPlayMode::MiniGame},
        {8, LevelPlayMode::Normal},       {15, LevelPlayMode::MiniGame2},   {29, LevelPlayMode::Normal},
        {30, LevelPlayMode::MiniGame},    {40, LevelPlayMode::Normal},      {50, LevelPlayMode::MiniGame2},
        {3010, LevelPlayMode::MiniGame2}, {3030, LevelPlayMode::Normal},    {3050, LevelPlayMode::MiniGame},
        {3070, LevelPlayMode::Normal},    {3090, LevelPlayMode::MiniGame2}, {3130, LevelPlayMode::MiniGame},
        {3490, LevelPlayMode::MiniGame2}, {3530, LevelPlayMode::Normal},    {3550, LevelPlayMode::MiniGame},
        {3610, LevelPlayMode::MiniGame2}, {3640, LevelPlayMode::Normal},    {3670, LevelPlayMode::MiniGame},
        {4000, LevelPlayMode::Normal}};
    for (const auto& [cleared, game] : table) EXPECT_EQ(MiniGame::ScheduledAfter(cleared), game) << cleared;
}

TEST_F(MiniGames, AWinIsBookedWhenItIsDecidedAndTheMapGoesOn)
{
    PrepareCleared(7);
    const int before = PlayAndKill([]
    {
        WaitForLobby();
        const int coins = Coins();
        Enter("MiniGame");
        Step(60);
        Shoot("MiniGame_3_board");
        ExpectThatBombsShakeTheBoard();
        // Stops at the first finished part. The next one has to be READY before its pieces are
        // looked at, as the board is still on its way until then.
        PlayUntil([] { return Page().Controller()->DoneParts() > 0; });
        WaitUntil(IsReady);
        Step(20);
        Shoot("MiniGame_4_next");
        for (const Gildrake::Tile* tile : Page().Controller()->PlayingTiles())
        {
            if (!tile->Piece()) continue;
            const auto piece = Page().GameView().GetTileView(*tile)->GetEntityView(*tile->Piece());
            // A view may exist and still be shrunk to nothing, so its scale is checked too.
            EXPECT_TRUE(piece && piece->Transform().WorldScale().x > 0) << tile->Index() << " cannot be seen";
        }
        PlayUntil([] { return Page().IsGameEnd(); });
        // The coins are there before anyone taps Claim; the script is killed without doing so, and
        // the next one must find them still.
        EXPECT_EQ(Coins(), coins + 100);
        Step(150);
        Shoot("MiniGame_5_hill");
        return coins;
    });
    Play([&]
    {
        WaitForLobby();
        EXPECT_EQ(Coins(), before + 100);
        // The mini game is no level: the highest cleared index stays 7, and the next tap on Play
        // opens the ordinary ready popup.
        EXPECT_EQ(Custom::PlayerInfo::HighestClearedLevelIndex(), 7);
        Tap("Start/Play");
        WaitFor("ReadyPopup");
    });
}

TEST_F(MiniGames, KilledAtAnyFrameFromTheWinOnItPaysOnce)
{
    PrepareSecondPlace();
    const int states = KillAtAnyFrame(
        []
    {
        AfterEachFrame({}); // killed before he wins, he has given up
        Enter("MiniGame");
        // Has to come before ClearGame, which does nothing for a player. Each call wins one part,
        // so the loop repeats it whenever the next part is ready.
        BecomeTester();
        while (!Page().IsGameEnd())
        {
            if (IsReady()) Page().ClearGame();
            Step();
        }
        Yield();
        WaitFor("MiniGameClearPopup");
        Yield();
        Tap("MiniGameClearPopup/Claim");
        WaitForLobby();
    }, []
    {
        WaitForLobby();
        // The coins and the booking must go together. If the game is still due, nothing was paid
        // and there are 1000; if it is not, there are 1100. Coins without the booking, or the
        // booking without coins, would fail here.
        EXPECT_EQ(Coins(), MiniGame::Of(LevelPlayMode::MiniGame).IsDue() ? 1000 : 1100);
    });
    EXPECT_EQ(states, 3) << "before the game, and two after the win";
}

TEST_F(MiniGames, KilledInTheMiddleItCountsAsGivenUpButInTheVeryFirst)
{
    const auto afterAKill = [] // whether it is due, and its level
    {
        PlayAndKill([] { Enter("MiniGame"); });
        return Play([]
        {
            WaitForLobby();
            EXPECT_EQ(Coins(), 1000);
            return std::vector<int>{MiniGame::Of(LevelPlayMode::MiniGame).IsDue(), MiniGame::Of(LevelPlayMode::MiniGame).NextLevel()};
        });
    };
    PrepareCleared(7);
    // After level 7 the kill changes nothing: the game is still due, with its level 1.
    EXPECT_EQ(afterAKill(), (std::vector{1, 1}));
    // Another phone, so that what the first case saved does not mix with the second.
    UsePhone("other");
    PrepareSecondPlace();
    EXPECT_EQ(afterAKill(), (std::vector{0, 3})) << "one was won, and one given up";
}

TEST_F(MiniGames, WhoGivesUpLosesTheCoinsAndGoesOn)
{
    PrepareCleared(15);
    Play([]
    {
        Enter("MiniGame2");
        Tap("Settings/Gear");
        Tap("Settings/Quit");
        WaitFor("MiniGame2ExitPopup");
        Step(40);
        Shoot("MiniGame2_5_leave");
        // Read while the question is open, and compared after it has closed. The small tolerance
        // covers the frames that run once the game goes on.
        const double seconds = Page().Controller()->SecondsLeft();
        Tap("MiniGame2ExitPopup/PlayOn");
        WaitUntilGone("MiniGame2ExitPopup");
        EXPECT_NEAR(Page().Controller()->SecondsLeft(), seconds, 0.1) << "the clock stood";
        Page().OnClickQuitGame();
        Tap("MiniGame2ExitPopup/Leave");
        WaitForLobby();
        EXPECT_EQ(Coins(), 1000);
        EXPECT_FALSE(MiniGame::Of(LevelPlayMode::MiniGame2).IsDue());
        // Giving up uses up the level as a win would, but pays nothing.
        EXPECT_EQ(MiniGame::Of(LevelPlayMode::MiniGame2).NextLevel(), 2);
    });
}

TEST_F(MiniGames, WhatIsDecidedBehindTheQuestionHolds)
{
    PrepareCleared(15);
    Play([]
    {
        Enter("MiniGame2");
        // Ends the game while the exit question is still open, and then answers it with leaving.
        // The popup's method is called directly and no frame is stepped in between, so the answer
        // comes when the game is already decided.
        const auto endAndThenLeave = [](Gildrake::GameStateIndex end)
        {
            Page().OnClickQuitGame();
            Engine::Node& question = WaitFor("MiniGame2ExitPopup");
            Step(40);
            Page().Controller()->PushState(end);
            question.Get<MiniGameExitPopup>()->OnClickQuit();
        };
        endAndThenLeave(Gildrake::GameStateIndex::FAIL);
        Tap("MiniGame2FailPopup/Retry");
        WaitUntil([] { return !Page().IsGameEnd() && IsReady(); });
        // The loss was decided first, so the late answer did not give the game up: a retry is
        // possible and the game is still due.
        EXPECT_TRUE(MiniGame::Of(LevelPlayMode::MiniGame2).IsDue());
        endAndThenLeave(Gildrake::GameStateIndex::SUCCESS);
        WaitFor("MiniGame2ClearPopup");
        WaitUntilGone("MiniGame2ExitPopup");
        // Asked again after the win, the page must not open the question at all.
        Page().OnClickQuitGame();
        Step(40);
        EXPECT_FALSE(IsShown("MiniGame2ExitPopup")) << "there is nothing left to give up";
        Tap("MiniGame2ClearPopup/Claim");
        WaitForLobby();
        EXPECT_EQ(Coins(), 1100);
        EXPECT_EQ(MiniGame::Of(LevelPlayMode::MiniGame2).NextLevel(), 2) << "only the win counts";
    });
}

TEST_F(MiniGames, AQuickPlayerWinsInTimeAndSeesHisCoinsComeHome)
{
    PrepareCleared(7);
    Play([]
    {
        Enter("MiniGame");
        // One lost try is allowed, because dragging by hand takes time from the clock, which is
        // not refilled here as it is in PlayUntil.
        for (int tries = 0; !IsShown("MiniGameClearPopup"); ++tries)
        {
            ASSERT_LT(tries, 2) << "nobody could be so quick";
            while (!Page().IsGameEnd())
            {
                // A drag starts only on a board that is ready and not moving, since the hint is
                // worked out for the pieces as they lie now.
                if (IsReady() && !Page().Controller()->IsMoving()) MoveByHand(*Page().Controller()->GetBestInteraction());
                Step();
            }
            // Either end may come, so the wait covers both popups, and it lasts until the button
            // can really be tapped.
            WaitUntil([] { return CanTap("MiniGameClearPopup/Claim") || CanTap("MiniGameFailPopup/Retry"); });
            if (IsShown("MiniGameFailPopup")) Tap("MiniGameFailPopup/Retry"), WaitUntil([] { return !Page().IsGameEnd() && IsReady(); });
        }
        Step(60);
        Shoot("MiniGame_6_won");
        EXPECT_FALSE(CanTap("MiniGameClearPopup/Bar/CoinBar")) << "it only counts, and is not to be seen yet";
        EXPECT_FALSE(CanTap("Settings/Gear")) << "there is nothing left to leave";
        Tap("MiniGameClearPopup/Claim");
        WaitUntil([] { return TextOf("MiniGameClearPopup/Bar/CoinBar") == "1100"; });
        WaitForLobby();
        Tap("Start/Play");
        EXPECT_EQ(TextOf("ReadyPopup/Panel/Title"), "Level 8");
    });
}

/// The time ends so many frames after a swap, and only after that is the first goal reached.
void MiniGames::EndTimeInAMove(int framesAfterTheSwap, int wantedThen)
{
    using namespace Gildrake;
    MiniGameController& game = *Page().Controller();
    // Looked up at each use rather than kept, so it is the first goal of the part being played.
    const auto goal = [&game] { return dynamic_cast<DestroyEntityMission*>(game.Missions().front().Get()); };
    Ref<IInteraction> last;
    PlayUntil([&]
    {
        if (!IsReady()) return false;
        // Set back to 50 at every look at a ready board, so that the moves made while searching
        // cannot meet the goal.
        goal()->SetGoal(50);
        const auto counts = [&](const Tile* tile) { return tile->Piece() && goal()->IsValid(tile, *tile->Piece()); };
        for (const Ref<IInteraction>& move :
             game.Initializer().InteractionStrategy().CreateInteractionInfos(game, game.CreateCurrentCameraBoardArea()))
            if (std::ranges::count_if(move->TargetTiles(), counts) >= 2) last = move;
        return bool(last);
    });
    game.HandleUserInput(last->InputTiles());
    Step(framesAfterTheSwap);
    // Adds the difference to 0.001, whatever is left, so the clock runs out by itself in the next
    // frame and not through this call.
    game.AddSeconds(0.001 - game.SecondsLeft());
    Step(2);
    EXPECT_EQ(game.SecondsLeft(), 0);
    // With 50 still wanted the move cannot have won yet. Only now is the goal lowered, so the win
    // has to come after the time is over.
    EXPECT_FALSE(game.IsMissionCompleted());
    goal()->SetGoal(wantedThen);
}

TEST_F(MiniGames, AMoveThatHasBegunStillWinsWhenTheTimeEnds)
{
    // One frame after the swap the pieces have yet to be taken, so a goal of 1 is left for them to
    // meet. After 16 frames they are taken and the board is falling, so the goal is set to 0 at
    // once.
    for (const auto& [framesAfterTheSwap, wantedThen] : {std::pair(1, 1), std::pair(16, 0)})
    {
        UsePhone(fmt::format("phone{}", framesAfterTheSwap));
        PrepareCleared(15);
        Play([&]
        {
            Enter("MiniGame2");
            // This game has a second goal; with 0 wanted there, the first alone decides.
            dynamic_cast<Gildrake::DestroyEntityMission*>(Page().Controller()->Missions().at(1).Get())->SetGoal(0);
            EndTimeInAMove(framesAfterTheSwap, wantedThen);
            WaitFor("MiniGame2ClearPopup");
            EXPECT_EQ(Coins(), 1100);
        });
    }
}

TEST_F(MiniGames, AMoveThatIsFallingStillWinsItsPartWhenTheTimeEnds)
{
    PrepareCleared(7);
    Play([]
    {
        Enter("MiniGame");
        EndTimeInAMove(16, 0);
        // Also ends on a lost game, so that a failure shows in the next line and not as an endless
        // wait.
        WaitUntil([] { return Page().IsGameEnd() || (Page().Controller()->DoneParts() == 1 && IsReady()); });
        EXPECT_FALSE(Page().IsGameEnd());
        EXPECT_GT(Page().Controller()->SecondsLeft(), 29) << "the next part has its own time";
    });
}

TEST_F(MiniGames, TestersWinAPartAndThenTheGame)
{
    PrepareCleared(7);
    Play([]
    {
        Enter("MiniGame");
        Page().ClearGame();
        Step(5);
        EXPECT_EQ(Page().Controller()->DoneParts(), 0) << "not for a player";
        BecomeTester();
        Page().ClearGame();
        WaitUntil([] { return Page().Controller()->DoneParts() == 1 && IsReady(); });
        // Unlike ClearGame, this ends the whole game, although only one part is done.
        Page().WinGame();
        WaitFor("MiniGameClearPopup");
    });
}

TEST_F(MiniGames, TestersJumpToTheNextGame)
{
    PrepareCleared(16);
    Play([]
    {
        WaitForLobby();
        MiniGame &first = MiniGame::Of(LevelPlayMode::MiniGame), &second = MiniGame::Of(LevelPlayMode::MiniGame2);
        EXPECT_EQ(first.SetNextMiniGameLevelForce(), -1) << "not for a player";
        BecomeTester();
        // With 16 levels cleared, the places at 7 and 15 are behind him. The first game comes next
        // after 30 and the second after 50, as in the table of places above.
        EXPECT_EQ(first.SetNextMiniGameLevelForce(), 30);
        EXPECT_EQ(first.NextLevel(), 2) << "as if the one after level 7 had been played";
        EXPECT_EQ(second.SetNextMiniGameLevelForce(), 50);
        EXPECT_FALSE(second.IsDue());
        second.ForceShowMinigame();
        EXPECT_TRUE(second.IsDue());
        second.Skip();
        EXPECT_FALSE(second.IsDue());
    });
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        for (const auto& [button, popup] : {std::pair("Mini game", "MiniGameReadyPopup"), std::pair("Mini game 2", "MiniGame2ReadyPopup")})
        {
            // Kept in a variable, because std::ranges::find gives no usable iterator into a
            // temporary container.
            const auto strip = CheatElements::Strip.Answers();
            std::ranges::find(strip, button, &CheatElements::StripButton::name)->click("");
            Step(2);
            WaitForLobby();
            Tap("Start/Play");
            Tap(std::string(popup) + "/Skip");
        }
        // Skipping plays no levels, so 50 is where the jump to the second game has brought him.
        EXPECT_EQ(Custom::PlayerInfo::HighestClearedLevelIndex(), 50);
    });
}

TEST_F(MiniGames, TheBackKeyLeavesALostGame)
{
    PrepareCleared(7);
    Play([]
    {
        WaitForLobby();
        // Leaves a count of tries behind, which entering the mini game has to set back to 0.
        Custom::ContinueManager::OnOutOfMoveLevel(); // in the level before
        Enter("MiniGame");
        EXPECT_EQ(Custom::ContinueManager::TryCount(), 0);
        EXPECT_EQ(MiniGamePage::EnterCount, 1);
        Page().Controller()->PushState(Gildrake::GameStateIndex::FAIL);
        WaitFor("MiniGameFailPopup");
        Step(40);
        PressBack();
        WaitForLobby();
        // The back key on the fail popup acts like its Leave button: the game is given up and no
        // longer due.
        EXPECT_FALSE(MiniGame::Of(LevelPlayMode::MiniGame).IsDue());
    });
}

TEST_F(MiniGames, WhenTheTimeIsOverThePlayerMayTryAgainOrGoOn)
{
    PrepareCleared(15);
    Play([]
    {
        Enter("MiniGame2");
        EXPECT_NEAR(Page().Controller()->SecondsLeft(), 60.5, 0.1) << "the clock waited for the lesson";
        // PlayUntil sets the clock to 30 seconds before each move, so the time cannot run out
        // here.
        PlayUntil([] { return Page().Controller()->Missions().front()->GetRemainCount(*Page().Controller()) < 20; });
        WaitUntil(IsReady);
        Page().Controller()->AddSeconds(9 - Page().Controller()->SecondsLeft());
        Step(20);
        Shoot("MiniGame2_3_hurry");
        // With 0.2 left the whole seconds are 0, so the text already changes before the clock has
        // quite ended.
        Page().Controller()->AddSeconds(0.2 - Page().Controller()->SecondsLeft());
        Step(2);
        EXPECT_EQ(TextOf("MiniGame2Page/Clock/Time"), "Time's up!") << "it counts whole seconds";
        Tap("MiniGame2FailPopup/Retry");
        WaitUntil([] { return !Page().IsGameEnd() && IsReady(); });
        EXPECT_TRUE(CanTap("Settings/Gear"));
        // From a start of 60.5 seconds this leaves half a second at most, and the retry is lost as
        // well.
        Page().Controller()->AddSeconds(-60);
        WaitFor("MiniGame2FailPopup");
        Step(40);
        Shoot("MiniGame2_4_lost");
        Tap("MiniGame2FailPopup/Leave");
        WaitForLobby();
        EXPECT_FALSE(MiniGame::Of(LevelPlayMode::MiniGame2).IsDue());
        // Two lost tries and leaving use up one level, not two.
        EXPECT_EQ(MiniGame::Of(LevelPlayMode::MiniGame2).NextLevel(), 2);
    });
}
