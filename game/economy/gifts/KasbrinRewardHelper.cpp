/*
 * Takes gifts from the platform's inbox, carries out or caches each one, and later shows and
 * claims what was cached. CheckKasbrinReward loads the inbox, passes each gift to
 * GiveKasbrinReward and saves the cache. ShowKasbrin opens the popup on the cached list, and
 * ClaimRewards grants that list and takes it out of the cache. The saved cache is what joins the
 * two halves, so gifts collected in one run can still be claimed in another. Static entries at the
 * top hook these steps into the start, the lobby and the store.
 */
#include "game/economy/gifts/KasbrinRewardHelper.h"

#include "engine/core/Program.h"
#include "game/analytics/LogHelper.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/economy/gifts/PushGiftPopup.h"
#include "game/economy/shop/store/StoreData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/Lobby.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "platform/account/TalvorHelper.h"
#include "platform/gifts/ControlCenter.h"
#include "platform/gifts/GiftInbox.h"
#include "platform/gifts/KasbrinHelper.h"
#include "platform/store/Goods.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/Wallet.h"

using Q7NPlatform::Kasbrin::GiftInbox, Q7NPlatform::Kasbrin::ItemInfo, Q7NPlatform::Kasbrin::ItemInfos, Q7NPlatform::Kasbrin::KasbrinHelper;
using Q7NPlatform::Store::Goods, Q7NPlatform::Store::MarrowbyInstance, Q7NPlatform::Store::Wallet;

static const DataSyncTarget syncsTheGifts([](SyncDataContainer& container)
{ container.AddSyncData(KasbrinRewardCache::KasbrinRewardCacheKey, DataType::String); });

static const ListEntry collectsGifts(Director::WithPlatform, Director::Late::GiftRewards,
                                     [] { KasbrinRewardHelper::CheckKasbrinReward().Start(); });

static const EntryStep showsGifts("KasbrinReward", {.First = EntryPhase::Owed + 20, .FromLevel = EntryPhase::Owed + 20},
                                  KasbrinRewardHelper::ShowKasbrin);
static const ListEntry asksForMessages(Lobby::GainedFocus, 10, [] { Vorteq::ControlCenter::GetControlCenterInfo().Start(); });

static const ListEntry givesVideoRewards(KasbrinRewardHelper::Commands, "reward_video",
                                         [](int amount) { Wallet::Gain("reward_video", amount, "kasbrin"); });
// An amount of 50 sets the highest clear to 49, one below the number that was sent.
static const ListEntry clearsLevels(KasbrinRewardHelper::Commands, "level",
                                    [](int amount) { Custom::PlayerInfo::SetHighestClear(amount - 1); });

static bool BookForAService(const Goods::Packages& packages, std::string_view where)
{
    const RewardInfos rewards = RewardInfo::FromPackages(packages);
    // All or nothing: every reward is checked before the first is given, so a package with one
    // item that cannot be given is refused whole instead of being half booked. An empty list
    // passes and returns true.
    if (!std::ranges::all_of(rewards, RewardManager::CanGive)) return false;
    for (const RewardInfo& reward : rewards) RewardManager::GiveRewardInternal(reward.type, reward.itemId, reward.count, where);
    return true;
}

// Set before the first scene, so that goods given from then on find their receiver in place.
static const AtStart receivesGoods(StartStage::BeforeFirstScene, [] { Goods::Receiver = BookForAService; });

// ---- the cache

KasbrinRewardCache KasbrinRewardCache::Load() { return Director::CommonRecorder().Get<KasbrinRewardCache>(KasbrinRewardCacheKey); }

void KasbrinRewardCache::SaveCache() const { Director::CommonRecorder().Set(KasbrinRewardCacheKey, *this); }

void KasbrinRewardCache::HandleRewardItem(const std::string& itemId, int itemCount)
{
    int& count = rewardInfoDictionary[itemId];
    // Gifts of the same item add up in one entry. The sum is made in 64 bits because two large
    // counts, say 2,000,000,000 each, would overflow an int. The upper limit stays one below
    // InfiniteCount, so that adding can never turn a plain count into the mark for an infinite
    // one.
    count = int(std::clamp<int64_t>(int64_t(count) + itemCount, 0, Q7NPlatform::Store::InfiniteCount - 1));
}

