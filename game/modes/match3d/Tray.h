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
        bool hasLanded = false, hasLeft = false; // who leaves on the way does not land
        int moves = 0; // between slots, under way
    };
    using Items = std::vector<Ref<Item>>;

    const Items& All() const { return items; }
    bool HasRoom() const { return int(items.size()) < SlotCount; }
    bool IsFull() const; // and no three are about to go
    bool IsWarning() const { return int(items.size()) == SlotCount - 1; } // one slot is left
    bool IsStill() const; // nothing flies or slides

    /// It comes to stand behind the others of its group, or last. The slots of those behind it change with AssignSlots.
    Ref<Item> Add(Ref<Sweet> sweet);
    /// The item's group, if it is complete and all three have landed (none is torn out of its flight); otherwise empty.
    Items MatchOf(const Item& item) const;
    /// The first of its kind that still lack others.
    Items Incomplete(std::string_view kind) const;
    void Remove(const Items& gone);

    /// Gives each the slot in which it stands now, and names those that have to move there, with the slots that they leave; -1 for none.
    std::vector<std::pair<Ref<Item>, int>> AssignSlots();

private:
    Items GroupOf(const Item& item) const;

    Items items;
    int lastGroup = 0;
};

}
