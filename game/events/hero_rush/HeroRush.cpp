#include "game/events/hero_rush/HeroRush.h"

#include "engine/core/Program.h"
#include "game/analytics/LogHelper.h"
#include "game/app/ConstantText.h"
#include "game/app/Director.h"
#include "game/events/hero_rush/HeroRushIcon.h"
#include "game/events/hero_rush/HeroRushLog.h"
#include "game/events/hero_rush/HeroRushPopups.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/LevelPage.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/AlarmPopup.h"
#include "game/ui/NoConnectionPopup.h"
#include "platform/band/TeamDBController.h"

namespace Custom
{

static SavedValue<std::string> nameInGroup{"LAST_MY_NAME", OnPhone}, teamInGroup{"LAST_MY_TEAM_ID", OnPhone};

/// The group sees his new name or team without another win. That he has left his team, or is back in it, can wait for one, unless he is
/// looking at the group.
static void FollowNameAndTeam(const Q7NPlatform::Band::User& user, const Q7NPlatform::Band::Team& team)
{
    [[clang::no_destroy]] static std::string lastTeam;
    const bool hasOtherTeam = std::exchange(lastTeam, team.UId) != team.UId;
    const bool hasNewName = !user.Name.empty() && user.Name != nameInGroup(), hasNewTeam = !team.UId.empty() && team.UId != teamInGroup();
    if (hasNewName) nameInGroup = user.Name;
    if (hasNewTeam) teamInGroup = team.UId;
    const bool isSeen = hasOtherTeam && PopupUtility::IsOpening<HeroRushMainPopup>();
    if (hasNewName || hasNewTeam || isSeen) HeroRush::Instance()->TellWhoHeIs().Start();
}

static const AtStart entersTheRush(StartStage::BeforeFirstScene, []
{
    Contest::Enter(HeroRush::Instance());
    HeroRush::Instance()->Changed.Add([] { HeroRushLog::Started(*HeroRush::Instance()); });
    Q7NPlatform::Band::TeamDBController::Instance().OnMyDataValueChanged.Add(FollowNameAndTeam);
});
static const ListEntry countsTheLevel(LevelRecords::Cleared, 100, [](const GameEndResult&) { HeroRush::Instance()->Score(); });
static const ListEntry looksHowItStands(LevelPage::AfterSetup, LevelPage::Setup::HeroRush,
                                        [](LevelPage&) { HeroRush::Instance()->Refresh().Start(); });
static const EntryStep offersTheRush("HeroRush", {.FromLevel = 150}, [] { return HeroRush::Instance()->OfferOnEntry(); });
static const EntryStep endsTheRush("HeroRushEnd", {.First = 100, .FromLevel = 160}, []() -> Task<>
{
    const Cancellation::Token entry = LevelPage::WhileEntered();
    co_await HeroRush::Instance()->FinishOnEntry().OrThrow();
    entry.ThrowIfCancelled();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Common); // also what came from elsewhere
});

const Ref<HeroRush>& HeroRush::Instance()
{
    [[clang::no_destroy]] static const auto rush = New<HeroRush>();
    return rush;
}

// ---- its rules

bool HeroRush::CanJoin() const { return Director::IsNetworkOK() && IsUnlocked() && IsJoinable() && !Mine(); }

int HeroRush::GetTier(const Season& ranking) const
{
    const int level = PlayerInfo::HighestClearedLevelIndex();
    const auto& limits = ranking.tierClassificationInfo;
    return 1 + int(std::ranges::find_if(limits, [level](int limit) { return level >= 1 && level <= limit; }) - limits.begin());
}

/// A race remembers what is won without a network; the rush does not.
void HeroRush::Score()
{
    if (Director::IsNetworkOK() && IsUnlocked()) CountLevel().Start();
}

// ---- the way from the lobby

constexpr double patience = 3; // seconds, for an entry

/// It asks again until he joins. Offers come only when nothing else invites, so whoever has declined has one entry without the rush.
Task<> HeroRush::OfferOnEntry()
{
    if (!IsUnlocked() || Mine() || std::exchange(hasJustDeclined, false)) co_return;
    const Cancellation::Token entry = LevelPage::WhileEntered();
    const bool isFresh = co_await InTime(Refresh(), patience);
    entry.ThrowIfCancelled();
    if (!isFresh || !CanJoin() || !Invitations::TakeTurn()) co_return;
    co_await Offer();
    hasJustDeclined = !Mine();
}

Task<> HeroRush::FinishOnEntry()
{
    if (Mine() && co_await InTime(Refresh(), patience) && GetState() == State::Finished) co_await Settle();
}

Task<> HeroRush::ShowState()
{
    if (!IsUnlocked()) PopupUtility::Show<HeroRushTutorialPopup>();
    else if (CanJoin()) co_await Offer();
    else if (GetState() == State::Finished) co_await Settle();
    else co_await PopupUtility::ShowAsync<HeroRushMainPopup>({CurrentGroup(), {}}); // which says when there is no group to show
}

Task<> HeroRush::Offer()
{
    Note("OpenJoinPopup");
    if (!co_await PopupUtility::ShowAsync<HeroRushJoinPopup>()) co_return;
    if (!KnowsTheRules())
    {
        Note("ShowTutorial");
        if (co_await HeroRushIcon::ShowTheWay()) co_return;
    }
    co_await PopupUtility::ShowAsync<HeroRushMainPopup>({CurrentGroup(), {}});
}

Task<> HeroRush::ShowEnd(ContestResult result)
{
    // Who has no points wins nothing.
    if (const int rank = result.Rank(); result.prize.empty() && rank >= 1 && rank <= 3 && RewardsFor(rank).empty())
        LogHelper::SendAssertLog("HeroRushResultPopup.ClaimRewards", fmt::format("My Rank is {}, but cannot get reward...", rank));
    co_await PopupUtility::ShowAsync<HeroRushResultPopup>(result);
    if (!result.prize.empty()) co_await PopupUtility::ShowAsync<HeroRushGainItemPopup>(result);
}

Task<> HeroRush::ShowRefusal(std::string reason)
{
    if (reason.empty()) Q7NLogger::LogWarning("HeroRushHelper.Finish() :: result is null!");
    if (!Director::IsNetworkOK())
    {
        co_await PopupUtility::ShowAsync<NoConnectionPopup>();
        co_return;
    }
    LogHelper::SendAssertLog("HeroRushResultPopup.ClaimRewards", "Error at Herorush reward Cliam. reason : " + reason);
    co_await PopupUtility::ShowAsync<AlarmPopup>(
        Alarm{Const::Text::GetLocalizedString(Const::ConstantTextKey::AlarmPopupDescText), "BrokenTrophy"});
}

void HeroRush::OnConfirmed() { HeroRushLog::Finished(*this); }

}
