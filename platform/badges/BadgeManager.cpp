/*
 * Keeps a tree of path segments for each badge type and counts the leaves below a path. Badges
 * read their number from it through GetLastNodesCount and redraw when UpdateAllBadges goes through
 * the list they have joined. Save writes the routes of the leaves marked for it, and Load builds
 * the trees again from those routes through AddBadge.
 */
#include "platform/badges/BadgeManager.h"

#include "engine/core/Words.h"
#include "engine/store/Store.h"
#include "platform/badges/Badge.h"

#include <fmt/ranges.h>

namespace Q7NModule::Badge
{

using Engine::Store;

namespace
{

constexpr std::string_view savedTypesKey = "badgeSavedKeys";
std::string SavedRoutesKey(std::string_view type) { return fmt::format("badgePath_{}", type); }

std::vector<std::string> Cut(std::string_view text, char at)
{
    std::vector<std::string> parts;
    for (const auto part : std::views::split(text, at)) parts.emplace_back(part.begin(), part.end());
    return parts;
}

/// None when the path is not valid.
std::vector<std::string> SegmentsOf(std::string_view path)
{
    std::vector<std::string> segments = Cut(path, '/');
    // One blank segment spoils the whole path: "a//b" gives no segments, so nothing is added or
    // found for it.
    if (std::ranges::any_of(segments, Engine::IsBlank)) segments.clear();
    return segments;
}

// A node without children is itself the leaf, so a path that was added alone counts 1.
template <class Visit> void ForEachLeaf(const BadgeNode& node, const Visit& visit)
{
    if (node.children.empty()) visit(node);
    for (const auto& [key, child] : node.children) ForEachLeaf(*child, visit);
}

}

void BadgeManager::Clear()
{
    rootBadgeNodes.clear();
    managedBadges.clear();
}

BadgeNode& BadgeManager::GetRootNode(int type)
{
    std::unique_ptr<BadgeNode>& root = rootBadgeNodes[type];
    if (!root) root = std::make_unique<BadgeNode>();
    return *root;
}

BadgeNode* BadgeManager::Find(BadgeType type, std::string_view path)
{
    BadgeNode* node = &GetRootNode(int(type));
    for (const std::string& segment : SegmentsOf(path))
    {
        const auto* child = node->children.Find(segment);
        if (!child) return nullptr;
        node = child->get();
    }
    // A path without valid segments ends at the root, which has no parent and is no badge.
    return node->parent ? node : nullptr;
}

void BadgeManager::AddBadge(BadgeType type, std::string_view path, bool saveBadge, bool excuteSave)
{
    const std::vector<std::string> segments = SegmentsOf(path);
    if (segments.empty()) return;

    BadgeNode* node = &GetRootNode(int(type));
    for (const std::string& segment : segments)
    {
        std::unique_ptr<BadgeNode>& child = node->children[segment];
        // Children of the root have no slash in front: "store/dailycoin" makes "store", then
        // "store/dailycoin".
        if (!child) child = std::make_unique<BadgeNode>(node->parent ? node->route + "/" + segment : segment, node);
        node = child.get();
    }
    // Only the last node gets the mark, also when it was there before: adding a path again
    // replaces its old mark.
    node->saveBadge = saveBadge;
    if (excuteSave) Save();
}

void BadgeManager::RemoveBadge(BadgeType type, std::string_view path, bool excuteSave)
{
    // The loop climbs while the node is an only child, and stops below the root. With "a/b/c" and
    // "a/d", removing "a/b/c" takes "a/b" away and leaves "a"; without "a/d" it takes "a".
    const BadgeNode* node = Find(type, path);
    if (!node) return;
    while (node->parent->parent && node->parent->children.size() == 1) node = node->parent;
    node->parent->children.Remove(node->Key());
    if (excuteSave) Save();
}

void BadgeManager::ClearAllBadge(BadgeType type, std::string_view path, bool excuteSave)
{
    const BadgeNode* node = Find(type, path);
    if (!node) return;
    // No climbing here: with "a/b" alone, clearing it leaves "a", which then counts 1 itself.
    node->parent->children.Remove(node->Key());
    if (excuteSave) Save();
}

int BadgeManager::GetLastNodesCount(BadgeType type, std::string_view path)
{
    int count = 0;
    if (const BadgeNode* node = Find(type, path)) ForEachLeaf(*node, [&](const BadgeNode&) { ++count; });
    return count;
}

// ---- the store

void BadgeManager::Save()
{
    // The routes of the last save go first, else a type that has lost its leaves would get them
    // back at the next Load.
    for (const std::string& entry : Cut(Store::Main().GetString(savedTypesKey), '|'))
        if (int type = 0; Engine::FromText(type, entry)) Store::Main().DeleteKey(SavedRoutesKey(std::to_string(type)));

    std::vector<int> written;
    for (const auto& [type, root] : rootBadgeNodes)
    {
        std::vector<std::string_view> routes;
        // A root without children is visited as a leaf too, but its mark is never set, so it
        // writes no route.
        ForEachLeaf(*root, [&](const BadgeNode& leaf)
        {
            if (leaf.saveBadge) routes.push_back(leaf.route);
        });
        if (routes.empty()) continue;
        Store::Main().SetString(SavedRoutesKey(std::to_string(type)), fmt::to_string(fmt::join(routes, "|")));
        written.push_back(type);
    }
    if (!written.empty()) Store::Main().SetString(savedTypesKey, fmt::to_string(fmt::join(written, "|")));
}

void BadgeManager::Load()
{
    for (const auto& [type, root] : rootBadgeNodes) root->children.clear();
    for (const std::string& entry : Cut(Store::Main().GetString(savedTypesKey), '|'))
    {
        int type = 0;
        if (!Engine::FromText(type, entry)) continue;
        // Adding must not save here: Save would delete the stored routes of the types whose trees
        // are not filled yet.
        for (const std::string& route : Cut(Store::Main().GetString(SavedRoutesKey(entry)), '|'))
            AddBadge(BadgeType(type), route, true, false);
    }
}

// ---- views

void BadgeManager::UpdateAllBadges()
{
    // A copy, so that badges may join or leave the list during the updates.
    for (const Engine::Weak<Badge>& badge : std::vector(managedBadges))
        if (badge) badge->UpdateBadge();
}

void BadgeManager::AddToManagedBadgeList(Badge& badge) { managedBadges.emplace_back(&badge); }

void BadgeManager::RemoveFromManagedBadgeList(Badge& badge)
{
    // Entries whose badge is gone are dropped along the way.
    std::erase_if(managedBadges, [&](const Engine::Weak<Badge>& one) { return !one || one.IfAlive() == &badge; });
}

}
