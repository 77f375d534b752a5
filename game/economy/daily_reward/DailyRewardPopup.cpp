/*
 * Runs the seven-day calendar: it paints the days, gives today's reward and plays its way out of a
 * present. The claim button, the close button and the escape key all lead to TryGetReward(), which
 * books the reward first and then starts ShowGainAnimation(), so the chest presents what is
 * already owned. OpenChest() waits for clickedClaim, set by a tap, the escape key or a watched
 * video, and the popup then closes or redraws. gainAnimating keeps a second claim from starting
 * meanwhile.
 */
#include "game/economy/daily_reward/DailyRewardPopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/TimerManager.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/EventLocks.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(DailyRewardItem)
REGISTER(DailyRewardChest)
REGISTER(DailyRewardPopup)

static constexpr auto rewardVideo = "DailyRewardPopup";

void DailyRewardItem::SetUp(int oneBasedDayCount)
{
    const int day = oneBasedDayCount, today = DailyRewardMediator::GetTodayDayCount();
    // The highlighted box is the next one to open. With today at 3 and not taken it is day 3; once
    // taken, the bool adds 1, and day 4 is lit and reads "Next". After day 7 the sum is 8, beyond
    // the calendar.
    const bool isCurrent = day == today + DailyRewardMediator::IsTodayReceived(), isReceived = DailyRewardMediator::HasReceived(day);
    normalBg->SetActive(!isCurrent);
    todayBg->SetActive(isCurrent);
    gainedRoot->SetActive(isReceived);
    boxRoot->SetActive(!isReceived);
    if (isReceived)
        gainedDrawerHolder->SetDrawers(DailyRewardMediator::GetReceivedRewardInfos(day), 1, RewardDrawer::DrawFlag::WithoutText);
    shineRotate->SetActive(day == today && !isReceived);

    std::string name;
    // Puts the day's number where the translated text has a 1, so each language keeps its own word
    // order: for day 4, "Day1" becomes "Day4".
    for (const char letter : Localized("Day1")) name += letter == '1' ? std::to_string(day) : std::string(1, letter);
    dayText->SetText(isCurrent && day != today ? Localized("Next") : name);
    dayText->SetStyle(isCurrent ? todayTextMaterial : normalTextMaterial);
}

// ---- the present

void DailyRewardChest::Initialize()
{
    // The chest is used again and again, and a finished run leaves the canvas faded out and the
    // buttons at full size. A claimDouble left over would also double the next rewards on screen.
    GetNode().SetActive(true);
    clickedClaim = claimDouble = false;
    canvasGroup->SetAlpha(1);
    curtain->SetColor({0, 0, 0, 0});
    buttonRoot->SetScale(0);
    topImage->SetSprite(DailyRewardMediator::IsSpecialDay() ? topImageSpecial : topImageNormal);
}

void DailyRewardChest::Draw()
{
    // Drawers beyond the rewards are hidden. Rewards beyond the drawers are not drawn, and
    // FlyAndFade() leaves them out too.
    for (size_t i = 0; i < rewardDrawers.size(); ++i)
    {
        rewardDrawers[i]->GetNode().SetActive(i < rewards.size());
        if (i < rewards.size()) rewardDrawers[i]->DrawReward(rewards[i]);
    }
}

Task<> DailyRewardChest::OpenChest(RewardInfos rewardInfos)
{
    rewards = std::move(rewardInfos);
    Initialize();
    FadeTo(*curtain, 0.8f, 0.3f);
    Draw();
    heartStatusBar->GetNode().SetActive(std::ranges::any_of(rewards, &RewardInfo::IsHeart));
    coinStatusBar->GetNode().SetActive(std::ranges::any_of(rewards, &RewardInfo::IsCoin));
    animator->SetEnabled(true);
    animator->SetTrigger(rewards.size() < 2 ? "1" : "2");
    co_await Frame.Delay(1.7, WhileInUse());

    animator->SetEnabled(false);
    RewardAdHelper::OnExposedRewardAd(rewardVideo, How::EVENT_EXPOSURE);
    ScaleTo(*buttonRoot, 1, 0.25f).SetEase(EaseKind::OutBack);
    // Drops taps and escape presses made during the opening, which set the flag too.
    clickedClaim = false;
    co_await Frame.Until([this] { return clickedClaim; }, WhileInUse());

    const ScreenMultiLock lock;
    if (claimDouble) co_await ShowDouble().OrThrow();
    co_await FlyAndFade();
}

Task<> DailyRewardChest::ShowDouble()
{
    for (const Weak<Particles>& particles : rewardDoubleParticles) particles->Play();
    SimpleSound::Play("sfx_reward_chest_get_item");
    co_await Frame.Delay(0.1, WhileInUse());
    // Changes only the shown copy, 3 becoming 6. The second portion was booked in
    // OnClickShowVideo(), from the counts before doubling.
    for (RewardInfo& reward : rewards) reward.count *= 2;
    Draw();
    co_await Frame.Delay(0.5, WhileInUse());
}

