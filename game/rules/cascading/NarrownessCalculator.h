#pragma once

#include "engine/core/Describe.h"
#include "game/Prelude.h"
#include "match3/model/EntityIndex.h"
#include "match3/play/INarrownessCalculator.h"

namespace Custom
{

/// How much one entity of a kind weighs among what is left to do.
struct EntityScoreSetting
{
    DESCRIBE_RECORD(EntityScoreSetting, entityIndex, alwaysCalculate, customByDurability, scoreMultiplier, customScoreMultipliers)
    EntityIndex entityIndex = EntityIndex::NONE;
    bool alwaysCalculate = false; // it counts without a mission too
    bool customByDurability = false; // the weight for each durability is listed
    float scoreMultiplier = 1;
    std::vector<float> customScoreMultipliers{1};

    EntityScoreSetting() = default;
    explicit EntityScoreSetting(EntityIndex entityIndex) : entityIndex(entityIndex) {}
};

NAMED_ENUM(DataSet, Master, B)

/// A level that begins with another score than its missions come to.
struct CustomNarrownessSetting
{
    DESCRIBE_RECORD(CustomNarrownessSetting, dataSet, levelIndex, customNarrowness)
    DataSet dataSet = DataSet::Master;
    int levelIndex = 0;
    float customNarrowness = 0;
};

struct NarrownessCalculateSetting
{
    DESCRIBE_RECORD(NarrownessCalculateSetting, entityScoreSettings, customNarrownessSettings)
    std::vector<EntityScoreSetting> entityScoreSettings;
    std::vector<CustomNarrownessSetting> customNarrownessSettings;
    std::vector<EntityScoreSetting> AlwaysCalculateSettings; // those of the list above

    static const EntityScoreSetting DefaultSetting;
    static NarrownessCalculateSetting LoadFromText();

    void Initialize();
    const EntityScoreSetting& GetSetting(EntityIndex entityIndex) const;
    const CustomNarrownessSetting* FindCustomSetting(std::string_view dataset, int levelIndex) const;

    /// False when a kind stands there twice, and which.
    bool SortAndValidate(EntityIndex& invalidIndex);
};

/// Measures how much of a level's missions is left, by weight. It begins where the level stands when it is made.
class NarrownessCalculator : public Object
{
public:
    explicit NarrownessCalculator(IGameController& controller);

    float InitialMissionScore() const { return initialMissionScore; }
    float CalculateCurrentScore() const;
    float CalculateRemainMissionRate() const; // in percent of the beginning
    float CalculateMissionScore(const Mission& mission) const;

    static float GetScore(const Entity& entity, bool checkDurability);
    static const NarrownessCalculateSetting& NarrownessSetting();

private:
    float CalculateScoreByDurabilityOnBoard(EntityIndex index) const;
    float CalculateDestroyDurabilityEntityMissionScore(const Mission& mission) const;

    Weak<IGameController> controller; // which owns this, or outlives it
    std::vector<EntityScoreSetting> alwaysCalculateSettings;
    float initialMissionScore = 0;
};

/// A strip weighs as many tiles as it still covers.
class RollupNarrownessCalculationStrategy : public INarrownessCalculationStrategy
{
public:
    std::optional<int> TryCalculateMissionScore(const Mission& mission, const IPlayGameController& controller) const override;
};

}
