/*
 * Ties the team service to the rest of the game. List entries start the service, refresh the badge
 * when the status bar changes, and route rewards and update notices here. Lives enter the box
 * through ReceiveHeart, which respects its limit, or GiveHeartForce, which does not, and they
 * leave through TakeOutHeartFromBox. Each of these ends by recounting the badge, so the number on
 * the tab follows the stored box. needsApology is set by the update handler and used up by
 * ShowApologizeIfNeed, so the handler has to run first.
 */
#include "game/lobby/teams/BandMediator.h"

#include "foundation/utility/TimeTracker.h"
#include "game/app/AppUpdateAssistant.h"
#include "game/app/ConstantText.h"
#include "game/app/Director.h"
#include "game/badges/BadgeMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/profile/InputNamePopup.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/lobby/tabs/TabButtons.h"
#include "game/lobby/teams/CustomBand.h"
#include "game/lobby/teams/HeartApologizePopup.h"
#include "game/lobby/teams/TeamTimers.h"
#include "game/Prelude.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "platform/band/Q7NChatServerConnector.h"
#include "platform/band/TeamDBController.h"
#include "platform/lives/HeartSystemHelper.h"

using namespace Custom;
using Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NModule::Utility::ANRLoggingTimeTracker;
using Q7NPlatform::Band::Band, Q7NPlatform::Band::TeamDBController;

namespace
{

constexpr int coinsForALife = 5;

const ListEntry startsTeams(TabTeam::ServiceStart, 0, []
{
    static bool hasTimers = false;
    // The timers are set up at the first start only, while the band below is made anew at each
    // one. The flag is set before Initialize runs, so a second start goes past this block.
    if (!std::exchange(hasTimers, true))
    {
        const auto tracker = ANRLoggingTimeTracker::Get("TimerManager.Instance.Initialize");
        Q7NModule::TimeUtility::TimerManager::Instance().Initialize(New<TimerDatasource>());
    }
    {
        const auto tracker = ANRLoggingTimeTracker::Get("TeamDBController.Instance.Initialize(BandMediator.GetBand)");
        TeamDBController::Instance().Initialize(New<CustomBand>());
    }
    BandMediator::UpdateReceiveHeartAlert();
    TeamDBController::Instance().UpdateMyScoreAsync(PlayerInfo::HighestClearedLevelIndex()).Start();
});

// Lives that are a reward take this way. They carry FromTheGame as their sender and ignore the
// limit, so a reward of 10 on top of 4 lives makes 14.
const ListEntry keepsLivesInTheBox(RewardManager::CountHandlers, ItemId::HeartInBox,
                                   [](int count, std::string_view) { BandMediator::GiveHeartForce(HeartBox::FromTheGame, count); });
const ListEntry countsTheBox(HeartStatusBarHandler::Refreshed, 0, BandMediator::UpdateReceiveHeartAlert);

/// The number on the bar calls him, though none of these lives can be taken now.
const ListEntry saysThatTheyKeep(HeartStatusBarHandler::TappedUnneeded, 0, [](Node& bar)
{
    using namespace MessageBubble;
    if (HeartBox::Lives().empty()) return;
    MessageBubbleHelper::ShowAsync(Localized("FREE_LIVES_KEEP"), Location::Middle, -87, TailLocation::Above, BubbleLength::Short, &bar,
                                   {0, -125, 0})
        .Start();
});

const EntryStep showsTheTab("SceneTutorials", {.FromLevel = EntryPhase::Invitations + 70}, BandMediator::ShowTutorialIfCan);

/// Those who come from a version that lost the lives of their mates.
bool needsApology = false;
const ListEntry owesAnApology(AppUpdateAssistant::UpdateHandlers, AppUpdateAssistant::Handler::Band,
                              [](const AppUpdateAssistant::Version& before, const AppUpdateAssistant::Version&)
{
    const AppUpdateAssistant::Version mended("23.0825.00");
    // Players below UnlockLevel had no teams yet, so there is nothing to make up for. HaveEverSeen
    // keeps the gift to a single time.
    needsApology = before < mended && PlayerInfo::HighestClearedLevelIndex() >= CustomBand::UnlockLevel &&
                   !BasePopupHandler::HaveEverSeen("HeartApologizePopup");
});
const ListEntry apologizes(EntryStep::UpdateNotices, 20, BandMediator::ShowApologizeIfNeed);

const DataSyncTarget syncsTeams([](SyncDataContainer& container)
{
    // The wait between two requests goes with the player's synced data. The box is not added here,
    // because it stays on the phone.
    container.AddSyncData(TimerDatasource::GetTimerKey(int(TeamTimerType::TeamRequestHeartCooltime)), DataType::String);
    if (!ValueAt<std::string>(Band::UserNameKey).IsStored()) Band::SetMyUserName(""); // else another phone would keep its last player's
    container.AddSyncData(Band::UserNameKey, DataType::String);
});

}

