#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

/// A blocker that belongs with all others of its kind and group, wherever they stand.
template <HitRules Rules> class GroupMember : public Blocker<DurabilityAndGroupParameter, Mobility::Fixed, Rules>, public IGroup
{
public:
    int Group() const override { return this->parameter.Group; }
    void SetGroup(int group) { this->parameter.Group = group; }

protected:
    GroupMember(EntityIndex index, int durability) : GroupMember::Blocker(index, durability) {}
};

/// Is on when its durability is used up, and stays. The group goes with the hit that turns on the last of it.
class TurnOnPiece : public GroupMember<HitRules{}>
{
    ENTITY(TurnOnPiece)

public:
    explicit TurnOnPiece(int durability = 1) : GroupMember(EntityIndex::TURN_ON_PIECE, durability) {}

    /// One that was hidden when its group went follows it.
    void OnRestore(IPlayGameController& controller, Tile& parentTile) override;
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

    /// The playing tiles of the others of its group, hidden ones too.
    std::vector<Tile*> PartnerTiles(IPlayGameController& controller) const;
    static bool AreAllOn(const std::vector<Tile*>& tiles);
};

/// When one breaks, its whole group does.
class GroupBlockerPiece : public GroupMember<HitRules{.splashedBy = SplashedBy::Match}>, public IHearsDestruction
{
    ENTITY(GroupBlockerPiece)

public:
    explicit GroupBlockerPiece(int durability = 1) : GroupMember(EntityIndex::GROUP_BLOCKER_PIECE, durability) {}

    bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) override;

    std::string GetTooltipComment() const override { return "- T + Wheel : Edit Group"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

    /// Painted over another one, it takes over its group.
    void Apply(IEditGameController& controller, Tile* tile) override;
    void UndoApply(IEditGameController& controller, Tile& tile) override;

private:
    static void UpdateSideTiles(IEditGameController& controller, const Tile& tile);
};

}
