#pragma once

#include "match3/model/Entity.h"

namespace Gildrake
{

/// Some entities, kept alive while somebody walks over them and changes their tile.
using EntitySnapshot = boost::container::static_vector<Ref<Entity>, LayerCount>;

/// What stands on a tile, at most one entity a layer. Walking over it gives the order in which they were added; who changes the
/// tile meanwhile walks over a Snapshot. The entities lie in the list itself, since boards are copied all the time.
class EntityListWithCache
{
public:
    EntityListWithCache() = default;
    EntityListWithCache(const EntityListWithCache&) = delete;
    EntityListWithCache& operator=(const EntityListWithCache&) = delete;
    ~EntityListWithCache() { Clear(); }

    /// Throws when the layer is taken. Nothing for a null one.
    void Add(Ref<Entity> entity);

    /// Takes off whatever stands on the layer; nothing for an empty one.
    Ref<Entity> Remove(Layer layer);
    void Clear();

    bool ContainsKey(Layer layer) const { return Find(layer) != nullptr; }

    /// The entity on the layer, or null.
    Entity* Find(Layer layer) const
    {
        if (layer == Layer::PIECE) return piece;
        if (!(layers & BitOf(layer))) return nullptr;
        for (Entity* entity : entities)
            if (entity->GetLayer() == layer) return entity;
        return nullptr;
    }
    Entity* Piece() const { return piece; }

    bool IsPlain() const { return isPlain; } // nothing but a normal piece

    size_t size() const { return entities.size(); }
    bool empty() const { return entities.empty(); }
    Entity* operator[](size_t position) const { return entities[position]; }
    auto begin() const { return entities.begin(); }
    auto end() const { return entities.end(); }

    EntitySnapshot Snapshot() const
    {
        EntitySnapshot snapshot;
        for (Entity* entity : entities) snapshot.emplace_back(entity);
        return snapshot;
    }
    EntitySnapshot Sorted() const; // the top of the stack first

    /// The roles of all entities together, as bits of EntityRoles.
    uint32_t Roles() const { return roles; }

    /// What every falling piece asks of every tile: whether any entity here says so.
    struct Traits
    {
        bool isCreator = false, canPassThrough = false, leavesNoRoom = false;
    };
    Traits GetTraits() const { return traits ? *traits : FindTraits(); }

    /// Puts another entity of the same layer in the same place.
    void Replace(size_t position, const Ref<Entity>& entity);

private:
    static uint64_t BitOf(Layer layer) { return uint64_t(1) << (int(layer) & 63); }
    Traits FindTraits() const;
    void OnChanged();

    boost::container::static_vector<Entity*, LayerCount> entities; // owned
    Entity* piece = nullptr;
    uint64_t layers = 0; // several share a bit: it only tells that a layer is free
    uint32_t roles = 0;
    bool isPlain = false;
    mutable std::optional<Traits> traits;
};

}
