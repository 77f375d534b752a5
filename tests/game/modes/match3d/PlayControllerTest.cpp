/*
 * Tests the rules of PlayController without a page, a heap or a finger. Begin makes a level from
 * letters, Take takes sweets by their letter, and Run moves the program and the countdown on by
 * single frames. SlowView answers the controller with flights and moves that last a set number of
 * frames and writes down what it was told. A test can so stop between the moment a sweet is taken
 * and the moment it lands, which is where most of these rules apply. Begin has to come first, as
 * it creates the game that the other helpers use.
 */
#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "game/modes/match3d/Ability.h"
#include "game/modes/match3d/Match3DHintHandler.h"

using namespace Custom::Match3D;
using Engine::Program, Engine::Frame, Engine::Task, Engine::Ref;

namespace
{

/// Flights take a while, each as long as it is told.
struct SlowView : IPlayView
{
    // Each flight takes the next number from the front as it begins, so they belong to the sweets
    // in the order they are taken.
    std::deque<int> flights; // in frames; the rest take ten
    int matches = 0, brought = 0;
    std::string returned, taken; // kinds
    bool isFrozen = false, isWarning = false;
    std::set<int> shadows; // by slot

    Task<> FlyToTray(Ref<Tray::Item>) override
    {
        int frames = 10;
        if (!flights.empty())
        {
            frames = flights.front();
            flights.pop_front();
        }
        co_await Frame.Frames(frames);
    }
    Task<> MoveToSlot(Ref<Tray::Item>) override { co_await Frame.Frames(3); }
    Task<> Match(Tray::Items three) override
    {
        // Counted at the start of the match, so a test that sees the number rise still has five
        // frames before the three are gone.
        ++matches;
        EXPECT_EQ(three.size(), 3u);
        co_await Frame.Frames(5);
    }
    Task<> ThrowBack(Ref<Tray::Item> item) override
    {
        // Noted when the way back begins; the letters show in which order the sweets leave and how
        // many have done so.
        returned += item->sweet->kind;
        co_await Frame.Frames(5);
    }
    void SetMemoryShadow(int slot, bool isOn) override
    {
        if (isOn) shadows.insert(slot);
        else shadows.erase(slot);
    }
    void SetWarning(bool isOn) override { isWarning = isOn; }
    Task<> BringTime(int seconds) override
    {
        brought = seconds;
        co_await Frame.Frames(5);
    }
    Task<> TakeAway(std::vector<Ref<Sweet>> sweets) override
    {
        for (const Ref<Sweet>& sweet : sweets) taken += sweet->kind;
        co_await Frame.Frames(5);
    }
    Task<> ShuffleHeap() override { co_await Frame.Frames(5); }
    void ShowFrozen(bool value) override { isFrozen = value; }
    void DropOntoHeap(Sweet&) override {}
};

// Begin can be called again within a test: the game is new then, but view, won and lost keep what
// they had, so a test has to clear what it checks again.
class PlayControllerTest : public testing::Test
{
protected:
    /// Objects and goals as "AAABBB" and "AB": a letter for each.
    void Begin(const std::string& objects, const std::string& wanted, float seconds = 60)
    {
        Level level;
        level.seconds = seconds;
        // Counts letters in the order they first appear: "DDA" gives two of D, then one of A.
        // Goals()[0] is therefore the first letter wanted.
        const auto add = [](std::vector<PieceCount>& to, char letter)
        {
            const std::string kind(1, letter);
            const auto known = std::ranges::find(to, kind, &PieceCount::kind);
            if (known == to.end()) to.push_back({kind, 1});
            else ++known->count;
        };
        for (const char letter : objects) add(level.objects, letter);
        for (const char letter : wanted) add(level.goals, letter);
        game = Engine::New<PlayController>(level, view);
        // The counters listen before the game begins, so they miss nothing it reports.
        game->Won.Add(*game, [this] { ++won; });
        game->Lost.Add(*game, [this] { ++lost; });
        game->Begin();
    }
    // 60 frames make one second of the countdown. Flights and abilities move first in each frame,
    // then the time.
    void Run(int frames)
    {
        for (; frames > 0; --frames)
        {
            Program::Step();
            game->Update(1 / 60.f);
        }
    }
    // Takes the first sweet on the board for each letter, without asking CanTake. A letter that
    // has none left there is skipped in silence.
    void Take(const std::string& kinds)
    {
        for (const char kind : kinds)
            for (const Ref<Sweet>& sweet : game->Sweets())
                if (sweet->kind[0] == kind && sweet->state == Sweet::State::OnBoard)
                {
                    game->Take(*sweet);
                    break;
                }
    }
    /// Uses it up to its end.
    template <class A, class... Args> void Use(Args... args)
    {
        const Ref<A> ability = Engine::New<A>(args...);
        EXPECT_TRUE(ability->CanUseAbility(*game));
        const Task<> use = game->UseAbility(ability);
        // Has to be longer than the ability's own flights and moves. These 80 frames also pass for
        // the countdown and for anything else in flight.
        Run(80);
        EXPECT_TRUE(use.IsDone());
    }
    // The letters stand in the order of the tray, and sweets that still fly to it are among them.
    std::string InTray() const
    {
        std::string kinds;
        for (const Ref<Tray::Item>& item : game->GetTray().All()) kinds += item->sweet->kind;
        return kinds;
    }

