/*
 * Keeps a saved list of what was spent on a level: Add appends to it, Settle drops it, and
 * GiveBack, also entered with the Director, books it back.
 */
#include "game/rewards/Stake.h"

#include "game/app/Director.h"
#include "game/data/SavedValue.h"
#include "game/rewards/RewardManager.h"

namespace GameSave
{

static SavedValue<RewardInfos> stake{"GameSave_Stake", OnPhone};

static const ListEntry givesBack(Director::WithPlatform, Director::Late::RewardAnimations, Stake::GiveBack);

void Stake::GiveBack()
{
    RewardInfos open = Open();
    if (open.empty()) return;
    // Drops what was booked; a refused reward stays saved for the next attempt.
    std::erase_if(open, [](const RewardInfo& spent) { return RewardManager::GiveReward(spent, false, "interrupted_level"); });
    stake = open;
}

RewardInfos Stake::Open() { return stake(); }

void Stake::Add(const RewardInfo& spent)
{
    RewardInfos open = Open();
    open.push_back(spent);
    stake = open;
}

void Stake::Settle() { stake.Forget(); }

}
