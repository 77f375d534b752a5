#include "game/rewards/Stake.h"

#include "game/app/Director.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/rewards/RewardManager.h"

namespace GameSave
{

static constexpr std::string_view stakeKey = "GameSave_Stake";

static const Engine::ListEntry givesBack(Director::WithPlatform, Director::Late::RewardAnimations, Stake::GiveBack);

void Stake::GiveBack()
{
    RewardInfos open = Open();
    if (open.empty()) return;
    std::erase_if(open, [](const RewardInfo& spent) { return RewardManager::GiveReward(spent, false, "interrupted_level"); });
    PlayerPrefsHelper::Set(stakeKey, open);
}

RewardInfos Stake::Open() { return PlayerPrefsHelper::Get<RewardInfos>(stakeKey); }

void Stake::Add(const RewardInfo& spent)
{
    RewardInfos open = Open();
    open.push_back(spent);
    PlayerPrefsHelper::Set(stakeKey, open);
}

void Stake::Settle() { PlayerPrefsHelper::DeleteKey(stakeKey); }

}
