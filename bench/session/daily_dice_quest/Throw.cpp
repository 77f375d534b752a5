/*
 * Throws the dice 200 times in a running lobby and prints what a throw costs this thread: the work
 * of the call itself and the dearest frame while it is shown.
 */
#include "bench/session/Work.h"
#include "engine/scene/Template.h"
#include "game/events/daily_dice_quest/DiceStage.h"
#include "tests/GameTest.h"

using namespace Engine;

struct Dice : GameTest
{};

/// Two dice fall unseen in the frame in which they are thrown; what is shown from the next one on is known by then.
TEST_F(Dice, AThrow)
{
    PrepareCleared(14);
    PlayAndKill([]
    {
        constexpr int throws = 200;
        WaitForLobby();
        const Ref<Node> node = Template::Named("DiceStage")->Make();
        double total = 0, worst = 0, seconds = 0, worstShown = 0;
        for (int i = 0; i < throws; ++i)
        {
            const double before = WorkedSeconds(), start = Frame.Time;
            // The first number changes with every throw, the second with every sixth: throw 0 is
            // {1, 1}, throw 6 is {1, 2} and throw 35 is {6, 6}, after which the 36 pairs start
            // again.
            const Task<> thrown = node->Get<Custom::DailyDiceQuest::DiceStage>()->Throw({1 + i % 6, 1 + i / 6 % 6});
            const double work = WorkedSeconds() - before;
            total += work;
            worst = std::max(worst, work);
            while (!thrown.IsDone())
            {
                const double shown = WorkedSeconds();
                Step();
                worstShown = std::max(worstShown, WorkedSeconds() - shown);
            }
            seconds += Frame.Time - start;
        }
        fmt::print("a throw of the dice: {:.2f} ms, {:.1f} ms at most; shown for {:.2f} s, in frames of {:.1f} ms at most\n",
                   total * 1000 / throws, worst * 1000, seconds / throws, worstShown * 1000);
        std::fflush(stdout);
        node->Destroy();
    });
}
