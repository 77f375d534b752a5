/*
 * Runs the cup on two saved records, one of trophies and prizes, one of the levels played. A won
 * level goes through ClearStage, which adds the trophies, draws the next level and then lets
 * BuyPrizes turn trophies into prizes. Change alters the first record and passes the standing on
 * through TellStanding; StartEvent, BuyPrizes and ClearUserData write that record themselves. The
 * record holds what is left after the last purchase, while EarnedCount and ShownCount give totals
 * over all prizes. Refresh brings the records in line at the start and after a sync.
 */
#include "game/events/marshmallow_cup/MarshmallowCup.h"

#include "engine/core/Random.h"
#include "engine/resources/Resources.h"
#include "game/app/Director.h"
#include "game/badges/BadgeMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/EventStanding.h"
#include "game/data/TimeHelper.h"
#include "game/events/common/SeasonEvent.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"

using UserData = MarshmallowCupUserData;
using UserStageData = MarshmallowCupUserStageData;

static MarshmallowCup cup;
static const ListEntry looksAtTheCup(Director::WithPlatform, Director::Late::MarshmallowCup, [] { cup.Refresh(); });
static const DataSyncTarget looksAtTheCupAgain([](SyncDataContainer&) {}, [] { cup.Refresh(); });

MarshmallowCup& MarshmallowCup::Instance() { return cup; }

template <class T> static T Read(std::string_view resource)
{
    T data;
    FromJson(data, ParseJson(Resources::ReadText(resource)));
    return data;
}

const MarshmallowCupEventData& MarshmallowCup::EventData()
{
    // Read at the first call and kept for the whole run, so references into the ladder stay valid.
    static const auto data = Read<MarshmallowCupEventData>("MarshmallowCupData");
    return data;
}

Json WriteOwnJson(const ZonedMoment& moment)
{
    const DateTime local = moment.time.ToLocalTime();
    const TimeSpan zone = local - moment.time;
    // Built from the ticks alone, so that the text carries no zone of its own; the offset is
    // appended below. The format hh\:mm gives no sign, so that is put in front by hand: 05:36
    // universal at nine hours ahead becomes 14:36 with +09:00.
    const std::string clock(WriteOwnJson(DateTime(local.Ticks())).as_string());
    return Json(clock + (zone < TimeSpan() ? "-" : "+") + zone.ToString(R"(hh\:mm)"));
}

void ReadOwnJson(ZonedMoment& moment, const Json& json)
{
    ReadOwnJson(moment.time, json);
    moment.time = moment.time.ToUniversalTime();
}

/// It may come from the cloud, of another version.
static std::optional<UserData> Sound(std::optional<UserData> data)
{
    if (!data) return data;
    const RewardLadder& prizes = MarshmallowCup::EventData().rewardDatas;
    // Comes first, because the bound for LastConfirmedTrophyCount depends on it. -1 means no prize
    // yet; a number beyond a shortened ladder falls back to its last step.
    data->LastRewardedID = std::clamp(data->LastRewardedID, -1, int(prizes.steps.size()) - 1);
    data->TrophyCount = std::clamp(data->TrophyCount, 0, INT_MAX / 2);
    // The lower bound keeps ShownCount from falling below zero. With goals of 10 and 20 both
    // bought, it is -30, which stands for nothing shown yet. The upper one leaves room for adding
    // the goals without overflow.
    data->LastConfirmedTrophyCount = std::clamp(data->LastConfirmedTrophyCount, -prizes.GoalBefore(data->LastRewardedID + 1), INT_MAX / 2);
    return data;
}

MarshmallowCup::MarshmallowCup()
    : LadderClimb(std::string(Name)), userData("MarshmallowCupUserData", InCloud, {}, Sound),
      userStageData("MarshmallowCupStageData", InCloud)
{}

// ---- how the player stands

bool MarshmallowCup::IsUnlock() { return SeasonRecord::MayRun(std::string(Name)) && LevelEpisodeData::IsAllClear(); }

