/*
 * Whole levels are played on the play page through touches, from the first move to the popup after
 * the last, with checks on score, moves, popups and effects. A test enters a level made from a
 * sketch or taken by its number, then gestures and waits take turns, since a touch counts only
 * once the board is at rest and nothing covers it. What was begun is then left or cleared away by
 * the fixture, so that the next level starts from an empty screen.
 */
#include "game/analytics/LogHelper.h"
#include "tests/game/play/PlayedLevelTest.h"

namespace Custom
{

namespace
{

class PlayPageTest : public PlayedLevelTest
{};

const std::string Easy =
    "moves 12\ncolors red yellow green blue\ngoal any 40\n+++++++\n???????\n???????\n???????\n???????\n???????\n???????\n???????\n";
// The goal is out of reach, so that a level made from this is not won while a test is busy with
// something else.
const std::string Hopeless =
    "moves 2\ncolors red yellow green blue\ngoal any 999\n+++++++\n???????\n???????\n???????\n???????\n???????\n???????\n???????\n";

}

TEST_F(PlayPageTest, ALevelIsPlayedToItsEndAndAgainAlike)
{
    // Both plays begin with the same default seed, so points, pieces and bonus coins must come out
    // alike to the letter.
    std::string first;
    for (int play = 0; play < 2; ++play)
    {
        Enter(Level(Easy));
        if (play == 0) Shoot("play_1_start");
        PlayToTheEnd();
        // An ASSERT inside a helper leaves only the helper, so the test itself has to look whether
        // it failed before it goes on.
        if (HasFatalFailure())
        {
            Shoot("play_failed");
            return;
        }
        ASSERT_TRUE(PopupUtility::CurrentPopup().As<ClearPopup>());
        if (play == 0) Shoot("play_2_clear");
        const std::string end = fmt::format("{} {}", Picture(), Game().BonusCoin());
        if (play == 0) first = end;
        else EXPECT_EQ(end, first);
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 7);

        Leave();
    }
}

/// LEVELS asks for more than the few of every test run.
TEST_F(PlayPageTest, TheGamesLevelsComeToAnEnd)
{
    const char* wanted = std::getenv("LEVELS");
    for (int number = 1; number <= (wanted ? std::atoi(wanted) : 2); ++number)
    {
        SCOPED_TRACE(fmt::format("level {}", number));
        // The number is also the seed, so a level plays alike whether it is reached after few or
        // many others.
        Enter(PlayPageParam::OfLevel(number), uint64_t(number));
        if (!HasFatalFailure()) PlayToTheEnd();
        if (HasFailure())
        {
            Shoot("play_failed");
            return;
        }
        Leave();
    }
}

TEST_F(PlayPageTest, NextLeadsToTheNextLevelOnce)
{
    Enter(Level(Easy, 1));
    PlayToTheEnd();
    const Ref<Node> next(PopupUtility::CurrentPopup()->GetNode().FindBelow("Next"));
    Tap(*next);
    if (next) Tap(*next); // a finger that trembles
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    // From level 1 a single step leads to 2; if the second tap counted as well, the level would be
    // another one.
    EXPECT_EQ(CurrentGameData::LevelIndex(), 2);
}

TEST_F(PlayPageTest, NothingSticksWhateverHappensToTheWindow)
{
    Enter(Level(Hopeless));
    // The two moves of the sketch would soon be used up by 2000 frames of random touches.
    Game().SetAllowedMove(400);
    std::mt19937 random(3);
    const auto anywhere = [&]
    {
        // About half of the points lie on the best move, when there is one, so that real moves are
        // made among the senseless touches.
        const Ref<IInteraction> best = Game().GetBestInteraction();
        const std::vector<Tile*>& tiles = best && random() % 2 ? best->InputTiles() : Game().Tiles();
        return OnScreen(*tiles[random() % tiles.size()]);
    };
    {
        RestlessFingers fingers;
        for (int frame = 0; frame < 2000; ++frame)
        {
            fingers.Stir(random, anywhere);
            // This happens about once in 120 frames, some sixteen times in all, with widths from
            // 400 to 1299 and heights from 600 to 1499.
            if (random() % 120 == 0) Screen::SetSize({float(400 + random() % 900), float(600 + random() % 900)});
            Step();
        }
    }
    Screen::SetSize({720, 1280});
    Step(2);
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    const int moves = Game().AllowedMove();
    // At least one of the random touches must have been a move, or the test would have shown
    // little.
    EXPECT_LT(moves, 400);
    Touch(Game().GetBestInteraction()->InputTiles());
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    EXPECT_EQ(Game().AllowedMove(), moves - 1) << "the next swipe counts";

    Touch(Game().GetBestInteraction()->InputTiles()); // the window is closed in the middle of it
    Step(10);
    Leave();
}

