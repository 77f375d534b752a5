#pragma once

#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"
#include "engine/core/OrderedMap.h"
#include "game/data/RewardInfo.h"
#include "game/Prelude.h"

/// Gifts that have come from the server and that the player has not yet been shown.
struct KasbrinRewardCache
{
    DESCRIBE_RECORD(KasbrinRewardCache, rewardInfoDictionary, title, description)

    static constexpr std::string_view KasbrinRewardCacheKey = "KasbrinRewardCache";

    OrderedMap<std::string, int> rewardInfoDictionary;
    std::string title, description;

    static KasbrinRewardCache Load();
    void SaveCache() const;
    void HandleRewardItem(const std::string& itemId, int itemCount);
};

/// Collects the gifts once at each start. Things wait in the cache until PushGiftPopup closes; commands are carried out at once. A gift
/// that is neither stays stored, for a version that knows it.
class KasbrinRewardHelper
{
public:
    /// By the gift's item id:
    ///     static const ListEntry fillsTheBank(KasbrinRewardHelper::Commands, "piggybank_coin", [](int amount) { … });
    /// The gift is gone once it returns, so it stores what it does.
    static inline Handlers<void(int amount), std::string_view> Commands;

    static Task<> CheckKasbrinReward();

    static RewardInfos CachedRewardList(); // those that somebody is there to keep
    static std::string Title();
    static std::string Description();
    static void ClaimRewards();

    /// Shows what is cached, if anything is, and lets it fly to the bars.
    static Task<> ShowKasbrin();

private:
    static Task<> Collect();
    static bool HandleGivenByKasbrin(KasbrinRewardCache& cache, const std::string& itemId, int amount);
    static bool GiveKasbrinReward(KasbrinRewardCache& cache, const std::string& itemId, int amount);
    static const Q7NPlatform::Store::ShopItem* TryConvertToShopItem(const std::string& itemId);

    struct Message
    {
        std::string title, description;
    };
    static inline std::optional<Message> message; // of this run's load; it is stored only with gifts
};