bool MarshmallowCup::CanStart() const
{
    const std::optional<UserData> last = userData();
    // A finished cup bars the next one until the map's last level has changed, and IsUnlock then
    // asks that the new levels be cleared too.
    return IsUnlock() && (!last || (last->IsFinished && last->LastMaxLevel != LevelEpisodeData::MaxLevel()));
}

bool MarshmallowCup::HasQualification() const
{
    const std::optional<UserData> mine = userData();
    return mine && !mine->IsFinished;
}

bool MarshmallowCup::NowPlaying() const
{
    const std::optional<UserData> mine = userData();
    return mine && !mine->IsFinished && mine->IsPlaying;
}

TimeSpan MarshmallowCup::RemainTime() const
{
    const std::optional<UserData> mine = userData();
    if (!mine) return PlayerPrefsHelper::Today() - PlayerPrefsHelper::Now();
    // summer time makes no cup shorter
    return mine->StartedDateTime.time.AddDays(SeasonDurationDay) - PlayerPrefsHelper::Now().ToUniversalTime();
}

bool MarshmallowCup::IsReceivedAllRewards() const
{
    // Steps count from zero, so with five prizes the last is number 4. Without a record the
    // default of -1 applies.
    return userData().value_or(UserData()).LastRewardedID >= int(Ladder().steps.size()) - 1;
}

/// A cup does not come again, so only the server's clock ends it.
bool MarshmallowCup::NeedFinish() const
{
    return HasQualification() && (IsReceivedAllRewards() || (RemainTime() < TimeSpan() && ServerTimeManager::CanUseServerTime()));
}

int MarshmallowCup::ClearedCount() const { return int(userStageData().value_or(UserStageData()).PlayedStageIDs.size()); }
int MarshmallowCup::NextLevelID() const { return userStageData().value_or(UserStageData()).CurrentLevelID; }
int MarshmallowCup::TotalStageClearCount() const { return userData().value_or(UserData()).TotalStageClearCount; }

// ---- what he does

void MarshmallowCup::StartEvent()
{
    const auto begin = [this]
    {
        UserData fresh;
        fresh.StartedDateTime.time = PlayerPrefsHelper::Now().ToUniversalTime();
        fresh.LastMaxLevel = LevelEpisodeData::MaxLevel();
        fresh.TotalStageClearCount = TotalStageClearCount();
        fresh.IsPlaying = true;
        // The levels of the previous cup are still on record here, so that this one opens with
        // another. Only if the first tier has none left may any of its levels come. The list is
        // emptied afterwards.
        int first = GetNextStageID(0, userStageData().value_or(UserStageData()).PlayedStageIDs);
        if (first < 0) first = GetNextStageID(0, {});
        userStageData = UserStageData{.PlayedStageIDs = {}, .CurrentLevelID = first};
        userData = fresh;
        // Else Refresh would take this cup for one from before the switch, and give it the map
        // again after the player had gone back to the road.
        isUpdateChecked = true;
        TellStanding();
    };
    const std::optional<RewardInfo>& gift = EventData().startReward;
    // The new record goes along with the claim of the gift. Where there is no gift, or the claim
    // fails, the cup begins all the same.
    if (!gift || !RewardManager::Claim({{*gift}, "marshmallowCup", Origin}, begin)) begin();
    else SeasonEvent::Paid({*gift});
}

// Works on a copy and stores it afterwards, so a callback must not write userData itself: that
// would be overwritten. Without a record the callback is not run.
void MarshmallowCup::Change(const std::function<void(UserData&)>& change)
{
    std::optional<UserData> mine = userData();
    if (!Assertion::Check(mine.has_value(), "(MarshmallowCupManager) userData is null")) return;
    change(*mine);
    userData = mine;
    TellStanding();
}

// Has to follow whatever changes IsPlaying, IsFinished or TotalStageClearCount. BuyPrizes touches
// none of them and does without.
void MarshmallowCup::TellStanding() const
{
    EventStanding::HasTrophies = NowPlaying();
    EventStanding::ClearedInCups = TotalStageClearCount();
}

