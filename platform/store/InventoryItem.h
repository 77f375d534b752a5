#pragma once

#include "engine/core/Describe.h"

#include <limits>

namespace Q7NPlatform::Store
{

/// This count, and any below zero, says that an item never runs out.
constexpr int InfiniteCount = std::numeric_limits<int>::max();
constexpr bool IsInfiniteCount(int count) { return count < 0 || count == InfiniteCount; }

/// An entry of the catalogue, where the count is what a new player has; or the wallet's copy of one.
struct InventoryItem
{
    DESCRIBE_RECORD(InventoryItem, id, name, count, consumable, hidden, unitPrice)

    std::string id, name;
    int count = 0;
    bool consumable = false; // otherwise it is bought once
    bool hidden = true;
    float unitPrice = 0; // what one is worth to analytics

    bool IsInfinite() const { return IsInfiniteCount(count); }
};

}
