/*
 * Reads the cup's two JSON files and throws at the first rule that they break. The prizes come
 * first, down to their rewards, and then the stage sets, whose level files are opened to look up
 * their moves. On the way the tiers that hold a level are gathered, and at the end the cycle of
 * tiers is compared with them.
 */
#include "tools/assets/CheckCup.h"

#include "engine/store/Folders.h"
#include "game/events/common/RewardLadder.h"

using namespace Engine;

template <class T> static T Read(const JsonObject& from, std::string_view member)
{
    T data{};
    FromJson(data, from.at(member));
    return data;
}

static void Demand(bool holds, const std::string& otherwise)
{
    if (!holds) throw std::runtime_error("the cup: " + otherwise);
}

static void CheckReward(const RewardInfo& reward)
{
    Demand(!ItemKind::Of(reward.itemId).sprite.empty(), fmt::format("there is no item '{}'", reward.itemId));
    // The type written in the data has to agree with the one that follows from the item id; a
    // count of zero or less fails as well.
    Demand(reward.count > 0 && reward.type == RewardInfo::GetRewardType(reward.itemId),
           fmt::format("{} of '{}' is no reward", reward.count, reward.itemId));
}

void CheckCup(const std::filesystem::path& assets)
{
    const JsonObject cup = ParseJson(ReadFile(assets / "MarshmallowCupData.json")).as_object();
    if (cup.contains("startReward")) CheckReward(Read<RewardInfo>(cup, "startReward"));
    const auto prizes = Read<RewardLadder>(cup, "rewardDatas");
    Demand(!prizes.steps.empty(), "it has no prizes");
    for (const RewardLadder::Step& step : prizes.steps)
    {
        Demand(step.goal > 0 && !step.rewards.empty(), "a prize costs nothing, or is none");
        for (const RewardInfo& reward : step.rewards) CheckReward(reward);
    }

    // From 21 moves only one could be taken, so 22 is the least from which both can go.
    constexpr int fewestMoves = 22; // two are taken away, but never below twenty
    const JsonObject stages = ParseJson(ReadFile(assets / "MarshmallowCupStageData.json")).as_object();
    std::set<int> filled;
    for (const auto& set : stages.at("StageSetsList").as_array())
        for (const int level : Read<std::vector<int>>(set.as_object(), "StageIDList"))
        {
            // Reached only for a set that lists a level, so a tier whose lists are empty stays out
            // of here and fails below if the cycle names it.
            filled.insert(Read<int>(set.as_object(), "Tier"));
            const std::filesystem::path file = assets / fmt::format("levels/MASTER/000_NORMAL/000_NORMAL/{}.json", level);
            Demand(std::filesystem::exists(file), fmt::format("there is no level {}", level));
            const int moves = Member(ParseJson(ReadFile(file)), "allowedMove").to_number<int>();
            Demand(moves >= fewestMoves, fmt::format("level {} has only {} moves", level, moves));
        }
    const auto tiers = Read<std::vector<int>>(stages, "TierCycleList");
    Demand(!tiers.empty(), "no difficulty comes first");
    for (const int tier : tiers) Demand(filled.contains(tier), fmt::format("difficulty {} has no levels", tier));
}
