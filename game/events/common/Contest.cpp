/*
 * Takes the player through a ranked contest whose standings a service keeps: learning of the
 * season, joining, sending scores, taking the prize and leaving. Look() brings season and group up
 * to date, and the state and the prizes are worked out from these two. The season is also stored,
 * so it is known before the service answers. At the end Settle() runs Claim(), ShowEnd() and
 * Confirm() in this order, and the stored settlement tells how far it came, so an end that was
 * broken off goes on from there.
 */
#include "game/events/common/Contest.h"

#include "engine/core/Clock.h"
#include "engine/store/Store.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/Director.h"
#include "game/data/RegularEventInvoker.h"
#include "game/events/common/SeasonEvent.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/profile/InputNamePopup.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"
#include "platform/account/TalvorHelper.h"
#include "platform/band/TeamDBController.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "platform/leaderboard/VudazadazHelper.h"
#include "platform/time/ServerTime.h"

namespace Custom
{

using namespace Q7NPlatform::Merrik;
using Q7NPlatform::Core::PlayerPrefsUtil, Q7NPlatform::Talvor::TalvorHelper;

// The key must name a user set by Enter(). One that is not a Contest makes the cast throw
// std::bad_cast.
Contest& Contest::Of(const std::string& key) { return dynamic_cast<Contest&>(*MerrikHelper::GetMerrikUser(key)); }

void Contest::Enter(Ref<Contest> contest)
{
    MerrikHelper::SetMerrikUser(contest);
    TalvorHelper::OnCompleteSocialLogin.Add(*contest, [contest = contest.Get()](auto, auto)
    {
        if (!contest->Mine()) contest->group = nullptr; // it was another account's
    });
    RegularEventInvoker::Worker::DoEveryHour.Add(*contest, [contest = contest.Get()] // a lobby may stay open from one season to another
    {
        // TimeUntil() gives zero when no season is known, so such a contest asks again every hour
        // as well.
        if (contest->TimeUntil(&Season::endTime) <= TimeSpan()) contest->Refresh().Start();
    });
}

std::string Contest::Name() const { return Q7NPlatform::Vudazadaz::VudazadazHelper::ExFunctions()->MyName(); }

void Contest::Note(std::string_view what) const { LogHelper::SendVerboseLog(fmt::format("{}.{}", Speaker(), what)); }

std::string Contest::RankToString(int rank)
{
    // Rank 2 takes the ending "Custom_RankPostfix_2", while 4, 11 and 21 all take
    // "Custom_RankPostfix_Other".
    const std::string ending = rank >= 1 && rank <= 3 ? std::to_string(rank) : "Other";
    return std::to_string(rank) + Localized("Custom_RankPostfix_" + ending);
}

// ---- as it was when it was last told

/// One that is damaged is reported once. The service tells it anew.
const std::optional<Contest::Season>& Contest::CurrentSeason() const
{
    // With a season in memory the store is not read: the text stays empty and the next line
    // returns what is there. A damaged text is remembered, so it is not parsed again until another
    // one is stored.
    const std::string stored = season ? "" : ValueAt<std::string>(SeasonKey(key))();
    if (stored.empty() || stored == damagedSeason) return season;
    const auto read = [&]
    {
        Season told;
        FromJson(told, ParseJson(stored));
        return std::optional(std::move(told));
    };
    season = Guard([&] { return NameFailure(Speaker() + " :: CachedRankingDocument : Get : Deserialize Exception, e:", read); });
    if (!season) damagedSeason = stored;
    return season;
}

Ptr<Contest::Row> Contest::MyRow() const { return ContestResult{group, {}}.Mine(); }

std::optional<int> Contest::MyRank() const
{
    // The fetched standings come first; the player's own kept data fills in when he has no row in
    // them.
    if (const auto row = MyRow()) return row->Rank;
    const std::optional<MyData> mine = Mine();
    return mine ? std::optional(mine->rank) : std::nullopt;
}

Contest::State Contest::GetState() const
{
    if (!group || group->itemDatas.empty()) return State::NotJoined;
    return group->isOver ? State::Finished : State::Progressing;
}

// The caller picks the moment by member pointer, such as &Season::endTime. The result is zero
// without a season and negative once the moment has passed.
TimeSpan Contest::TimeUntil(DateTime Season::* moment) const
{
    if (!CurrentSeason()) return {};
    return (*CurrentSeason()).*moment - Q7NModule::TimeUtility::ServerTime::Instance().GetServerTime();
}

bool Contest::IsUnlocked() const { return PlayerInfo::HighestClearedLevelIndex() >= UnlockLevel; }
/// The season's own word is as old as the last answer.
bool Contest::IsJoinable() const { return CurrentSeason() && season->isJoinable && TimeUntil(&Season::lastTimeToJoin) > TimeSpan(); }

RewardInfos Contest::RewardsFor(int rank) const
{
    const Reward* reward = CurrentSeason() ? season->rewardInfo.Find(std::to_string(rank)) : nullptr;
    return reward ? RewardManager::PrizesOf(*reward) : RewardInfos();
}

RewardInfos Contest::GetMyReceivableReward() const
{
    const auto mine = MyRow();
    if (!mine) Q7NLogger::LogWarning("MerrikRaceDataHelper :: GetMyReceivableReward : myItemData is null");
    // A row alone is not enough: below LeastScoreForPrize() the list stays empty, whatever the
    // rank.
    return CurrentSeason() && mine && mine->Score >= LeastScoreForPrize() ? RewardsFor(mine->Rank) : RewardInfos();
}

// ---- the way through a season

Task<bool> Contest::InTime(Task<bool> request, double seconds)
{
    // The seconds are a parameter and not a capture, because the lambda object is gone after this
    // line while its coroutine still runs; parameters live on in the coroutine.
    const Task<> patience = [](double seconds) -> Task<> { co_await Frame.Delay(seconds); }(seconds);
    co_return co_await First(request, patience) == 0 && co_await request;
}

Task<bool> Contest::Refresh()
{
    // Callers that come while a look is under way share it, so the service is not asked twice at
    // once.
    if (look.IsDone()) look = Look();
    return look;
}

Task<bool> Contest::Look()
{
    if (!SeasonRecord::MayRun(key)) co_return false;
    bool hasAnswer = co_await MerrikHelper::WaitReady();
    if (!hasAnswer) hasAnswer = co_await MerrikHelper::WaitReady(); // the service may have come back while the first was waited for
    std::optional<Season> told;
    if (hasAnswer) told = co_await MerrikHelper::GetTargetRanking(*this);
    isTold = told.has_value();
    if (told)
    {
        season = told;
        PlayerPrefsUtil::SetObject(SeasonKey(key), *told);
        OnToldSeason(*told);
    }
    else if (CurrentSeason()) season->isJoinable = false; // it has ended, or nobody knows
    if (hasAnswer)
    {
        // Standings fetched while a score is still on its way could be older than that score.
        co_await Frame.Until([this] { return tellings == 0; }); // each of those requests has an end
        // A score of 7 of which 5 was last submitted is sent again as it stands, before the
        // standings are fetched.
        if (const std::optional<MyData> mine = Mine(); told && mine && mine->score > mine->lastSubmittedScore)
            co_await MerrikHelper::SubmitWithoutIncreaseScore(*this); // so that he sees what he has won, though it could not be sent then
        MerrikHelper::ReserveUpdateCache(*this);
        const Ref<Group> fetched = co_await MerrikHelper::GetLeaderboardData(*this);
        // A failed fetch keeps the old standings as long as the player has data of his own in this
        // contest; without such data they are dropped.
        if (fetched || !Mine()) group = fetched;
    }
    Changed();
    // Standings that could not be fetched do not make this false; it tells only of the service and
    // the season.
    co_return (hasAnswer && told);
}

Task<bool> Contest::Join()
{
    const JoinResultType result = co_await Tell(MerrikHelper::Join(*this));
    Note(fmt::format("JoinAsync joinResult({})", NameOf(result)));
    if (result == JoinResultType::Success) Guard([&] { OnJoined(); });
    else Q7NLogger::LogWarning("{}::Join failed. JoinResultType : {}", JoinSpeaker(), NameOf(result));
    // Being in already is as good as joining now, but OnJoined() runs only for a new entry.
    if (result != JoinResultType::Success && result != JoinResultType::AlreadyJoined) co_return false;
    // Not Refresh(), which could hand back a look that began before he joined.
    co_await Look();
    co_return GetState() == State::Progressing;
}

Task<> Contest::CountLevel()
{
    const Ref<Group> heard = co_await Tell(MerrikHelper::Submit(*this));
    Note(fmt::format("SubmitAsync leaderboardData?{}", bool(heard)));
    // The standings in the answer are not taken over here, unlike in TellWhoHeIs(), so group stays
    // as it was.
    if (heard) HasScored = true;
}

Task<> Contest::TellWhoHeIs()
{
    const Ref<Group> heard = co_await Tell(MerrikHelper::SubmitWithoutIncreaseScore(*this));
    if (!heard) co_return;
    group = heard;
    Changed();
}

// ---- from a screen

constexpr double patience = 5; // seconds

/// He sees that something is on its way, and can touch nothing.
template <class T> static Task<T> Holding(Task<T> request, Q7NModule::Core::LockLook look = {false, "", true})
{
    // The lock lives in this coroutine and goes with it, also when the request throws.
    const Q7NModule::Core::ScreenMultiLock lock(look);
    co_return co_await request;
}

Task<> Contest::Open()
{
    if (!Director::IsNetworkOK()) co_return PopupUtility::Show<NoConnectionPopup>();
    bool isFresh = false;
    {
        // The inner block ends the lock before ShowState(), which needs a screen that can be
        // touched.
        const Q7NModule::Core::ScreenLock lock({false, "", true});
        isFresh = co_await InTime(Refresh(), patience);
    }
    const bool isTooLate = CurrentSeason() && !Mine() && RemainTime() <= TimeSpan(); // until the next begins, the service has none to tell
    if (isFresh || isTooLate) co_await ShowState();
    else MessageBoxAnim::Show(NoAnswer, 3000, 1);
}

/// Who left the screen meanwhile would be in without knowing it.
Task<bool> Contest::JoinFromScreen()
{
    if (!MayJoin()) co_return false;
    // Ten seconds, twice the usual, because Join() sends its own request and then goes through a
    // whole Look().
    const bool hasJoined = co_await Holding(InTime(Join(), 2 * patience));
    if (!hasJoined) TellNotJoined();
    co_return hasJoined;
}

void Contest::TellNotJoined() const { PopupUtility::Show<NoConnectionPopup>(); }

Task<bool> Contest::AskForName()
{
    const auto& players = Q7NPlatform::Band::TeamDBController::Instance();
    if (!players.IsMyUserExist()) co_await PopupUtility::ShowAsync<InputNamePopup>();
    // Asked anew, since the popup may have been closed without a name.
    co_return players.IsMyUserExist();
}

// ---- its end

Contest::Settlement Contest::CurrentSettlement() const
{
    // One settlement is stored, and it counts only for the group it was made for. For another
    // group, or none, a blank one is returned, with nothing booked or seen.
    const Settlement last = settled();
    return group && last.group == group->groupId ? last : Settlement();
}

// The text in what is read only when the step fails, so it must outlive the task; the callers pass
// literals.
template <class T> Task<T> Contest::Reported(Task<T> step, const char* where, const char* what) const
{
    return ReportFailure(fmt::format("{}.{}", Speaker(), where), std::move(step), [this, what](const std::exception& failure)
    { return fmt::format("Error at {} {} : {}", Where(), what, ShortName(typeid(failure))); });
}

Task<std::optional<RewardInfos>> Contest::Claim()
{
    // A second call during a claim waits for the same booking instead of starting another.
    if (claim.IsDone()) claim = Reported(Book(), "Claim", "claim");
    return claim;
}

// An empty optional means that nothing was settled and the claim can be tried again; an empty list
// means settled without a prize.
Task<std::optional<RewardInfos>> Contest::Book()
{
    refusal.clear();
    if (!group) co_return std::nullopt;
    Settlement settlement = CurrentSettlement();
    if (settlement.isBooked) co_return settlement.prize;
    settlement.group = group->groupId;
    // Worked out before the request, because group can change while the answer is awaited.
    const RewardInfos receivable = GetMyReceivableReward();
    const std::optional<ReceiveRewardResult> claimed = co_await MerrikHelper::ReceiveReward(*this);
    Note(fmt::format("ReceiveRewardAsync result({})", claimed ? NameOf(claimed->result) : "null"));
    if (const Settlement now = settled(); now.isBooked && now.group == settlement.group)
        co_return now.prize; // it has come meanwhile, with a save from the cloud
    if (!claimed) co_return std::nullopt;
    using enum ReceiveRewardResultType;
    const bool wasClaimed = claimed->result == FailAlreadyClaimed; // and the answer was lost, here or on another phone of his
    const bool isOwed = claimed->result == Success || wasClaimed;
    // A ranking that is not found ends the contest only if the player had nothing to receive and
    // the contest allows such an end. Otherwise the refusal is kept for Settle() to show.
    const bool isOver =
        claimed->result == FailRankingNotFound ? receivable.empty() && EndsWithoutRanking() : claimed->IsAllowRemoveCacheBeforeClaim();
    if (!isOwed && !isOver)
    {
        refusal = NameOf(claimed->result);
        Q7NLogger::LogWarning("Contest.Claim: {} is refused its prize: {}", key, refusal);
        co_return std::nullopt;
    }
    // If an earlier success never arrived, the next answer is FailAlreadyClaimed, perhaps without
    // rewards. A player ranked second then gets what the season lists for rank 2.
    if (!claimed->rewardInfo.empty() && isOwed) settlement.prize = RewardManager::PrizesOf(claimed->rewardInfo);
    else if (wasClaimed) settlement.prize = receivable; // a success names what it gives

    // Passed to RewardManager::Claim() as a callback, so that the note of the booking is made
    // along with the payment. If the claim fails, settled is not written here and the prize stays
    // open.
    const auto markBooked = [&]
    {
        settlement.isBooked = true;
        settled = settlement;
    };
    if (settlement.prize.empty()) markBooked();
    else if (!RewardManager::Claim({settlement.prize, Where()}, markBooked)) co_return std::nullopt;
    else SeasonEvent::Paid(settlement.prize);
    co_return settlement.prize;
}

Task<std::optional<ContestResult>> Contest::Settle()
{
    HasScored = false;
    // Confirm() sets group to null, so the result needs its own hold on the standings.
    const Ref<Group> standings = group;
    const std::optional<RewardInfos> prize = co_await Holding(Claim());
    if (!prize)
    {
        co_await ShowRefusal(refusal);
        co_return std::nullopt;
    }
    const ContestResult result{standings, *prize};
    if (!CurrentSettlement().isSeen) co_await ShowEnd(result); // again, if the game is closed before he has seen all of it
    co_return co_await Holding(InTime(Confirm(), patience), LeavingLook()) ? std::optional(result) : std::nullopt;
}

Task<bool> Contest::Confirm() { return Reported(TakeLeave(), "Finish", "finish"); }

Task<bool> Contest::TakeLeave()
{
    // Read anew from the store; without a booked prize the contest must not be left.
    Settlement settlement = CurrentSettlement();
    if (!settlement.isBooked) co_return false;
    settlement.isSeen = true;
    settled = settlement;
    // The booking has to be saved before the service hears that he is done. If saving fails he
    // stays in, and the next Settle() finds the prize booked and the end seen.
    if (!co_await Store::Main().WhenSaved()) co_return false;
    const bool hasLeft = co_await Tell(MerrikHelper::Confirm(*this));
    Note(fmt::format("ConfirmAsync confirmResult({})", hasLeft));
    if (!hasLeft)
    {
        Q7NLogger::LogWarning("{} :: ConfirmAsync : fail", Speaker());
        Changed(); // it owes him nothing any more
        co_return false;
    }
    Guard([&] { OnConfirmed(); });
    MerrikHelper::RemoveCache(*this);
    // From here CurrentSettlement() is blank, and the look that follows fetches what comes next.
    group = nullptr;
    co_await Look();
    co_return true;
}

Ptr<Contest::Row> ContestResult::Mine() const
{
    if (standings)
        for (const Ref<Contest::Row>& row : standings->itemDatas)
            if (row->IsMine()) return row;
    return nullptr;
}

// ---- for pictures

void Contest::RememberSample(const std::string& key)
{
    // Stored where CurrentSeason() reads it, with an end 31 hours ahead so that the sample is
    // still running.
    Season season = MerrikHelper::FakeCallRestApiForGetRankings().rankings->front();
    season.lastTimeToJoin = season.endTime = Q7NModule::TimeUtility::ServerTime::Instance().GetServerTime().AddHours(31);
    PlayerPrefsUtil::SetObject(SeasonKey(key), season);
}

// Ranks follow the order of the list, so the best score has to come first. With ownRank 2 the
// second row gets the player's own id and the others use their names as ids.
ContestResult ContestResult::Sample(std::initializer_list<std::pair<const char*, int>> namesAndScores, int ownRank, RewardInfos prize,
                                    bool isOver)
{
    const auto group = New<Contest::Group>(isOver ? 0 : 200'000, isOver);
    for (const auto& [name, score] : namesAndScores)
    {
        const int rank = int(group->itemDatas.size()) + 1;
        LeaderboardValue value;
        value.userId = rank == ownRank ? TalvorHelper::UserId() : name;
        value.score = score;
        group->itemDatas.push_back(New<Contest::Row>(name, value, rank));
    }
    return {group, std::move(prize)};
}

}
