#pragma once

#include "game/modes/match3d/Level.h"

namespace Custom::Match3D
{

/// The seven slots into which the tapped sweets fly. Three of a kind stand side by side, and go together.
class Tray
{
public:
    static constexpr int SlotCount = 7, GroupSize = 3;

    struct Item : Object
    {
        explicit Item(Ref<Sweet> sweet) : sweet(std::move(sweet)) {}
        const Ref<Sweet> sweet;
        int slot = -1, group = 0;
        bool hasLanded = false;
        int moves = 0; // between slots, under way
    };

    const std::vector<Ref<Item>>& Items() const { return items; }
    bool HasRoom() const { return int(items.size()) < SlotCount; }
    bool IsFull() const; // and no three are about to go
    bool IsAlmostFull() const { return int(items.size()) == SlotCount - 1; }
    bool IsStill() const; // nothing flies or slides

    /// It comes to stand behind the others of its group, or last. The slots of those behind it change with AssignSlots.
    Ref<Item> Add(Ref<Sweet> sweet);
    /// The item's group, if it is complete and all three have landed; otherwise empty.
    std::vector<Ref<Item>> MatchOf(const Item& item) const;
    void Remove(const std::vector<Ref<Item>>& gone);

    /// Gives each the slot in which it stands now, and names those that have to move there.
    std::vector<Ref<Item>> AssignSlots();

private:
    std::vector<Ref<Item>> GroupOf(const Item& item) const;

    std::vector<Ref<Item>> items;
    int lastGroup = 0;
};

}
