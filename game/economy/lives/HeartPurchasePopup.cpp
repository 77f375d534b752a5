/*
 * Offers ways to new lives: a refill for coins, a rewarded video, the lives sent by mates, and
 * bundles from the store. Changes of the heart controller and the end of the countdown run
 * UpdateUI, which decides what is offered. Coins and video both pass through GainHeart, which
 * books the lives, and then CloseWithGain, which closes, shows the gain and syncs the data. A
 * bundle is booked elsewhere: the store's status event reports it, and the popup closes by a path
 * of its own.
 */
#include "game/economy/lives/HeartPurchasePopup.h"

#include "engine/core/Clock.h"
#include "game/analytics/LogHelper.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/SimpleSound.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/lives/FreeLivePopup.h"
#include "game/economy/shop/bundle_views/BundleBannerHandler.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/teams/CustomBand.h"
#include "game/lobby/teams/HeartBox.h"
#include "game/Prelude.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/store/Wallet.h"

using Q7NPlatform::Store::Wallet;

REGISTER(HeartPurchasePopup)

static const ListEntry sellsLives(HeartStatusBarHandler::Wanted, 10, [] { PopupUtility::Show<HeartPurchasePopup>(); });

static const CountToday heartVideos("SHOW_HEART_REWARD_VIDEO_COUNT");

int HeartPurchasePopup::TodayShowVideoCount() { return heartVideos(); }

void HeartPurchasePopup::OnEnabled()
{
    // Tied to being enabled, while the listeners on hearts and countdown last from OnWillEnter to
    // OnWillLeave. Each has to be removed in the counterpart of the method that added it.
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string& id) { OnBuyShopItem(id); });
}

void HeartPurchasePopup::OnDisabled() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

void HeartPurchasePopup::OnWillEnter()
{
    HeartSystemHelper::Controller->AddListener(*this, [this] { UpdateUI(); });
    countdown->OnFinished.Add(*this, &HeartPurchasePopup::UpdateUI);
    priceText->SetText(std::to_string(CustomHeartController::RefillPrice));
    UpdateUI();
    bundleBanner->AppearBannerIfCan();
    if (CanShowRewardVideo()) RewardAdHelper::OnExposedRewardAd(GetName(), How::EVENT_EXPOSURE);
    // With full or endless hearts there is nothing to sell, so the popup closes at once, before
    // the ticking sound is started.
    if (HeartSystemHelper::IsInfinityTime() || HeartSystemHelper::IsFullHeart()) return Close();
    SimpleSound::Play("timer_heart");
}

void HeartPurchasePopup::OnWillLeave()
{
    // Undoes what OnWillEnter added; otherwise hearts and countdown would go on calling a popup
    // that has left.
    HeartSystemHelper::Controller->RemoveListener(*this);
    countdown->OnFinished.Remove(*this);
    LogHelper::RemoveChanceProcessIfExist(GetName());
    SimpleSound::Stop("timer_heart");
}

auto HeartPurchasePopup::Samples() const -> std::vector<Sample>
{
    // The first sample uses up all lives but one, the second all of them.
    return {Sample({}, [] { HeartSystemHelper::UseHeart(HeartSystemHelper::GetCurrentHeartCount() - 1); }),
            Sample({}, [] { HeartSystemHelper::UseHeart(HeartSystemHelper::GetCurrentHeartCount()); })};
}

// A video earns one life, so it is offered only while there is room for it.
bool HeartPurchasePopup::CanShowRewardVideo() { return RewardAdHelper::IsPossibleToShowVideo() && !HeartSystemHelper::IsFullHeart(); }

void HeartPurchasePopup::RefreshRewardAdButton()
{
    if (rewardAdButton) rewardAdButton->RefreshRewardButton();
}

void HeartPurchasePopup::UpdateUI()
{
    const int count = HeartSystemHelper::GetCurrentHeartCount();
    purchaseButton->SetInteractable(!HeartSystemHelper::IsFullHeart());
    const bool hasVideo = CanShowRewardVideo();
    // Before there are teams, the way to them leads to a lock.
    const bool hasMates = Custom::PlayerInfo::HighestClearedLevelIndex() >= CustomBand::UnlockLevel || !HeartBox::Lives().empty();
    videoButton->SetActive(hasVideo);
    matesButton->SetActive(hasMates);
    // The frame around the free ways is hidden when it would be empty. Lives in the box are enough
    // to show the way to the mates, even below the level where teams unlock.
    freeWays->SetActive(hasVideo || hasMates);
    heartCountText->SetText(std::to_string(count));
    heartCountText->GetNode().SetLocalPosition({count == 1 || count == 4 ? -4.f : 0.f, 0, 0});
}

