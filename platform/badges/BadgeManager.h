#pragma once

#include "engine/core/Object.h"
#include "engine/core/OrderedMap.h"
#include "foundation/utility/EnumAlt.h"
#include "platform/core/Singleton.h"

#include <memory>

namespace Q7NModule::Badge
{

class Badge;

/// The game names the values of both. Each type has a tree of its own; the two names together are a badge's template.
struct BadgeType : Utility::EnumAlt<BadgeType>
{
    using EnumAlt::EnumAlt;
};
struct BadgeSize : Utility::EnumAlt<BadgeSize>
{
    using EnumAlt::EnumAlt;
};

struct BadgeNode
{
    std::string route; // from the root: "store/dailycoin"
    BadgeNode* parent = nullptr;
    bool saveBadge = false; // counts for a leaf
    Engine::OrderedMap<std::string, std::unique_ptr<BadgeNode>> children;

    std::string Key() const { return route.substr(route.rfind('/') + 1); }
};

/// What is new, as trees of paths: after "a/b" and "a/c" were added, "a" counts two. A path with a blank segment is never there.
/// No change shows before UpdateAllBadges.
class BadgeManager : public Singleton<BadgeManager>
{
public:
    /// The stored leaves take the place of all that is there.
    void Initialize() { Load(); }
    void Clear(); // trees and views; the store stays

    void AddBadge(BadgeType type, std::string_view path, bool saveBadge, bool excuteSave);
    /// With all below it, and all above it that is left empty.
    void RemoveBadge(BadgeType type, std::string_view path, bool excuteSave);
    /// With all below it. Its parent stays, and may be a leaf then.
    void ClearAllBadge(BadgeType type, std::string_view path, bool excuteSave);

    bool HasBadge(BadgeType type, std::string_view path) { return Find(type, path); }
    int GetLastNodesCount(BadgeType type, std::string_view path); // the leaves at and below it

    void Save();

    void UpdateAllBadges();
    void AddToManagedBadgeList(Badge& badge);
    void RemoveFromManagedBadgeList(Badge& badge);

private:
    BadgeNode& GetRootNode(int type);
    BadgeNode* Find(BadgeType type, std::string_view path);
    void Load();

    Engine::OrderedMap<int, std::unique_ptr<BadgeNode>> rootBadgeNodes;
    std::vector<Engine::Weak<Badge>> managedBadges;
};

}
