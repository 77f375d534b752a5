/*
 * Builds the Custom tab from the cheat rows that are registered by group. The selected group is
 * kept in the main store, and choosing another saves it and shows the panel again, which is needed
 * because GroupRows filters while it builds.
 */
#include "game/lobby/CheatElements.h"
#include "ui_framework/makers/FennixManager.h"

using namespace Engine;
using namespace Q7NModule::Fennix;

static constexpr std::string_view SelectedGroupKey = "SELECTED_CUSTOM_CHEAT_GROUP";

static CheatGroup SelectedGroup() { return CheatGroup(Store::Main().GetInt(SelectedGroupKey, int(CheatGroup::Common))); }

/// Also for a combination of groups.
static bool IsShown(CheatGroup element) { return (int(SelectedGroup()) & ~(int(element) | int(CheatGroup::ShowAllGroup))) == 0; }

/// -1 for a combination, which has no name.
static int PlaceIn(const std::vector<CheatGroup>& groups, CheatGroup group)
{
    const auto found = std::ranges::find(groups, group);
    return found == groups.end() ? -1 : int(found - groups.begin());
}

static std::vector<PanelRow> GroupRows()
{
    const std::vector<CheatGroup> groups = AllOf<CheatGroup>();
    std::vector<std::string> names;
    for (const CheatGroup group : groups) names.push_back(NameOf(group));
    // Both functions hold their own copy of the groups, as they are called after this method has
    // returned.
    const PanelValue<int> selected{[groups] { return PlaceIn(groups, SelectedGroup()); }, [groups](int index)
    {
        Store::Main().SetInt(SelectedGroupKey, int(groups.at(size_t(index))));
        FennixManager::ShowAgain();
    }};
    std::vector rows{PanelRow::Choice("Group", std::move(names), selected)};
    for (const CheatGroup group : CheatElements::All.Places())
    {
        // Passes when the selection has no bit outside the group's own and those of ShowAllGroup,
        // so selecting ShowAllGroup passes every group.
        if (!IsShown(group)) continue;
        rows.push_back(PanelRow::Heading(NameOf(group)).ShownWhile([] { return SelectedGroup() == CheatGroup::ShowAllGroup; }));
        // A group that yields nothing adds no rows.
        std::ranges::copy(CheatElements::All.Call(group).value_or(std::vector<PanelRow>()), std::back_inserter(rows));
    }
    return rows;
}

static const ListEntry customTab(FennixManager::Tabs, 10, [] { return PanelTab{"Custom", GroupRows}; });
