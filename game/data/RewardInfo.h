/*
 * Describes a reward by item id, type and count, where the type says whether count means pieces or
 * minutes. The named makers and FromPackages go through Create, which takes the type from the item
 * table, so that id and type agree. The constructor with a type, and writing to the fields, do not
 * check this.
 */
#pragma once

#include "game/data/Items.h"
#include "platform/store/ShopItem.h"

NAMED_ENUM(RewardInfoType, COUNT, TIME)

/// Something that the game gives: so many of an item, or so many minutes in which one is unlimited.
struct RewardInfo
{
    DESCRIBE_RECORD(RewardInfo, itemId, type, count)
    using Package = Q7NPlatform::Store::ShopItem::Package;

    // The reward owns its text, so the view that it was made from may end before it.
    std::string itemId;
    RewardInfoType type = RewardInfoType::COUNT;
    int count = 0;

    RewardInfo() = default;
    // The type comes first here, although itemId is the first member. Inside the parentheses each
    // name means the parameter, not the member.
    RewardInfo(RewardInfoType type, std::string_view itemId, int count) : itemId(itemId), type(type), count(count) {}
    // Compares id, type and count, so two rewards of the same item with different counts are not
    // equal.
    bool operator==(const RewardInfo&) const = default;

    /// From data: the id says of which type it is.
    static RewardInfo Create(std::string_view id, int count) { return {GetRewardType(id), id, count}; }
    static std::vector<RewardInfo> FromPackages(const std::vector<Package>& packages);
    // The type is left out. FromPackages works it out again from the id, so a type that was set
    // against its id does not survive the way there and back.
    static Package ToPackage(const RewardInfo& rewardInfo) { return {rewardInfo.itemId, rewardInfo.count}; }

    // The makers pass the count on unchecked, so zero or a negative number stays as it is.
    static RewardInfo Coin(int count) { return Create(ItemId::Coin, count); }
    static RewardInfo Hammer(int count) { return Create(ItemId::Hammer, count); }
    static RewardInfo Line(int count) { return Create(ItemId::Line, count); }
    static RewardInfo Bomb(int count) { return Create(ItemId::Bomb, count); }
    static RewardInfo Rainbow(int count) { return Create(ItemId::Rainbow, count); }
    static RewardInfo HoneyBrush(int count) { return Create(ItemId::HoneyBrush, count); }
    static RewardInfo HoneyStick(int count) { return Create(ItemId::HoneyStick, count); }
    static RewardInfo MiniBomb(int count) { return Create(ItemId::MiniBomb, count); }
    static RewardInfo MagicGlove(int count) { return Create(ItemId::MagicGlove, count); }
    static RewardInfo ContinueTicket(int count) { return Create(ItemId::ContinueTicket, count); }
    // Both this and HeartInBox are kept ByHandler, not AsTime, so they are counted in pieces.
    static RewardInfo HeartCount(int count) { return Create(ItemId::Heart, count); }
    static RewardInfo HeartInBox(int count) { return Create(ItemId::HeartInBox, count); }
    // From here on the number means minutes: HeartInfinite(90) has type TIME and count 90, and its
    // caption shows an hour and a half.
    static RewardInfo HeartInfinite(int minute) { return Create(ItemId::HeartInfinite, minute); }
    static RewardInfo InfiniteLine(int minute) { return Create(ItemId::InfiniteLine, minute); }
    static RewardInfo InfiniteBomb(int minute) { return Create(ItemId::InfiniteBomb, minute); }
    static RewardInfo InfiniteRainbow(int minute) { return Create(ItemId::InfiniteRainbow, minute); }

    // An id that the table lacks is not a time, so a reward made for it is of type COUNT.
    static bool IsTimeRewardId(std::string_view itemId) { return ItemKind::Of(itemId).keeping == ItemKind::AsTime; }
    static RewardInfoType GetRewardType(std::string_view id) { return IsTimeRewardId(id) ? RewardInfoType::TIME : RewardInfoType::COUNT; }
    // True for Heart, HeartInBox and HeartInfinite, the rows that set isHeart.
    static bool IsHeartItemId(std::string_view itemId) { return ItemKind::Of(itemId).isHeart; }
    bool IsCoin() const { return itemId == ItemId::Coin; }
    bool IsHeart() const { return IsHeartItemId(itemId); }
    // Goes by the id and not by the type field, so the two can differ if the type was given by
    // hand.
    bool IsInfiniteReadyBooster() const { return IsTimeRewardId(itemId); } // unlimited lives too

    /// "500" for coins, "x3" for other things, a duration for a time.
    std::string Caption() const;
};

using RewardInfos = std::vector<RewardInfo>;

/// "45m", "2h" or "1h 30m", in the player's language.
std::string DurationCaption(int minutes);
// With the signs given, no translation is looked up. Minutes should not be negative: with "h" and
// "m", -90 would come out as "-1h -30m".
std::string DurationCaption(int minutes, std::string_view hourSign, std::string_view minuteSign);
