#pragma once

#include "platform/ranking/Records.h"

// Makes the document of a race's season. Operators publish it at the ranking service, and the game reads it as a RankingDocument:
//     MerrikRaceDataCreateParam season = MerrikRaceDataCreateParam::CreateZaffle3Default();
//     season.seasonNumber = 12;
//     const std::optional<MerrikRaceServerData> document = MerrikRaceServerData::CreateData(season);
namespace Q7NPlatform::Merrik
{

/// The service fills a group with dummies, who climb by a random step at each update. Their lists have one number for each.
struct MerrikRaceDataCreateParam
{
    std::string rankingIdInternal;
    int seasonNumber = 0;
    std::optional<std::vector<int>> tierSeparateLevels; // the highest cleared levels that part the tiers
    std::optional<std::vector<Reward>> rewardInfos; // of the first place, the second, …
    int groupSize = 0; // with the player
    std::optional<Engine::DateTime> startTime, endTime, lastJoinTime, lastTableCreateTime; // the service's clock, to the second
    int goalLevelCount = 0;
    int dummyTime = 0; // minutes until they enter
    std::vector<int> dummyMinSteps, dummyMaxSteps, dummyStartScores, dummyEndScores;
    int intervalSetDummyMillisecond = 5000, intervalUpgradeDummyMillisecond = 0, intervalStateCheckMillisecond = 3000;

    /// The game's usual season, from seven this morning on. Its number is still to be set.
    static MerrikRaceDataCreateParam CreateZaffle3Default();

    int DummyCount() const { return groupSize - 1; }
    int TierCount() const { return int(tierSeparateLevels.value().size()) + 1; }
    std::string RankingId() const { return fmt::format("{}-{}", rankingIdInternal, seasonNumber); }

    std::string GetInvalidReason() const; // the first rule that is broken; empty when all hold
    bool IsValid() const { return GetInvalidReason().empty(); }
};

/// A moment as the service's database writes it: {"$date": {"$numberLong": "1700000000000"}}, in milliseconds.
struct DateTimeHolder
{
    Engine::DateTime time;
};
Engine::Json WriteOwnJson(const DateTimeHolder& date);
void ReadOwnJson(DateTimeHolder& date, const Engine::Json& json);

/// The document, with its members in the order in which it has them.
struct MerrikRaceServerData
{
    template <class T> using ByTier = Engine::OrderedMap<std::string, T>; // "1", "2", …

    struct MetaData
    {
        DESCRIBE_RECORD(MetaData, goal, dummyMinimumStepSizes, dummyMaximumStepSizes, minimumLevelToClaimReward)
        int goal = 0;
        ByTier<std::vector<int>> dummyMinimumStepSizes, dummyMaximumStepSizes;
        ByTier<int> minimumLevelToClaimReward;
    };
    struct Scheduler
    {
        DESCRIBE_RECORD(Scheduler, name, tick)
        std::string name;
        int tick = 0; // milliseconds
    };

    DESCRIBE_RECORD(MerrikRaceServerData, rankingId, seasonNumber, rankingType, rewardInfo, groupSizeInfo, tierGroupMap,
                    tierGroupCapacityMap, tierClassificationInfo, startTime, endTime, dummyTime, lastTimeToJoin, lastTimeToCreateTable,
                    metaData, isAlive, isJoinable, scheduler, dummyStartScores, dummyEndScores, dummyCounts, dummyUpdateSteps)
    std::string rankingId;
    int seasonNumber = 0;
    std::string rankingType = "race";
    RewardsByRank rewardInfo;
    ByTier<int> groupSizeInfo;
    ByTier<std::string> tierGroupMap;
    ByTier<int> tierGroupCapacityMap;
    std::vector<int> tierClassificationInfo;
    DateTimeHolder startTime, endTime;
    int dummyTime = 0;
    DateTimeHolder lastTimeToJoin, lastTimeToCreateTable;
    MetaData metaData;
    bool isAlive = false, isJoinable = false;
    std::vector<Scheduler> scheduler;
    ByTier<std::vector<int>> dummyStartScores, dummyEndScores;
    std::vector<int> dummyCounts, dummyUpdateSteps;

    /// Nothing when a rule is broken, which is logged.
    static std::optional<MerrikRaceServerData> CreateData(const MerrikRaceDataCreateParam& param);
};

}
