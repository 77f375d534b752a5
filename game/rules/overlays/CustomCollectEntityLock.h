#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/RectLocks.h"

namespace Custom
{

/// A wrapped parcel over some of the board. Whatever a mission for its target would count, pays it off.
class CustomCollectEntityLock : public CollectEntityLock
{
    ENTITY(CustomCollectEntityLock)

public:
    CustomCollectEntityLock(int durability, Ref<Entity> targetEntity);

    /// With those that are still on their way to it.
    int ShowingDurability() const { return Durability() + CollectingOperationCount(); }

    bool IsInside(const Tile* tile) const;
    int GetInsideEntityCount(const IGameController& controller, const Entity& entity) const;

    /// The targets on the board that lie neither under it nor under another parcel that wants the same.
    int GetCollectTargetCount(const IGameController& controller) const;

protected:
    bool Collects(const Tile& destroyedEntityTile, const Entity& destroyedEntity) const override;

    /// It asks for as many as there are.
    void ApplyAll(IEditGameController& controller, Tile& tile) override;
};

}
