/*
 * Weighs what is left of a level's missions and compares it with the weight at the start. The
 * weights come from a table that is loaded once, by kind of entity and, where it says so, by
 * durability. A calculator fixes its starting score when it is made, and later scores are measured
 * from the board and the missions as they then stand. Some kinds count even without a mission.
 */
#include "game/rules/cascading/NarrownessCalculator.h"

#include "engine/core/Words.h"
#include "foundation/utility/JsonTextAssetLoader.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/MissionKinds.h"

namespace Custom
{

// ---- the setting

[[clang::no_destroy]] const EntityScoreSetting NarrownessCalculateSetting::DefaultSetting;

NarrownessCalculateSetting NarrownessCalculateSetting::LoadFromText()
{
    NarrownessCalculateSetting setting;
    Q7NModule::Utility::JsonTextAssetLoader<NarrownessCalculateSetting>("NarrownessCalculateSetting", {}).TryLoad(setting);
    setting.Initialize();
    return setting;
}

void NarrownessCalculateSetting::Initialize()
{
    // Cleared first, so that a second call does not list the kinds twice. The copies do not follow
    // later changes of entityScoreSettings.
    AlwaysCalculateSettings.clear();
    std::ranges::copy_if(entityScoreSettings, std::back_inserter(AlwaysCalculateSettings), &EntityScoreSetting::alwaysCalculate);
}

const EntityScoreSetting& NarrownessCalculateSetting::GetSetting(EntityIndex entityIndex) const
{
    // A kind without an entry gets the default setting, which has a weight of 1 for each point of
    // durability.
    const auto found = std::ranges::find(entityScoreSettings, entityIndex, &EntityScoreSetting::entityIndex);
    return found == entityScoreSettings.end() ? DefaultSetting : *found;
}

const CustomNarrownessSetting* NarrownessCalculateSetting::FindCustomSetting(std::string_view dataset, int levelIndex) const
{
    // Levels of the daily event take no custom score, whatever their index.
    if (DynamicThemeHelper::CurrentTheme() == DynamicThemeHelper::Theme::DailyEvent) return nullptr;
    for (const CustomNarrownessSetting& setting : customNarrownessSettings)
        if (setting.levelIndex == levelIndex && IsSameWord(NameOf(setting.dataSet), dataset)) return &setting;
    return nullptr;
}

bool NarrownessCalculateSetting::SortAndValidate(EntityIndex& invalidIndex)
{
    invalidIndex = EntityIndex::NONE;
    std::ranges::stable_sort(entityScoreSettings, {},
                             [](const EntityScoreSetting& each) { return std::pair(each.alwaysCalculate, each.entityIndex); });
    // The sort puts alwaysCalculate before the kind, so two entries of one kind need not be
    // neighbours. The set finds them wherever they stand; with several repeated kinds, the last
    // one found is reported.
    std::set<EntityIndex> kinds;
    for (const EntityScoreSetting& setting : entityScoreSettings)
        if (!kinds.insert(setting.entityIndex).second) invalidIndex = setting.entityIndex;
    std::ranges::stable_sort(customNarrownessSettings, {},
                             [](const CustomNarrownessSetting& each) { return std::pair(each.dataSet, each.levelIndex); });
    return kinds.size() == entityScoreSettings.size();
}

// ---- the calculator

const NarrownessCalculateSetting& NarrownessCalculator::NarrownessSetting()
{
    [[clang::no_destroy]] static const NarrownessCalculateSetting setting = NarrownessCalculateSetting::LoadFromText();
    return setting;
}

NarrownessCalculator::NarrownessCalculator(IGameController& controller) : controller(&controller)
{
    for (const EntityScoreSetting& setting : NarrownessSetting().AlwaysCalculateSettings)
    {
        const auto isAboutIt = [&](const Ref<Mission>& mission)
        { return mission && mission->MissionEntity() && mission->MissionEntity()->Index() == setting.entityIndex; };
        // A kind that has a mission is left out, since it would be counted twice. The choice is
        // made once: a kind that is not on the board at the start stays out for the whole level.
        if (controller.GetEntityCount(setting.entityIndex) >= 1 && std::ranges::none_of(controller.Missions(), isAboutIt))
            alwaysCalculateSettings.push_back(setting);
    }
    const CustomNarrownessSetting* custom =
        NarrownessSetting().FindCustomSetting(LevelDownloadHelper::GetCurrentLevelPostfix(), CurrentGameData::LevelIndex());
    // The list above must be filled by now, because CalculateCurrentScore adds its kinds. A custom
    // score replaces the whole sum.
    initialMissionScore = custom ? custom->customNarrowness : CalculateCurrentScore();
}

float NarrownessCalculator::CalculateCurrentScore() const
{
    float score = 0;
    for (const Ref<Mission>& mission : controller->Missions())
        if (mission) score += CalculateMissionScore(*mission);
    for (const EntityScoreSetting& setting : alwaysCalculateSettings) score += CalculateScoreByDurabilityOnBoard(setting.entityIndex);
    return score;
}

float NarrownessCalculator::CalculateRemainMissionRate() const
{
    const float score = CalculateCurrentScore();
    // Avoids a division by zero: from a start of 0, whatever is left counts as everything.
    if (initialMissionScore == 0) return score > 0 ? 100 : 0;
    // A score of 5 after a start of 20 gives 25. The score can rise above the start, when a board
    // gains entities or a custom start is low, and is then held at 100.
    return std::clamp(score / initialMissionScore, 0.0f, 1.0f) * 100;
}

float NarrownessCalculator::CalculateMissionScore(const Mission& mission) const
{
    const int remain = mission.GetRemainCount(*controller);
    const Entity* entity = mission.MissionEntity();
    if (remain < 1 || !entity) return 0;
    // This kind weighs by what stands on the board; the remaining count just decides whether it
    // weighs at all.
    if (entity->Index() == EntityIndex::PERMANENT_RECHARGEABLE_BLOCKER_PIECE) return CalculateScoreByDurabilityOnBoard(entity->Index());
    const bool countsHits =
        dynamic_cast<const EliminateDurabilityEntityMission*>(&mission) || dynamic_cast<const HitEntityMission*>(&mission);
    // Here the remaining count is in entities, not in hits, so their durabilities have to be added
    // up. Two entities with durabilities 3 and 1 and a weight of 1 come to 4, not 2. Missions that
    // count hits go on to the product below.
    if (entity->As<IDurability>() && !countsHits) return CalculateDestroyDurabilityEntityMissionScore(mission);
    return GetScore(*entity, false) * float(remain);
}

float NarrownessCalculator::GetScore(const Entity& entity, bool checkDurability)
{
    const EntityScoreSetting& setting = NarrownessSetting().GetSetting(entity.Index());
    const IDurability* durable = checkDurability ? entity.As<IDurability>() : nullptr;
    const int durability = durable ? durable->Durability() : 1;
    const std::vector<float>& listed = setting.customScoreMultipliers;
    // Without a list the weight grows evenly: a multiplier of 2 and a durability of 3 give 6.
    if (!setting.customByDurability || listed.empty()) return setting.scoreMultiplier * float(durability);
    // The list begins with durability 1, and its ends hold for whatever lies beyond them. With {1,
    // 2.5}, durability 2 gives 2.5, and so does 4, while 0 gives 1.
    return listed[size_t(std::clamp(durability - 1, 0, int(listed.size()) - 1))];
}

float NarrownessCalculator::CalculateScoreByDurabilityOnBoard(EntityIndex index) const
{
    float score = 0;
    for (const Tile* tile : controller->Tiles())
    {
        const Entity* entity = tile->GetEntity(index);
        if (entity && GildrakeCustomExtension::IsOnRoot(*entity, *tile)) score += GetScore(*entity, true);
    }
    return score;
}

float NarrownessCalculator::CalculateDestroyDurabilityEntityMissionScore(const Mission& mission) const
{
    const Entity& entity = *mission.MissionEntity();
    const float score = CalculateScoreByDurabilityOnBoard(entity.Index());
    // The mission can ask for more than the board holds: 5 to go with 3 on the board leaves 2
    // missing. With enough on the board, all that stand there are weighed, even beyond the number
    // needed.
    const int missing = mission.GetRemainCount(*controller) - controller->GetEntityCount(entity);
    if (missing < 1) return score;

    // Those that are still to come count as the creators will make them.
    const std::vector<CreatorDetail>& creators = controller->Initializer().CreatorEntities();
    const auto made = std::ranges::find_if(creators, [&](const CreatorDetail& each) { return entity.IsValidCreation(*each.entity); });
    // Each missing one weighs with the durability of the first creator's entity that fits, or of
    // the mission's own entity if none does. Two missing with durability 2 and a weight of 1 add
    // 4.
    return score + GetScore(made == creators.end() ? entity : *made->entity, true) * float(missing);
}

std::optional<int> RollupNarrownessCalculationStrategy::TryCalculateMissionScore(const Mission& mission,
                                                                                 const IPlayGameController& controller) const
{
    // An empty result means that this strategy has no answer for the mission, which differs from a
    // score of 0.
    if (!mission.MissionEntity() || mission.MissionEntity()->Index() != EntityIndex::ROLL_UP) return {};
    return int(std::ranges::count_if(controller.PlayingTiles(), [](const Tile* tile) { return tile->HasEntity(EntityIndex::ROLL_UP); }));
}

}
