/*
 * Runs levels on their controller alone, without a page, and checks how they move between states.
 * Begin loads a sketch and updates the level until it is ready; a test then triggers something and
 * calls Until to update frame by frame to the state it waits for. The cases cover bonus time, the
 * regular look at an idle board, moves made while pieces fall, the hammer hint and the hooks by
 * which events count pieces.
 */
#include "engine/core/Random.h"
#include "foundation/logging/Debugger.h"
#include "game/events/common/CollectingHook.h"
#include "game/play/BonusCoins.h"
#include "game/play/CustomPlayGameController.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/play/ScoreTables.h"
#include "tests/match3/InstantView.h"
#include "tools/levels/LevelSketch.h"

#include <gtest/gtest.h>

namespace Custom
{

namespace
{

// Opens CalculateMatchScore to the tests and counts how often each state is pushed. The count is
// taken first, because the entry is moved away on the next line.
class CountedLevel : public CustomPlayGameController
{
public:
    using CustomPlayGameController::CalculateMatchScore;
    using CustomPlayGameController::CustomPlayGameController;
    std::map<GameStateIndex, int> pushes;
    void PushState(StateEntry next) override
    {
        ++pushes[next.State()];
        CustomPlayGameController::PushState(std::move(next));
    }
};

/// Levels in play without a page.
class LevelStates : public testing::Test
{
protected:
    LevelStates()
    {
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
        LoadScoreTables();
        // A fixed seed fills the open fields of a sketch in the same way each time.
        Random::SetSeed(4);
    }

    Ref<CountedLevel> Begin(const std::string& sketch, Ptr<IPlayGameView> view = {})
    {
        auto level = New<CountedLevel>(CustomGameInitializer::Initializer(), view, 3);
        JsonSerializer::JsonSerializationManager::Load(*level, LevelSketch::ToJson(sketch));
        level->StartGame();
        // The start itself passes through other states, so the tests get the level only when it
        // waits for a move.
        EXPECT_TRUE(Until(*level, [&] { return level->GetCurrentStateIndex() == GameStateIndex::READY; }));
        return level;
    }
    static bool Until(CustomPlayGameController& level, const std::function<bool()>& condition, int frames = 4000)
    {
        // The condition is checked before each update, and the frame limit turns a level that
        // hangs into a failed test. A condition that comes true only with the very last update
        // still counts as a failure.
        for (; frames > 0 && !condition(); --frames) level.Update();
        return frames > 0;
    }
    static int SpecialPieces(const CustomPlayGameController& level)
    {
        return int(std::ranges::count_if(level.Tiles(), [](const Tile* tile)
        { return tile->Piece() && CustomTileExtension::IsSpecialPiece(*tile->Piece()); }));
    }
};

const std::string Field = "moves 5\ncolors red yellow green blue\ngoal any 99\n+++++\n?????\n?????\n?????\n?????\n?????\n";

}

TEST_F(LevelStates, BonusTimeTurnsMovesIntoBlastsAndCoins)
{
    const auto level = Begin(Field);
    const auto colors = level->GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE)->Probabilities();
    const int score = level->Score();
    level->StartBonusTime();
    EXPECT_EQ(level->BonusCoin(), 20);
    EXPECT_EQ(level->GetCascadingRate(), 0);
    ASSERT_TRUE(Until(*level, [&] { return level->GetCurrentStateIndex() != GameStateIndex::BONUS; }));
    EXPECT_EQ(level->AllowedMove(), 0);
    EXPECT_EQ(SpecialPieces(*level), 0);
    // Five moves were left and each is worth at least 300 points, so the score rises by 1500 or
    // more. The coins follow the same count: 20 + 5 * 1 = 25.
    EXPECT_GE(level->Score(), score + 5 * 300);
    EXPECT_GE(level->BonusCoin(), 25) << "a coin or two for each blast";
    EXPECT_FALSE(level->IsLockCascade());
    EXPECT_EQ(level->GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE)->Probabilities(), colors);
}

/// The clear popup comes with its end.
TEST_F(LevelStates, BonusTimeGoesOnWhenABoxThrowsItsDonuts)
{
    const auto level = Begin(Field);
    level->StartBonusTime();
    // Empties a tile in the middle of bonus time and asks for a drop, as a box would. The level
    // must stay in its bonus state, use up its moves and fill the tile again.
    level->GetTile(0, 0)->DestroyEntityForce(Layer::PIECE);
    level->CheckDropAndMatchForce();
    EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::BONUS);
    ASSERT_TRUE(Until(*level, [&] { return level->GetCurrentStateIndex() != GameStateIndex::BONUS; }));
    EXPECT_EQ(level->AllowedMove(), 0);
    EXPECT_TRUE(level->GetTile(0, 0)->Piece());
}