// ---- ways to lives

void HeartPurchasePopup::OnClickBuy()
{
    Q7NLogger::Log("HeartPurchasePopup.OnClickBuy");
    // Fullness is tested before the price, so a player with all lives is neither charged nor sent
    // to the store.
    if (HeartSystemHelper::IsFullHeart()) MessageBoxAnim::Show("Heart is full!", 1000, 1);
    else if (Wallet::GetItemCount(ItemId::Coin) < CustomHeartController::RefillPrice) PopupUtility::Show<StorePopup>();
    else
    {
        Wallet::Use(ItemId::Coin, CustomHeartController::RefillPrice, "");
        LogHelper::SendUseCoinLog("HeartPurchasePopup", CustomHeartController::RefillPrice);
        // Worked out before GainHeart, which changes the current count, and used again for the
        // animation. The price does not depend on it: with a maximum of 5 and 3 lives left, the
        // full price buys 2.
        const int missing = HeartSystemHelper::GetMaxHeartCount() - HeartSystemHelper::GetCurrentHeartCount();
        GainHeart(missing, GainFrom::Buy, MarrowbyStatus::EARN);
        CloseWithGain(missing);
    }
}

void HeartPurchasePopup::OnClickVideo()
{
    Q7NLogger::Log("HeartPurchasePopup.OnClickVideo");
    // Captures nothing, so the life is booked and today's video counted whatever has become of the
    // popup by then.
    const auto onEarned = []
    {
        Q7NLogger::Log("HeartPurchasePopup.OnSuccessRewardAd");
        heartVideos += 1;
        LogHelper::SendUseCoinLog("HeartPurchasePopup_ad", 0);
        GainHeart(1, GainFrom::Earn_AD, MarrowbyStatus::EARN_AD);
    };
    // The other two callbacks run after this method has returned and use the popup, so they hold a
    // Ref to it.
    const Ref<HeartPurchasePopup> self(this);
    RewardAdHelper::ShowVideoAd("HeartPurchasePopup", onEarned, [self] { self->CloseWithGain(1); },
                                [self] { self->RefreshRewardAdButton(); });
}

void HeartPurchasePopup::OnClickFreeLives()
{
    Q7NLogger::Log("HeartPurchasePopup.OnClickFreeLives");
    PopupUtility::Show<FreeLivePopup>();
}

void HeartPurchasePopup::GainHeart(int count, GainFrom gainFrom, MarrowbyStatus status)
{
    Q7NLogger::Log("HeartPurchasePopup.GainHeartWithAnimation");
    HeartSystemHelper::GainHeart(count, gainFrom);
    LogHelper::SendGainLog(RewardInfo::HeartCount(count), status, "HeartPurchasePopup");
    // Notes the lives as still to be animated under GainWhere::Common, although they are booked
    // already.
    GainAnimateHelper::CacheNeedAnimateReward(RewardInfo::HeartCount(count), GainWhere::Common);
}

void HeartPurchasePopup::CloseWithGain(int count)
{
    Q7NLogger::Log("HeartPurchasePopup.GainHeartWithAnimation.Close");
    Close();
    // Runs on by itself after Close, so the gain is shown without the popup. The sync comes last,
    // when the lives are already booked.
    GainAnimateHelper::ShowWithoutGainOverlayPopup({RewardInfo::HeartCount(count)}).Start();
    DataSyncMediator::UpdateData(false);
}

void HeartPurchasePopup::OnBuyShopItem(const std::string& id)
{
    // The event brings the id of whichever shop item changed, and only the two heart bundles
    // concern this popup.
    if (id == "heartbundle1" || id == "heartbundle2") CloseOnBuyHeartBundle().Start();
}

Task<> HeartPurchasePopup::CloseOnBuyHeartBundle()
{
    Q7NLogger::Log("HeartPurchasePopup.CloseOnBuyHeartBundle");
    // The success popup is awaited first, so this one stays open beneath it. The gain is then
    // fetched under GainWhere::Store, unlike that of coins and video.
    co_await PopupUtility::ShowAsync<BuySuccessPopup>();
    Q7NLogger::Log("HeartPurchasePopup.CloseOnBuyHeartBundle.Close");
    Close();
    GainAnimateHelper::GainRewardsIfCan(GainWhere::Store).Start();
}
