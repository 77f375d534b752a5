#pragma once

#include "engine/text/Text.h"
#include "game/data/BoosterType.h"
#include "game/Prelude.h"
#include "platform/store/ShopItem.h"

NAMED_ENUM(StoreItemCountType, COIN, HAMMER, RAINBOW, BOMB, LINE, MINI_BOMB, VERTICAL, HORIZONTAL, HEART_INFINITE, MAGIC_GLOVE,
           LINE_INFINITY, BOMB_INFINITY, RAINBOW_INFINITY, CONTINUE_TICKET)

/// How much of one kind of item a bundle holds. The template StoreItemCounts has one of each.
class StoreItemCount final : public Component
{
    DESCRIBE(StoreItemCount, Component, type, countText, icon, lock)

public:
    /// Of those below the node, shows the kinds that the item holds and hides the others.
    static void Show(Node& root, const Q7NPlatform::Store::ShopItem& shopItem);

    /// "9999", "10 000", "x3", "1h30m"
    static std::string TextFor(StoreItemCountType type, int count);

    std::string_view ItemID() const { return ItemIdOf(type); }
    bool IsInfinite() const;
    void UpdateCountText(int count);

private:
    static std::string_view ItemIdOf(StoreItemCountType type);
    static BoosterType BoosterOf(StoreItemCountType type); // one of those that a level brings
    void UpdateLock();

    StoreItemCountType type = StoreItemCountType::COIN;
    Weak<Text> countText;
    Weak<Node> icon, lock; // the lock stands above the icon, with the level that opens it
};
