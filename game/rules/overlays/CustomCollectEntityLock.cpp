/*
 * Makes a lock that collects the entities fitting its target, and sets its durability when it is
 * placed in the editor. ApplyAll lets the base place the lock and then counts the matching tiles
 * outside it. Collects is the one test behind that count, so a change to it also changes the
 * durability of newly placed locks.
 */
#include "game/rules/overlays/CustomCollectEntityLock.h"

#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/model/IEditGameController.h"

namespace Custom
{

CustomCollectEntityLock::CustomCollectEntityLock(int durability, Ref<Entity> targetEntity)
    : CollectEntityLock(durability, std::move(targetEntity))
{
    SetLayer(Layer::PASS_THROUGH_FRONT);
}

bool CustomCollectEntityLock::Collects(const Tile& destroyedEntityTile, const Entity& destroyedEntity) const
{
    return TargetEntity() && destroyedEntity.IsValidMission(&destroyedEntityTile, *TargetEntity());
}

bool CustomCollectEntityLock::IsInside(const Tile* tile) const
{
    // The far edges are exclusive: X 2 with width 3 covers 2, 3 and 4.
    return tile && tile->X() >= X() && tile->X() < X() + Width() && tile->Y() >= Y() && tile->Y() < Y() + Height();
}

int CustomCollectEntityLock::GetInsideEntityCount(const IGameController& controller, const Entity& entity) const
{
    int count = 0;
    for (const Tile* tile : controller.GetRectAreaTiles(*this)) count += tile && tile->HasEntityByMission(entity);
    return count;
}

int CustomCollectEntityLock::GetCollectTargetCount(const IGameController& controller) const
{
    return int(std::ranges::count_if(controller.Tiles(), [this](const Tile* tile)
    {
        const auto* other = tile->GetEntity<CustomCollectEntityLock>();
        if (IsInside(tile) || (other && other->TargetEntity() && Collects(*tile, *other->TargetEntity()))) return false;
        // A tile counts once, however many of its entities fit.
        return std::ranges::any_of(tile->Entities(), [&](const Entity* entity) { return Collects(*tile, *entity); });
    }));
}

void CustomCollectEntityLock::ApplyAll(IEditGameController& controller, Tile& tile)
{
    // Holds the old lock across the base call: if it were freed, a new one could get the same
    // address and look unchanged in the comparison below.
    const Ref<Entity> before(tile.GetEntity<CustomCollectEntityLock>());
    CollectEntityLock::ApplyAll(controller, tile);
    auto* placed = tile.GetEntity<CustomCollectEntityLock>();
    if (!placed || placed == before.Get()) return;

    // Never below 1: a count of 0 gives 1, a count of 7 stays 7.
    SetDurability(std::max(1, GetCollectTargetCount(controller)));
    placed->SetDurability(Durability());
    controller.OnChangeEntity(tile, *placed);
}

static const ListEntry entityLock(BlockerKind::All, EntityIndex::COLLECT_ENTITY_LOCK, []
{
    return BlockerKind{.words = {{"entity-lock"}},
                       .prototype = New<CustomCollectEntityLock>(1, New<NormalPiece>(ColorIndex::RANDOM)),
                       .worthToRockets = FlyawayPriorityGroup::NeverTarget};
});

}
