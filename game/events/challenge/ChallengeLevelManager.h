#pragma once

#include "foundation/records/IRecorder.h"
#include "game/data/RewardInfo.h"

/// What the chances go by: the game's own road, or a test's.
struct IChallengeLevelInitializer
{
    virtual ~IChallengeLevelInitializer() = default;
    virtual int ChallengeLevelCount() const = 0;
    virtual int GetCurrentNormalLevelIndex() const = 0; // the highest level that the player has cleared
    virtual bool CanBeCandidate(int levelIndex) const = 0; // whether a chance comes when that is the highest
    virtual RewardInfos Rewards() const = 0;
};

/// Whether the player is offered a level beside the road, and what he answered before.
class ChallengeLevelManager
{
public:
    explicit ChallengeLevelManager(const IChallengeLevelInitializer& initializer) : Initializer(initializer) {}
    virtual ~ChallengeLevelManager() = default;

    const IChallengeLevelInitializer& Initializer;
    virtual Q7NModule::Recorder::IRecorder& Recorder() const; // the game's, unless a test keeps its own

    int LastExhaustNormalLevelIndex() const; // where the last answer was given
    int ExhaustCount() const; // levels begun

    bool CanShowChance() const;
    void SkipChance(); // the same level comes again at the next point
    void ExhaustChance();
    void TakeBackChance(); // its level has not opened
    void SetExhaustCountForce(int count);
    void Reset();
};
