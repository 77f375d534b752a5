/*
 * Lets the player open one of several chocolate eggs a day. A tap reaches AllocateRewardsEggs()
 * through the egg's event; it draws the rewards, fills the eggs, saves them as today's record and
 * starts ShowGainAnimation(), which claims the picked reward before an egg opens. On a later visit
 * Redraw() rebuilds the opened eggs from that record. Between these steps the eggs themselves
 * carry the state, read back through Reward() and IsReceive().
 */
#include "game/economy/daily_reward/NewDailyRewardPopup.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/EventLocks.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(DailyChocoEgg)
REGISTER(DailyChocoHammer)
REGISTER(NewDailyRewardPopup)

void DailyChocoEgg::SetUp(const RewardInfo& info, bool isPicked)
{
    rewardDrawer->DrawReward(info);
    isReceive = isPicked;
}

void DailyChocoEgg::SetTodayReceiveReward(const RewardInfo& rewardInfo, bool isPicked)
{
    SetUp(rewardInfo, isPicked);
    animator->SetTrigger(isPicked ? "playIdle" : "playIdle2");
}

void DailyChocoHammer::OnSound() { SimpleSound::Play("hammer_use"); }

// ---- the popup

void NewDailyRewardPopup::OnEnabled()
{
    for (const Weak<DailyChocoEgg>& egg : dailyChocoEggs) egg->allocateRewardsAction.Add(*this, &NewDailyRewardPopup::AllocateRewardsEggs);
}

void NewDailyRewardPopup::OnDisabled()
{
    // An egg may be destroyed before the popup is disabled, hence the check that OnEnabled() does
    // without.
    for (const Weak<DailyChocoEgg>& egg : dailyChocoEggs)
        if (egg) egg->allocateRewardsAction.Remove(*this);
}

void NewDailyRewardPopup::OnWillEnter()
{
    SetCanQuit(Param());
    Redraw();
}

void NewDailyRewardPopup::HandleEscapeKey()
{
    if (!gainAnimating) BasePopupHandler::HandleEscapeKey();
}

void NewDailyRewardPopup::SetCanQuit(bool value)
{
    quitButton->SetActive(value);
    SetHandleClickOutside(value);
}

void NewDailyRewardPopup::DisableEggs()
{
    for (const Weak<DailyChocoEgg>& egg : dailyChocoEggs) egg->SetDisableButton();
}

void NewDailyRewardPopup::Redraw()
{
    if (DailyRewardMediator::IsTodayReceived())
    {
        DisableEggs();
        statusDesc->SetText(Localized("Daily Reward Received")); // also of a pick on another phone, which has left no record here
        // Without a record the lists are empty and the loop ends at once, leaving the eggs
        // disabled but without a reward to show.
        const TodayRewardInfoWrapper record = DailyRewardMediator::LoadTodayReceiveRewardData().value_or(TodayRewardInfoWrapper());
        for (size_t i = 0; i < std::min({dailyChocoEggs.size(), record.rewards.size(), record.isReceive.size()}); ++i)
            dailyChocoEggs[i]->SetTodayReceiveReward(record.rewards[i], record.isReceive[i]);
    }
    else if (DailyRewardHelper::IsOpen()) statusDesc->SetText(Localized("Daily Reward Pick"));
    else
    {
        statusDesc->GetNode().SetActive(false);
        lockButton->SetActive(true, DailyRewardMediator::UnlockLevel); // one less would name a level that does not open it
        DisableEggs();
    }
}

void NewDailyRewardPopup::AllocateRewardsEggs(int index)
{
    if (gainAnimating) return;
    if (DailyRewardMediator::IsTodayReceived()) return Redraw(); // on another phone, as the cloud save has told meanwhile
    const RewardInfo picked = DailyRewardMediator::GetRandomReward();
    RewardInfos others = DailyRewardMediator::DailyRewardInfoList();
    // std::erase drops all equal entries, so no reward shows twice. at() throws if the list runs
    // out: with three eggs, two different rewards must be left besides the picked one. From A, B,
    // C, D with B picked, the first other egg draws from A, C, D and the second from the two that
    // remain.
    std::erase(others, picked);
    for (size_t i = 0; i < dailyChocoEggs.size(); ++i)
    {
        const bool isPicked = int(i) == index;
        const RewardInfo reward = isPicked ? picked : others.at(size_t(Random::Range(0, int(others.size()))));
        dailyChocoEggs[i]->SetUp(reward, isPicked);
        std::erase(others, reward);
    }
    // Reads the eggs just filled, so it must follow the loop. It also precedes the claim, so that
    // a day marked as received here has its record.
    SaveTodayRewards();
    ShowGainAnimation(picked, index).Start();
}

void NewDailyRewardPopup::SaveTodayRewards()
{
    TodayRewardInfoWrapper record;
    for (const Weak<DailyChocoEgg>& egg : dailyChocoEggs)
    {
        record.rewards.push_back(egg->Reward());
        record.isReceive.push_back(egg->IsReceive());
    }
    DailyRewardMediator::SaveTodayReceiveRewardData(record);
}

// The received mark goes into Claim() together with the reward. The way out opens only at the end,
// also for a popup whose parameter was false and which could not be quit before the pick.
Task<> NewDailyRewardPopup::ShowGainAnimation(RewardInfo rewardInfo, int index)
{
    // Before the egg opens: a kill must neither take what he has seen nor let him pick again.
    RewardManager::Claim({{rewardInfo}, "daily_reward", GainWhere::DailyReward}, DailyRewardMediator::SetReceivedToday);
    gainAnimating = true;
    statusDesc->GetNode().SetActive(false); // there is no more to pick
    co_await ReportFailure("NewDailyRewardPopup.OpenEgg", OpenEgg(index));
    gainAnimating = false;
    WhileInUse().ThrowIfCancelled();
    DisableEggs();
    SetCanQuit(true);
    claimButton->SetActive(true);
}

Task<> NewDailyRewardPopup::OpenEgg(int index)
{
    // Held through both delays, 1.4 and 1.2 s, so the screen stays locked until the other eggs
    // have opened too.
    const ScreenMultiLock lock;
    const Weak<DailyChocoEgg> picked = dailyChocoEggs.at(size_t(index));
    picked->OpenEgg();
    dailyChocoHammer->SetPosition(picked->GetNode().Position());
    dailyChocoHammer->SetActive(true);
    hero->SetTrigger("amazed");
    co_await Frame.Delay(1.4, WhileInUse());
    hero->SetTrigger("cheering");
    for (const Weak<DailyChocoEgg>& egg : dailyChocoEggs)
        if (!egg->IsReceive()) egg->OpenEgg();
    co_await Frame.Delay(1.2, WhileInUse());
    SimpleSound::Play("destroy_eggbasket");
}

auto NewDailyRewardPopup::Samples() const -> std::vector<Sample>
{
    const auto unlock = [] { Custom::PlayerInfo::UpdateFirstTryObject(DailyRewardMediator::UnlockLevel, true); };
    const auto pick = []
    {
        if (DailyRewardMediator::IsInitialized()) DailyRewardHelper::SetReceivedToday();
        // Both lists run in step with the eggs: the middle one, the hammer, is the pick.
        DailyRewardMediator::SaveTodayReceiveRewardData(
            {{RewardInfo::HeartInfinite(15), RewardInfo::Hammer(1), RewardInfo::InfiniteBomb(15)}, {false, true, false}});
    };
    return {Sample(true), Sample(false, unlock), Sample(true, pick)};
}