TEST_F(PlayPageTest, AnIdlePlayerIsShownAMove)
{
    Enter(Level(Easy));
    const auto glows = [] { return Q7NModule::VQPool::Pool::GetUsingItems("GlowEffect").size(); };
    const Ref<IInteraction> best = Game().GetBestInteraction();
    // The view is fetched before the hint begins, so that the same piece can be watched while it
    // moves and after it has come back.
    Node& moving = Page().GameView().GetTileView(*best->InputTiles().back())->GetEntityView(Layer::PIECE)->Transform();
    // After 290 frames there is no hint yet, after 350 there is one: it has to begin in between.
    Step(290);
    EXPECT_EQ(glows(), 0u);
    Step(60);
    EXPECT_GT(glows(), 2u);
    EXPECT_GT(Distance(moving.LocalPosition(), {}), 5);
    Shoot("play_5_hint");
    // A touch in the corner, away from the pieces, is enough to end the hint, and the piece must
    // be back exactly where it was.
    Input::Press({5, 5});
    Step(2);
    Input::Release({5, 5});
    EXPECT_EQ(glows(), 0u);
    EXPECT_EQ(moving.LocalPosition(), Vector3());
    EXPECT_EQ(moving.Scale(), Vector3(1, 1, 1));
}

/// There are moves left, so he is told.
TEST_F(PlayPageTest, ABoardWithNothingLeftToMatchIsLostWithAWord)
{
    Enter(Level("moves 9\ncolors red yellow green blue\ngoal any 40\nrrgr\n"));
    LogHelper::AddUsedItemOnClearInfoLogger("hammer");
    // Changing the last two pieces turns rrgr into rrrg. The three reds go, and the green one that
    // is left has nothing to match, with 8 of the 9 moves unused.
    Touch({&At(2, 0), &At(3, 0)});
    // The words come first and the popup only later, so the popup must still be missing when they
    // appear.
    ASSERT_TRUE(Until([] { return !Q7NModule::VQPool::Pool::GetUsingItems("TextEffect").empty(); }));
    EXPECT_TRUE(PopupUtility::IsNoPopup());
    Step(20);
    Shoot("play_7_no_more_matches");
    ASSERT_TRUE(Until([] { return bool(PopupUtility::CurrentPopup().As<FailPopup>()); }));
    EXPECT_EQ(Game().AllowedMove(), 8);
    EXPECT_EQ(LogHelper::GetUsedItemCount("hammer"), 0) << "it is reported with this level, and not with the next";
    Leave();
}

/// The player taps two neighbours, and they change places without a match.
TEST_F(PlayPageTest, ABoosterIsAimedWithAFinger)
{
    Own("magic_glove", 1);
    Enter(Level(Easy, 30));
    Tap(*Ptr(Page().GetNode().FindBelow("Glove")));
    const auto tap = [this](const Tile& tile) { Swipe(tile, tile); };
    Tile &first = At(2, 2), &far = At(5, 5), &second = At(5, 4);
    const Ref<Entity> piece(far.Piece());
    tap(first);
    // Five is the chosen tile together with its four neighbours.
    EXPECT_EQ(Page().TouchHandler()->HighlightEffects().size(), 5u);
    tap(far); // no neighbour: the choice is another one
    Shoot("play_6_switch");
    // The choice has moved to (5, 5), and (5, 4) is next to it. The glove is paid for at once,
    // while the piece may take up to 60 frames to arrive.
    tap(second);
    EXPECT_EQ(Wallet::GetItemCount("magic_glove"), 0);
    EXPECT_TRUE(Page().TouchHandler()->HighlightEffects().empty());
    EXPECT_TRUE(Until([&] { return second.HasEntity(*piece); }, 60));
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    // The twelve moves are all still there: a booster costs none.
    EXPECT_EQ(Game().AllowedMove(), 12);

    tap(first); // nothing is chosen now, and a plain piece does nothing
    EXPECT_EQ(Game().GetCurrentStateIndex(), GameStateIndex::READY);
}

}
