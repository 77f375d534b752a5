#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/gimmicks/Path.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// One tile of a strip that lies over the board. Any hit on the strip takes its last tile, and each ability takes one at most.
class RollUp : public PathEntity<EntityWithParameter<RollUpParameter>>, public IHearsDestruction
{
    ENTITY(RollUp)

public:
    explicit RollUp(PathType type = PathType::NONE, Direction input = Direction::NONE, Direction output = Direction::NONE)
        : PathEntity(EntityIndex::ROLL_UP, Layer::PASS_THROUGH)
    {
        SetPlace({type, input, output});
    }
    RollUp(const RollUp& other) : PathEntity(other) {}

    bool isChange = false; // it is the end since the tile beyond was hit, and resists meanwhile

    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool IsExcludePiece() const override { return true; }
    bool CanPassThrough() const override { return true; }
    bool PreventBossMove() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return missionEntity.Index() == Index(); }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return CheckHit(controller, parentTile, hitType, hitAbility);
    }
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        return CanSplashHitByHitType(hitType) ? CheckHit(controller, parentTile, hitType, hitAbility) : HitResult::NONE;
    }
    bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) override;
    void SetMatchState(MatchState state) override;

    /// It becomes the end of the strip, after rollUp was hit.
    virtual void ChangeType(RollUp& rollUp, Ability* hitAbility);

    /// Steps from the tile to the end of its strip.
    static int DistanceFromEnd(IPlayGameController& controller, Tile& tile);

    void Apply(IEditGameController& controller, Tile* tile) override;
    void UndoApply(IEditGameController& controller, Tile& tile) override;
    void DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles) override;
    static void SetRollUpDirection(IGameController& controller, const std::vector<Tile*>& tiles);

protected:
    virtual bool HasResistance(HitType hitType, Ability* hitAbility) const;
    virtual HitResult CheckHit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility);
    virtual void ChangeEndRollUpTile(IPlayGameController& controller, Tile& tile, RollUp& piece, Ability* hitAbility);
    void AddResistanceFromAbility(IPlayGameController& controller, Ability* hitAbility);

    Ref<Ability> prevHitAbility; // which took the tile beyond; none for a match

private:
    static void RemoveConnectedRollUps(IEditGameController& controller, Tile* current, const Tile* before);

    Weak<RollUp> destroyed; // the end before it
};

}
