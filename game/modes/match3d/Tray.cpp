/*
 * Keeps the sweets of the tray in order and sorted into groups of three. Add() places a newcomer,
 * MatchOf() tells when its group may go, and Remove() takes the group out. Slots do not follow by
 * themselves: after each change of the order, AssignSlots() brings them up to date.
 */
#include "game/modes/match3d/Tray.h"

namespace Custom::Match3D
{

Tray::Items Tray::GroupOf(const Item& item) const
{
    Items group;
    for (const Ref<Item>& one : items)
        if (one->group == item.group) group.push_back(one);
    return group;
}

bool Tray::IsFull() const
{
    // Seven items with a complete group among them don't count as full, since those three will
    // make room.
    return !HasRoom() && std::ranges::none_of(items, [&](const Ref<Item>& one) { return GroupOf(*one).size() == size_t(GroupSize); });
}

bool Tray::IsStill() const
{
    return std::ranges::all_of(items, [](const Ref<Item>& one) { return one->hasLanded && one->moves == 0; });
}

Ref<Tray::Item> Tray::Add(Ref<Sweet> sweet)
{
    const Ref<Item> item = New<Item>(std::move(sweet));
    auto place = items.end();
    // Runs on to the last fitting item. With A A B, a new A goes to index 2; with A A A B, it
    // starts a group at the end.
    for (auto one = items.begin(); one != items.end(); ++one)
        if ((*one)->sweet->kind == item->sweet->kind && GroupOf(**one).size() < size_t(GroupSize))
        {
            item->group = (*one)->group;
            place = one + 1;
        }
    if (item->group == 0) item->group = ++lastGroup;
    items.insert(place, item);
    return item;
}

Tray::Items Tray::MatchOf(const Item& item) const
{
    Items group = GroupOf(item);
    if (group.size() < size_t(GroupSize) || !std::ranges::all_of(group, [](const Ref<Item>& one) { return one->hasLanded; })) group.clear();
    return group;
}

Tray::Items Tray::Incomplete(std::string_view kind) const
{
    for (const Ref<Item>& one : items)
        if (const Items group = GroupOf(*one); one->sweet->kind == kind && group.size() < size_t(GroupSize)) return group;
    return {};
}

void Tray::Remove(const Items& gone)
{
    for (const Ref<Item>& one : gone) one->hasLeft = true;
    std::erase_if(items, [&](const Ref<Item>& one) { return std::ranges::find(gone, one) != gone.end(); });
}

std::vector<std::pair<Ref<Tray::Item>, int>> Tray::AssignSlots()
{
    std::vector<std::pair<Ref<Item>, int>> moved;
    // If a newcomer takes index 2 of three items, the result is the newcomer with -1 and the
    // former third with 2.
    for (int i = 0; i < int(items.size()); ++i)
        if (const int former = std::exchange(items[size_t(i)]->slot, i); former != i) moved.emplace_back(items[size_t(i)], former);
    return moved;
}

}
