/*
 * Checks that a board without moves is shuffled into one that has a move and no match, and that
 * failure is reported. CheckShuffle runs the game's own step and returns its result. The view
 * throws while showing the shuffle, so the tests also cover the board being finished and unlocked
 * after a broken animation. The listener counts outcomes, and notes gathers the log.
 */
#include "match3/gimmicks/Locks.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/EditorLogger.h"
#include "match3/spare/ShuffleAbility.h"
#include "tests/Ground.h"
#include "tests/match3/InstantView.h"
#include "tests/match3/SampleGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

class Listener : public Object, public IShuffleEvent, public IPlayGameShuffleEvent
{
public:
    int shuffled = 0, failed = 0;
    void OnShuffle() override { ++shuffled; }
    void OnShuffleFailed() override { ++failed; }
};

/// Sees which tiles are held while a shuffle is shown.
class ShuffleView : public InstantView
{
public:
    ShuffleHistories shown;
    // Sum of the locks on the end tiles at the moment the view is called.
    int held = 0;
    Task<> OnShuffle(std::vector<ShuffleHistory> histories, ShuffleReason reason) override
    {
        shown = histories;
        for (const ShuffleHistory& history : histories) held += history.to->GetLockCount();
        EXPECT_EQ(reason, ShuffleReason::NO_MATCH);
        // Thrown on purpose, after everything has been noted: the shuffle has to finish and unlock
        // its tiles all the same.
        throw std::runtime_error("the animation is broken");
    }
};

class Shuffling : public testing::Test
{
protected:
    Ref<SampleGame> game = New<SampleGame>(4);
    Ref<ShuffleView> view = New<ShuffleView>();
    Ref<SampleLevel> level = New<SampleLevel>(*game, *view, 1);
    Ref<Listener> listener = New<Listener>();
    std::vector<std::string> notes;

    void SetUp() override
    {
        EditorLogger::Sink = [this](EditorLogger::Level, std::string_view note) { notes.emplace_back(note); };
    }
    void TearDown() override { EditorLogger::Sink = nullptr; }

    void Load(const std::vector<std::string>& rows)
    {
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        mission->parameter.Goal = 100;
        level->Load(rows, 20, {mission});
        level->GetSubjectManager().SubscribeSubjects(*listener);
        notes.clear();
    }
    StepResult CheckShuffle()
    {
        StepResult result = StepResult::ERROR;
        // The lambda takes its values as parameters, which are kept in the coroutine, since the
        // closure itself is gone once this statement ends. The step is expected to finish within
        // Start; otherwise ERROR would be returned.
        [](SampleLevel& level, StepResult* result) -> Task<>
        { *result = co_await New<CheckShuffleStep>()->Activate(level, false); }(*level, &result).Start();
        return result;
    }
    std::string Sorted()
    {
        std::string picture = level->Picture();
        std::ranges::sort(picture);
        return picture;
    }
};

TEST_F(Shuffling, ABoardWithoutMovesGetsOne)
{
    const ExpectedFailure expected("the animation is broken");
    for (const Ref<IShuffleRule>& rule :
         std::vector<Ref<IShuffleRule>>{New<ShuffleRuleBasic>(), New<ShuffleRuleMatch3InjectCondition>(), nullptr}) // a game may have none
    {
        game->shuffle = rule;
        Load({"abcdab", "cdabcd", "abcdab", "cdabcd"});
        ASSERT_TRUE(level->Moves().empty());
        // Compared further down: the level's next number is the same as before the shuffle, so
        // shuffling takes none from that sequence. Both sides ask a copy, so the check itself
        // takes none either.
        const auto draws = level->Random().DeepClone();

        *view = ShuffleView();
        EXPECT_EQ(CheckShuffle(), StepResult::FINISHED);
        EXPECT_FALSE(level->Moves().empty());
        EXPECT_FALSE(game->strategy->IsUnstable(*level, {}));
        EXPECT_EQ(view->shown.size(), 24u);
        EXPECT_EQ(view->held, 48); // each as a beginning and as an end
        for (const Tile* tile : level->Tiles()) EXPECT_FALSE(tile->IsLocked());
        EXPECT_EQ(level->Random().DeepClone().Next(0, 1000000), GildrakeRandom(draws).Next(0, 1000000));
        // Now that there is a move, the step ends without shuffling again, which is why the count
        // below is 3 for three rules.
        EXPECT_EQ(CheckShuffle(), StepResult::FINISHED);
        EXPECT_EQ(listener->failed, 0);
    }
    EXPECT_EQ(listener->shuffled, 3);
}

