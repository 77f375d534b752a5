#include "game/events/hero_rush/HeroRush.h"

#include "engine/core/Clock.h"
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
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/AlarmPopup.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "platform/band/TeamDBController.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

static SavedValue<std::string> nameInGroup{"LAST_MY_NAME", OnPhone}, teamInGroup{"LAST_MY_TEAM_ID", OnPhone};

/// The group sees his new name or team without another win. That he has left his team, or is back in it, can wait for one, unless he is
/// looking at the group.
static void FollowNameAndTeam(const Q7NPlatform::Band::User& user, const Q7NPlatform::Band::Team& team)
{
    [[clang::no_destroy]] static std::optional<std::string> lastTeam;
    const bool hasOtherTeam = std::exchange(lastTeam, team.UId) != team.UId;
    const bool hasNewName = !user.Name.empty() && user.Name != nameInGroup(), hasNewTeam = !team.UId.empty() && team.UId != teamInGroup();
    if (hasNewName) nameInGroup = user.Name;
    if (hasNewTeam) teamInGroup = team.UId;
    const bool isSeen = hasOtherTeam && HeroRush::Instance()->CanPlay() &&
                        (PopupUtility::IsOpening<HeroRushMainPopup>() || PopupUtility::IsOpening<HeroRushResultPopup>());
    if (hasNewName || hasNewTeam || isSeen) HeroRush::Instance()->TellWhoHeIs().Start();
}

static const AtStart entersTheRush(StartStage::BeforeFirstScene, []
{
    Contest::Enter(HeroRush::Instance());
    HeroRush::Instance()->Changed.Add([] { HeroRushLog::Started(*HeroRush::Instance()); });
    Q7NPlatform::Band::TeamDBController::Instance().OnMyDataValueChanged.Add(FollowNameAndTeam);
});
static const ListEntry countsTheLevel(LevelRecords::Cleared, LevelRecords::Phase::Earns,
                                      [](const GameEndResult&) { HeroRush::Instance()->ClearLevel().Start(); });
static const ListEntry looksHowItStands(Lobby::AfterSetup, Lobby::Setup::Seasons, [] { HeroRush::Instance()->Refresh().Start(); });
static const EntryStep offersTheRush("HeroRush", {.FromLevel = EntryPhase::Events + 70},
                                     [] { return HeroRush::Instance()->OfferOnEntry(); });
