/*
 * Runs the manager once on a made-up road and logs what it answers, without comparing the values
 * to anything.
 */
#include "game/events/challenge/ChallengeLevelTest.h"

#include "game/Prelude.h"

REGISTER(ChallengeLevelTest, {"Driver", "BasicTest"})

void ChallengeLevelTest::BasicTest()
{
    const DummyInitializer initializer;
    DummyManager manager(initializer);
    const int count = manager.Initializer.ChallengeLevelCount();
    const bool isOffRoad = manager.Initializer.CanBeCandidate(100);
    const int before = manager.Initializer.GetCurrentNormalLevelIndex();
    NormalLevelIndex = 106;
    const bool isOpen = manager.CanShowChance();
    // Read before ExhaustChance changes them, so the log tells of the state in which the chance
    // was offered.
    const int begun = manager.ExhaustCount(), last = manager.LastExhaustNormalLevelIndex();
    manager.ExhaustChance();
    Q7NLogger::Log("Challenge levels: {} in all, at 100 {}, from {} on; at 106 {}, {} begun, last at {}", count, isOffRoad, before, isOpen,
                   begun, last);
}
