/*
 * Keeps the magic cards that levels of the event cost: at most two, with one coming back each
 * hour. The counting itself is HeartController's; this code adds the event's limits, its badge and
 * the syncing of the saved values. A popup offers more cards for coins or for a video, and a
 * status bar shows how many there are. Both work on the one Instance() and listen to it while they
 * are on screen, so each has to take its listener away again.
 */
#include "game/events/daily_event/DailyEventLives.h"

#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/badges/BadgeMediator.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/events/daily_event/DailyEvent.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/time/TextTimer.h"
#include "platform/store/Wallet.h"

using Q7NPlatform::Store::Wallet;
using Lives = DailyEventLifeController;

REGISTER(DailyEventLifePurchasePopup)
REGISTER(DailyEventLifeStatusBar)

// ---- where they are kept

static const DataSyncTarget syncsTheCards([](SyncDataContainer& container)
{
    // The three belong together: the count is only right along with the date from which the next
    // card is reckoned.
    container.AddSyncData(Lives::CountKey, DataType::Int);
    container.AddSyncData(Lives::NextGainDateKey, DataType::String);
    container.AddSyncData(Lives::InfinityEndDateKey, DataType::String);
});

static const ListEntry startsTheCards(Director::WithPlatform, Director::Late::DailyEvent, [] { Lives::Instance().StartHeartTimer(); });

/// What an interrupted level has cost.
static const ListEntry givesCardsBack(RewardManager::CountHandlers, Lives::StakeId,
                                      [](int count, std::string_view) { Lives::Instance().GainHeart(count, Lives::GainFrom::Unknown); });

// A zero time stands for nothing to wait for, as when both cards are there.
static const ListEntry countsToTheNextCard(CountdownText::Ends, "DailyEventLife", [](const std::string&)
{ return Lives::Instance().IsFullHeart() ? TimeSpan() : Lives::Instance().GetRemainGainHeartTimeSpan(); });

Lives& Lives::Instance()
{
    // Made at the first call and not destroyed at exit, so code that runs late in the shutdown can
    // still reach it.
    [[clang::no_destroy]] static const Ref<Lives> lives = New<Lives>();
    return *lives;
}

Lives::DailyEventLifeController()
    : HeartController({.MaxHeartCount = 2, .GainHeartSeconds = 3600},
                      {.Count = CountKey, .NextGainDate = NextGainDateKey, .InfinityEndDate = InfinityEndDateKey})
{}

DateTime Lives::Now() { return PlayerPrefsHelper::Now(); }

DateTime Lives::GetNextGainHeartTime()
{
    const DateTime now = Now();
    // Guards against a saved date that no longer fits the clock. At 12:00 the result lies between
    // 10:00 and 13:00: the wait is at most one hour, and an old date reaches back just far enough
    // to refill both cards.
    return std::clamp(HeartController::GetNextGainHeartTime(), now.AddSeconds(-GetMaxHeartCount() * GetGainHeartSeconds()),
                      now.AddSeconds(GetGainHeartSeconds()));
}

// ---- changes

/// The first one that time brings back is news, while there is a show.
void Lives::GainHeart(int count, GainFrom gainFrom)
{
    // Asked before the count is raised, because it must see the old zero. When time brings the
    // second card, the same line takes the badge away.
    if (gainFrom == GainFrom::Earn_Time)
        BadgeMediator::UpdateBadge(GetCurrentHeartCount() == 0 && DailyEvent::Instance().CanOpen(), BadgeMediator::BadgeType::DailyEvent);
    HeartController::GainHeart(count, gainFrom);
}

void Lives::UseHeart(int count)
{
    Tick(false); // what time has brought since the last one would be lost when the countdown begins anew
    HeartController::UseHeart(count);
}

// A question with a side effect: when it says false, the purchase popup is already opening, so the
// caller only has to stop.
bool Lives::HasAnyOrOffers()
{
    Tick(false); // nobody pays for one that is due, as after a save from his other phone
    if (IsAnyHeart() || IsInfinityTime()) return true;
    PopupUtility::Show<DailyEventLifePurchasePopup>();
    return false;
}

// ---- more of them

static const CountToday videos("SHOW_DAILY_LIFE_REWARD_VIDEO_COUNT");
// The same name goes to the video ads, the logs and the clean-up when the popup leaves, so it has
// to match in all of them.
static constexpr std::string_view zone = "DailyEventLifePurchasePopup";

static void GainCards(int count, MarrowbyStatus status)
{
    Lives::Instance().GainHeart(count, Lives::GainFrom::Unknown);
    LogHelper::SendGainLog(RewardInfo(RewardInfoType::COUNT, Lives::StakeId, 1), status, zone);
}

auto DailyEventLifePurchasePopup::Samples() const -> std::vector<Sample>
{
    return {Sample({}, [] { Lives::Instance().UseHeart(2); }), Sample({}, [] { Lives::Instance().UseHeart(1); })};
}

