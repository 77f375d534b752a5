/*
 * Drives the marsh spawner in real levels to see that its attacks and visits leave the screen
 * usable. Attacks are repeated on a level that is one goal short of won, and the popup is then
 * tapped. Visits are checked for their lock, their waiting time and their end when the level is
 * left. Both tests enter a level as a tester first, because the spawner is looked up in the view
 * of the running game.
 */
#include "engine/core/TimeScale.h"
#include "game/levels/CurrentGameData.h"
#include "match3/model/parameters/GoalParameters.h"
#include "match3/play/Mission.h"
#include "match3/play/PlayGameController.h"
#include "tests/GameTest.h"
#include "tools/makers/SmallMarshSpawner.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;
using Custom::CurrentGameData, Custom::SmallMarshSpawner;
using Q7NModule::Core::ScreenMultiLock;

namespace
{

class SmallMarsh : public GameTest
{
protected:
    SmallMarsh() { PrepareCleared(20); }

    // Looked up anew on each call, so no reference is kept from one level to the next. Call it
    // only after EnterAsTester.
    static SmallMarshSpawner& Spawner() { return *Find("DevelopGameView")->Get<SmallMarshSpawner>(); }
    static void EnterAsTester(int level)
    {
        WaitForPage();
        BecomeTester();
        EnterLevel(level);
        WaitForTurn();
    }
    // The first mission with a goal gets 1 and the rest get 0, since the exchange hands out the 1
    // once and leaves 0 behind. Missions that are null or have no goal count are passed over
    // without using up the 1.
    static void LeaveOneToDo()
    {
        int left = 1;
        for (const auto& mission : CurrentGameData::PlayController()->Missions())
            if (auto* goal = mission ? dynamic_cast<Gildrake::IGoal*>(&mission->GetParameter()) : nullptr)
                goal->GoalCount() = std::exchange(left, 0);
    }
    // The handler may be null, which counts as not won.
    static bool IsWon() { return CurrentGameData::PlaySceneHandler && CurrentGameData::PlaySceneHandler->IsGameEnd(); }
};

/// MARSH_ATTACKS=1000 has it try for longer.
TEST_F(SmallMarsh, WhoeverWinsByItsAttackCanTouchThePopup)
{
    Play([]
    {
        // Five rounds by default, one for each kind of attack. A higher number goes round again:
        // round 7 uses 7 % 5 = 2, which is AttackByMarsh3.
        const int count = std::getenv("MARSH_ATTACKS") ? std::stoi(std::getenv("MARSH_ATTACKS")) : 5;
        constexpr Task<> (SmallMarshSpawner::* attacks[])(){&SmallMarshSpawner::AttackByMarsh, &SmallMarshSpawner::AttackByMarsh2,
                                                            &SmallMarshSpawner::AttackByMarsh3, &SmallMarshSpawner::AttackByMarsh4,
                                                            &SmallMarshSpawner::AttackByMarsh5};
        // Only long runs are sped up; the scale holds until the end of this block.
        const TimeScale hurry(count > 5 ? 10 : 1);
        for (int i = 0; i < count; ++i)
        {
            SCOPED_TRACE(i);
            EnterAsTester(3);
            LeaveOneToDo();
            // One attack need not meet the last goal, so the same kind is started again until the
            // level is won.
            while (!IsWon())
            {
                const Task<> attack = (Spawner().*attacks[i % 5])();
                // The lock must be held as soon as the call returns, before a single frame has
                // passed.
                EXPECT_TRUE(ScreenMultiLock::IsLock());
                // Only the first five rounds go frame by frame, to take pictures: frame 44 gives
                // number 0, frame 89 number 1. Later rounds go straight to the wait below.
                for (int frame = 0; i < 5 && !attack.IsDone() && !IsWon(); ++frame)
                {
                    Step();
                    if (frame % 45 == 44) Shoot(fmt::format("marsh-{}-{}", i, frame / 45));
                }
                WaitUntil([&] { return attack.IsDone() || IsWon(); });
            }
            Tap("ClearPopup/Next");
            GoToLobby();
        }
    });
}

TEST_F(SmallMarsh, VisitsOnceInAWhileAndGoesWithItsLevel)
{
    Play([]
    {
        EnterAsTester(4);
        EXPECT_TRUE(SmallMarshSpawner::CanAppear());
        const Task<> visit = Spawner().AppearMarsh();
        Wait(0.9);
        EXPECT_TRUE(IsShown("SmallMarsh"));
        Shoot("marsh-visit");
        // Set by hand to the present, so that the next check does not depend on when the visit
        // itself records its time.
        SmallMarshSpawner::LastAppearTime = PlayerPrefsHelper::Now();
        EXPECT_FALSE(SmallMarshSpawner::CanAppear());
        EXPECT_FALSE(ScreenMultiLock::IsLock()) << "who only looks stops nobody";
        WaitUntil([&] { return visit.IsDone(); });
        EXPECT_FALSE(IsShown("SmallMarsh"));
        // Unlike the visit, this takes the lock, and the level is left at once while it is held. A
        // lock that outlived its level would show in the count below.
        Spawner().UltraRapidFire();
        EXPECT_TRUE(ScreenMultiLock::IsLock());
        GoToLobby();
        EXPECT_EQ(ScreenMultiLock::LockCount(), 0) << "and goes with its level";
        EXPECT_FALSE(IsShown("SmallMarsh"));
    });
    // After 26 hours and a minute another visit must be allowed again.
    Pass(TimeSpan::FromHours(26) + TimeSpan::FromSeconds(60));
    EXPECT_TRUE(Prepare(SmallMarshSpawner::CanAppear));
}

}
