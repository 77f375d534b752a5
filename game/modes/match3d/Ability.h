#pragma once

#include "game/modes/match3d/PlayController.h"

namespace Custom::Match3D
{

/// What a booster, or a special sweet, does to the level. It is made for one use:
///     const auto shuffle = New<ShuffleAbility>();
///     if (shuffle->CanUseAbility(*level)) level->UseAbility(shuffle).Start();
class Ability : public Object
{
public:
    virtual bool CanUseAbility(const PlayController& game) const { return true; }
    virtual Task<> Run(PlayController& game) = 0;
};

/// A clock brings more time.
class AddTimerAbility final : public Ability
{
public:
    explicit AddTimerAbility(double seconds) : AddTimeSeconds(seconds) {}
    Task<> Run(PlayController& game) override;

private:
    const double AddTimeSeconds;
};

/// The last sweets in the tray go back to the heap.
class ClearAllAbility final : public Ability
{
public:
    explicit ClearAllAbility(int clearCount) : clearCount(clearCount) {}
    Task<> Run(PlayController& game) override;

private:
    const int clearCount;
};

/// So does the very last one.
class RevertAbility final : public Ability
{
public:
    bool CanUseAbility(const PlayController& game) const override { return !game.GetTray().All().empty(); }
    Task<> Run(PlayController& game) override;
};

/// Mixes the heap anew, one time after the other.
class ShuffleAbility final : public Ability
{
public:
    bool CanUseAbility(const PlayController&) const override { return running == 0; }
    Task<> Run(PlayController& game) override;

private:
    static inline int running = 0;
};

/// The countdown stands still for a while. A second one makes the while longer.
class TimerForceStopFrozenAbility final : public Ability
{
public:
    static constexpr double WaitTime = 10;
    Task<> Run(PlayController& game) override;
};

/// Collects three sweets of one kind that is still wanted: those in the tray, and the others from the heap.
class RemoveMissionsAbility final : public Ability
{
public:
    bool CanUseAbility(const PlayController& game) const override { return running == 0 && !game.IsMissionCompleted(); }
    Task<> Run(PlayController& game) override;

private:
    static inline int running = 0;
};

/// Takes away so many threes of sweets that nobody wants, from the heap as long as it has whole ones, then with the tray's help.
class RemoveNotMissionAbility final : public Ability
{
public:
    explicit RemoveNotMissionAbility(int pairCount) : PairCount(pairCount) {}
    Task<> Run(PlayController& game) override;

private:
    std::vector<Ref<Sweet>> Pick(const PlayController& game) const;

    const int PairCount;
};

}