bool BandMediator::HasTeam() { return TeamDBController::Instance().HasTeam(); }

std::string BandMediator::GetTeamTypeText(const Q7NPlatform::Band::Team& team)
{
    return Localized(team.IsClosed ? "Custom_TeamType_Close" : "Custom_TeamType_Open");
}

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
    // The flag below is set only after a name has come back, so whoever backs out of the popup
    // still has his one change left.
    const std::string name = co_await PopupUtility::ShowAsync<InputNamePopup>(InputNameParam{.showWarning = true});
    if (name.empty()) co_return false;
    HaveEverChangedName = true;
    co_return true;
}

Task<> BandMediator::ShowTutorialIfCan()
{
    const Weak<TabButtonTeam> tab = TabButtonTeam::TutorialIcon;
    // TakeTurn stands last, so it is asked only when the tutorial could really be shown: not seen
    // yet, teams unlocked, and the tab there to point at.
    if (ShownTutorial() || PlayerInfo::HighestClearedLevelIndex() < CustomBand::UnlockLevel || !tab || !Invitations::TakeTurn()) co_return;
    const UITutorial::Step step{.showCurtain = true,
                                .showOnMask = &tab->GetNode(),
                                .enableTouchOnMask = true,
                                .fingerPosition = tab->GetIconPosition(),
                                .message = Const::Text::GetLocalizedString(Const::ConstantTextKey::TeamTutorial),
                                .messagePosition = {0, -320},
                                .fontSize = 32,
                                .fingerRotation = 180,
                                .triggerKey = "TabButtonTeam"};
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({step});
    // Set after the popup has closed. If the game ends while it is open, the tutorial comes again.
    ShownTutorial = true;
}

Task<> BandMediator::ShowApologizeIfNeed()
{
    // The flag is cleared before anything is awaited, so a second run in the same session ends
    // here.
    if (!std::exchange(needsApology, false)) co_return;
    co_await PopupUtility::ShowAsync<HeartApologizePopup>();
    // The popup has claimed its rewards on opening; here they are shown as gained. The badge is
    // counted again afterwards, because lives still cached for the animation are left out of its
    // number.
    co_await GainAnimateHelper::GainRewardsIfCan(HeartApologizePopup::Gain);
    UpdateReceiveHeartAlert();
}

bool BandMediator::ReceiveHeart(const std::string& sender)
{
    // The false goes back through CustomBand::AfterReceiveHeart, which tells the service that this
    // life found no room.
    if (!HeartBox::AddHeart(sender)) return false;
    UpdateReceiveHeartAlert();
    return true;
}

void BandMediator::GiveHeartForce(const std::string& sender, int count)
{
    HeartBox::AddHeartForce(sender, count);
    UpdateReceiveHeartAlert();
}

void BandMediator::UpdateReceiveHeartAlert()
{
    // Lives whose animation is still to come do not count yet: 12 in the box with 10 of them
    // cached show 2. The size is made an int first, since an unsigned difference below zero would
    // wrap to a huge number instead of hiding the badge.
    const int count = int(HeartBox::Lives().size()) - GainAnimateHelper::GetTotalCachedItemCount(ItemId::HeartInBox);
    BadgeMediator::UpdateBadge(count > 0, BadgeMediator::BadgeType::ReceivedHeart, count);
}

bool BandMediator::TakeOutHeartFromBox(const ReceivedRewardInfo& info)
{
    const RewardInfo life = RewardInfo::HeartCount(1);
    // TakeOutHeart comes last because it is the one check that changes something. If the player's
    // lives are full or the reward cannot be given, the life is still in the box.
    if (HeartSystemHelper::IsFullHeart() || !RewardManager::CanGive(life) || !HeartBox::TakeOutHeart(info)) return false;
    // Counted after the removal: 9 left and 1 taken make the limit of 10, so a place has just
    // become free. From 14, which rewards can cause, 13 stay and there is still no room, so
    // nothing is asked for.
    const bool wasFull = HeartBox::Lives().size() + 1 == HeartBox::MaxHeartSaveCount;
    if (wasFull) Q7NPlatform::Band::Q7NChatServerConnector::CheckHeartMessageAsync().Start(); // for those that found no room
    UpdateReceiveHeartAlert();
    // By now the box is saved without this life, so it cannot be taken out a second time if the
    // claim is interrupted.
    return RewardManager::Claim({.rewards = {life}, .where = "teamscene_help", .isUploadedAtOnce = true});
}

void BandMediator::OnSendHeart()
{
    RewardManager::ClaimAndFly({.rewards = {RewardInfo::Coin(coinsForALife)}, .where = "TeamSendHeart", .isUploadedAtOnce = true}).Start();
}

// Goes past the limit like a reward does, so testers can also see a box with more than ten lives.
static const ListEntry givesALifeToTesters(CheatElements::Strip, 90, []
{ return CheatElements::StripButton{"A mate's life", [](const std::string&) { BandMediator::GiveHeartForce("Stupid Developer", 1); }}; });
