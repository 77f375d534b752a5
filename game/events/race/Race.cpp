#include "game/events/race/Race.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/data/Define.h"
#include "game/data/QualitySettingHandler.h"
#include "game/events/race/RaceLog.h"
#include "game/events/race/RacePopups.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"

namespace Custom
{

static const AtStart entersTheRace(StartStage::BeforeFirstScene, []
{
    Contest::Enter(Race::Instance());
    Race::Instance()->Changed.Add([]
    {
        Race& race = *Race::Instance();
        if (race.SeenScores.empty() && race.GetState() == Contest::State::Progressing) race.RememberScores(); // the first since the start
    });
    Director::OnNetworkStatusChanged.Add([](bool isReachable)
    {
        if (!isReachable || Optimization::QualitySettingHandler::IsLowSpecAndroidDevice()) return;
        Race::Instance()->TellWhoHeIs().Start(); // with the levels that have waited
        Race::Instance()->Refresh().Start(); // and the balloon is back
    });
});
static const ListEntry raisesTheBalloon(LevelRecords::Cleared, LevelRecords::Phase::Earns, [](const GameEndResult&)
{
    if (Race::Instance()->IsUnlocked()) Race::Instance()->CountLevel().Start();
});
static const EntryStep showsTheRace("BalloonRace", {.First = EntryPhase::Events + 40, .FromLevel = EntryPhase::Events + 40}, []() -> Task<>
{
    co_await Race::Instance()->ShowOnEntry().OrThrow();
    co_await Frame.Next(); // he may have asked to see the end once more, which opens only now
    co_await PopupUtility::WaitForPopupsToCloseAsync();
});

const Ref<Race>& Race::Instance()
{
    [[clang::no_destroy]] static const auto race = New<Race>();
    return race;
}

// ---- its rules

bool Race::IsLevelLeft() const { return PlayerInfo::HighestClearedLevelIndex() <= LevelEpisodeData::MaxLevel() - goal; }
bool Race::CanJoin() const { return !Optimization::QualitySettingHandler::IsLowSpecAndroidDevice() && IsLevelLeft(); }

/// He may have gone back to fewer levels since the invitation opened, or the goal may have risen. It is not for want of a connection, so
/// he is told what it is.
bool Race::MayJoin() const
{
    if (!CanJoin())
    {
        LogHelper::SendAssertLog("MerrikRaceHelper.JoinAsync", "CanJoin is false");
        MessageBoxAnim::Show("RACE_TOO_FEW_LEVELS", 2500, 1);
    }
    else if (!IsUnlocked()) MessageBoxAnim::ShowText(Localized("Clear level {0} to join Race!", UnlockLevel), 1000, 1);
    return CanJoin() && IsUnlocked();
}

/// Who has joined none yet is led only to where he can join.
bool Race::IsInSight() const
{
    using namespace Q7NPlatform::Merrik;
    if (!Director::IsNetworkOK()) return false;
    return CurrentGroup() || (IsUnlocked() && CanJoin() && IsJoinable() && MerrikHelper::CurrentState() == MerrikState::Ready);
}

/// Without a network only for whoever can still join, or will once he has come to its level.
bool Race::HasTile() const
{
    const bool hasJoined = GetState() != State::NotJoined, isKnown = IsJoinable() || (hasJoined && Director::IsNetworkOK());
    return isKnown && CanJoin() && (hasJoined || IsInSight() || !IsUnlocked());
}

TimeSpan Race::RemainTime() const { return TimeUntil(GetState() == State::NotJoined ? &Season::lastTimeToJoin : &Season::endTime); }

int Race::GetTier(const Season& ranking) const
{
    const int level = PlayerInfo::HighestClearedLevelIndex();
    const auto& limits = ranking.tierClassificationInfo;
    return 1 + int(std::ranges::find_if(limits, [level](int limit) { return level < limit; }) - limits.begin());
}

bool Race::IsTarget(const Season& ranking) const
{
    return ranking.rankingType == "race" && ranking.rankingId == fmt::format("{}-{}", Key(), ranking.seasonNumber);
}

/// A document without a goal leaves the one in force.
void Race::OnToldSeason(const Season& told)
{
    const Json& aim = Member(told.metaData, "goal");
    if (aim.is_int64() && std::in_range<int>(aim.get_int64())) goal = int(aim.get_int64());
}

int Race::LeastScoreForPrize() const
{
    const Json& byTier = Member(CurrentSeason()->metaData, "minimumLevelToClaimReward");
    const Json& least = Member(byTier, std::to_string(GetTier(*CurrentSeason()))); // a number, or the text of one
    int levels = 0;
    return FromText(levels, least.is_string() ? std::string(least.get_string()) : WriteJson(least)) ? levels : goal;
}

// ---- the way from the lobby

/// Each season is offered once, though not in the first lobby after the start; whoever is in a race by then has had his offer. Near the
/// last level the icon alone leads to a race that is still on, and to its prize.
Task<> Race::ShowOnEntry()
{
    constexpr double patience = 3;
    const Cancellation::Token entry = Lobby::WhileEntered();
    if (!IsUnlocked() || !CanJoin() || !co_await InTime(Refresh(), patience)) co_return;
    entry.ThrowIfCancelled();
    const State state = GetState();
    Note(fmt::format("ShowPopupOnEnterLevelPageIfCan :: Start ({})", NameOf(state)));
    if (state == State::Progressing) co_await Welcome();

    const int season = CurrentSeason()->seasonNumber;
    const bool wasOffered = LastOfferedSeason() == season;
    if (wasOffered && state == State::Finished) co_await Finish();
    if (wasOffered || Lobby::EnterCount < 2) co_return;
    const bool mayBeOffered = CanJoin() && !CurrentGroup();
    if (mayBeOffered && !Invitations::TakeTurn()) co_return;
    LastOfferedSeason = season;
    if (mayBeOffered) co_await Offer();
}

void Race::RememberScores()
{
    for (const Ref<Row>& racer : CurrentGroup()->itemDatas) SeenScores[racer->UserId] = racer->Score;
}

Task<> Race::ShowState()
{
    Note("OnClickOpenButton :: Start");
    if (GetState() == State::Finished) co_await Finish();
    else if (GetState() == State::Progressing) PopupUtility::Show<MerrikRaceProgressPopup>({CurrentGroup(), {}});
    else if (CanJoin() || !IsUnlocked()) co_await Offer();
}

Task<> Race::Offer(bool isAgain)
{
    Note("ShowEnterPopup");
    HasScored = false;
    if (!co_await PopupUtility::ShowAsync<MerrikRaceEnterPopup>(isAgain)) co_return;
    co_await Welcome();
    co_await PopupUtility::ShowAsync<MerrikRaceProgressPopup>({CurrentGroup(), {}});
}

/// Once for each race that he has joined, also when the game was closed before the answer came.
Task<> Race::Welcome(bool hasLives)
{
    if (WelcomedTo() == CurrentGroup()->groupId) co_return;
    WelcomedTo = CurrentGroup()->groupId;
    if (hasLives) co_await LevelPageEnterTask::ShowStartReward("Dozuzud Udir", GainWhere::Common, MinutesOfLives);
}

// ---- its end

Task<> Race::ShowEnd(ContestResult result)
{
    co_await PopupUtility::ShowAsync<MerrikRaceProgressPopup>(result);
    if (result.prize.empty()) co_return;
    co_await PopupUtility::ShowAsync<BalloonRaceRewardPopup>(result);
    hasTakenPrize = true;
}

Task<> Race::ShowRefusal(std::string reason)
{
    if (reason.empty()) Q7NLogger::LogWarning("MerrikRaceSceneBanner :: ClickBannerAsync : Invalid rewardResult");
    const bool isForTesters = Define::IsTesting() && !reason.empty();
    MessageBoxAnim::Show(isForTesters ? reason : "Server error on Dozuzud Udir... Try again later", 1000, 1);
    return Task<>::Done();
}

void Race::OnJoined() { RaceLog::Joined(*this); }
void Race::OnConfirmed() { RaceLog::Finished(*this); }
Q7NModule::Core::LockLook Race::LeavingLook() const { return hasTakenPrize ? "Loading.." : Contest::LeavingLook(); }

/// Who has won may go on at once, and has no lives on top; who has not is invited as he was the first time.
Task<> Race::Finish()
{
    Note("ProcessFinishRace :: Start");
    hasTakenPrize = false;
    const std::optional<ContestResult> result = co_await Settle();
    // A refused prize has its own words. Who has just been paid need not try again: his leave is taken the next time.
    if (!result && HasSeenEnd() && !hasTakenPrize) co_await PopupUtility::ShowAsync<NoConnectionPopup>();
    if (!result) co_return;
    SeenScores.clear();
    const bool canGoOn = IsJoinable() && CanJoin();
    if (result->prize.empty() && canGoOn) co_return co_await Offer(true);

    if (result->prize.empty()) RaceLog::SeasonEnded(*this);
    if (!co_await PopupUtility::ShowAsync<BalloonRaceEndPopup>(*result)) co_return;
    co_await Welcome(false);
    co_await PopupUtility::ShowAsync<MerrikRaceProgressPopup>({CurrentGroup(), {}});
}

}
