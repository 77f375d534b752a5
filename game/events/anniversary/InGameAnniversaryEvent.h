#pragma once

#include "game/events/common/CollectingHook.h"

namespace Custom
{

/// About every fifth normal piece of a level carries a badge, from its start or as it falls in.
class InGameAnniversaryEvent final : public CollectingHook, public IPlayGameCreateEntityAtCreator, public IPlayGameDestroyEntity
{
public:
    InGameAnniversaryEvent() : CollectingHook("Anniversary") {}

    void AfterInitialize(IPlayGameController& controller, bool isRecovered) override;
    void OnCreateEntityWithDrop(IPlayGameController& controller, Tile& tile, Entity& createdEntity) override;
    void SendDestroyEntity(IPlayGameController& controller, Tile& tile, Entity& destroyedEntity, HitType hitType) override;

private:
    bool Collects(GameStateIndex state, const Entity& hit) const override;
    std::string EffectName() const override { return "ChristmasEventMissionCountEffect"; }
};

}
