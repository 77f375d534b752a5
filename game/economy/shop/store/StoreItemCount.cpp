/*
 * Fills the count widgets on a card from the rewards of a catalogue item. Show matches each widget
 * below a node to a reward package by item id, hides those without one, and writes count and lock
 * for the rest. A widget's type decides everything about it: the item id, the format of the text
 * and the booster whose unlock level the lock names.
 */
#include "game/economy/shop/store/StoreItemCount.h"

#include "engine/scene/Node.h"
#include "game/data/RewardInfo.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/Prelude.h"

REGISTER(StoreItemCount)

std::string_view StoreItemCount::ItemIdOf(StoreItemCountType type)
{
    // Indexed by the enum's value, so the order must follow StoreItemCountType: VERTICAL, the
    // seventh, gives HoneyStick.
    static constexpr std::array ids{
        ItemId::Coin,         ItemId::Hammer,       ItemId::Rainbow,         ItemId::Bomb,          ItemId::Line,
        ItemId::MiniBomb,     ItemId::HoneyStick,   ItemId::HoneyBrush,      ItemId::HeartInfinite, ItemId::MagicGlove,
        ItemId::InfiniteLine, ItemId::InfiniteBomb, ItemId::InfiniteRainbow, ItemId::ContinueTicket};
    return size_t(type) < ids.size() ? ids[size_t(type)] : "";
}

bool StoreItemCount::IsInfinite() const { return RewardInfo::IsTimeRewardId(ItemID()); }

std::string StoreItemCount::TextFor(StoreItemCountType type, int count)
{
    // Time rewards are counted in minutes: 90 gives 1 hour and 30 minutes, 60 only the hour, 45
    // only the minutes, and 0 an empty text.
    if (RewardInfo::IsTimeRewardId(ItemIdOf(type)))
        return (count > 59 ? std::to_string(count / 60) + Localized("hh") : "") +
               (count % 60 > 0 ? std::to_string(count % 60) + Localized("mm") : "");
    if (type != StoreItemCountType::COIN) return fmt::format("x{}", count);

    std::string digits = std::to_string(count);
    // Works from the right, so that an insertion does not shift the places still to come. 25000
    // has five digits, place starts at 2, and the result is 25 000; 9999 stays ungrouped.
    for (int place = int(digits.size()) - 3; count > 9999 && place > 0; place -= 3) digits.insert(size_t(place), "\u00a0");
    return digits;
}

void StoreItemCount::UpdateCountText(int count)
{
    if (countText) countText->SetText(TextFor(type, count));
}

BoosterType StoreItemCount::BoosterOf(StoreItemCountType type)
{
    switch (type)
    {
    case StoreItemCountType::HAMMER: return BoosterType::HAMMER;
    case StoreItemCountType::RAINBOW: return BoosterType::RAINBOW;
    case StoreItemCountType::BOMB: return BoosterType::BOMB;
    case StoreItemCountType::LINE: return BoosterType::LINE;
    case StoreItemCountType::MINI_BOMB: return BoosterType::MINIBOMB;
    case StoreItemCountType::VERTICAL: return BoosterType::VERTICAL;
    case StoreItemCountType::HORIZONTAL: return BoosterType::HORIZONTAL;
    case StoreItemCountType::MAGIC_GLOVE: return BoosterType::MAGICGLOVE;
    // Coins, hearts, the infinite kinds and the continue ticket end here.
    default: return BoosterType::NONE;
    }
}

void StoreItemCount::UpdateLock()
{
    if (!lock) return;
    const int level = UnlockLevelOf(BoosterOf(type));
    // The item opens at the level itself: with an unlock level of 10, index 9 is locked and 10 is
    // not.
    const bool isLocked = LevelEpisodeData::NextLevelIndex() < level;
    lock->SetActive(isLocked);
    icon->SetScale(isLocked ? 0.86f : 1); // it makes room
    lock->GetBelow<Text>(true)->SetText(fmt::format("Lv{}", level));
}

void StoreItemCount::Show(Node& root, const Q7NPlatform::Store::ShopItem& shopItem)
{
    for (StoreItemCount* widget : root.GetAllBelow<StoreItemCount>(true))
    {
        // Takes the first package with this id; a second one with the same id would not be added
        // to the count.
        const auto package = std::ranges::find(shopItem.rewards, widget->ItemID(), &RewardInfo::Package::itemId);
        widget->GetNode().SetActive(package != shopItem.rewards.end());
        if (package == shopItem.rewards.end()) continue;
        widget->UpdateCountText(package->count);
        widget->UpdateLock();
    }
}
