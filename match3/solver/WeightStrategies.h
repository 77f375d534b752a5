/*
 * Offers two interchangeable sets of solver weights behind one interface. One is constant and
 * keeps no state. The other holds a record that is filled on first use, and its getters go through
 * that record, so a change made through ScoreWeightInstance shows in the next query.
 */
#pragma once

#include "match3/solver/ISolver.h"

namespace Gildrake
{

class DefaultWeightStrategy : public IWeightStrategy
{
public:
    int MissionWeight() override { return 10000; }
    int ExtraWeight() override { return 1000; }
    int GetEntityHitWeight(const Entity& entity) override;
    int GetEntityCreateWeight(EntityIndex entityIndex) override;
    float GetMissionEntityWeight(const Entity& entity) override { return 1; }
    // Urgency rises as the count falls: 5 left gives 2 * 10000 = 20000, 0 left gives 120000, and
    // from 6 up it is a flat 10000.
    float GetTimeBombScore(int leftCount) override { return float(MissionWeight() * (leftCount < 6 ? 12 - 2 * leftCount : 1)); }
    int GetMergeWeight(EntityIndex index1, EntityIndex index2) override { return ExtraWeight(); }
};

/// Weights from a file, to be tuned. A kind that is met and is not in it is entered with 1.
class FileWeightStrategy : public IWeightStrategy
{
public:
    static constexpr const char* Path = "Assets/Resources/ScoreWeight.json";

    struct ScoreWeight
    {
        DESCRIBE_RECORD(ScoreWeight, missionWeight, extraWeight, entityWeight, missionEntityWeight)

        int missionWeight = 20, extraWeight = 15;
        std::map<std::string, int> entityWeight{{"NORMAL_PIECE", 1}}; // by the name of the kind
        std::map<std::string, float> missionEntityWeight{{"NORMAL_PIECE", 1}};
    };

    ScoreWeight& ScoreWeightInstance(); // read when it is first asked for
    // Loads the record first if nothing has asked for it yet, so a save without earlier queries
    // keeps the file's numbers.
    void Save();

    int MissionWeight() override { return ScoreWeightInstance().missionWeight; }
    int ExtraWeight() override { return ScoreWeightInstance().extraWeight; }
    int GetEntityHitWeight(const Entity& entity) override;
    int GetEntityCreateWeight(EntityIndex entityIndex) override { return 1; }
    float GetMissionEntityWeight(const Entity& entity) override;
    float GetTimeBombScore(int leftCount) override { return float(ExtraWeight()); }
    int GetMergeWeight(EntityIndex index1, EntityIndex index2) override { return ExtraWeight(); }

private:
    // Empty until the first request. It is not emptied again, so later edits of the file stay
    // unseen by this object.
    std::optional<ScoreWeight> weights;
};

}
