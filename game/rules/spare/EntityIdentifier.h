#pragma once

#include "game/Prelude.h"
#include "match3/model/EntityIndex.h"

namespace Custom
{

/// A kind of entity, or one variant of it, as a pattern for others.
class EntityIdentifier
{
public:
    int DisplayType = 0;
    bool IgnoreDisplayType = false; // it covers all variants of its kind
    bool HasCustomName = false;
    std::vector<int> AdditionalDisplayTypes; // these count as the same variant
    std::string EntityName;

    explicit EntityIdentifier(EntityIndex index) : index(index) {}
    EntityIndex Index() const { return index; }

    static EntityIdentifier CreateIsolation(EntityIndex index, std::string name); // without a name it has that of its kind
    static EntityIdentifier CreateVariation(EntityIndex index, std::string name, int displayType, std::vector<int> additionalDisplayTypes);
    static EntityIdentifier CreateVariation(EntityIndex index, int displayType, std::vector<int> additionalDisplayTypes);
    static EntityIdentifier CreateVariation(const Entity& entity);

    /// Whether the other falls under this one. It need not hold the other way round.
    bool IsEqual(const EntityIdentifier& other) const;
    bool operator==(const EntityIdentifier& other) const { return IsEqual(other); }

private:
    EntityIndex index;
};

}

template <> struct std::hash<Custom::EntityIdentifier>
{
    size_t operator()(const Custom::EntityIdentifier& identifier) const { return size_t(identifier.Index()); }
};
