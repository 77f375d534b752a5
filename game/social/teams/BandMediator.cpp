/*
 * Ties the teams to the rest of the game: it starts the team service, keeps the lives that mates
 * send, moves them into the player's own and pays coins for sending one. Lives enter HeartBox by
 * ReceiveHeart or GiveHeartForce, both of which bring the badge up to date, and leave it by
 * TakeOutHeartFromBox.
 */
#include "game/social/teams/BandMediator.h"

#include "game/app/Director.h"
#include "game/badges/BadgeMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "game/social/teams/CustomBand.h"
#include "game/social/teams/InputNamePopup.h"
#include "game/social/teams/TeamTimers.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"
#include "game/ui/PopupUtility.h"
#include "platform/band/TeamDBController.h"
#include "platform/lives/HeartSystemHelper.h"

using namespace Custom;
using Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NPlatform::Band::TeamDBController;

namespace
{

constexpr int coinsForALife = 5;

const ListEntry startsTeams(TabTeam::ServiceStart, 0, []
{
    static bool hasTimers = false;
    // std::exchange hands back the old value, so the timers get their datasource on the first run
    // only. The steps below are done again on each run.
    if (!std::exchange(hasTimers, true)) Q7NModule::TimeUtility::TimerManager::Instance().Initialize(New<TimerDatasource>());
    TeamDBController::Instance().Initialize(New<CustomBand>());
    BandMediator::UpdateReceiveHeartAlert();
    TeamDBController::Instance().UpdateMyScoreAsync(PlayerInfo::HighestClearedLevelIndex()).Start();
});

const ListEntry keepsLivesInTheBox(RewardManager::CountHandlers, ItemId::HeartInBox,
                                   [](int count, std::string_view) { BandMediator::GiveHeartForce("Developer", count); });

const DataSyncTarget syncsTeams([](SyncDataContainer& container)
{ container.AddSyncData(TimerDatasource::GetTimerKey(int(TeamTimerType::TeamRequestHeartCooltime)), DataType::String); });

}

bool BandMediator::HasTeam() { return TeamDBController::Instance().HasTeam(); }

std::string BandMediator::GetTeamTypeText(const Q7NPlatform::Band::Team& team)
{
    return Localized(team.IsClosed ? "Custom_TeamType_Close" : "Custom_TeamType_Open");
}

// Answers true only when a name came back from the popup. The mark that allows one change is set
// after that, so leaving the popup with an empty name does not use the change up.
Task<bool> BandMediator::TryChangeName()
{
    if (!Director::IsNetworkOK())
    {
        co_await PopupUtility::ShowAsync<NoConnectionPopup>();
        co_return false;
    }
    if (HaveEverChangedName())
    {
        MessageBoxAnim::Show("TEAM_NAME_ONLY_ONCE", 1500, 1);
        co_return false;
    }
    const std::string name = co_await PopupUtility::ShowAsync<InputNamePopup>(InputNameParam{.showWarning = true});
    if (name.empty()) co_return false;
    HaveEverChangedName = true;
    co_return true;
}

void BandMediator::ReceiveHeart(const std::string& sender)
{
    HeartBox::AddHeart(sender);
    UpdateReceiveHeartAlert();
}

void BandMediator::GiveHeartForce(const std::string& sender, int count)
{
    HeartBox::AddHeartForce(sender, count);
    UpdateReceiveHeartAlert();
}

void BandMediator::UpdateReceiveHeartAlert()
{
    // Lives that GainAnimateHelper still holds are not counted yet: with 5 in the box and 2 held
    // there, the badge shows 3. At zero or below it is off.
    const int count = int(HeartBox::Lives().size()) - GainAnimateHelper::GetTotalCachedItemCount(ItemId::HeartInBox);
    BadgeMediator::UpdateBadge(count > 0, BadgeMediator::BadgeType::ReceivedHeart, count);
}

bool BandMediator::TakeOutHeartFromBox(const ReceivedRewardInfo& info)
{
    // Fullness is asked first and ends the test, so a full player loses nothing from the box. The
    // life is given only after the box has let go of its entry.
    if (HeartSystemHelper::IsFullHeart() || !HeartBox::TakeOutHeart(info)) return false;
    return RewardManager::GiveReward(RewardInfo::HeartCount(1), false, "teamscene_help");
}

void BandMediator::OnSendHeart() { RewardManager::ClaimAndFly({{RewardInfo::Coin(coinsForALife)}, "TeamSendHeart"}).Start(); }

static const ListEntry givesALifeToTesters(CheatElements::Strip, 90, []
{ return CheatElements::StripButton{"A mate's life", [](const std::string&) { BandMediator::GiveHeartForce("Stupid Developer", 1); }}; });