// ---- collecting

static void LogGifts(std::string_view eventName, const ItemInfos& gifts)
{
    for (const ItemInfo& gift : gifts)
        LogHelper::SendCustomLog(eventName, {gift.itemId, gift.itemCount, gift._id, gift.type, gift.itemName});
}

// HandOut runs even if the platform did not become ready and Collect was skipped, so gifts that
// GiftInbox still keeps from before are offered again.
Task<> KasbrinRewardHelper::CheckKasbrinReward()
{
    co_await Frame.Next(); // the features that carry out commands start in this one
    if (co_await Q7NPlatform::Talvor::TalvorHelper::WaitReady()) co_await Collect();
    // The loss of a level would take some of them again, before he has seen them.
    if (SwitchSceneManager::IsAwayFromLobby()) co_await Frame.Until([] { return !SwitchSceneManager::IsAwayFromLobby(); });

    // Loaded only after the waits above. From here to SaveCache nothing suspends, so a claim made
    // in the meantime cannot be overwritten by an older copy of the cache.
    KasbrinRewardCache cache = KasbrinRewardCache::Load();
    const ItemInfos given =
        GiftInbox::HandOut([&](const ItemInfo& gift) { return HandleGivenByKasbrin(cache, gift.itemId, gift.itemCount); });
    // With nothing handed out, the cached title and description stay those of the earlier gifts.
    if (given.empty()) co_return;
    cache.title = KasbrinHelper::GetTitle(given);
    cache.description = KasbrinHelper::GetDescription(given);
    // From here on Title() and Description() read the cache, whose words are made from the gifts
    // really handed out and not from everything that was loaded.
    message.reset();
    cache.SaveCache();
    DataSyncMediator::UpdateData(true);
    if (Lobby::Instance) Lobby::Instance->RedrawAfterProcessing().Start();
    LogGifts("kasbrin_end_give", given);
}

// Builds the text for a failure report: the exception's type name, then the step. Both steps of
// Collect report under the same place, and this tells them apart.
static auto KindAnd(std::string step)
{
    return [step = std::move(step)](const std::exception& failure) { return ShortName(typeid(failure)) + step; };
}

Task<> KasbrinRewardHelper::Collect()
{
    constexpr const char* place = "RewardManager.CheckKasbrinReward";
    const std::optional<ItemInfos> loaded =
        co_await ReportFailure(place, GiftInbox::Load(), KindAnd(" on KasbrinHelper.LoadItems!!")).OrThrow();
    const ItemInfos items = loaded.value_or(ItemInfos());
    message = {KasbrinHelper::GetTitle(items), KasbrinHelper::GetDescription(items)};
    LogGifts("kasbrin_will_give", items);
    if (items.empty()) co_return;
    // Only a list that was loaded and is not empty gets acknowledged. The gifts are handed out
    // later from GiftInbox, not from this local list.
    co_await ReportFailure(place, GiftInbox::Acknowledge(items), KindAnd(" on KasbrinHelper.ReceiveMultipleItems!!"));
}

/// False when nothing takes it.
bool KasbrinRewardHelper::HandleGivenByKasbrin(KasbrinRewardCache& cache, const std::string& itemId, int amount)
{
    // True means that the gift is done with. One without an id or with an amount below 1 could
    // never be given, so it is logged and dropped instead of coming back at each start.
    if (amount < 1 || itemId.empty())
    {
        Q7NLogger::LogError("(RewardManager.HandleGivenByKasbrin) Reward {}'s amount is zero!", itemId);
        return true;
    }
    LogHelper::SendCustomLog("kasbrin_give_before", {itemId, amount});
    bool isGiven = false;
    try
    {
        // An exception leaves isGiven false, so the gift counts as not taken, and the remaining
        // gifts still get their turn.
        isGiven = GiveKasbrinReward(cache, itemId, amount);
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendAssertLog("RewardManager.HandleGivenByKasbrin",
                                 fmt::format("Error On Gain Kasbrin Msg: {}", ShortName(typeid(failure))));
    }
    LogHelper::SendCustomLog(isGiven ? "kasbrin_give_after" : "kasbrin_error", {itemId, amount});
    return isGiven;
}

