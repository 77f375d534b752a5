/*
 * Takes a dated survey from its start to its payment. IsComplete and IsRewarded carry the state
 * between sessions: opening the link sets the first, a claim sets the second, and the first
 * without the second means that coins are owed. Both the entry step and the side bar icon settle
 * such a debt before they show the popup. Initialize clears the flags once for a new round, but
 * not while a debt is open.
 */
#include "game/lobby/survey/SurveyHelper.h"

#include "game/app/Director.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/TimerManager.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/OutsideLinks.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/survey/SurveyViews.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PopupUtility.h"

static const ListEntry beginsTheSeason(Director::WithPlatform, Director::Late::Survey, SurveyHelper::Initialize);
static const EntryStep asksForTheSurvey("SurveyPopup", {.First = EntryPhase::Invitations + 60, .FromLevel = EntryPhase::Invitations + 60},
                                        SurveyHelper::OnEnterLevelPage);
// The popup's base makes this key from the popup's name, so the flag is added to the synced data
// here.
static const DataSyncTarget syncsTheSurvey([](SyncDataContainer& container)
{ container.AddSyncData(BasePopupHandler::GetLifetimeShowCheckKey(SurveyPopup::DescribedName), DataType::Bool); });

TimeSpan SurveyHelper::GetRemainTime()
{
    const DateTime now = PlayerPrefsHelper::Now();
    const DatedRound* week = Week.On(now);
    return week ? week->until - now : TimeSpan();
}

bool SurveyHelper::CanShowSurvey()
{
    // A highest cleared index of 49 is refused, and 50 is let in. One who has opened the form or
    // has been paid is not asked again in this round.
    return Week.On(PlayerPrefsHelper::Now()) && Custom::PlayerInfo::HighestClearedLevelIndex() >= MinClearedLevel && !IsComplete() &&
           !IsRewarded();
}

void SurveyHelper::Initialize()
{
    const DatedRound* latest = Week.Latest(PlayerPrefsHelper::Now());
    // With 3 stored and round 4 the latest, the flags are cleared and 4 is stored; at the next
    // start 4 >= 4 ends it here.
    if (!latest || LastCheckedSeason() >= latest->number) return;
    // The round's number is not stored on this path, so a later run can still do the reset.
    if (IsComplete() && !IsRewarded()) return; // the lobby pays the last one first
    LastCheckedSeason = latest->number;
    ResetSurvey();
}

void SurveyHelper::ResetSurvey()
{
    IsComplete = false;
    IsRewarded = false;
    // Without this, OnEnterLevelPage would not ask anyone who saw the popup of an earlier round.
    BasePopupHandler::SetHaveEverSeen(SurveyPopup::DescribedName, false);
}

Task<> SurveyHelper::OnEnterLevelPage()
{
    // After a late payment the popup is left for another visit.
    if (co_await TryGivePrevReward()) co_return;
    // The turn is asked for last, so that none is taken when the popup would not be shown anyway.
    if (!BasePopupHandler::HaveEverSeen(SurveyPopup::DescribedName) && CanShowSurvey() && Invitations::TakeTurn())
        co_await ShowPopupInternal();
}

Task<bool> SurveyHelper::ShowSurveyPopup()
{
    if (co_await TryGivePrevReward() || !CanShowSurvey()) co_return false;
    co_await ShowPopupInternal();
    co_return true;
}

Task<bool> SurveyHelper::TryGivePrevReward()
{
    if (!IsComplete() || IsRewarded()) co_return false;
    // The claim goes before the message and the wait, so that leaving the lobby meanwhile does not
    // cost the player the coins.
    GiveReward();
    MessageBoxAnim::Show("Thanks for join Survey!", 1000, 1);
    co_await Frame.Delay(1, Lobby::WhileEntered());
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Survey);
    co_return true;
}

Task<> SurveyHelper::ShowPopupInternal()
{
    if (!co_await PopupUtility::ShowAsync<SurveyPopup>()) co_return;
    GiveReward();
    // The icon's own condition depends on IsRewarded, which the claim is to change.
    if (const Ptr<SurveyIcon> icon = SideBarController::GetIcon<SurveyIcon>()) icon->RedrawAsync().Start();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Survey);
}

void SurveyHelper::OnClickSurveyLink()
{
    // Set before the browser opens: if the game ends while the player is away, TryGivePrevReward
    // finds the debt later.
    IsComplete = true;
    OutsideLinks::Open(OutsideLinks::Instance()->SurveyUrl);
}

void SurveyHelper::GiveReward()
{
    if (!Assertion::Check(!IsRewarded(), "SurveyHelper.GiveReward :: Already given reward!!")) return;
    const RewardClaim thanks{
        .rewards = {RewardInfo::Coin(RewardCoins)}, .where = "survey", .origin = GainWhere::Survey, .isUploadedAtOnce = true};
    // The flag is set in the claim's callback, so until that runs the reward still counts as owed.
    RewardManager::Claim(thanks, [] { IsRewarded = true; });
}