    // Declared before the game that uses it, so it is destroyed after it.
    SlowView view;
    Ref<PlayController> game;
    int won = 0, lost = 0;
};

// The second A goes in beside the first, ahead of the B, before any frame has run. Once the third
// has landed the As vanish, B and C move up, and the goal has gone from 6 to 3.
TEST_F(PlayControllerTest, ThreeOfAKindStandTogetherAndGo)
{
    Begin("AAAAAABBBCCC", "AAAAAA");
    Take("ABAC");
    EXPECT_EQ(InTray(), "AABC");
    Run(40);
    EXPECT_EQ(view.matches, 0);
    Take("A");
    Run(40);
    EXPECT_EQ(view.matches, 1);
    EXPECT_EQ(InTray(), "BC");
    EXPECT_EQ(game->GetTray().All()[0]->slot, 0);
    EXPECT_EQ(game->Goals()[0].count, 3);
    Take("AAA");
    Run(60);
    EXPECT_EQ(won, 1);
    EXPECT_EQ(lost, 0);
}

TEST_F(PlayControllerTest, MatchesWhenTheLastOfThreeHasLanded)
{
    Begin("AAABBB", "AAABBB");
    view.flights = {30, 5, 10}; // the first tapped comes last
    Take("AAA");
    // The second and third have landed after 20 frames, but the first needs 30, so there is no
    // match yet.
    Run(20);
    EXPECT_EQ(view.matches, 0);
    Run(20);
    EXPECT_EQ(view.matches, 1);
    EXPECT_TRUE(game->GetTray().All().empty());
}

// Six of the seven slots are filled. The warning follows what has landed, while CanTake counts the
// sweets in flight too: the seventh closes the tray at once but ends the warning only on landing.
TEST_F(PlayControllerTest, TheTrayWarnsWhileOneSlotIsLeft)
{
    Begin("AABBCCDDD", "DD");
    Take("AABBCC");
    EXPECT_FALSE(view.isWarning) << "nothing has landed";
    Run(12);
    EXPECT_TRUE(view.isWarning);
    Take("D");
    EXPECT_TRUE(view.isWarning);
    EXPECT_TRUE(game->CanInput()) << "a finger still lights up what it touches";
    EXPECT_FALSE(game->CanTake(*game->Sweets().back()));
    Run(12);
    EXPECT_FALSE(view.isWarning);
}

TEST_F(PlayControllerTest, WhatLiesBehindThreeThatGoKeepsItsShadowUntilItMoves)
{
    Begin("AAABBB", "AAAB");
    Take("AAAB");
    // Goes frame by frame to stop right as the match starts, while B still lies in slot 3. The
    // limit of 60 ends the loop if no match comes.
    for (int frame = 0; frame < 60 && view.matches == 0; ++frame) Run(1);
    EXPECT_EQ(view.shadows, std::set{3});
    Run(20);
    EXPECT_EQ(view.shadows, std::set{0});
}

TEST_F(PlayControllerTest, AGoalIsMetOnce)
{
    Begin("AAAB", "AB");
    int changes = 0;
    game->GoalChanged.Add(*game, [&](int) { ++changes; });
    // The goal wants one A, so the second one changes nothing.
    Take("AA");
    EXPECT_EQ(changes, 1);
}

// The A is taken at frame 55 of 60 and flies for 10. At frame 62 the time is over but the sweet is
// still up, so nothing is decided until it lands.
TEST_F(PlayControllerTest, TheSweetThatFliesWhenTheTimeEndsStillWins)
{
    Begin("AAA", "A", 1);
    Run(55);
    Take("A");
    Run(7);
    EXPECT_EQ(game->SecondsShown(), 0);
    EXPECT_EQ(won + lost, 0);
    Run(20);
    EXPECT_EQ(won, 1);
    EXPECT_EQ(lost, 0);
}

// Both rounds end with seven sweets in the tray and no time left. The first has met its goals and
// wins all the same; the second lacks an E, loses for both reasons, and goes on after a continue.
TEST_F(PlayControllerTest, AContinueMendsAllThatHasLed)
{
    Begin("AAABBBCCCDDD", "AB", 1);
    Run(50);
    Take("AABBCCD"); // one A more than the goal asks for
    EXPECT_EQ(game->Goals()[0].count, 0);
    EXPECT_FALSE(game->CanTake(*game->Sweets().back()));
    Run(100);
    // all goals were met by then
    EXPECT_EQ(won, 1);

    won = 0;
    Begin("AAABBBCCCDDDEEE", "AE", 1);
    Run(50);
    Take("AABBCCD");
    Run(100);
    EXPECT_EQ(lost, 1);
    EXPECT_TRUE(game->WhyLost().isTrayFull);
    EXPECT_TRUE(game->WhyLost().isTimeOver);
    game->QueueStep([this]() -> Task<>
    {
        // The game is handed over as a parameter because a coroutine keeps its parameters in its
        // own frame. What a lambda captures stays in the lambda, which may be gone when the
        // coroutine resumes.
        return [](Ref<PlayController> level) -> Task<>
        {
            co_await level->UseAbility(Engine::New<ClearAllAbility>(7));
            co_await level->UseAbility(Engine::New<AddTimerAbility>(30));
        }(game);
    });
    // The step is queued before this, so the tray is emptied and the time added before the player
    // can take anything.
    game->ContinueGame();
    Run(20);
    EXPECT_LT(view.returned.size(), 7u); // they go back one after the other
    EXPECT_FALSE(game->CanTake(*game->Sweets().back()));
    Run(60);
    EXPECT_EQ(lost, 1);
    EXPECT_EQ(view.returned, "AABBCCD");
    EXPECT_EQ(view.brought, 30);
    // Two As were returned, but only one had counted for the goal.
    EXPECT_EQ(game->Goals()[0].count, 1); // not 2
    EXPECT_GT(game->TimeLeft(), 29);
    Take("AE");
    Run(20);
    EXPECT_EQ(won, 1);
}

TEST_F(PlayControllerTest, TheCountdownRunsOnlyWhenNobodyHoldsIt)
{
    using enum PlayController::Pause;
    Begin("AAA", "A", 10);
    game->SetPaused(Panel, true);
    // Two hold the countdown and only one lets go, so it has to stand still until Panel does too.
    game->SetPaused(Step, true);
    game->SetPaused(Step, false);
    Run(60);
    EXPECT_EQ(game->TimeLeft(), 10);
    game->SetPaused(Panel, false);
    std::vector<int> shown;
    game->SecondsChanged.Add(*game, [&](int seconds) { shown.push_back(seconds); });
    Run(125);
    // 125 frames are about 2.08 seconds, which leaves 7.92. A second is shown until it is used up,
    // so 8 still stands, and 7 hasn't come.
    EXPECT_EQ(shown, (std::vector{9, 8}));
}

// Only a step queued with true counts as a lesson, and only until it begins.
TEST_F(PlayControllerTest, ALessonIsToComeUntilItBegins)
{
    Begin("AAA", "A");
    const auto step = [] { return Task<>::Done(); };
    game->QueueStep(step);
    EXPECT_FALSE(game->CanShowTutorialSteps());
    game->QueueStep(step, true);
    EXPECT_TRUE(game->CanShowTutorialSteps());
    Run(3);
    EXPECT_FALSE(game->CanShowTutorialSteps());
}

TEST_F(PlayControllerTest, AFrozenCountdownGoesOnWhereItStood)
{
    Begin("AAA", "A", 60);
    Use<TimerForceStopFrozenAbility>(); // which takes 80 frames of it
    Use<TimerForceStopFrozenAbility>();
    game->SetPaused(PlayController::Pause::Panel, true);
    // Longer than the whole freeze, but frames that pass during a pause don't use it up.
    Run(1200);
    EXPECT_TRUE(view.isFrozen);
    game->SetPaused(PlayController::Pause::Panel, false);
    // Both uses together freeze the countdown for 1200 frames, 160 of which passed inside Use. Six
    // more allow for rounding.
    Run(1200 - 160 + 6); // a tenth of a second that is cut short does not count
    EXPECT_FALSE(view.isFrozen);
    EXPECT_NEAR(game->TimeLeft(), 60, 0.05);
    Run(60);
    EXPECT_NEAR(game->TimeLeft(), 59, 0.05);
}

// Goals are two Ds, then one A. Clearing three returns B, C and D, so the D goal rises from 1 to
// 2. The A that goes back next was one more than its goal had counted, so that goal stays at 0.
TEST_F(PlayControllerTest, SweetsGoBackToTheHeapFromTheEndOfTheTray)
{
    Begin("AAABBBCCCDDD", "DDA");
    Take("AABCD");
    Run(30);
    EXPECT_FALSE(game->HasEverUsedBooster());
    Use<ClearAllAbility>(3);
    EXPECT_TRUE(game->HasEverUsedBooster());
    EXPECT_EQ(view.returned, "BCD");
    EXPECT_EQ(InTray(), "AA");
    EXPECT_EQ(game->Goals()[0].count, 2);
    Use<RevertAbility>();
    EXPECT_EQ(InTray(), "A");
    EXPECT_EQ(game->Goals()[1].count, 0); // only what was counted goes back

    Take("BB");
    Run(2);
    // Calls back the B that was taken last, though it hasn't landed; the other one stays.
    game->UseAbility(Engine::New<RevertAbility>()).Start(); // while it flies
    Run(30);
    EXPECT_EQ(InTray(), "AB");
    Take("BB");
    Run(40);
    EXPECT_EQ(view.matches, 1);
    // Asking for seven is fine when fewer are there. The tray is empty afterwards, and nothing is
    // left to revert.
    Use<ClearAllAbility>(7);
    EXPECT_FALSE(Engine::New<RevertAbility>()->CanUseAbility(*game));
}

// The A in the tray and two from the heap make the first three, which leaves 3 of 6 wanted and
// lets C move up to slot 1. The second use takes the other three and wins.
TEST_F(PlayControllerTest, WhatIsWantedIsCollectedInThrees)
{
    Begin("AAAAAABBBCCC", "AAAAAA");
    Take("BAC");
    Run(30);
    Use<RemoveMissionsAbility>();
    EXPECT_EQ(view.taken, "AAA");
    EXPECT_EQ(InTray(), "BC");
    EXPECT_EQ(game->Goals()[0].count, 3);
    EXPECT_EQ(game->GetTray().All()[1]->slot, 1);
    Use<RemoveMissionsAbility>();
    EXPECT_EQ(won, 1);
    EXPECT_FALSE(Engine::New<RemoveMissionsAbility>()->CanUseAbility(*game));
}

TEST_F(PlayControllerTest, WhatNobodyWantsIsTakenAwayInThrees)
{
    // Only A is wanted, so only Bs and Cs may go, in complete threes. Asking for nine takes the
    // two threes there are and then stops.
    const struct
    {
        std::string inTray;
        int threes;
        std::string taken, left; // sorted; and what is in the tray then
    } cases[] = {
        {"", 2, "BBBCCC", ""}, // whole threes of the heap first
        {"BC", 1, "BBB", "C"}, // of the one that has more in the heap, or the first, the tray gives the rest
        {"", 9, "BBBCCC", ""},
    };
    for (const auto& one : cases)
    {
        Begin("AAABBBCCC", "A");
        Take(one.inTray);
        Run(30);
        // The view is shared by all the cases, so the letters of the one before have to go.
        view.taken.clear();
        Use<RemoveNotMissionAbility>(one.threes);
        std::ranges::sort(view.taken);
        const bool isOther = one.threes == 1 && view.taken == "CCC"; // they are as good
        EXPECT_EQ(view.taken, isOther ? "CCC" : one.taken);
        EXPECT_EQ(InTray(), isOther ? "B" : one.left);
    }
}

// The special sweet can be taken though the tray is full, as it needs no slot. Its ability throws
// the last two back, F and G, and the full tray doesn't lose the level.
TEST_F(PlayControllerTest, ASpecialSweetLetsItsAbilityLoose)
{
    Begin("AAABBBCCCDDDEEEFFFGGG", "AAA");
    game->AddSpecial("Z", Engine::New<ClearAllAbility>(2));
    Take("ABCDEFG");
    Run(1); // the tray is full, and they still fly
    Take("Z");
    Run(80);
    EXPECT_EQ(view.taken, "Z");
    EXPECT_EQ(InTray(), "ABCDE");
    EXPECT_EQ(lost, 0);
}

/// Which sweets the hint would outline, with some in the tray, and others uncovered, the last of them nearest.
TEST_F(PlayControllerTest, TheHintHelpsToMakeThree)
{
    const struct
    {
        std::string goals, inTray, uncovered, hint;
    } cases[] = {
        {"MMM", "", "BBBBBBCCCMMM", "BBB"}, // two triples are better than one
        {"MMM", "A", "AAMMM", "AA"}, // what no goal wants goes first
        {"MMM", "", "MMMMM", "MMM"},        {"MMM", "M", "MMBB", "MM"},    {"MMM", "", "BBMM", ""},
        {"MMM", "ABBCC", "AABC", "AA"}, // room for two
        {"MMM", "ABBCD", "ABCD", "B"},      {"MMM", "AABBCD", "CCDD", ""}, // room for one
        {"MMM", "AMMBCD", "AABM", "M"},
    };
    for (const auto& one : cases)
    {
        // Six of each kind are enough for both the tray and the uncovered ones in every case.
        Begin("AAAAAABBBBBBCCCCCCDDDDDDMMMMMM", one.goals);
        Take(one.inTray);
        std::vector<Match3DHintHandler::Uncovered> uncovered;
        std::set<Sweet*> used;
        for (const char kind : one.uncovered)
            for (const Ref<Sweet>& sweet : game->Sweets())
                if (sweet->kind[0] == kind && sweet->state == Sweet::State::OnBoard && used.insert(sweet.Get()).second)
                {
                    // The depth falls by one with each sweet, from -1 on, which puts the last one
                    // nearest.
                    uncovered.push_back({sweet.Get(), -float(used.size())});
                    break;
                }
        std::string hint;
        for (const Sweet* sweet : Match3DHintHandler::Choose(*game, uncovered)) hint += sweet->kind;
        EXPECT_EQ(hint, one.hint) << one.inTray << " in the tray, uncovered " << one.uncovered;
    }
}

}