// Tries a command with exactly this id first, then a shop item, whose packages are unpacked, then
// a single item that ItemKind or the inventory knows. Only the last two fill the cache, and the
// caller has to save it. False means that none of them knows the id.
bool KasbrinRewardHelper::GiveKasbrinReward(KasbrinRewardCache& cache, const std::string& itemId, int amount)
{
    if (Commands.Has(itemId)) return Commands.Call(itemId, amount);
    if (const ShopItem* shopItem = TryConvertToShopItem(itemId))
    {
        for (const ShopItem::Package& package : Goods::Times(shopItem->rewards, amount))
            if (package.IsInfinite()) Goods::Give({package}, "kasbrin"); // its count is a mark, which cannot be added up
            else cache.HandleRewardItem(package.itemId, package.count);
        StoreData::SetIsRich(true);
        return true;
    }
    if (ItemKind::Of(itemId).id.empty() && !MarrowbyInstance::Instance()->GetInventoryItemByID(itemId)) return false;
    cache.HandleRewardItem(itemId, amount);
    return true;
}

// The id is looked up as it stands first, and only if that fails without its ending: "jelly_pkg"
// is then sought as "jelly". The test for the ending also makes sure that the id has at least four
// characters, so the subtraction cannot wrap around. Null means that it is no shop item.
const ShopItem* KasbrinRewardHelper::TryConvertToShopItem(const std::string& itemId)
{
    constexpr std::string_view ending = "_pkg";
    const ShopItem* item = MarrowbyInstance::Instance()->GetShopItemByID(itemId);
    if (item || itemId.find(ending) == itemId.npos) return item;
    return MarrowbyInstance::Instance()->GetShopItemByID(itemId.substr(0, itemId.size() - ending.size()));
}

// ---- claiming

RewardInfos KasbrinRewardHelper::CachedRewardList()
{
    RewardInfos rewards;
    const KasbrinRewardCache cache = KasbrinRewardCache::Load();
    // An item that CanGive refuses is left out here but stays in the cache, because ClaimRewards
    // removes only what this list holds.
    for (const auto& [itemId, count] : cache.rewardInfoDictionary)
        if (const RewardInfo reward = RewardInfo::Create(itemId, count); RewardManager::CanGive(reward)) rewards.push_back(reward);
    return rewards;
}

// The message of this run's load comes first; without one, the words saved with the gifts are
// used.
std::string KasbrinRewardHelper::Title() { return message ? message->title : KasbrinRewardCache::Load().title; }
std::string KasbrinRewardHelper::Description() { return message ? message->description : KasbrinRewardCache::Load().description; }

void KasbrinRewardHelper::ClaimRewards()
{
    const RewardInfos rewards = CachedRewardList();
    if (rewards.empty()) return;
    // The callback holds the local list by reference, so Claim has to run it before this method
    // returns.
    RewardManager::Claim({rewards, "kasbrin", GainWhere::Kasbrin}, [&]
    {
        // The cache is read afresh and only the claimed ids are removed, so entries that could not
        // be given remain for later.
        KasbrinRewardCache cache = KasbrinRewardCache::Load();
        for (const RewardInfo& reward : rewards) cache.rewardInfoDictionary.Remove(reward.itemId);
        cache.SaveCache();
    });
}

Task<> KasbrinRewardHelper::ShowKasbrin()
{
    const RewardInfos rewards = CachedRewardList();
    if (rewards.empty()) co_return;
    // Leaving the popup calls ClaimRewards, so the flight to the bars below has to come after it.
    co_await PopupUtility::ShowAsync<PushGiftPopup>({rewards, Title(), Description()});
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Kasbrin);
}
