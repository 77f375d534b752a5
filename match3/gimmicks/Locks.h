#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

/// Lies over a piece and takes the hits that are meant for it, until its durability is used up. Locks differ in what they let
/// the piece below do meanwhile.
template <std::derived_from<Parameter> T, HitRules Rules = HitRules{.splashedBy = SplashedBy::Nothing}>
class Lock : public Durable<EntityWithParameter<T>, Rules>
{
public:
    bool PreventSingleTouch() const override { return true; }
    bool PreventGrow() const override { return true; }
    bool PreventPropagate() const override { return true; }
    bool PreventClimberChange() const override { return true; }

protected:
    Lock(EntityIndex index, int durability) : Durable<EntityWithParameter<T>, Rules>(index, Layer::LOCK)
    {
        this->SetDurability(durability);
    }
};

/// Matches go on under it, and each match of the piece below hits the lock.
template <HitRules Rules = HitRules{.splashedBy = SplashedBy::Nothing}> class MatchLock : public Lock<DurabilityParameter, Rules>
{
public:
    bool PreventSwap() const override { return true; }

protected:
    using Lock<DurabilityParameter, Rules>::Lock;

    HitResult CheckHit(const IncomingHit& hit) override
    {
        const bool isBroken = this->Durability() < 0 && this->GetMatchState() == MatchState::READY;
        return isBroken ? HitResult::NONE : Lock<DurabilityParameter, Rules>::CheckHit(hit);
    }
};

/// Keeps its piece in place.
class FixedMatchLock : public MatchLock<>
{
    ENTITY(FixedMatchLock)

public:
    explicit FixedMatchLock(int durability = 1) : MatchLock(EntityIndex::FIXED_MATCH_LOCK, durability) {}

    bool PreventMove() const override { return true; }
    bool CanMove() const override { return false; }
    bool PreventSplashHit() const override { return true; }
    bool PreventShuffle() const override { return true; }
    bool PreventSpread() const override { return true; }
};

/// Falls with its piece.
class MovableMatchLock : public MatchLock<>
{
    ENTITY(MovableMatchLock)

public:
    explicit MovableMatchLock(int durability = 1) : MatchLock(EntityIndex::MOVABLE_MATCH_LOCK, durability) {}

    std::string ToString() const override { return fmt::format("(MovableMatchLock: {})", Durability()); }
    bool PreventSplashHit() const override { return true; }
    bool PreventShuffle() const override { return true; }
    bool PreventSpread() const override { return true; }
};

/// Keeps its piece in place, and is worn down by neighbouring matches too.
class UnmovableMatchLock : public MatchLock<HitRules{}>
{
    ENTITY(UnmovableMatchLock)

public:
    explicit UnmovableMatchLock(int durability = 1) : MatchLock(EntityIndex::UNMOVABLE_MATCH_LOCK, durability) {}

    std::string ToString() const override { return fmt::format("(UnmovableMatchLock: {})", Durability()); }
    bool PreventMove() const override { return true; }
    bool CanMove() const override { return false; }
    bool CanMatch() const override { return true; }
};

/// Stays on its tile while pieces come and go below it. Every hit counts, even while the last one is still shown.
class PassThroughMatchLock : public MatchLock<>
{
    ENTITY(PassThroughMatchLock)

public:
    explicit PassThroughMatchLock(int durability = 1) : MatchLock(EntityIndex::PASS_THROUGH_MATCH_LOCK, durability) {}

    bool CanMove() const override { return false; }
    bool PreventSplashHit() const override { return true; }
    bool PreventSpread() const override { return true; }

protected:
    HitResult CheckHit(const IncomingHit& hit) override { return Durability() < 1 ? HitResult::NONE : WearDown(); }
};

/// Keeps its piece captured and falls with it. Hits and splashes of every type count.
class MovableCaptureLock : public Lock<DurabilityParameter, HitRules{.splashedBy = SplashedBy::Anything}>
{
    ENTITY(MovableCaptureLock)

public:
    explicit MovableCaptureLock(int durability = 1) : Lock(EntityIndex::MOVABLE_CAPTURE_LOCK, durability) {}

    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool PreventShuffle() const override { return true; }
    bool PreventSpread() const override { return true; }
};

