/*
 * Tests the cascading rate: first that a higher one wins more of a set of simulated levels, then
 * how calculators choose it from JSON tables, moves and goals left, streaks, losses and purchases.
 * The CascadingRates fixture writes the tables and loads a level of 15 pieces with a goal of ten;
 * the tests then change the level or the player's state and ask again. A rate is kept until
 * OnMove, so asking twice within a move gives the same answer. Streak, last purchase, stored loss
 * and level index live outside the level and the calculators.
 */
#include "engine/core/Calendar.h"
#include "game/data/EventStanding.h"
#include "game/data/Purchases.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/rules/cascading/CustomCascadingCalculator.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "game/rules/cascading/GildrakeCascadingCalculator.h"
#include "platform/core/Profile.h"
#include "tests/foundation/FoundationTest.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Custom
{

namespace
{

// A level whose rate is given by the test instead of being calculated. Copy is overridden so that
// a copy is again a RatedLevel and keeps the rate.
class RatedLevel : public SampleLevel
{
public:
    int rate;
    RatedLevel(IGameInitializer& game, int seed, int rate) : SampleLevel(game, nullptr, seed), rate(rate) {}
    Ref<PlayGameController> Copy() const override { return New<RatedLevel>(*this); }
    int GetCascadingRate() override { return rate; }
};

/// Of forty levels, by a player who takes any move.
int CountWins(int rate)
{
    int wins = 0;
    // The seed goes to both the level and the random player, so the three rates are tried on the
    // same forty seeds and can be compared.
    for (int seed = 0; seed < 40; ++seed)
    {
        auto game = New<SampleGame>(5);
        auto level = New<RatedLevel>(*game, seed, rate);
        level->LoadField(6, 6, 10, 52);
        EXPECT_TRUE(level->PlayAtRandom(unsigned(seed)));
        wins += level->GetCurrentStateIndex() == GameStateIndex::SUCCESS;
        level->DestroySelf();
    }
    return wins;
}

}

TEST(Cascading, AHigherRateWinsMoreLevels)
{
    const int never = CountWins(0), usual = CountWins(ICascadingCalculator::DefaultCascadingRate), often = CountWins(70);
    fmt::print("Wins {} {} {}\n", never, usual, often);
    // A lead of three is not enough: the higher rate has to win at least four more of the forty,
    // so that a little luck does not pass for an effect.
    EXPECT_LT(never + 3, usual);
    EXPECT_LT(usual + 3, often);
}

namespace
{

/// A level of ten pieces to destroy, with a table of rates.
class CascadingRates : public FoundationTest
{
protected:
    // The members are made before this body runs, so level already exists. The level index is 51,
    // the lowest that the narrowness and streak tables accept.
    CascadingRates()
    {
        // The row with the highest minimum that is reached counts. With 50% of the goal and 15
        // moves left, that is the row from 0% and its entry from 5 moves, which gives 15; with 4
        // moves it gives 10.
        WriteAsset("CascadingByNarrownessData.json",
                   R"({"calculatorMinLevel": 51, "dataOnContinue": [81, 82, 83], "data": [
                       {"minRemainMissionRate": 60, "rateByRemainMove": [{"minMove": 0, "cascadingRate": 66}]},
                       {"minRemainMissionRate": 0, "rateByRemainMove": [{"minMove": 5, "cascadingRate": 15},
                                                                        {"minMove": 0, "cascadingRate": 10}]}]})");
        // minRate is the larger number here, and the rates drawn are expected between 50 and 70
        // all the same.
        WriteAsset("CascadingByWinStreakData.json",
                   R"({"data": [{"minLevel": 51, "dataByWinStreak": [{"minWinStreak": 1, "minRate": 70, "maxRate": 50}]}]})");
        for (const char* name : {"CascadingByFailResumeData", "CascadingByPurchaseData", "CascadingByCharacterBoosterData"})
            WriteAsset(std::string(name) + ".json", R"({"defaultCascadingRate": 90, "calculatorMinLevel": 9999})");
        CurrentGameData::LevelIndex() = 51;
        auto mission = New<DestroyEntityMission>(New<CustomNormalPiece>(ColorIndex::ALL));
        mission->parameter.Goal = 10;
        level->Load({"abcab", "cdacd", "abcab"}, 20, {mission});
    }
    // The level index and the current game are static and would otherwise reach the next test.
    ~CascadingRates() override
    {
        CurrentGameData::LevelIndex() = 1;
        CurrentGameData::End();
    }

    // OnMove has to come between the two other calls: without it the calculator would go on giving
    // the rate of the move before.
    int RateWith(ICascadingCalculator& calculator, int movesLeft)
    {
        level->SetAllowedMove(movesLeft);
        calculator.OnMove(*level);
        return calculator.CalculateCascadingRate(*level);
    }
    // Takes pieces in tile order and passes over tiles already emptied, so calls add up: 4 and
    // then 1 leave five of the goal's ten.
    void Destroy(int count)
    {
        for (Tile* tile : level->Tiles())
            if (count > 0 && tile->Piece()) tile->DestroyEntity(Layer::PIECE), --count;
    }

    // Has to stay above level, which is built from it.
    Ref<CustomGameInitializer> game = New<CustomGameInitializer>();
    Ref<DrawnLevel> level = New<DrawnLevel>(*game);
};

}

