#include "game/data/CurrentGameData.h"
#include "game/rules/RuleServices.h"
#include "game/rules/cascading/CustomCascadingCalculator.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "game/rules/cascading/GildrakeCascadingCalculator.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

namespace Custom
{

namespace
{

class RatedLevel : public SampleLevel
{
public:
    int rate;
    RatedLevel(IGameInitializer& game, int seed, int rate) : SampleLevel(game, nullptr, seed), rate(rate) {}
    Ref<PlayGameController> Copy() const override { return New<RatedLevel>(*this); }
    int GetCascadingRate() override { return rate; }
};

/// Of a hundred levels, by a player who takes any move.
int CountWins(int rate)
{
    int wins = 0;
    for (int seed = 0; seed < 100; ++seed)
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

/// Gives a service another answer for the length of a test.
template <class T> class Answer
{
public:
    Answer(std::function<T()>& service, T answer) : service(service), before(service) { service = [answer] { return answer; }; }
    ~Answer() { service = before; }

private:
    std::function<T()>& service;
    std::function<T()> before;
};

}

TEST(Cascading, AHigherRateWinsMoreLevels)
{
    const int never = CountWins(0), rarely = CountWins(30), often = CountWins(70), always = CountWins(100);
    RecordProperty("wins", fmt::format("{} {} {} {}", never, rarely, often, always));
    EXPECT_LT(never + 10, rarely);
    EXPECT_LT(rarely + 10, often);
    EXPECT_LT(often + 5, always);
}

}