TEST_F(Shuffling, APlantedMoveIsAllThatATightBoardNeeds)
{
    const ExpectedFailure expected("the animation is broken");
    // Four pieces of one colour each: no order of them matches.
    game->shuffle = New<ShuffleRuleMatch3InjectCondition>();
    Load({"ab#", "#cd", "###"});
    EXPECT_EQ(CheckShuffle(), StepResult::GAME_OVER); // and no recolouring either

    // Each colour occurs twice and three are needed to match, so changing places is not enough and
    // some piece has to be recoloured.
    Load({"abcd", "cdab"});
    EXPECT_EQ(CheckShuffle(), StepResult::FINISHED);
    EXPECT_FALSE(level->Moves().empty());
    EXPECT_FALSE(game->strategy->IsUnstable(*level, {}));
}

TEST_F(Shuffling, WhatStaysInPlaceKeepsItsColour)
{
    Load({"b#c#d#a", "a#b#c#d", "a#b#c#d"});
    // The lower two rows are locked in place, which leaves the four letters of the top row to be
    // shuffled.
    for (Tile* tile : level->Tiles())
        if (tile->Piece() && tile->Y() < 2) tile->AddOrUpdateEntity(New<FixedMatchLock>());
    ShuffleHistories histories = BaseShuffleRule::ShufflePosition(level->Tiles(), level->Random(), {}, false);
    std::vector<int> pattern;
    for (const ShuffleHistory& history : histories) pattern.push_back(history.to->Index());
    ASSERT_EQ(pattern.size(), 4u);

    // Whichever colour the pattern gets, it matches with one of the locked pairs below.
    EXPECT_FALSE(ShuffleRuleMatch3InjectCondition::ValidateEntitiesColor(*level, BoardArea(0, 6, 0, 2), histories, pattern));
    EXPECT_TRUE(level->Picture().ends_with("a#b#c#d\na#b#c#d\n"));
}

TEST_F(Shuffling, FailuresLeaveTheBoardAndAreTold)
{
    Load({"ab", "cd"});
    // Four different colours cannot match in any order, so the step gives up and the board stays
    // as it was.
    EXPECT_EQ(CheckShuffle(), StepResult::GAME_OVER);
    EXPECT_EQ(level->Picture(), "ab\ncd\n");
    Load({"##", "##"});
    EXPECT_EQ(CheckShuffle(), StepResult::GAME_OVER);
    // The count runs over both loads.
    EXPECT_EQ(listener->failed, 2);
    EXPECT_EQ(notes.back(), "Cannot Shuffle: CanShuffle Count is ZERO.");
}

TEST_F(Shuffling, AbilitiesShuffleTheSameWay)
{
    level = New<SampleLevel>(*game, nullptr, 3);
    Load({"abcdab", "cdabcd", "abcdab", "cdabcd"});
    const std::string before = level->Picture(), pieces = Sorted();
    auto own = New<ShuffleAbility>();
    own->Run(*level, {}).Start();
    EXPECT_EQ(own->ShuffleHistories().size(), 24u);
    EXPECT_NE(level->Picture(), before);
    EXPECT_FALSE(level->Moves().empty());

    auto all = New<ShuffleAllAbility>(true);
    EXPECT_TRUE(all->CanUseAbility(*level, {}));
    game->shuffle = New<ShuffleRuleBasic>();
    all->Run(*level, {}).Start();
    // Unlike the shuffle step, this ability with the basic rule leaves a board that still holds a
    // match.
    EXPECT_TRUE(game->strategy->IsUnstable(*level, {}));
}

}