TEST_F(CascadingRates, FollowWhatIsLeftToDo)
{
    auto calculator = New<NarrownessCascadingCalculator>();
    EXPECT_EQ(RateWith(*calculator, 5), 40) << "no level has begun";
    calculator->OnGameStart(*level);
    // Narrowness sets in at 15 moves; at 16 the default of 40 holds. The whole goal is still left,
    // so the row from 60% gives 66.
    EXPECT_EQ(RateWith(*calculator, 16), 40);
    EXPECT_EQ(RateWith(*calculator, 15), 66);
    Destroy(4);
    EXPECT_EQ(calculator->CalculateCascadingRate(*level), 66) << "it is asked for every piece, and measures once a move";
    EXPECT_EQ(RateWith(*calculator, 15), 66) << "60% are left";
    // Five of ten are left, 50%, which leads to the second row: 15 with at least 5 moves, 10 with
    // fewer.
    Destroy(1);
    EXPECT_EQ(RateWith(*calculator, 15), 15);
    EXPECT_EQ(RateWith(*calculator, 4), 10);
    {
        // One continue gives the first entry of dataOnContinue, 81. Six more make seven, beyond
        // the three entries, and the last one, 83, stays in force.
        ContinueManager::OnOutOfMoveLevel();
        EXPECT_EQ(RateWith(*calculator, 4), 81);
        for (int more = 0; more < 6; ++more) ContinueManager::OnOutOfMoveLevel();
        EXPECT_EQ(RateWith(*calculator, 4), 83);
        // Continues are counted outside the calculator, so the start of a level is reported before
        // going on.
        ContinueManager::OnLevelStart(1);
    }
    // One below calculatorMinLevel, so the default comes back.
    CurrentGameData::LevelIndex() = 50;
    EXPECT_EQ(RateWith(*calculator, 4), 40);
}

TEST_F(CascadingRates, OfAStreakAreDrawnOnceAMove)
{
    auto calculator = New<WinStreakCascadingCalculator>();
    EXPECT_FALSE(calculator->IsActivated(16)) << "no streak";
    PlayerInfo::WinStreakWithoutContinue = 3;
    EXPECT_TRUE(calculator->IsActivated(16));
    // Streaks act from 16 moves up and leave 15 and fewer to narrowness.
    EXPECT_FALSE(calculator->IsActivated(15));
    std::set<int> drawn;
    // There are 21 whole numbers from 50 to 70, so 200 moves are ample to meet both ends. The
    // second question within a move must give a number already in the set; if it drew afresh, a
    // new one would soon turn up.
    for (int move = 0; move < 200; ++move)
    {
        drawn.insert(RateWith(*calculator, 16));
        EXPECT_TRUE(drawn.contains(calculator->CalculateCascadingRate(*level)));
    }
    EXPECT_EQ(*drawn.begin(), 50);
    EXPECT_EQ(*drawn.rbegin(), 70);

    // An ordinary player keeps the table read before, even across OnGameStart, so 33 does not
    // appear. Once the profile allows cheats, the next start takes the changed file.
    WriteAsset("CascadingByWinStreakData.json",
               R"({"data": [{"minLevel": 51, "dataByWinStreak": [{"minWinStreak": 1, "minRate": 33, "maxRate": 33}]}]})");
    calculator->OnGameStart(*level);
    EXPECT_GE(RateWith(*calculator, 16), 50);
    Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT);
    calculator->OnGameStart(*level);
    EXPECT_EQ(RateWith(*calculator, 16), 33) << "a tester has changed it";
}

TEST_F(CascadingRates, AreLeftToChanceByATableThatCannotBeRead)
{
    // Written over the good table before the helper is asked. The result is a number of its own
    // and not the default of 40, unlike the streak table in the next test.
    WriteAsset("CascadingByNarrownessData.json", "{ no table");
    const ExpectedFailure expected("CascadingByNarrownessData");
    EXPECT_EQ(DynamicCascadingHelper::GetCascadingRate(level), -999999999);
}

TEST_F(CascadingRates, DoWithoutATableOfStreaksThatCannotBeRead)
{
    WriteAsset("CascadingByWinStreakData.json", "{ no table");
    const ExpectedFailure expected("CascadingByWinStreakData");
    // The level has 20 moves, above the 15 where narrowness sets in, so the default is what
    // remains without streaks.
    EXPECT_EQ(DynamicCascadingHelper::GetCascadingRate(level), 40);
}

