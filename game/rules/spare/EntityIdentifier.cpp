/*
 * Builds patterns that stand for a whole kind of entity or for one display type of it, and matches
 * them against others. The factories set the public fields that IsEqual reads; names play no part
 * in matching.
 */
#include "game/rules/spare/EntityIdentifier.h"

#include "match3/model/Entity.h"

namespace Custom
{

EntityIdentifier EntityIdentifier::CreateIsolation(EntityIndex index, std::string name)
{
    EntityIdentifier identifier(index);
    identifier.IgnoreDisplayType = true;
    // Both this line and the next test the name before it is moved away.
    identifier.HasCustomName = !name.empty();
    identifier.EntityName = name.empty() ? std::string(NameOf(index)) : std::move(name);
    return identifier;
}

EntityIdentifier EntityIdentifier::CreateVariation(EntityIndex index, std::string name, int displayType,
                                                   std::vector<int> additionalDisplayTypes)
{
    EntityIdentifier identifier(index);
    identifier.EntityName = std::move(name);
    identifier.HasCustomName = true;
    identifier.DisplayType = displayType;
    identifier.AdditionalDisplayTypes = std::move(additionalDisplayTypes);
    return identifier;
}

EntityIdentifier EntityIdentifier::CreateVariation(EntityIndex index, int displayType, std::vector<int> additionalDisplayTypes)
{
    EntityIdentifier identifier =
        CreateVariation(index, fmt::format("{}_{}", NameOf(index), displayType), displayType, std::move(additionalDisplayTypes));
    // The overload above marks every name as custom, but this one was put together from kind and
    // display type, such as the kind's name followed by _3.
    identifier.HasCustomName = false;
    return identifier;
}

EntityIdentifier EntityIdentifier::CreateVariation(const Entity& entity)
{
    return CreateVariation(entity.Index(), entity.DisplayType(), {});
}

bool EntityIdentifier::IsEqual(const EntityIdentifier& other) const
{
    if (other.index != index) return false;
    // Only this side's settings widen the match: display type 1 with the additional type 4 accepts
    // 4, while a plain 4 does not accept 1.
    return IgnoreDisplayType || DisplayType == other.DisplayType ||
           std::ranges::find(AdditionalDisplayTypes, other.DisplayType) != AdditionalDisplayTypes.end();
}

}