static const EntryStep endsTheRush("HeroRushEnd", {.First = EntryPhase::Events + 30, .FromLevel = EntryPhase::Events + 80}, []() -> Task<>
{
    const Cancellation::Token entry = Lobby::WhileEntered();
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

/// The season is remembered: one request without an answer costs him no points.
bool HeroRush::CanPlay() const { return Director::IsNetworkOK() && IsUnlocked() && CurrentSeason(); }
bool HeroRush::CanJoin() const { return CanPlay() && IsJoinable() && !Mine(); }

int HeroRush::GetTier(const Season& ranking) const
{
    const int level = PlayerInfo::HighestClearedLevelIndex();
    const auto& limits = ranking.tierClassificationInfo;
    return 1 + int(std::ranges::find_if(limits, [level](int limit) { return level >= 1 && level <= limit; }) - limits.begin());
}

/// A race remembers what is won without a network; the rush does not.
Task<> HeroRush::ClearLevel()
{
    if (CanPlay()) co_await CountLevel();
}

// ---- the way from the lobby

constexpr double patience = 3; // seconds

/// It asks again until he joins, while there are levels to win points in. Offers come only when nothing else invites, so whoever has
/// declined has one entry without the rush.
Task<> HeroRush::OfferOnEntry()
{
    if (!CanJoin() || !NextToPlay::IsAnyLevelLeft() || std::exchange(hasJustDeclined, false) || !Invitations::TakeTurn()) co_return;
    co_await Offer();
    hasJustDeclined = !Mine();
}

/// Before the service has told the season, the result would not know of his prize.
Task<> HeroRush::FinishOnEntry()
{
    if (Mine() && co_await InTime(Refresh(), patience) && GetState() == State::Finished) co_await ShowResult();
}

/// The finger goes before anything opens, since the rules need one too.
static Task<> EndTheWayToTheIcon()
{
    UITutorial::SetTrigger("HeroRushIcon");
    co_await Frame.Until([end = Frame.RealTime + 1]
    { return Frame.RealTime > end || !PopupUtility::IsOpening<UITutorial::UITutorialPopup>(); });
}

/// Also after a refusal: then the standings say it. Only a service that says nothing must not hold the screen.
Task<> HeroRush::Open()
{
    if (Director::IsNetworkOK())
    {
        const Task<bool> look = Refresh();
        {
            const Q7NModule::Core::ScreenMultiLock lock({false, "", true});
            co_await InTime(look, 5);
            if (look.IsDone()) co_await EndTheWayToTheIcon();
        }
        if (!look.IsDone())
        {
            MessageBoxAnim::Show(NoAnswer, 3000, 1);
            co_return;
        }
    }
    co_await ShowState();
}

Task<> HeroRush::ShowState()
{
    if (!Director::IsNetworkOK()) PopupUtility::Show<NoConnectionPopup>();
    else if (!IsUnlocked()) PopupUtility::Show<HeroRushTutorialPopup>();
    else if (CanJoin()) co_await Offer();
    else if (GetState() == State::Finished) co_await ShowResultOrWhatFollows();
    else co_await PopupUtility::ShowAsync<HeroRushMainPopup>(ContestResult());
}

/// A group may be full, or the season over, though the phone has a connection.
void HeroRush::TellNotJoined() const
{
    if (Director::IsNetworkOK()) MessageBoxAnim::Show("HERO_RUSH_NOT_JOINED", 3000, 1);
    else Contest::TellNotJoined();
}

Task<> HeroRush::Offer()
{
    Note("OpenJoinPopup");
    if (!co_await PopupUtility::ShowAsync<HeroRushJoinPopup>()) co_return;
    if (KnowsTheRules())
    {
        co_await PopupUtility::ShowAsync<HeroRushMainPopup>(ContestResult());
        co_return;
    }
    Note("ShowTutorial");
    co_await HeroRushIcon::ShowTheWay();
}

// ---- its end

/// Who has seen it has his prize, which is not offered twice.
Task<> HeroRush::ShowResult()
{
    HasScored = false;
    if (HasSeenEnd()) co_await Settle();
    else co_await PopupUtility::ShowAsync<HeroRushResultPopup>({CurrentGroup(), GetMyReceivableReward()});
    co_await Frame.Until([] { return !Q7NModule::Core::ScreenLock::IsLock(); }, Lobby::WhileEntered()); // he takes his leave
}

/// A tap on a rush whose prize he has had takes leave of it, and goes on to what there is now.
Task<> HeroRush::ShowResultOrWhatFollows()
{
    const bool hadSeenEnd = HasSeenEnd();
    co_await ShowResult();
    if (!hadSeenEnd) co_return;
    if (GetState() == State::Finished) MessageBoxAnim::Show(NoAnswer, 3000, 1);
    else co_await ShowState();
}

/// When it fails nothing is said, and the result comes again.
Task<> HeroRush::Finish()
{
    const Q7NModule::Core::ScreenLock lock;
    if (co_await Claim()) co_await InTime(Confirm(), patience);
    else if (Refusal().empty()) Q7NLogger::LogWarning("HeroRushHelper.Finish() :: result is null!");
    if (Mine()) Refresh().Start(); // else the leave has looked already
}

/// He has seen how it ended, so the leave does not wait for his chest.
Task<> HeroRush::ShowEnd(ContestResult result)
{
    {
        const Q7NModule::Core::ScreenMultiLock lock({false, "", true});
        co_await InTime(Confirm(), patience);
    }
    if (!result.prize.empty()) co_await PopupUtility::ShowAsync<HeroRushGainItemPopup>(result);
}

Task<> HeroRush::ShowRefusal(std::string reason)
{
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