Task<> DailyRewardChest::FlyAndFade()
{
    const GainDestinations destinations{coinStatusBar.IfAlive(), heartStatusBar.IfAlive(), itemDestination.IfAlive()};
    std::vector<Task<>> flights;
    for (size_t i = 0; i < std::min(rewards.size(), rewardDrawers.size()); ++i)
        flights.push_back(GainAnimateHelper::FlyReward(rewards[i], rewardDrawers[i]->GetNode(), GainWhere::Common, destinations));
    co_await All(std::move(flights));
    WhileInUse().ThrowIfCancelled();
    co_await FadeTo(*canvasGroup, 0, 0.3f).Ended();
}

void DailyRewardChest::OnClickShowVideo()
{
    if (clickedClaim) return; // with another finger, in this frame
    // Captures a copy of the rewards, so the second portion is claimed even if the chest is gone
    // by then. claimDouble has to be set before clickedClaim, because OpenChest() reads it as soon
    // as its wait ends.
    const auto onEarned = [self = Weak<DailyRewardChest>(this), rewards = rewards]
    {
        const bool isPaid = RewardManager::Claim({rewards, "daily_reward", GainWhere::Common, MarrowbyStatus::EARN_AD});
        if (self) self->claimDouble = isPaid;
    };
    const auto onSuccess = [self = Weak<DailyRewardChest>(this)]
    {
        if (self) self->clickedClaim = true;
        else GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common); // closed meanwhile: nothing will fly
    };
    RewardAdHelper::ShowVideoAd(rewardVideo, onEarned, onSuccess);
}

void DailyRewardChest::PlayOpenSound() { SimpleSound::Play("Chest_Open"); }

// ---- the calendar

void DailyRewardPopup::OnWillEnter()
{
    dailyRewardChest->GetNode().SetActive(false);
    closeAfterGain = false;
    Redraw();
}

void DailyRewardPopup::Redraw()
{
    for (size_t i = 0; i < dailyRewardItems.size(); ++i) dailyRewardItems[i]->SetUp(int(i) + 1);
    const bool isReceived = DailyRewardMediator::IsTodayReceived(), isLast = isReceived && DailyRewardMediator::IsExpired();
    countdown->SetEnabled(isReceived && !isLast);
    if (!countdown->IsEnabled()) descriptionText->SetText(Localized(isLast ? "Thanks for playing game!" : "New reward unlocks every day!"));
    buttonText->SetText(Localized(DailyRewardMediator::CanGetReward() ? "Open" : "Close"));
    goClaimButton->SetActive(DailyRewardHelper::IsOpen());
    lockButton->SetActive(!DailyRewardHelper::IsOpen(), DailyRewardMediator::UnlockLevel);
}

// True means an animation is running or has just been started, so the callers stay open. False
// means there was nothing to give, and they may close.
bool DailyRewardPopup::TryGetReward()
{
    if (gainAnimating) return true;
    if (!DailyRewardMediator::CanGetReward()) return false;
    const RewardInfos rewards = Guard([] { return DailyRewardMediator::GiveTodayRewards(); });
    if (rewards.empty()) return false;
    ShowGainAnimation(rewards).Start();
    return true;
}

void DailyRewardPopup::OnClickClaim()
{
    if (!TryGetReward()) BasePopupHandler::OnClickClose();
}

void DailyRewardPopup::OnClickClose()
{
    // Without this return TryGetReward() would answer true and set closeAfterGain, so a close tap
    // during a claim would shut the popup afterwards.
    if (gainAnimating) return;
    closeAfterGain = TryGetReward();
    if (!closeAfterGain) BasePopupHandler::OnClickClose();
}

void DailyRewardPopup::HandleEscapeKey()
{
    if (!CanEscape()) return;
    // While the present is out, escape counts as a tap on its claim button.
    if (gainAnimating) return dailyRewardChest->OnClickClaim();
    closeAfterGain = TryGetReward();
    if (!closeAfterGain) BasePopupHandler::HandleEscapeKey();
}

Task<> DailyRewardPopup::ShowGainAnimation(RewardInfos rewardInfos)
{
    gainAnimating = true;
    HeartStatusBarHandler::RefreshAll();
    co_await dailyRewardChest->OpenChest(rewardInfos);
    // The flag and the pending gains are cleared ahead of the cancellation check, so a popup
    // closed during the animation leaves neither behind.
    gainAnimating = false;
    LogHelper::RemoveChanceProcessIfExist(rewardVideo);
    GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common);
    WhileInUse().ThrowIfCancelled();
    dailyRewardChest->GetNode().SetActive(false);
    if (closeAfterGain || DailyRewardMediator::IsExpired()) Close();
    else Redraw();
}

auto DailyRewardPopup::Samples() const -> std::vector<Sample>
{
    // The popup takes no parameter, so the samples write the saved state that it reads.
    const auto onDayFour = []
    {
        Custom::PlayerInfo::UpdateFirstTryObject(DailyRewardMediator::UnlockLevel, true);
        ValueAt<int>(std::string(Q7NModule::DailyRewardSystem::DailyRewardSystem::DayKey)) = 3;
    };
    const auto taken = [onDayFour]
    {
        onDayFour();
        if (DailyRewardMediator::IsInitialized()) DailyRewardHelper::SetReceivedToday();
    };
    return {Sample(Nothing()), Sample(Nothing(), onDayFour), Sample(Nothing(), taken)};
}
