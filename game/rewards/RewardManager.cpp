/*
 * Books rewards by sending each to whoever keeps its item: a timed one to TimeHandlers, a counted
 * one to CountHandlers or else the wallet. The public methods wrap this in their own logging and
 * upload, and most of the work meets in GiveRewardInternal, which asks CanGive first. Claim adds
 * an order on top: test all, write the mark, book, then enter the rewards as pending for their
 * flight. Lives enter their own handlers here.
 */
#include "game/rewards/RewardManager.h"

#include "game/analytics/LogHelper.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/Prelude.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Goods.h"
#include "platform/store/Wallet.h"

using Q7NModule::HeartSystem::GainFrom, Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NPlatform::Store::ShopItem, Q7NPlatform::Store::Wallet;

static const ListEntry keepsLives(RewardManager::CountHandlers, ItemId::Heart,
                                  [](int count, std::string_view) { HeartSystemHelper::GainHeart(count, GainFrom::Unknown); });

static const ListEntry keepsUnlimitedLives(RewardManager::TimeHandlers, ItemId::Heart, [](int minute)
{
    // Keeps the seconds within an int: the limit is 35791394 minutes, and 35791394 * 60 =
    // 2147483640 still fits.
    constexpr int most = std::numeric_limits<int>::max() / 60;
    HeartSystemHelper::AddInfinityTime(std::clamp(minute, -most, most) * 60, GainFrom::Unknown);
});

// The id counts as much as the type, so a time id that arrives with the type COUNT is still booked
// as time.
static bool IsTimed(RewardInfoType type, std::string_view itemId)
{
    return type == RewardInfoType::TIME || RewardInfo::IsTimeRewardId(itemId);
}

// An id that is no time id passes through unchanged, as when the type TIME comes with the plain
// item.
static std::string_view UnlimitedItemOf(std::string_view itemId)
{
    return RewardInfo::IsTimeRewardId(itemId) ? ItemKind::Of(itemId).unlimited : itemId;
}

bool RewardManager::CanGive(const RewardInfo& info)
{
    // Without a valid wallet nothing can be given, not even what a handler keeps. The count is not
    // looked at, which is why PrizesOf tests it itself.
    if (!Wallet::IsValid() || info.itemId.empty() || (info.IsHeart() && !HeartSystemHelper::IsInitialized())) return false;
    if (IsTimed(info.type, info.itemId)) return TimeHandlers.Has(UnlimitedItemOf(info.itemId));
    return ItemKind::Of(info.itemId).keeping == ItemKind::InWallet || CountHandlers.Has(info.itemId);
}

RewardInfos RewardManager::PrizesOf(const OrderedMap<std::string, int>& items)
{
    RewardInfos prizes;
    for (const auto& [id, count] : items)
        if (const RewardInfo prize = RewardInfo::Create(id, count); count > 0 && CanGive(prize)) prizes.push_back(prize);
        else Q7NLogger::LogError("a prize has {} of \"{}\", which cannot be given", count, id);
    return prizes;
}

bool RewardManager::Claim(const RewardClaim& claim, const std::function<void()>& markTaken)
{
    // All rewards are tested before anything is written, so one bad item refuses the whole claim.
    // An empty list passes, and its mark is still written.
    if (const auto refused = std::ranges::find_if_not(claim.rewards, CanGive); refused != claim.rewards.end())
    {
        Q7NLogger::LogError("RewardManager :: Claim :: {} of {} cannot be given", refused->itemId, claim.where);
        return false;
    }
    // The mark comes before the booking: if writing it fails, nothing has been given and the claim
    // can be repeated without giving twice. The comma makes the lambda yield true once markTaken
    // has returned.
    if (markTaken && !Guard([&] { return markTaken(), true; })) return false;
    GiveRewards(claim.rewards, claim.status, claim.where);
    if (claim.isUploadedAtOnce) DataSyncMediator::UpdateData(true);
    GainAnimateHelper::CacheNeedAnimateRewards(claim.rewards, claim.origin);
    return true;
}

// Takes the claim by value, since it reads the origin after the coroutine may have outlived the
// caller's object.
Task<bool> RewardManager::ClaimAndFly(RewardClaim claim, std::function<void()> markTaken)
{
    if (!Claim(claim, markTaken)) co_return false;
    co_await GainAnimateHelper::GainRewardsIfCan(claim.origin);
    co_return true;
}

bool RewardManager::GiveReward(const RewardInfo& info, bool isAd, std::string_view where)
{
    if (!Assertion::Check(!info.itemId.empty(), "RewardManager :: GiveReward :: info is null")) return false;
    if (!GiveRewardInternal(info.type, info.itemId, info.count, "")) return false;
    LogHelper::SendGainLog(info, isAd ? MarrowbyStatus::EARN_AD : MarrowbyStatus::EARN, where);
    DataSyncMediator::UpdateData(true);
    return true;
}

bool RewardManager::GiveRewards(const RewardInfos& infos, MarrowbyStatus status, std::string_view where)
{
    // Holds just what was booked, so the log does not tell of refused rewards. If one of three is
    // refused, two are booked and logged, and 2 against 3 answers false.
    RewardInfos given;
    for (const RewardInfo& info : infos)
        if (GiveRewardInternal(info.type, info.itemId, info.count, "")) given.push_back(info);
    if (!where.empty()) LogHelper::SendGainLog(given, status, where);
    DataSyncMediator::UpdateData(false);
    return given.size() == infos.size();
}

auto RewardManager::GivePackages(const Packages& packages) -> Packages
{
    Packages refused;
    for (const ShopItem::Package& package : packages)
    {
        const RewardInfo info = RewardInfo::Create(package.itemId, package.count);
        // An unlimited package whose id alone reads as a counted item would be booked as a number
        // of pieces, so it goes to Goods instead.
        const bool isGiven = package.IsInfinite() && info.type == RewardInfoType::COUNT
                                 ? Q7NPlatform::Store::Goods::Give({package}, "iap")
                                 : GiveRewardInternal(info.type, info.itemId, info.count, "iap");
        if (!isGiven) refused.push_back(package);
    }
    return refused;
}

auto RewardManager::GiveIapReward(const ShopItem& shopItem, std::string_view buyWhere) -> Packages
{
    // The log and the upload follow even when packages were refused; the answer is how the caller
    // learns of those.
    const Packages refused = GivePackages(shopItem.rewards);
    LogHelper::SendIapLog(buyWhere, shopItem);
    DataSyncMediator::UpdateData(true);
    return refused;
}

bool RewardManager::GiveRewardInternal(RewardInfoType type, std::string_view itemId, int count, std::string_view zone)
{
    // CanGive stands first so that a refused reward reaches neither the handlers nor the listeners
    // of Gained. The zone goes with counted items alone.
    const bool isGiven = CanGive({type, itemId, count}) &&
                         (IsTimed(type, itemId) ? GiveRewardTimeType(itemId, count) : GiveRewardToInventory(itemId, count, zone));
    if (!isGiven) Q7NLogger::LogWarning("RewardManager :: {} of {} could not be given", count, itemId);
    return isGiven;
}

bool RewardManager::GiveRewardToInventory(std::string_view itemId, int count, std::string_view zone)
{
    Gained.Run(itemId, count);
    // A handler takes precedence over the wallet, also for an item that the wallet could keep.
    return CountHandlers.Has(itemId) ? CountHandlers.Call(itemId, count, zone) : Wallet::Gain(itemId, count, zone);
}

bool RewardManager::GiveRewardTimeType(std::string_view itemId, int minute) { return TimeHandlers.Call(UnlimitedItemOf(itemId), minute); }