/// Stays on its tile while pieces fall in and out below it; they neither match nor swap there. At its first hit it has at most
/// its maximum left.
class PassableBlockerLock : public Lock<DurabilityParameter, HitRules{}>
{
    ENTITY(PassableBlockerLock)

public:
    explicit PassableBlockerLock(int durability = 1) : Lock(EntityIndex::PASSABLE_BLOCKER_LOCK, durability)
    {
        parameter.Durability = durability;
    }

    virtual int DurabilityMax() const { return 1; }
    void SetDurability(int value) override { Lock::SetDurability(std::clamp(value, 0, DurabilityMax())); }

    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool PreventShuffle() const override { return true; }
    bool PreventSpread() const override { return true; }
};

/// Takes the place of a piece. What falls passes through it and comes to rest beyond.
class PassThroughBlocker : public Durable<EntityWithParameter<DurabilityParameter>>
{
    ENTITY(PassThroughBlocker)

public:
    explicit PassThroughBlocker(int durability = 1) : Durable(EntityIndex::PASS_THROUGH_BLOCKER, Layer::PASS_THROUGH)
    {
        SetDurability(durability);
    }

    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool IsExcludePiece() const override { return true; }
    bool CanPassThrough() const override { return true; }
    bool PreventSpread() const override { return true; }

    /// The tile gets its piece back.
    void UndoApply(IEditGameController& controller, Tile& tile) override
    {
        if (!tile.HasLayer(Layer::PASS_THROUGH)) return;
        tile.DestroyEntity(Layer::PASS_THROUGH);
        tile.ValidatePiece(Layer::PIECE);
    }
};

/// Locks its piece in every way. Neighbouring matches wear it down too.
class BlockerLock : public Lock<DurabilityParameter, HitRules{}>
{
    ENTITY(BlockerLock)

public:
    explicit BlockerLock(int durability = 1) : Lock(EntityIndex::BLOCKER_LOCK, durability) {}

    bool PreventMove() const override { return true; }
    bool CanMove() const override { return false; }
    bool PreventMatch() const override { return true; }
    bool PreventShuffle() const override { return true; }
    bool PreventSpread() const override { return true; }
};

/// Loses one point a frame at most, whatever hits it; only infinite hits know no limit.
class CaptureLock : public Lock<DurabilityParameter, HitRules{.splashedBy = SplashedBy::Anything}>
{
    ENTITY(CaptureLock)

public:
    explicit CaptureLock(int durability = 1) : Lock(EntityIndex::CAPTURE_LOCK, durability) {}

    bool PreventMove() const override { return true; }
    bool CanMove() const override { return false; }
    bool PreventMatch() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool PreventShuffle() const override { return true; }
    bool PreventSpread() const override { return true; }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    int64_t hitFrame = 0;
};

/// Leaves it to the piece that it locks whether its tile can match and which splashes reach the lock.
class FixedChangeableLock : public Lock<DurabilityParameter, HitRules{.splashedBy = SplashedBy::Anything}>
{
    ENTITY(FixedChangeableLock)

public:
    explicit FixedChangeableLock(int durability = 1) : Lock(EntityIndex::FIXED_CHANGEABLE_LOCK, durability) {}

    bool PreventMove() const override { return true; }
    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool CanMatch() const override { return lockedPiece && lockedPiece->CanMatch(); }
    bool PreventSplashHit() const override { return !lockedPiece || lockedPiece->PreventSplashHit(); }
    bool PreventShuffle() const override { return true; }
    bool PreventSpread() const override { return true; }

    void OnCreateInGame(IPlayGameController& controller, Tile& tile) override { SetLockedPiece(tile); }
    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override { SetLockedPiece(tile); }

protected:
    bool AcceptsSplash(const IncomingHit& splash) const override { return lockedPiece && lockedPiece->CanSplashHitByHitType(splash.type); }

private:
    void SetLockedPiece(const Tile& tile) { lockedPiece = Ref<Entity>(tile.Piece()); }

    Ref<Entity> lockedPiece; // over which it came, also when that has gone. It is only asked: a copy of the lock asks it too
};

}