TEST_F(CascadingRates, HelpAfterALossUntilTheNextWin)
{
    // The loss is at 23:00; 59 minutes later it is still the same day, and one minute more reaches
    // midnight. The change of day counts and not 24 hours, which fits the stored value having no
    // time of day.
    const DateTime lost(2026, 3, 1, 23), sameDay(2026, 3, 1, 23, 59), nextDay(2026, 3, 2);
    auto calculator = New<FailResumeCascadingCalculator>();
    EXPECT_FALSE(calculator->IsActivated());
    Calendar::FollowFrames(lost);
    calculator->OnGameEnd(false);
    EXPECT_EQ(Store::Main().GetString("LastFailedDateForCascading"), "2026-03-01T00:00:00.0000000");
    Calendar::Pass(sameDay - lost);
    Calendar::SetShift(TimeSpan::FromDays(2)); // the player cannot bring the next day about
    EXPECT_FALSE(calculator->IsActivated());
    Calendar::SetShift({});
    Calendar::Pass(nextDay - sameDay);
    EXPECT_TRUE(calculator->IsActivated());
    calculator->OnGameEnd(true);
    EXPECT_FALSE(calculator->IsActivated());
}

TEST_F(CascadingRates, AreThoseOfTheFirstThatApplies)
{
    auto calculator = New<CustomCascadingCalculator>();
    calculator->OnGameStart(*level);
    // The name belongs to the calculator that gave the last rate, so a rate is asked for first.
    // Before that the name is empty.
    const auto nameWith = [&](int movesLeft)
    {
        RateWith(*calculator, movesLeft);
        return calculator->CalculatorName();
    };
    EXPECT_EQ(calculator->CalculatorName(), "");
    EXPECT_EQ(nameWith(20), "NarrownessCascadingCalculator");
    // From here conditions are added and none is taken away, so a new name shows which comes
    // first: purchase before narrowness, loss before purchase, then streak, then character
    // booster.
    Purchases::LastTime = DateTime(2026, 3, 1, 10);
    Calendar::FollowFrames(DateTime(2026, 3, 2, 10));
    EXPECT_EQ(nameWith(20), "PurchaseCascadingCalculator");
    Store::Main().SetString("LastFailedDateForCascading", "2026-03-01T00:00:00.0000000");
    EXPECT_EQ(nameWith(20), "FailResumeCascadingCalculator");
    PlayerInfo::WinStreakWithoutContinue = 3;
    EXPECT_EQ(nameWith(20), "WinStreakCascadingCalculator");
    // At 15 moves the streak steps aside, and the loss is next in order.
    EXPECT_EQ(nameWith(15), "FailResumeCascadingCalculator");
    EventStanding::IsMaster = true;
    EXPECT_EQ(nameWith(20), "CharacterBoosterCascadingCalculator");
}

/// Hard levels help less where the player has made special pieces.
TEST_F(CascadingRates, FallWithSpecialPiecesOnHardLevels)
{
    auto calculator = New<CustomCascadingCalculator>();
    calculator->OnGameStart(*level);
    // Starts at tile 0 each time, so calls overlap instead of adding up: 2 and then 3 give three
    // bombs. Nothing is removed, so the table has to list its counts in rising order.
    const auto put = [&](int count)
    {
        for (int i = 0; i < count; ++i) level->GetTile(i)->AddOrUpdateEntity(New<CustomBombPiece>());
    };
    const struct
    {
        int pieces, rate;
    } table[] = {{0, 66}, {2, 66}, {3, 56}, {5, 46}, {6, 36}, {7, 0}};
    for (const auto& [pieces, rate] : table)
    {
        put(pieces);
        // Without a current game the bombs change nothing and the table's 66 stands. As a
        // challenge the same board loses 10 with three bombs, 20 with five and 30 with six, and
        // falls to 0 with seven.
        CurrentGameData::End();
        EXPECT_EQ(RateWith(*calculator, 15), 66);
        const auto challenge = New<PlayPageParam>();
        challenge->LevelPlayMode = LevelPlayMode::Challenge;
        challenge->oneBasedLevelIndex = 51;
        CurrentGameData::Begin(challenge);
        EXPECT_EQ(RateWith(*calculator, 15), rate) << pieces;
    }
}

TEST_F(CascadingRates, CanComeFromTheFrameworksConfiguration)
{
    using enum DynamicCascadingHelper::CalculatorType;
    EXPECT_EQ(DynamicCascadingHelper::GetCascadingRate(nullptr), 40);
    EXPECT_EQ(DynamicCascadingHelper::CurrentCalculatorType(), Custom);
    // Without effect until the profile allows cheats, hence the same call again after SetUserLv.
    DynamicCascadingHelper::SetCalculatorTypeOnDebug(Default);
    EXPECT_EQ(DynamicCascadingHelper::CurrentCalculatorType(), Custom);
    Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT);
    DynamicCascadingHelper::SetCalculatorTypeOnDebug(Default);
    EXPECT_EQ(DynamicCascadingHelper::GetCalculatorName(), "GildrakeCascadingCalculator");
    EXPECT_EQ(DynamicCascadingHelper::GetCascadingRate(*level), 40);
    // The type is set through a static call, so it is put back for the tests that follow.
    DynamicCascadingHelper::SetCalculatorTypeOnDebug(Custom);
}

}
