#pragma once

#include "match3/blockers/Blocker.h"

namespace Gildrake
{

/// Walks along a road, as many tiles after each move as it has earned.
class FollowerPiece : public Piece<ZeroParameter>
{
public:
    int HitCount = 0; // steps that it still has to go
    bool CanMoveTemporary = false; // while it is being moved

    bool CanMove() const override { return CanMoveTemporary; }
    bool PreventMatch() const override { return true; }
    bool PreventSpread() const override { return true; }

protected:
    explicit FollowerPiece(EntityIndex index) : Piece(index) {}
};

/// Swallows hits, and earns a step with each.
class FollowerBlockerPiece : public FollowerPiece
{
    ENTITY(FollowerBlockerPiece)

public:
    FollowerBlockerPiece() : FollowerPiece(EntityIndex::FOLLOWER_BLOCKER_PIECE) { SetLayer(Layer::FOLLOWER); }

    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }
    bool OutlastsHits() const override { return true; }
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return CheckHit(parentTile, hitType, hitAbility, false);
    }
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        return CanSplashHitByHitType(hitType) ? CheckHit(parentTile, hitType, hitAbility, true) : HitResult::NONE;
    }

protected:
    virtual HitResult CheckHit(Tile& parentTile, HitType hitType, Ability* hitAbility, bool isSplash);
};

/// Earns a step with every sender that is destroyed anywhere.
class FollowerReceiverPiece : public FollowerPiece, public IHearsDestruction
{
    ENTITY(FollowerReceiverPiece)

public:
    FollowerReceiverPiece() : FollowerPiece(EntityIndex::FOLLOWER_RECEIVER_PIECE) {}

    bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) override
    {
        if (destroyedEntity.Index() == EntityIndex::FOLLOWER_SENDER_PIECE) ++HitCount;
        return false;
    }
};

/// Matches like a normal piece, and moves the receivers when it goes.
class FollowerSenderPiece : public ColoredPiece<>
{
    ENTITY(FollowerSenderPiece)

public:
    explicit FollowerSenderPiece(ColorIndex color = ColorIndex::RANDOM) : ColoredPiece(EntityIndex::FOLLOWER_SENDER_PIECE, color) {}
};

/// The end of a follower's road.
class FollowerGoal : public EntityWithParameter<ZeroParameter>
{
    ENTITY(FollowerGoal)

public:
    explicit FollowerGoal(int displayType = 0) : EntityWithParameter(EntityIndex::FOLLOWER_GOAL, Layer::PANEL)
    {
        SetDisplayType(displayType);
    }

    bool CanMove() const override { return false; }
    bool PreventMatch() const override { return true; }
    bool PreventSplashHit() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool IsExcludePiece() const override { return true; }
    bool PreventSpread() const override { return true; }

    /// Only a treasure's goal on the same tile makes room for hits.
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        const bool canBeHit = GetMatchState() == MatchState::READY && !parentTile.IsLocked() && parentTile.HasLayer(Layer::TREASURE_GOAL);
        return canBeHit ? HitResult{true, true} : HitResult::NONE;
    }
};

}
