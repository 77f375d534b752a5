#pragma once

#include "platform/store/ShopItem.h"

namespace Q7NPlatform::Store
{

/// How a service gives something to the player. Not all that he can own is counted in the wallet, and only the game knows where the
/// rest goes.
struct Goods
{
    using Packages = std::vector<ShopItem::Package>;

    /// Books all of them or, with false, none. The game installs it; without one they all go into the wallet.
    static inline bool (*Receiver)(const Packages& packages, std::string_view where) = nullptr;

    static bool Give(const Packages& packages, std::string_view where);

    /// So many times each. What never runs out stays so, and nothing else comes to it.
    static Packages Times(Packages packages, int count);
};

}
