#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomCollectEntityLock : public KindToCome
{
    ENTITY(CustomCollectEntityLock)

public:
    CustomCollectEntityLock(int durability, Ref<Entity> targetEntity)
        : KindToCome(EntityIndex::COLLECT_ENTITY_LOCK, durability, 0, Layer::LOCK), targetEntity(std::move(targetEntity))
    {}
    const Entity& TargetEntity() const { return *targetEntity; }
    int GetInsideEntityCount(const IPlayGameController&, const Entity&) const { return 0; }

private:
    Ref<Entity> targetEntity;
};

}