void MarshmallowCup::SetActivePlaying(bool isActive)
{
    Change([&](UserData& mine)
    {
        mine.IsPlaying = isActive;
        // Going back to the road counts as having seen the new levels, if there are any. The mark
        // then keeps Refresh from raising the badge again.
        if (isActive || mine.CheckedUpdateNewLevel || mine.LastMaxLevel == LevelEpisodeData::MaxLevel()) return;
        mine.CheckedUpdateNewLevel = true;
        BadgeMediator::UpdateBadge(false, BadgeMediator::BadgeType::MarshmallowCup);
    });
}

void MarshmallowCup::ClearStage(int addedTrophy)
{
    if (!NowPlaying()) return;
    Change([&](UserData& mine)
    {
        mine.TrophyCount += addedTrophy;
        mine.TotalStageClearCount += 1;
    });
    UserStageData stages = userStageData().value_or(UserStageData());
    stages.PlayedStageIDs.push_back(stages.CurrentLevelID);
    // Taken before the list may be emptied below, so that WonNumber still gives the number of this
    // win when ClearedCount is back at zero.
    wonNumber = int(stages.PlayedStageIDs.size());
    stages.CurrentLevelID = GetNextStageID(int(stages.PlayedStageIDs.size()), stages.PlayedStageIDs);
    // The tier whose turn it is has no unplayed level left. The round starts over with an empty
    // list and the first tier of the cycle, even if other tiers have some left.
    if (stages.CurrentLevelID < 0)
    {
        stages.PlayedStageIDs.clear();
        stages.CurrentLevelID = GetNextStageID(0, {});
    }
    userStageData = stages;
    BuyPrizes();
}

int MarshmallowCup::GetNextStageID(int clearCount, const std::vector<int>& played) const
{
    static const auto data = Read<MarshmallowCupStageData>("MarshmallowCupStageData");
    const std::vector<int>& tiers = data.TierCycleList;
    // The number of cleared levels picks the tier, round and round: with the cycle 1, 1, 2, five
    // cleared levels give 5 % 3 = 2, thus tier 2.
    const int tier = tiers.empty() ? -1 : tiers[size_t(clearCount) % tiers.size()];
    const auto set = std::ranges::find(data.StageSetsList, tier, &MarshmallowCupStageData::MarshmallowCupStageInfo::Tier);
    if (set == data.StageSetsList.end())
    {
        Q7NLogger::LogWarning("the cup has no levels of tier {}, which comes after {} cleared ones", tier, clearCount);
        return -1;
    }
    std::vector<int> left = set->StageIDList;
    std::erase_if(left, [&](int stage) { return std::ranges::count(played, stage) > 0; });
    return left.empty() ? -1 : left[size_t(Random::Range(0, int(left.size())))];
}

// The record stays, marked as finished, because CanStart compares its LastMaxLevel with the map.
void MarshmallowCup::FinishEvent()
{
    if (!HasQualification()) return;
    Change([](UserData& mine)
    {
        mine.IsFinished = true;
        mine.IsPlaying = false;
    });
}

// ---- the prizes

void MarshmallowCup::BuyPrizes()
{
    for (bool hasBought = true; hasBought;)
    {
        // Read anew in each pass, since the claim has stored the last purchase. With goals of 10,
        // 20 and 30, 35 trophies buy two prizes and 5 remain. LastConfirmedTrophyCount sinks by
        // the same 30, from 0 to -30, so ShownCount stays at 0 and the bar can still play both
        // steps. A failed claim ends the loop.
        UserData mine = userData().value_or(UserData());
        const size_t next = size_t(mine.LastRewardedID + 1);
        if (next >= Ladder().steps.size() || mine.TrophyCount < Ladder().steps[next].goal) return;
        const RewardLadder::Step& prize = Ladder().steps[next];
        hasBought = RewardManager::Claim({prize.rewards, "marshmallowCup", Origin}, [&]
        {
            mine.TrophyCount -= prize.goal;
            mine.LastConfirmedTrophyCount -= prize.goal;
            mine.LastRewardedID += 1;
            userData = mine;
        });
        if (hasBought) SeasonEvent::Paid(prize.rewards);
    }
}

