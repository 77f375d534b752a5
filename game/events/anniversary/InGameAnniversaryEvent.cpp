#include "game/events/anniversary/InGameAnniversaryEvent.h"

#include "engine/core/Random.h"
#include "game/analytics/NamedFailure.h"
#include "game/rules/overlays/CustomEventBadge.h"
#include "match3/model/Tile.h"

namespace Custom
{

/// Empty for four pieces out of five. The level's own chance is not asked, so that it plays as it would without badges.
static Ref<Entity> MakeBadge(IPlayGameController& controller)
{
    constexpr float badgeProbability = 0.2f;
    return Random::Value() < badgeProbability ? controller.CreateEntity(EntityIndex::ATTACHMENT) : Ref<Entity>();
}

/// A board that goes on has its badges.
void InGameAnniversaryEvent::AfterInitialize(IPlayGameController& controller, bool isRecovered)
{
    if (isRecovered) return;
    for (Tile* const tile : controller.Tiles())
        if (tile->HasEntity(EntityIndex::NORMAL_PIECE))
            if (const Ref<Entity> badge = MakeBadge(controller)) tile->SetEntity(badge, true, true);
}

void InGameAnniversaryEvent::OnCreateEntityWithDrop(IPlayGameController& controller, Tile& tile, Entity& createdEntity)
{
    if (createdEntity.Index() != EntityIndex::NORMAL_PIECE) return;
    if (const Ref<Entity> badge = MakeBadge(controller)) tile.AddToSpawned(badge);
}

bool InGameAnniversaryEvent::Collects(GameStateIndex state, const Entity& hit) const
{
    return state == GameStateIndex::PLAY && hit.Index() == EntityIndex::ATTACHMENT;
}

/// A piece that goes without a hit takes its badge along.
void InGameAnniversaryEvent::SendDestroyEntity(IPlayGameController& controller, Tile& tile, Entity& destroyedEntity, HitType hitType)
{
    if (destroyedEntity.Index() != EntityIndex::NORMAL_PIECE) return;
    const Ref<Entity> badge(tile.GetEntity(EntityIndex::ATTACHMENT));
    if (!badge || badge->GetMatchState() != MatchState::READY) return;
    NameFailure("InGameAnniversaryEvent.SendDestroyEntity : ", [&]
    {
        Collect(controller, tile, hitType, nullptr);
        tile.DestroyEntity(*badge);
    });
}

}
