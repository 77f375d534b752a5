#pragma once

#include "engine/core/OrderedList.h"
#include "engine/core/OrderedMap.h"
#include "game/rewards/GainAnimateHelper.h"
#include "platform/analytics/MarrowbyStatus.h"

using Q7NModule::CommonLog::MarrowbyStatus;

/// Rewards that a feature hands out together.
struct RewardClaim
{
    RewardInfos rewards;
    std::string where; // the place in the economy log, which does not tell of them without one
    GainWhere origin = GainWhere::Common;
    MarrowbyStatus status = MarrowbyStatus::EARN;
    bool isUploadedAtOnce = false; // else not within seconds of the last upload
};

/// The one road on which rewards become the player's. Booking never waits, so what the caller writes in the same breath reaches the
/// disk with them.
class RewardManager
{
public:
    /// Who keeps an item elsewhere than in the wallet enters its id, and is given the count and the wallet's place:
    ///     static const ListEntry keepsMoves(RewardManager::CountHandlers, ItemId::WelcomeBackMove, [](int count, std::string_view) { … });
    static inline Handlers<void(int count, std::string_view zone), std::string_view> CountHandlers;
    /// By the id of the item that becomes unlimited: "liner" for a reward of "line_infinity".
    static inline Handlers<void(int minute), std::string_view> TimeHandlers;

    /// Hear of each item that is counted, just before it is booked.
    static inline OrderedList<void(std::string_view itemId, int count)> Gained;

    /// Whether anybody is there to keep it.
    static bool CanGive(const RewardInfo& info);

    /// What a service names as a prize: so many of each item. What cannot be given is reported and left out.
    static RewardInfos PrizesOf(const OrderedMap<std::string, int>& items);

    /// Writes the caller's mark that the rewards were taken, books them, and holds them back from the bars until they have flown:
    ///     RewardManager::Claim({rewards, "survey", GainWhere::Survey}, [] { isTaken = true; });
    /// False, with none of this done, when one of them cannot be given or the mark fails: they are still to give.
    static bool Claim(const RewardClaim& claim, const std::function<void()>& markTaken = {});
    /// The same, and then they fly to their bars; it ends when they have landed.
    static Task<bool> ClaimAndFly(RewardClaim claim, std::function<void()> markTaken = {});

    /// These only book. False when a reward could not be given; the others are.
    static bool GiveReward(const RewardInfo& info, bool isAd, std::string_view where);
    static bool GiveRewards(const RewardInfos& infos, MarrowbyStatus status, std::string_view where);

    static bool GiveRewardInternal(RewardInfoType type, std::string_view itemId, int count, std::string_view zone);
    /// Books what was paid for, and answers with what could not be given.
    using Packages = std::vector<Q7NPlatform::Store::ShopItem::Package>;
    [[nodiscard]] static Packages GivePackages(const Packages& packages);
    /// The same for something that is bought just now, which is reported.
    [[nodiscard]] static Packages GiveIapReward(const Q7NPlatform::Store::ShopItem& shopItem, std::string_view buyWhere);

private:
    static bool GiveRewardToInventory(std::string_view itemId, int count, std::string_view zone);
    static bool GiveRewardTimeType(std::string_view itemId, int minute);
};
