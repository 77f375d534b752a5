/*
 * Makes, checks and converts the settings of one race season. A parameter object starts from a
 * preset or by hand, must get its season number, and then goes to CreateData, which asks
 * GetInvalidReason for the first broken rule before it copies anything. The result repeats the
 * same group and dummy settings under the key of each tier. Members that CreateData does not set,
 * such as isAlive, isJoinable and tierGroupMap, keep their defaults. The two JSON functions at the
 * end give the times of the document their database form.
 */
#include "platform/ranking/RaceSeason.h"

#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Merrik
{

using Engine::DateTime, Engine::Json;

static Reward RewardOf(std::initializer_list<std::pair<const char*, int>> items)
{
    // An id given twice would keep its last count, since each pair is assigned and not added.
    Reward reward;
    for (const auto& [id, count] : items) reward[id] = count;
    return reward;
}

MerrikRaceDataCreateParam MerrikRaceDataCreateParam::CreateZaffle3Default()
{
    MerrikRaceDataCreateParam season;
    season.rankingIdInternal = "zaffle3-race";
    season.rewardInfos = {RewardOf({{"coin", 500},
                                    {"heart_infinity", 30},
                                    {"liner", 1},
                                    {"bomb", 1},
                                    {"rainbow", 1},
                                    {"hammer", 1},
                                    {"honey_stick", 1},
                                    {"honey_brush", 1},
                                    {"minibomb", 1}}),
                          RewardOf({{"coin", 300}, {"heart_infinity", 15}, {"liner", 1}, {"bomb", 1}, {"rainbow", 1}}),
                          RewardOf({{"heart_infinity", 15}, {"hammer", 1}})};
    // The times hang on one another, so moving the start moves them all. A start on day 0 at 07:00
    // gives an end on day 2 at 05:00, 46 hours later. Joining stops at 04:30 that day, and no
    // table is created after 23:00 on day 0.
    season.startTime = DateTime::Today().AddHours(7);
    season.endTime = season.startTime->AddDays(2).AddHours(-2);
    season.lastJoinTime = season.endTime->AddMinutes(-30);
    season.lastTableCreateTime = season.endTime->AddHours(-30);
    // Four borders make five tiers, as TierCount() adds one.
    season.tierSeparateLevels = {60, 100, 150, 300};
    // Five with the player means four dummies, so the four lists below need four numbers each.
    // Another group size needs lists of another length, or GetInvalidReason refuses the season.
    season.groupSize = 5;
    season.goalLevelCount = 15;
    season.dummyTime = 10;
    season.intervalUpgradeDummyMillisecond = 3'600'000;
    season.dummyMinSteps = {1, 1, 2, 3};
    season.dummyMaxSteps = {1, 2, 3, 4};
    season.dummyStartScores = {0, 0, 0, 0};
    season.dummyEndScores = {15, 15, 15, 15};
    return season;
}

/// Its readers are the operators, in their language.
std::string MerrikRaceDataCreateParam::GetInvalidReason() const
{
    // The order matters: later rules rely on earlier ones, and the caller sees only the first that
    // fails.
    if (rankingIdInternal.empty()) return "랭킹 ID가 비어있습니다.";
    // CreateData calls TierCount(), which throws when the list is absent, so the absence has to be
    // caught here.
    if (!tierSeparateLevels) return "티어 구간이 지정되지 않았습니다.";
    if (!rewardInfos) return "보상 정보가 입력되지 않았습니다.";
    if (groupSize <= 1) return "그룹 크기는 2 이상이어야 합니다.";
    if (seasonNumber < 1) return "시즌 번호는 1 이상이어야 합니다.";
    if (!startTime) return "startTime이 입력되지 않았습니다.";
    if (!endTime) return "endTime이 입력되지 않았습니다.";
    if (!lastJoinTime) return "lastJoinTime이 입력되지 않았습니다.";
    if (!lastTableCreateTime) return "lastTableCreateTime이 입력되지 않았습니다.";
    // These compare optionals, and an empty one counts as less than any moment. The four checks
    // for presence must therefore come first, or a missing time would be reported as a wrong
    // order.
    if (startTime >= endTime) return "종료시간이 시작시간보다 빠릅니다.";
    // Both deadlines must lie strictly between start and end; one that equals either is refused.
    if (lastJoinTime >= endTime || lastTableCreateTime >= endTime) return "종료시간이 인입마감시간보다 빠릅니다.";
    if (lastJoinTime <= startTime || lastTableCreateTime <= startTime) return "인입마감시간이 시작시간보다 빠릅니다.";
    if (goalLevelCount <= 0) return "목표 점수는 1 이상이어야 합니다.";
    if (dummyTime < 0) return "더미 진입 시간(분)이 0보다 작습니다.";
    for (const auto& [name, list] :
         std::initializer_list<std::pair<const char*, const std::vector<int>&>>{{"dummyMinSteps", dummyMinSteps},
                                                                                {"dummyMaxSteps", dummyMaxSteps},
                                                                                {"dummyStartScores", dummyStartScores},
                                                                                {"dummyEndScores", dummyEndScores}})
        if (int(list.size()) != DummyCount())
            return fmt::format("{}의 크기({})는 DummyCount({})와 같아야 합니다.", name, list.size(), DummyCount());
    // The shortest interval accepted is 1000 ms.
    if (intervalUpgradeDummyMillisecond <= 999)
        return fmt::format("더미 업데이트 주기가 너무 빠릅니다. ({}ms)", intervalUpgradeDummyMillisecond);
    return "";
}

std::optional<MerrikRaceServerData> MerrikRaceServerData::CreateData(const MerrikRaceDataCreateParam& param)
{
    if (!param.IsValid())
    {
        // The log does not say which rule is broken; a caller who wants to show it asks
        // GetInvalidReason().
        Diagnostics::Q7NLogger::LogWarning("파라미터가 유효하지 않습니다.");
        return std::nullopt;
    }
    MerrikRaceServerData data;
    data.rankingId = param.RankingId();
    data.seasonNumber = param.seasonNumber;
    // The key is made from the size before the insertion, so the first reward gets "1", the second
    // "2", and the place in the list is the rank.
    for (const Reward& reward : *param.rewardInfos) data.rewardInfo[std::to_string(data.rewardInfo.size() + 1)] = reward;
    data.tierClassificationInfo = *param.tierSeparateLevels;
    data.startTime = {*param.startTime};
    data.endTime = {*param.endTime};
    data.lastTimeToJoin = {*param.lastJoinTime};
    data.lastTimeToCreateTable = {*param.lastTableCreateTime};
    data.dummyTime = param.dummyTime;
    data.metaData.goal = param.goalLevelCount;
    for (int number = 1; number <= param.TierCount(); ++number) // they differ in nothing
    {
        const std::string tier = std::to_string(number);
        data.groupSizeInfo[tier] = param.groupSize;
        data.metaData.dummyMinimumStepSizes[tier] = param.dummyMinSteps;
        data.metaData.dummyMaximumStepSizes[tier] = param.dummyMaxSteps;
        data.metaData.minimumLevelToClaimReward[tier] = param.goalLevelCount;
        data.dummyStartScores[tier] = param.dummyStartScores;
        data.dummyEndScores[tier] = param.dummyEndScores;
        // A plain list, unlike its neighbours: the count for tier "1" stands at index 0.
        data.dummyCounts.push_back(param.DummyCount());
    }
    data.scheduler = {{"setRaceDummies", param.intervalSetDummyMillisecond},
                      {"updateRaceDummies", param.intervalUpgradeDummyMillisecond},
                      {"updateRaceGroupStatus", param.intervalStateCheckMillisecond}};
    return data;
}

/// The clock is taken as it is, whatever its zone.
Json WriteOwnJson(const DateTimeHolder& date)
{
    // The division drops whatever is finer than a millisecond.
    const int64_t milliseconds = (date.time.Ticks() - DateTime::UnixEpochTicks) / Engine::TimeSpan::TicksPerMillisecond;
    // The count goes out as decimal text: one and a half seconds past the epoch become "1500".
    return {{"$date", {{"$numberLong", std::to_string(milliseconds)}}}};
}

// The inner call gets a plain DateTime, so it picks the engine's reader and does not come back
// here.
void ReadOwnJson(DateTimeHolder& date, const Json& json) { ReadOwnJson(date.time, json); }

}
