// A player lives with the game, from the terms to his last level, and a ledger accounts for all that he has. Then he does so again,
// while the game is killed under his finger.
//
// As they stand these are short lives; `./test --life` runs the whole ones. LIFE_SEED=7 makes another player, STORY=1 tells what he does.

#include "engine/core/Calendar.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/modes/minigame/MiniGame.h"
#include "sandbox/Command.h"
#include "tests/game/whole/Player.h"

namespace
{

using namespace Engine;

class Life : public GameTest
{
protected:
    Life()
    {
        TutorialManager::showing = TutorialManager::Showing::Once;
        AskForConsent();
        OweDailyRewards();
        AllowOffers();
        AllowEvents();
        MiniGame::areOffered = true;
        Prepare([]
        {
            Sandbox::Command::Run({"country", "DE"}); // where the ad network asks too
            Sandbox::Command::Run({"notifications", "ask"});
            Sandbox::Command::Run({"ad-length", "1"});
        });
    }
    ~Life() override { fmt::print("{} days, {} frames\n{}", Written().day + 1, Written().frames, Written().ledger.Statement()); }

    const Diary& Written() const { return shared.Read(); }
    void WakeUp() const { Pass(std::max(Written().backAt - Calendar::TrueUtcNow(), TimeSpan::FromSeconds(3))); }

    const bool isWhole = std::getenv("WHOLE_LIFE") != nullptr;
    std::mt19937 dice{unsigned(std::getenv("LIFE_SEED") ? std::stoi(std::getenv("LIFE_SEED")) : 1)};
    SharedDiary shared;
};

TEST_F(Life, AllIsAccountedFor)
{
    const Lifetime lifetime = isWhole ? Lifetime{300, 60} : Lifetime{30, 12};
    while (!Written().isOver)
    {
        WakeUp();
        Play([&, seed = unsigned(dice())] { Player(lifetime, shared, seed).Live(); });
    }

    EXPECT_EQ(Written().day + 1, lifetime.days);
    for (int deal = 0; deal < int(Deal::Amends); ++deal) EXPECT_GT(Written().ledger.Count(Deal(deal)), 0) << NameOf(Deal(deal));
    EXPECT_GT(Written().losses, 0);
    EXPECT_GT(Written().videoContinues, 0);
    EXPECT_TRUE(Written().isSignedIn);
    if (isWhole) EXPECT_TRUE(Written().hasTeam && Written().contests > 0 && Written().ledger.Count(Deal::CupWin) > 0);
    std::array<int, 2> scheduled{};
    for (int level = 1; level < lifetime.levels; ++level)
        if (const auto game = MiniGame::ScheduledAfter(level); game != Custom::LevelPlayMode::Normal)
            ++scheduled[game == Custom::LevelPlayMode::MiniGame2];
    EXPECT_EQ(Written().miniGames, scheduled);
    EXPECT_GT(Written().ledger.Count(Deal::MiniGameWin), 0);
    // A level leaves its record in the player's store, of a few hundred bytes. Each episode of twenty brings four kinds, whose templates
    // and sounds stay loaded: up to 150 KB each. In a short life those are far more.
    if (isWhole) EXPECT_LT(Written().heapGrowthPerLevel, 30'000);
    fmt::print("the heap grows by {:.0f} bytes a level\n", Written().heapGrowthPerLevel);
}

/// Nothing is lost between them, and nothing is paid on both: neither what the cloud has, nor what he has bought on either and it has not.
TEST_F(Life, OnTwoPhonesInTurn)
{
    const Lifetime lifetime{isWhole ? 300 : 14, isWhole ? 60 : 12, true};
    UsePhone("tablet");
    PrepareCleared(3);
    const auto hasLeftSomething = [this]
    { return Written().ledger.Count(Deal::LeftOnAPhone) > Written().ledger.Count(Deal::BroughtAlong); };
    while (!Written().isOver || hasLeftSomething())
    {
        UsePhone(Written().phonesTakenUp % 2 ? "tablet" : "phone");
        WakeUp();
        Play([&, seed = unsigned(dice())] { Player(lifetime, shared, seed).Live(); });
    }
    EXPECT_GT(Written().phonesTakenUp, 4);
    EXPECT_GT(Written().ledger.Count(Deal::BroughtAlong), 0);
    fmt::print("he took up the other phone {} times\n", Written().phonesTakenUp);
}

/// Some kills come while the game starts after the last one. Half of the others come at any time; the rest wait for the next deal, and come
/// within its first frames.
TEST_F(Life, KillsLoseNothingAndGiveNothingTwice)
{
    const Lifetime lifetime = isWhole ? Lifetime{300, 60} : Lifetime{9, 11};
    const int kills = isWhole ? 300 : 6, framesPerLevel = isWhole ? 3000 : 1500;
    int killed = 0;
    bool wasKilled = false;
    while (!Written().isOver || killed < kills)
    {
        WakeUp();
        const int framesToCome = (lifetime.levels - Written().ledger.Owned()["level"]) * framesPerLevel;
        int framesLeft = killed < kills ? int(dice() % unsigned(2 * framesToCome / (kills - killed + 1) + 1)) : -1;
        bool waitsForADeal = dice() % 2;
        if (wasKilled && killed < kills && dice() % 4 == 0) framesLeft = int(dice() % 120), waitsForADeal = false;
        wasKilled = PlayUntilKilled([&, seed = unsigned(dice()), delay = int(dice() % 60), percent = int(dice() % 100)]
        {
            Player player(lifetime, shared, seed);
            const auto begun = std::chrono::steady_clock::now();
            player.afterEachFrame = [&](bool isDealing)
            {
                const auto twoFrames = 2 * (std::chrono::steady_clock::now() - begun) / (Frame.Count + 1);
                if (framesLeft > 0) --framesLeft;
                else if (framesLeft == 0 && !waitsForADeal) framesLeft = -1, GameProcess::KillIn(twoFrames * percent / 100);
                else if (framesLeft == 0 && isDealing) framesLeft = delay * delay / 60, waitsForADeal = false;
            };
            player.Live();
        });
        killed += wasKilled;
    }
    fmt::print("killed {} times\n", killed);
}

}