TEST_F(LevelStates, BonusTimePassesOverASpecialPieceInIce)
{
    // The bomb lies in a corner walled off from the open fields, under ice. Bonus time cannot set
    // it off, and must end all the same instead of waiting for it.
    const auto level =
        Begin("moves 1\ncolors red yellow green blue\ngoal any 99\nX = bomb, ice durability=1\n#+++\n#???\n#???\n#???\n####\nX###\n");
    ASSERT_EQ(SpecialPieces(*level), 1);
    level->StartBonusTime();
    EXPECT_TRUE(Until(*level, [&] { return level->GetCurrentStateIndex() != GameStateIndex::BONUS; }));
    EXPECT_EQ(SpecialPieces(*level), 1);
}

TEST_F(LevelStates, SkippedBonusTimePaysWhatIsLeft)
{
    const auto level = Begin(Field);
    level->StartBonusTime();
    // Stops after two of five moves have been turned into pieces, so both kinds of remainder
    // exist: moves not yet used and, possibly, pieces not yet blown up.
    ASSERT_TRUE(Until(*level, [&] { return level->AllowedMove() == 3; }));
    const int score = level->Score(), placed = SpecialPieces(*level);
    level->StopBonusTime();
    EXPECT_EQ(level->Score(), score + 3 * 300);
    EXPECT_EQ(level->AllowedMove(), 3) << "nothing more is placed";
    // The lower bound is 20 for the clear, one for each of the three moves and one for each piece
    // on the board. With two pieces placed, the range is 25 to 29.
    EXPECT_GE(level->BonusCoin(), 20 + 3 + placed);
    EXPECT_LE(level->BonusCoin(), 20 + 5 + 2 * placed);
    EXPECT_TRUE(level.Get()->CancellationToken().IsCancelled());
    level.Get()->DestroySelf(); // the page does it once more
    level.Get()->SetBonusCoin(5000);
    EXPECT_EQ(level.Get()->BonusCoin(), BonusCoins::Most);
}

TEST_F(LevelStates, AnIdleBoardIsLookedAtEveryThreeSeconds)
{
    const auto level = Begin(Field);
    // Starting the level has pushed states as well, and these must not be counted.
    level->pushes.clear();
    const auto wait = [&](float seconds)
    {
        for (int frame = 0; frame < int(seconds * 60); ++frame) level->Update();
    };
    // The checks lie close around the interval: none at 2.9 seconds, one at 3.2 and two at 6.3,
    // with 60 updates to a second.
    wait(2.9f);
    EXPECT_EQ(level->pushes[GameStateIndex::PLAY], 0);
    wait(0.3f);
    EXPECT_EQ(level->pushes[GameStateIndex::PLAY], 1);
    wait(3.1f);
    EXPECT_EQ(level->pushes[GameStateIndex::PLAY], 2);
    EXPECT_EQ(level->pushes[GameStateIndex::AFTER_PLAY], 0) << "it found nothing";
    // With the level's clock stopped, nine seconds of updates bring no further look. The interval
    // follows the clock, not the number of frames.
    level->GetClock().TimeScale = 0;
    wait(9);
    EXPECT_EQ(level->pushes[GameStateIndex::PLAY], 2);
}