int MarshmallowCup::EarnedCount() const
{
    const UserData mine = userData().value_or(UserData());
    // What the bought prizes have cost plus what is left: goals of 10 and 20 bought and 5 trophies
    // over make 35. Trophies won after the last prize do not count beyond the total.
    return std::min(Ladder().GoalBefore(mine.LastRewardedID + 1) + mine.TrophyCount, Ladder().TotalGoal());
}

int MarshmallowCup::ShownCount() const
{
    const UserData mine = userData().value_or(UserData());
    return std::min(Ladder().GoalBefore(mine.LastRewardedID + 1) + mine.LastConfirmedTrophyCount, Ladder().TotalGoal());
}

void MarshmallowCup::MarkShown(int count)
{
    // The reverse of ShownCount. If the bar has come to 10 while prizes for 30 are bought, -20 is
    // stored.
    Change([&](UserData& mine) { mine.LastConfirmedTrophyCount = count - Ladder().GoalBefore(mine.LastRewardedID + 1); });
}

int MarshmallowCup::NewCount() const
{
    const UserData mine = userData().value_or(UserData());
    // A purchase lowers both numbers alike, so it does not change the difference.
    return mine.TrophyCount - mine.LastConfirmedTrophyCount;
}

// ---- at the start, and after a sync

void MarshmallowCup::Refresh()
{
    if (HasQualification())
    {
        // Must be read before the flag is set at the end. It is kept on the phone, so a running
        // cup that comes from the cloud to another phone gets the map there too.
        const bool isFirstLook = !isUpdateChecked(); // older versions had no switch
        Change([&](UserData& mine)
        {
            if (isFirstLook) mine.IsPlaying = true;
            const DateTime now = PlayerPrefsHelper::Now().ToUniversalTime();
            // A start more than a day ahead would stretch the cup beyond its 14 days. It is moved
            // to now, but only when the server's time can be relied on.
            const bool isAhead = mine.StartedDateTime.time > now.AddDays(1) && ServerTimeManager::CanUseServerTime();
            if (isAhead) mine.StartedDateTime.time = now; // it began while the phone's date was wrong
            if (mine.LastMaxLevel != LevelEpisodeData::MaxLevel() && !mine.CheckedUpdateNewLevel)
                BadgeMediator::UpdateBadge(true, BadgeMediator::BadgeType::MarshmallowCup);
        });
        // A missing record gives level 0, and a stored one may lie beyond this version's map;
        // either way the round begins anew.
        const bool hasStage = NextLevelID() >= 1 && NextLevelID() <= LevelEpisodeData::MaxLevel();
        if (!hasStage) userStageData = UserStageData{.PlayedStageIDs = {}, .CurrentLevelID = GetNextStageID(0, {})};
    }
    else TellStanding();
    isUpdateChecked = true;
}

// ---- for testers

void MarshmallowCup::AddTrophyByCheat(int addedTrophy)
{
    Change([&](UserData& mine) { mine.TrophyCount += addedTrophy; });
    BuyPrizes();
}

// Replaces a running cup with a fresh one. The trophies are the exact price of the steps: for two
// with goals of 10 and 20 it adds 30, and none are left over.
void MarshmallowCup::PretendSteps(int count)
{
    Custom::PlayerInfo::SetHighestClear(LevelEpisodeData::ThemeInfo().MaxLevel, true);
    StartEvent();
    AddTrophyByCheat(Ladder().GoalBefore(count));
}

void MarshmallowCup::ClearTrophyCount()
{
    Change([](UserData& mine) { mine.TrophyCount = mine.LastConfirmedTrophyCount = 0; });
}

void MarshmallowCup::SetTier(int tier)
{
    Change([&](UserData& mine)
    {
        mine.TrophyCount = mine.LastConfirmedTrophyCount = 0;
        // The prize before the chosen tier counts as the next to last step passed: tier 1 gives
        // -1, no prize yet, and tier 3 gives 1, so that the third comes next.
        mine.LastRewardedID = std::clamp(tier, 1, int(Ladder().steps.size())) - 2;
    });
}

void MarshmallowCup::ClearUserData()
{
    userData.Forget(); // the levels stay, so that the next cup begins with another one
    TellStanding();
}
