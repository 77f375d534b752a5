/*
 * Gives one magic glove after an update and explains it, in two stages joined by needsGloveGuide.
 * The update handler decides who qualifies and sets the flag; the entry step later runs
 * ShowUpdateGuideIfCan, which claims the gift, shows the popup and then plays the gain animation.
 */
#include "game/boosters/MagicGloveGuidePopup.h"

#include "game/app/AppUpdateAssistant.h"
#include "game/boosters/BoosterHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"

using namespace Custom;

REGISTER(MagicGloveGuidePopup)

static SavedValue<bool> needsGloveGuide{"NEED_SHOW_MAGIC_GLOVE_GUIDE", OnPhone};

static bool HasSeenGloveGuide() { return BasePopupHandler::HaveEverSeen("MagicGloveGuidePopup"); }

static const ListEntry announcesTheGlove(AppUpdateAssistant::UpdateHandlers, AppUpdateAssistant::Handler::Boosters,
                                         [](const AppUpdateAssistant::Version& prevVersion,
                                            const AppUpdateAssistant::Version& currentVersion)
{
    if (prevVersion == currentVersion || prevVersion >= AppUpdateAssistant::Version("23.0809.00") || HasSeenGloveGuide()) return;
    // The comparison includes the unlock level itself: were it 20, a player whose highest cleared
    // level is 20 would qualify, and one at 19 would not.
    if (PlayerInfo::HighestClearedLevelIndex() >= BoosterHelper::GetUnlockLevel(BoosterType::MAGICGLOVE)) needsGloveGuide = true;
});

static const ListEntry showsTheGlove(EntryStep::UpdateNotices, 10, BoosterHelper::ShowUpdateGuideIfCan);

Task<> BoosterHelper::ShowUpdateGuideIfCan()
{
    if (!needsGloveGuide() || HasSeenGloveGuide()) co_return;
    const RewardClaim gift{
        .rewards = {RewardInfo::MagicGlove(1)}, .where = "onupdate", .origin = GainWhere::UpdateGuide, .isUploadedAtOnce = true};
    // When the claim fails, the player sees neither popup nor animation, so nothing is announced
    // that he did not get.
    if (!RewardManager::Claim(gift, [] { needsGloveGuide = false; })) co_return;
    co_await PopupUtility::ShowAsync<MagicGloveGuidePopup>();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::UpdateGuide);
}