/// While a piece is on its way its tile takes nothing else; the player goes on elsewhere.
TEST_F(LevelStates, TheRestOfTheBoardPlaysOnWhilePiecesFall)
{
    class SlowView : public InstantView
    {
    public:
        Ptr<CountedLevel> level;
        // Stretches each fall to half a second of the level's clock, so there are frames in which
        // a piece is on its way.
        Task<> OnMove(Tile&, Tile&) override { co_await level->GetClock().Delay(0.5); }
    };
    const auto view = New<SlowView>();
    auto level = New<CountedLevel>(CustomGameInitializer::Initializer(), Ptr<IPlayGameView>(view.Get()), 3);
    // The level takes the view when it is built, so the view can learn its level only afterwards.
    view->level = level.Get();
    JsonSerializer::JsonSerializationManager::Load(*level, LevelSketch::ToJson("moves 9\ngoal any 99\n+#####\nygrgrr\nybygbg\ngygbyb\n"));
    level->StartGame();
    ASSERT_TRUE(Until(*level, [&] { return level->GetCurrentStateIndex() == GameStateIndex::READY; }));

    Tile& fallen = *level->GetTile(0, 2);
    // Only the first column has a source above it, so the gap is refilled there and the other
    // columns stay at rest.
    fallen.DestroyEntityForce(Layer::PIECE);
    level->CheckDropAndMatchForce();
    level->Update();
    EXPECT_TRUE(fallen.IsLockedDrop());
    EXPECT_FALSE(fallen.IsLocked());
    EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::PLAY);
    level->HandleUserInput({&fallen, level->GetTile(1, 2)});
    EXPECT_EQ(level->AllowedMove(), 9) << "it is still falling";
    // The top row reads y g r g r r. Swapping the third and fourth pieces gives three reds at the
    // end, a valid move far from the falling piece.
    level->HandleUserInput({level->GetTile(2, 2), level->GetTile(3, 2)}); // r r r
    EXPECT_EQ(level->AllowedMove(), 8);
    ASSERT_TRUE(Until(*level, [&] { return level->GetCurrentStateIndex() == GameStateIndex::READY; }));
    level->DestroySelf();
}

TEST_F(LevelStates, TheHammerIsOfferedForTheLastPieces)
{
    CurrentGameData::LevelIndex() = 8;
    const auto view = New<InstantView>();
    const auto level =
        Begin("moves 4\ncolors red yellow green blue\ngoal red 2\n+++++\n?????\n?????\n?????\n?????\n", Ptr<IPlayGameView>(view.Get()));
    const struct
    {
        int moves;
        bool isOn;
    } cases[] = {{3, false}, {2, true}, {1, true}, {0, false}, {2, true}};
    for (const auto& [moves, isOn] : cases)
    {
        level->SetAllowedMove(moves);
        EXPECT_EQ(level->CanShowHammerHint(), isOn) << moves;
    }
    level->OnUseBooster(BoosterType::HAMMER);
    level->SetAllowedMove(1);
    EXPECT_FALSE(level->CanShowHammerHint()) << "once is enough";
    // Three pieces score nothing, four score 40 and five 50, which is ten for each piece. The
    // second argument does not multiply the result in these cases.
    EXPECT_EQ(level->CalculateMatchScore(3, 5), 0);
    EXPECT_EQ(level->CalculateMatchScore(4, 2), 40);
    EXPECT_EQ(level->CalculateMatchScore(5, 1), 50);
    level->DestroySelf();
}

TEST_F(LevelStates, HooksCountWhatTheirEventWantsAndSurviveARestart)
{
    struct Hook : CollectingHook
    {
        explicit Hook(ColorIndex color) : CollectingHook("Sweets"), color(color) {}
        bool Collects(GameStateIndex state, const Entity& hit) const override
        {
            return state == GameStateIndex::READY && IsPlainPiece(hit, color);
        }
        const ColorIndex color;
    };
    const auto level = Begin(Field);
    Tile& tile = *level->GetTile(0, 0);
    const ColorIndex color = tile.Piece()->GetColor();
    // Sends the hit event by hand, so the count changes without a move. The level is ready and the
    // piece has the hook's colour, which is what Collects asks for.
    const auto hit = [&]
    { level->GetSubjectManager().Send(&IPlayGameHitEvent::OnHit, *level, tile, *tile.Piece(), HitType::MATCH, nullptr); };

    const auto hooks = New<InGameEventController>(*level);
    const auto hook = New<Hook>(color), second = New<Hook>(color);
    hooks->AddInGameEvent(hook);
    // A second hook of the same type is not taken in, so its count stays 0 while the first goes
    // from the loaded 7 to 8.
    hooks->AddInGameEvent(second);
    InGameCounts saved;
    saved.CollectCount("Sweets") = 7;
    hook->Load(saved);
    hit();
    EXPECT_EQ(hooks->Save().CollectCount("Sweets"), 8);
    EXPECT_EQ(second->CollectedCount(), 0) << "there is one of a kind";

    // After Dispose the hook can no longer be found and hears no more hits. Its count is back at
    // 0, not left at 8.
    hooks->Dispose();
    EXPECT_FALSE(hooks->GetInGameEvent<Hook>());
    hit();
    EXPECT_EQ(hook->CollectedCount(), 0);
}

}
