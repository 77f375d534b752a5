/*
 * Opens the community popup, from the button or unasked, pays for the first visit to each page and
 * marks the button until the popup has been seen. Both ways in lead through
 * ShowCommunityPopupAsync and differ there only in isForced, which goes into the log. The two
 * saved flags decide what the popup offers and whether a click is paid, and they are logged as
 * well, so the order of the steps after the popup closes matters.
 */
#include "game/lobby/community/CommunityHelper.h"

#include "game/analytics/LogHelper.h"
#include "game/badges/BadgeMediator.h"
#include "game/data/Define.h"
#include "game/lobby/community/CommunityPopup.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/PopupUtility.h"
#include "platform/lives/HeartSystemHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Community
{

// Only FromLevel has a place, 6000 + 10, so this step takes no part in the first entry or in a
// redraw.
static const EntryStep invitesOnce("Community", {.FromLevel = EntryPhase::Invitations + 10}, CommunityHelper::ShowPopupForceIfCan);

void CommunityHelper::UpdateAlert()
{
    BadgeMediator::UpdateBadgeBang(!BasePopupHandler::HaveEverSeen(CommunityPopup::DescribedName), BadgeMediator::BadgeType::Community);
}

bool CommunityHelper::NeedShowPopupForce()
{
    using Q7NModule::HeartSystem::HeartSystemHelper;
    const bool haveEverSeen = BasePopupHandler::HaveEverSeen(CommunityPopup::DescribedName);
    const bool isAnyHeart = HeartSystemHelper::IsAnyHeart(), isInfinityTime = HeartSystemHelper::IsInfinityTime();
    // One answer of true is enough, even when other features still have something to play.
    const bool dailyClearToday = std::ranges::any_of(NothingLeftToday.Answers(), std::identity());
    if (Define::IsTesting())
        Q7NLogger::Log("CommunityManager.NeedShowPopupForce >> haveEverSeen: {}, heart: {} | {}, dailyClearToday: {}", haveEverSeen,
                       isAnyHeart, isInfinityTime, dailyClearToday);
    return !haveEverSeen && !isAnyHeart && !isInfinityTime && dailyClearToday;
}

Task<> CommunityHelper::ShowPopupForceIfCan()
{
    if (NeedShowPopupForce()) co_await ShowCommunityPopupAsync(true);
}

static void RewardFirstVisit(SavedValue<bool>& given, std::string where)
{
    if (given()) return;
    const RewardInfos OpenRewards{RewardInfo::HeartInfinite(15)};
    // The flag is set in the callback given to Claim, not beside the call, so a visit counts as
    // paid only once that callback has run.
    RewardManager::Claim({OpenRewards, std::move(where), GainWhere::Community}, [&] { given = true; });
}

Task<> CommunityHelper::ShowCommunityPopupAsync(bool isForced)
{
    const LeaveParam leaveParam =
        co_await PopupUtility::ShowAsync<CommunityPopup>({!GivenRewardByClickFaceBook(), !GivenRewardByClickInstagram()});
    // Comes before the rewards, so that the flags tell what had been paid before this visit: a
    // first click on Facebook, from the button, logs 1, 1 and false, then the Instagram flag.
    Guard([&] { SendLogOnClosePopup(leaveParam, isForced); });
    if (leaveParam == LeaveParam::ClickFacebook) RewardFirstVisit(GivenRewardByClickFaceBook, "community_fb");
    if (leaveParam == LeaveParam::ClickInstagram) RewardFirstVisit(GivenRewardByClickInstagram, "community_insta");

    if (!GainAnimateHelper::NeedAnimate(GainWhere::Community)) co_return;
    const Q7NModule::Core::ScreenLock lock;
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Community);
}

void CommunityHelper::SendLogOnClosePopup(LeaveParam leaveParam, bool isForced)
{
    LogHelper::SendCustomLog("community", {int(leaveParam), isForced ? 0 : 1, GivenRewardByClickFaceBook(), GivenRewardByClickInstagram()});
}

}
