#pragma once

#include "platform/store/ShopItem.h"

namespace Q7NPlatform::Store
{

/// Whether the player has paid, since when, and how much.
class Payer
{
public:
    static void InitIsRich(); // before the first scene

    /// Also one who owns something that is bought once, and one whom the profile calls a whale.
    static bool IsRich();
    static void SetIsRich(bool value);
    static bool IsRichOver24Hours() { return isRichOver24Hours; } // it changes only with a start

    /// Universal time; the least date when none is stored. Throws when what is stored is no number.
    static Engine::DateTime FirstRichDateTime();
    static void SetFirstRichDateTime(Engine::DateTime value);

    static void SetPurchasedUserProperty(const ShopItem& shopItem);
    static std::optional<float> ParsePrice(std::string_view price);

private:
    static inline bool isRich = false, isRichOver24Hours = false;
};

}
