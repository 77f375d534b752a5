/*
 * Puts the contents of a MultiEntity into play and compares groups. Because the constructor sorts
 * by layer, two groups built from equal entities, one to a layer, compare as equal whatever order
 * they were given in.
 */
#include "match3/model/WallsAndDummies.h"

#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

MultiEntity::MultiEntity(std::vector<Ref<Entity>> entities) : MultiEntity()
{
    // Stable, so entities of one layer keep the order in which they came.
    std::ranges::stable_sort(entities, {}, [](const Ref<Entity>& entity) { return entity->GetLayer(); });
    parameter.Entities = std::move(entities);
}

void MultiEntity::OnCreateInGame(IPlayGameController& controller, Tile& tile)
{
    const std::vector<Ref<Entity>> contents = parameter.Entities; // they outlive the group
    tile.DestroyEntity(*this); // an empty one too: left there unseen, it would keep the tile from splashing its neighbours
    for (const Ref<Entity>& entity : contents)
    {
        // The tile gets a clone, so the group's own entities stay as they were.
        const Ref<Entity> copy = entity->Clone();
        copy->OnCreateInGame(controller);
        tile.SetEntity(copy);
    }
}

void MultiEntity::InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile)
{
    throw std::logic_error("배치될 수 없는 엔티티임");
}

int MultiEntity::CompareTo(const Entity* other) const
{
    const auto* group = dynamic_cast<const MultiEntity*>(other);
    // Another kind or another size gives -1 from either side, so the result tells equal from
    // different, not an order.
    if (!group || group->parameter.Entities.size() != parameter.Entities.size()) return -1;
    for (size_t i = 0; i < parameter.Entities.size(); ++i)
        if (const int difference = parameter.Entities[i]->CompareTo(group->parameter.Entities[i].Get())) return difference;
    return 0;
}

}
