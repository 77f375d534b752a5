/*
 * Shows how many reward videos were watched today and pays coins for each. OnWillEnter fills the
 * popup from the stored count; GiveReward claims the coins, raises that count and starts the
 * animation. When the animation is over, the popup closes at the daily limit or else refreshes
 * itself through OnWillEnter.
 */
#include "game/economy/ads/DailyCoinPopup.h"

#include "engine/core/Clock.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/badges/BadgeMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/SimpleSound.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/NoConnectionPopup.h"
#include "game/ui/time/TextTimer.h"
#include "ui_framework/input_locks/ScreenLock.h"

#include <boost/algorithm/string/replace.hpp>

REGISTER(DailyCoinPopup)

static const CountToday watched("REWARD_VIDEO_POPUP_TODAY_WATCH_COUNT_KEY");

// The count and its day travel together, because a count says nothing without the day it belongs
// to.
static const DataSyncTarget syncsTheVideos([](SyncDataContainer& container)
{
    container.AddSyncData(watched.Count.Key, DataType::Int);
    container.AddSyncData(watched.Day.Key, DataType::String);
});

static constexpr std::string_view watchAdKey = "Watch Ad <sprite=3>\n<size=24>(3/3)</size>";

int DailyCoinPopup::GetTodayWatchCount() { return watched(); }

void DailyCoinPopup::OnWillEnter()
{
    timer->CountDown(PlayerPrefsHelper::UntilMidnight, [](TimeSpan left) { return left.ToString("hh\\:mm\\:ss"); });
    // Capped one below the limit: with a limit of 3, a stored 3 is shown as 2. The full gauge
    // therefore appears only after GiveReward, which does not cap.
    todayWatchCount = std::min(GetTodayWatchCount(), DailyLimit() - 1);
    BadgeMediator::UpdateBadge(false, BadgeMediator::BadgeType::DailyCoin);
    videoButton->SetInteractable(CanWatchVideo);
    gauge->UpdateGauge(todayWatchCount, DailyLimit(), true);
    UpdateButtonText();
    UpdateCheckMark();
}

void DailyCoinPopup::OnDidLeave() { LogHelper::RemoveChanceProcessIfExist(GetName()); }

auto DailyCoinPopup::Samples() const -> std::vector<Sample>
{
    return {Sample({}, [] { watched += 1; })};
}

void DailyCoinPopup::UpdateButtonText()
{
    std::string label = Localized(watchAdKey);
    // Translations must keep "3/3" word for word, as it is the place for the count: after one
    // video it reads "1/3". Without it the label stays as it is.
    boost::replace_all(label, "3/3", fmt::format("{0}/3", todayWatchCount));
    videoButtonText->SetText(label);
}

void DailyCoinPopup::UpdateCheckMark()
{
    // Each slot shows either its icon or its amount: after one of three videos, the icon at 0 and
    // the amounts at 1 and 2. Both lists need at least DailyLimit() entries, or at() throws.
    for (int i = 0; i < DailyLimit(); ++i)
    {
        rewardGainIcons.at(size_t(i))->SetActive(i < todayWatchCount);
        rewardCountTexts.at(size_t(i))->SetActive(i >= todayWatchCount);
    }
}

void DailyCoinPopup::OnClickVideo()
{
    if (Director::IsNetworkOK()) Close();
    else PopupUtility::Show<NoConnectionPopup>();
}

void DailyCoinPopup::OnClickQuit() { Close(); }

void DailyCoinPopup::GiveReward()
{
    const auto count = [] { watched += 1; };
    // Before the gauge has filled: a kill must not leave the count without its coins.
    const RewardClaim coins{
        .rewards = {CurrentReward}, .where = "DailyCoinPopup", .status = MarrowbyStatus::EARN_AD, .isUploadedAtOnce = true};
    // When the claim is refused, the popup keeps its old count and no animation starts.
    if (!RewardManager::Claim(coins, count)) return;
    todayWatchCount = GetTodayWatchCount();
    UpdateButtonText();
    UpdateGaugeAndShowRewardPopup().Start();
}

Task<> DailyCoinPopup::UpdateGaugeAndShowRewardPopup()
{
    {
        // The lock ends with this block, before the reward popup opens, so that the player can
        // answer it.
        const Q7NModule::Core::ScreenLock lock;
        // There may be no tween to wait for; then the check marks follow at once.
        if (const Ptr<Tween> filling = gauge->UpdateGauge(todayWatchCount, DailyLimit())) co_await filling->Ended();
        UpdateCheckMark();
        SimpleSound::Play("mission_complete");
        co_await Frame.Delay(0.5);
    }
    // Only shows the reward; GiveReward has already claimed it.
    co_await GainAnimateHelper::ShowWithoutGainOverlayPopup({CurrentReward});
    StoreSystem::onShopItemStatusChanged("");
    if (todayWatchCount >= DailyLimit()) co_return Close();
    SimpleSound::Play("popup"); // it is as if it opened again
    OnWillEnter();
}
