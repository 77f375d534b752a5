/*
 * Keeps a tile's entities as raw pointers, with one reference held for each, beside a shortcut to
 * the piece and masks of layers and roles. Each change ends its bookkeeping in OnChanged. That
 * sets the traits at once for an empty or plain tile and otherwise drops them, so the next
 * GetTraits collects them through FindTraits.
 */
#include "match3/model/EntityListWithCache.h"

using namespace Engine;

namespace Gildrake
{

void EntityListWithCache::Add(Ref<Entity> entity)
{
    if (!entity) return;
    if (ContainsKey(entity->GetLayer())) throw std::logic_error("Layer entity already have");
    entities.push_back(entity.Get());
    entity->Retain();
    if (entity->GetLayer() == Layer::PIECE) piece = entity.Get();
    layers |= BitOf(entity->GetLayer());
    roles |= entity->Roles();
    OnChanged();
}

Ref<Entity> EntityListWithCache::Remove(Layer layer)
{
    if (!(layers & BitOf(layer))) return nullptr;
    const auto place = std::ranges::find(entities, layer, &Entity::GetLayer);
    if (place == entities.end()) return nullptr;

    const Ref<Entity> removed(*place);
    removed->Release(); // the list's share
    entities.erase(place);
    if (layer == Layer::PIECE) piece = nullptr;
    // Rebuilt, not cleared by one bit: ATTACHMENT (12000) and LOCK (20000) both fall on bit 32, so
    // removing the lock must keep the bit for an attachment.
    layers = roles = 0;
    for (const Entity* entity : entities) layers |= BitOf(entity->GetLayer());
    for (const Entity* entity : entities) roles |= entity->Roles();
    OnChanged();
    return removed;
}

// The masks stay as they are, so the newcomer needs the former's layer and roles. Retaining it
// before the release keeps an entity alive that replaces itself.
void EntityListWithCache::Replace(size_t position, const Ref<Entity>& entity)
{
    Entity* former = std::exchange(entities[position], entity.Get());
    entity->Retain();
    if (piece == former) piece = entity.Get();
    OnChanged();
    former->Release();
}

void EntityListWithCache::Clear()
{
    const auto dropped = std::exchange(entities, {});
    piece = nullptr;
    layers = roles = 0;
    OnChanged();
    for (Entity* entity : dropped) entity->Release();
}

/// Most tiles hold a normal piece or nothing, and what these are like is known.
void EntityListWithCache::OnChanged()
{
    isPlain = piece && entities.size() == 1 && piece->Index() == EntityIndex::NORMAL_PIECE;
    if (isPlain) traits = Traits{.leavesNoRoom = true};
    else if (entities.empty()) traits = Traits();
    else traits.reset();
}

EntityListWithCache::Traits EntityListWithCache::FindTraits() const
{
    Traits found;
    for (const Entity* entity : entities)
    {
        found.isCreator |= entity->IsCreator();
        found.canPassThrough |= entity->CanPassThrough();
        found.leavesNoRoom |= !entity->CanPlacePiece();
    }
    traits = found;
    return found;
}

EntitySnapshot EntityListWithCache::Sorted() const
{
    EntitySnapshot sorted = Snapshot();
    // Layers are unique here, so there are no ties: PIECE (10000) comes before PANEL (1000).
    if (sorted.size() > 1) std::ranges::sort(sorted, std::greater(), [](const Ref<Entity>& entity) { return entity.Get()->GetLayer(); });
    return sorted;
}

}
