/*
 * Keeps the fixed table of reward items and looks ids up in it. Of copies a row out, while All
 * gives a view of the table itself, which has static lifetime and so stays valid.
 */
#include "game/data/Items.h"

#include <algorithm>

// Fields that a row leaves out at its end take their defaults: WelcomeBackMove has no sprite, is
// no heart and makes nothing unlimited.
static constexpr ItemKind itemKinds[] = {
    {ItemId::Coin, ItemKind::InWallet, "coin_icon_stacked"},
    {ItemId::Hammer, ItemKind::InWallet, "booster_hammer"},
    {ItemId::HoneyStick, ItemKind::InWallet, "booster_remove_v"},
    {ItemId::HoneyBrush, ItemKind::InWallet, "booster_remove_h"},
    {ItemId::MiniBomb, ItemKind::InWallet, "booster_minibomb"},
    {ItemId::MagicGlove, ItemKind::InWallet, "booster_glove"},
    {ItemId::Rainbow, ItemKind::InWallet, "icon_booster_rainbow"},
    {ItemId::Bomb, ItemKind::InWallet, "icon_booster_bomb"},
    {ItemId::Line, ItemKind::InWallet, "icon_booster_lineblock"},
    {ItemId::ContinueTicket, ItemKind::InWallet, "icon_ticket_continue"},
    {ItemId::Heart, ItemKind::ByHandler, "UI_icon_heart", true},
    {ItemId::HeartInBox, ItemKind::ByHandler, "UI_icon_heart", true},
    {ItemId::HeartInfinite, ItemKind::AsTime, "heart_infinity", true, ItemId::Heart},
    {ItemId::InfiniteBomb, ItemKind::AsTime, "icon_booster_bomb", false, ItemId::Bomb},
    {ItemId::InfiniteLine, ItemKind::AsTime, "icon_booster_lineblock", false, ItemId::Line},
    {ItemId::InfiniteRainbow, ItemKind::AsTime, "icon_booster_rainbow", false, ItemId::Rainbow},
    {ItemId::WelcomeBackMove, ItemKind::ByHandler},
};

std::span<const ItemKind> ItemKind::All() { return itemKinds; }

ItemKind ItemKind::Of(std::string_view id)
{
    // The search runs from the top and stops at the first match, so a second row with the same id
    // would not be found.
    const auto found = std::ranges::find(itemKinds, id, &ItemKind::id);
    // An unknown id gives a default ItemKind with an empty id, so a caller can tell it from a row
    // of the table.
    return found == std::end(itemKinds) ? ItemKind() : *found;
}
