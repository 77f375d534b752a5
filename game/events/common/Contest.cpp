#include "game/events/common/Contest.h"

#include "engine/core/Clock.h"
#include "engine/store/Store.h"
#include "game/app/Director.h"
#include "game/events/common/SeasonRecord.h"
#include "game/lobby/teams/InputNamePopup.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"
#include "platform/band/TeamDBController.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "platform/leaderboard/VudazadazHelper.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using namespace Q7NPlatform::Merrik;
using Q7NPlatform::Core::PlayerPrefsUtil;

std::string Contest::Name() const { return Q7NPlatform::Vudazadaz::VudazadazHelper::ExFunctions()->MyName(); }

Ptr<Contest::Row> Contest::MyRow() const
{
    if (group)
        for (const Ref<Row>& row : group->itemDatas)
            if (row->IsMine()) return row;
    return nullptr;
}

Contest::State Contest::GetState() const
{
    if (!group || group->itemDatas.empty()) return State::NotJoined;
    return group->isOver ? State::Finished : State::Progressing;
}

TimeSpan Contest::RemainTime() const
{
    if (!season) return {};
    const DateTime end = GetState() == State::NotJoined ? season->lastTimeToJoin : season->endTime;
    return end - Q7NModule::TimeUtility::ServerTime::Instance().GetServerTime();
}

/// What this version does not know is said and left out.
static RewardInfos RewardsOf(const Reward& items)
{
    RewardInfos rewards;
    for (const auto& [id, count] : items)
        if (const RewardInfo reward = RewardInfo::Create(id, count); count > 0 && RewardManager::CanGive(reward)) rewards.push_back(reward);
        else Q7NLogger::LogError("a ranking's prize has {} of \"{}\"", count, id);
    return rewards;
}

RewardInfos Contest::RewardsFor(int rank) const
{
    const Reward* reward = season ? season->rewardInfo.Find(std::to_string(rank)) : nullptr;
    return reward ? RewardsOf(*reward) : RewardInfos();
}

// ---- the way through a season

Task<bool> Contest::InTime(Task<bool> request, double seconds)
{
    const Task<> patience = [](double seconds) -> Task<> { co_await Frame.Delay(seconds); }(seconds);
    co_return co_await First(request, patience) == 0 && co_await request;
}

Task<bool> Contest::Refresh()
{
    if (!SeasonRecord::MayRun(Key())) co_return false;
    const std::optional<Season> told = co_await MerrikHelper::GetTargetRanking(*this);
    const bool hasAnswer = co_await MerrikHelper::WaitReady();
    if (told) season = told;
    else if (season) season->isJoinable = false; // it has ended, or nobody knows
    if (hasAnswer)
    {
        const Ref<Group> fetched = co_await MerrikHelper::GetLeaderboardData(*this);
        if (fetched || !Mine()) group = fetched;
    }
    Changed();
    co_return hasAnswer&& told;
}

Task<bool> Contest::Join()
{
    const JoinResultType result = co_await MerrikHelper::Join(*this);
    if (result != JoinResultType::Success && result != JoinResultType::AlreadyJoined)
    {
        Q7NLogger::LogWarning("Contest.Join: {} gave {}", Key(), NameOf(result));
        co_return false;
    }
    co_await Refresh();
    co_return GetState() == State::Progressing;
}

Task<> Contest::CountLevel()
{
    const Ref<Group> heard = co_await MerrikHelper::Submit(*this);
    if (!heard) co_return;
    group = heard;
    HasScored = true;
    Changed();
}

// ---- from a screen

Task<> Contest::Open()
{
    constexpr double patience = 5;
    if (!Director::IsNetworkOK()) co_return PopupUtility::Show<NoConnectionPopup>();
    bool isThere = false;
    {
        const Q7NModule::Core::ScreenMultiLock lock({false, "", true});
        isThere = co_await InTime(Refresh(), patience);
    }
    if (isThere) co_await ShowState();
    else MessageBoxAnim::Show("CONTEST_UNREACHABLE", 3000, 1);
}

Task<bool> Contest::JoinFromScreen()
{
    constexpr double patience = 10;
    bool hasJoined = false;
    {
        const Q7NModule::Core::ScreenMultiLock lock({false, "", true});
        hasJoined = co_await InTime(Join(), patience);
    }
    if (!hasJoined) PopupUtility::Show<NoConnectionPopup>();
    co_return hasJoined;
}

Task<bool> Contest::AskForName()
{
    const auto& players = Q7NPlatform::Band::TeamDBController::Instance();
    if (!players.IsMyUserExist()) co_await PopupUtility::ShowAsync<InputNamePopup>();
    co_return players.IsMyUserExist();
}

// ---- its end

Contest::Settlement Contest::CurrentSettlement() const
{
    const auto stored = PlayerPrefsUtil::GetObject<Settlement>(SettlementKey());
    return stored && group && stored->group == group->groupId ? *stored : Settlement();
}

Task<std::optional<RewardInfos>> Contest::Claim()
{
    if (!group) co_return std::nullopt;
    Settlement settlement = CurrentSettlement();
    if (settlement.isBooked) co_return settlement.prize;
    const bool wasBegun = !settlement.group.empty();
    const int rank = MyRow() ? MyRow()->Rank : 0;
    if (!wasBegun)
    {
        settlement.group = group->groupId;
        PlayerPrefsUtil::SetObject(SettlementKey(), settlement);
        if (!co_await Store::Main().WhenSaved()) co_return std::nullopt;
    }

    const std::optional<ReceiveRewardResult> claimed = co_await MerrikHelper::ReceiveReward(*this);
    if (!claimed) co_return std::nullopt;
    using enum ReceiveRewardResultType;
    const bool isOwed = claimed->result == Success || (claimed->result == FailAlreadyClaimed && wasBegun);
    if (!isOwed && !claimed->IsAllowRemoveCacheBeforeClaim()) co_return std::nullopt;
    if (!claimed->rewardInfo.empty() && isOwed) settlement.prize = RewardsOf(claimed->rewardInfo);
    else if (isOwed && claimed->result == FailAlreadyClaimed)
        settlement.prize = RewardsFor(rank); // a lost answer; a success names what it gives

    const auto markBooked = [&]
    {
        settlement.isBooked = true;
        PlayerPrefsUtil::SetObject(SettlementKey(), settlement);
    };
    if (settlement.prize.empty()) markBooked();
    else if (!RewardManager::Claim({settlement.prize, Where()}, markBooked)) co_return std::nullopt;
    co_return settlement.prize;
}

Task<std::optional<RewardInfos>> Contest::Settle()
{
    HasScored = false;
    const Ref<Group> standings = group;
    const bool hasSeenTheEnd = IsSettled();
    const std::optional<RewardInfos> prize = co_await Claim();
    if (!prize)
    {
        MessageBoxAnim::Show("CONTEST_UNREACHABLE", 1000, 1);
        co_return std::nullopt;
    }
    const Task<> end = hasSeenTheEnd ? Task<>::Done() : ShowEnd(standings, *prize); // he looks at it while it is confirmed
    const bool isConfirmed = co_await Confirm();
    co_await end;
    co_return isConfirmed ? prize : std::nullopt;
}

Task<bool> Contest::Confirm()
{
    if (!IsSettled() || !co_await Store::Main().WhenSaved()) co_return false;
    if (!co_await MerrikHelper::Confirm(*this)) co_return false;
    Store::Main().DeleteKey(SettlementKey());
    MerrikHelper::RemoveCache(*this);
    group = nullptr;
    co_await Refresh();
    co_return true;
}

}
