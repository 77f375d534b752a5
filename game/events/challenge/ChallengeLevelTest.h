#pragma once

#include "engine/core/Describe.h"
#include "foundation/records/MemoryRecorder.h"
#include "game/events/challenge/ChallengeLevelManager.h"
#include "game/Prelude.h"

/// Tries the chances on a road of its own, with records that nobody keeps.
struct ChallengeLevelTest
{
    DESCRIBE(ChallengeLevelTest, void, BasicTest)

public:
    static void BasicTest(); // goes well unless something throws

    static inline int NormalLevelIndex = 0; // how far the player has come there

    struct DummyInitializer final : IChallengeLevelInitializer
    {
        int ChallengeLevelCount() const override { return 10; }
        int GetCurrentNormalLevelIndex() const override { return NormalLevelIndex; }
        bool CanBeCandidate(int levelIndex) const override { return std::ranges::count(candidates, levelIndex) > 0; }
        RewardInfos Rewards() const override { return {}; }

    private:
        const std::vector<int> candidates{106, 126, 146};
    };

    struct DummyManager final : ChallengeLevelManager
    {
        using ChallengeLevelManager::ChallengeLevelManager;
        Q7NModule::Recorder::IRecorder& Recorder() const override { return *recorder; }

    private:
        const Ref<Q7NModule::Recorder::MemoryRecorder> recorder = New<Q7NModule::Recorder::MemoryRecorder>();
    };
};