void DailyEventLifePurchasePopup::OnWillEnter()
{
    // The callback holds a bare pointer to this popup, which is why OnWillLeave has to remove it.
    Lives::Instance().AddListener(*this, [this] { RefreshUI(); });
    const bool offersVideo = Guard([this] { return IsAvailableReward(); });
    videoButton->SetActive(offersVideo);
    guideText->SetActive(!offersVideo);
    price->SetText(std::to_string(LifePrice));
    if (offersVideo) RewardAdHelper::OnExposedRewardAd(std::string(zone), How::EVENT_EXPOSURE);
    RefreshUI();
}

void DailyEventLifePurchasePopup::OnWillLeave()
{
    Lives::Instance().RemoveListener(*this);
    LogHelper::RemoveChanceProcessIfExist(std::string(zone));
}

bool DailyEventLifePurchasePopup::IsAvailableReward() const
{
    // The video is for players with few coins and has a limit for each day. The network and the ad
    // are asked about last, after the game's own conditions.
    return !Lives::Instance().IsFullHeart() && Wallet::GetItemCount(ItemId::Coin) <= ShowVideoButtonUnderCoin &&
           videos() < MaxTodayShowCount && Director::IsNetworkOK() && RewardAdHelper::IsPossibleToShowVideo();
}

void DailyEventLifePurchasePopup::RefreshUI()
{
    const bool isFull = Lives::Instance().IsFullHeart();
    countText->SetText(std::to_string(Lives::Instance().GetCurrentHeartCount()));
    countdown->Refresh();
    buyButton->SetEnabled(!isFull, [this] { OnClickBuy(); });
    // Time may fill the cards while the popup is open. The video offer is then withdrawn, and this
    // method does not bring it back.
    if (!isFull) return;
    videoButton->SetActive(false); // there is no room for another card
    guideText->SetActive(true);
}

void DailyEventLifePurchasePopup::OnClickBuy()
{
    if (Lives::Instance().IsFullHeart())
    {
        MessageBoxAnim::Show("Life is full!", 1000, 1);
        return;
    }
    // Without enough coins nothing is taken; the store opens, and this popup is not closed.
    if (Wallet::GetItemCount(ItemId::Coin) < LifePrice) return PopupUtility::Show<StorePopup>();
    Wallet::Use(ItemId::Coin, LifePrice, "");
    LogHelper::SendUseCoinLog(zone, LifePrice);
    GainCards(Lives::Instance().GetMaxHeartCount(), MarrowbyStatus::EARN);
    // Comes after both changes, so that the coins spent and the cards gained are sent together.
    DataSyncMediator::UpdateData(false);
    Close();
}

void DailyEventLifePurchasePopup::OnClickRewardVideo()
{
    // The popup may be gone when the video ends, so closing it goes through a weak pointer. The
    // reward callback does not use the popup at all, and the card is credited either way.
    const Weak<DailyEventLifePurchasePopup> self(this);
    const auto onEarned = []
    {
        // Counted only when the reward is earned, so a video broken off does not use up the day's
        // limit.
        videos += 1;
        GainCards(1, MarrowbyStatus::EARN_AD);
    };
    RewardAdHelper::ShowVideoAd(std::string(zone), onEarned, [self]
    {
        if (self) self->Close();
    });
}

void DailyEventLifePurchasePopup::OnClickLifeStatusBar()
{
    MessageBubble::MessageBubbleHelper::ShowAsync(Localized("DailyEventPlayWithCard"), MessageBubble::BubbleLength::Short,
                                                  countText->GetNode())
        .Start();
}

// ---- on other screens

void DailyEventLifeStatusBar::OnEnabled()
{
    // Paired with OnDisabled: a hidden bar gets no calls, and the refresh below catches up on what
    // changed meanwhile.
    Lives::Instance().AddListener(*this, [this] { Refresh(); });
    Refresh();
}

void DailyEventLifeStatusBar::OnDisabled() { Lives::Instance().RemoveListener(*this); }

void DailyEventLifeStatusBar::Refresh()
{
    const int count = Lives::Instance().GetCurrentHeartCount();
    countText->SetText(std::to_string(count));
    // At zero the number makes way for the countdown and the plus sign, which hints that a tap
    // offers more.
    countText->GetNode().SetActive(count > 0);
    countdown->GetNode().SetActive(count == 0);
    plusIcon->SetActive(count == 0);
}

void DailyEventLifeStatusBar::OnClick()
{
    using namespace MessageBubble;
    // Without a card the purchase popup has been opened by this call, and the hint about playing
    // would be out of place.
    if (!Lives::Instance().HasAnyOrOffers()) return;
    const std::string says = Localized("Play levels with[newline]the magic card!");
    if (isInCorner)
        MessageBubbleHelper::ShowAsync(says, Location::Right, -100, TailLocation::Below, BubbleLength::Short, GetNode(), {0, 135, 0})
            .Start();
    else
        MessageBubbleHelper::ShowAsync(says, Location::Middle, -40, TailLocation::Above, BubbleLength::Short, GetNode(), {0, -135, 0})
            .Start();
}
