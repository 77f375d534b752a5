/*
 * Runs a game's level checks and answers whether an entity can still come onto the board in play.
 * VerifyAll takes the verifiers in turn and files what CheckLevel returns, which is the outcome of
 * the derived Check run under Guard. IsSpawnable asks one possible source after another; the boss
 * and the creators count only if IsValidSpawnSetting accepts their setting. A failure under either
 * guard becomes an answer, an error for a check and false for a source, and does not end the run.
 */
#include "match3/verification/ILevelVerify.h"

#include "match3/gimmicks/BossPiece.h"
#include "match3/gimmicks/Climbers.h"
#include "match3/gimmicks/Covers.h"
#include "match3/gimmicks/CreateSpecialPiecePanel.h"
#include "match3/gimmicks/Treasure.h"
#include "match3/matching/Creator.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/play/Mission.h"

using namespace Engine;

namespace Gildrake
{

std::optional<LevelVerifyResult> ILevelVerify::CheckLevel(IGameController& controller)
{
    return Guard([&]
    {
        // The result lives inside the guarded call, so whatever was found before a failure is
        // dropped with it.
        LevelVerifyResult result;
        Check(controller, result);
        return std::optional(std::move(result));
    });
}

void LevelVerifyUtility::VerifyAll(IGameController& controller, int levelIndex, AllLevelVerifyResult& all)
{
    for (const Ref<ILevelVerify>& each : controller.Initializer().Verifiers())
    {
        ILevelVerify& verifier = *each;
        // The empty braces are the warnings, which LevelVerifyResult declares first; the failure
        // message lands among the errors and is counted with them.
        const LevelVerifyResult result = verifier.CheckLevel(controller).value_or(LevelVerifyResult{{}, {"the check itself failed"}});
        const auto add = [&](const char* severity, const std::vector<std::string>& messages)
        {
            // Map entries come into being with the first message, so a verifier that finds nothing
            // is absent from the output. Two errors and one warning give three lines, errors
            // first, and raise the counts by 2 and 1.
            for (const std::string& message : messages)
                all.outputData[ShortName(typeid(verifier))][levelIndex].push_back(severity + message);
            return int(messages.size());
        };
        all.errorCount += add("error: ", result.errorMessages);
        all.warningCount += add("warning: ", result.warningMessages);
    }
}

// ---- where entities come from

bool LevelVerifyUtility::IsValidSpawnSetting(const SpawnPieceGlobalSetting& spawnSetting)
{
    const SpawnConditionParameter& record = spawnSetting.parameter;
    // A minimum of 1 is enough alone. With minCount 0, spawnCountPerTurn 2 and maxCount 0 nothing
    // comes, because the count per turn needs a maximum of at least 1 beside it.
    return record.minCount >= 1 || (record.spawnCountPerTurn >= 1 && record.maxCount >= 1);
}

static bool ComesFromSpreader(const IGameController& controller, const Entity& entity)
{
    return controller.GetEntityCount(EntityIndex::PERMANENT_PIECE_SPREADER) >= 1 &&
           Ptr(controller.GetGlobalSetting<SpreaderGlobalSetting>(GlobalSettingIndex::PIECE_SPREADER))
                   ->parameter.entity->CompareTo(&entity) == 0;
}

static bool ComesFromPanel(const Tile& tile, const Entity& entity)
{
    const auto* panel = tile.GetEntity<CreateSpecialPiecePanel>();
    return panel && std::ranges::any_of(panel->parameter.generatableEntities, [&](const MysteryProbability& choice)
    { return choice.probability > 0 && entity.CompareTo(choice.entity.Get()) == 0; });
}

static bool ComesFromBoss(const IGameController& controller, const Entity& entity)
{
    const std::vector<CreatorDetail>& attacks = controller.Initializer().BossAttackEntities();
    if (attacks.empty()) return false;
    const std::vector<CreatorDetail>& creators = controller.Initializer().CreatorEntities();
    const auto boss = std::ranges::find_if(creators, [](const CreatorDetail& detail) { return detail.entity->As<BossPiece>(); });
    // The guard in IsSpawnable catches this and answers false.
    if (boss == creators.end()) throw std::logic_error("the game has attacks of a boss, and no creator of one");
    const bool canSpawn = LevelVerifyUtility::IsValidSpawnSetting(*Ptr(controller.GetSpawnPieceGlobalSetting(*boss->entity)));
    if (canSpawn && entity.As<BossPiece>()) return true;

    const BossGlobalSettingParameter& record = Ptr(controller.GetGlobalSetting<BossGlobalSetting>(GlobalSettingIndex::BOSS))->parameter;
    const bool isWanted = std::ranges::any_of(controller.Missions(), [](const Ref<Mission>& mission)
    { return mission && mission->MissionEntity() && mission->MissionEntity()->As<BossPiece>(); });
    // Attack entities need a boss that takes part. With none on the board, a valid spawn setting
    // counts only if a mission wants a boss or spawnEvenIfNotInMission is set.
    const bool takesPart =
        controller.GetEntityCount(EntityIndex::BOSS_PIECE) >= 1 || (canSpawn && (isWanted || record.spawnEvenIfNotInMission));
    // A negative index turns into a huge size_t, so at() throws for it as it does for one past the
    // end.
    return takesPart && record.abilityTargetTileCount >= 1 && attacks.at(size_t(record.attackEntityIndex)).entity->CompareTo(&entity) == 0;
}

static bool ComesFromCreator(const IGameController& controller, const Tile& tile, const Entity& entity)
{
    if (!tile.HasCreator()) return false;
    const std::vector<CreatorSelectionParameter>& selections = Ptr(tile.GetEntity<Creator>())->parameter.creatorSelections;
    // The first matching selection decides alone, even if a later one matches too. Treasures match
    // by index, other entities by CompareTo.
    const auto first = std::ranges::find_if(selections, [&](const CreatorSelectionParameter& selection)
    {
        return entity.As<TreasurePiece>() ? selection.createdEntity->Index() == entity.Index()
                                          : selection.createdEntity->CompareTo(&entity) == 0;
    });
    if (first == selections.end() || !first->selected) return false;
    const SpawnPieceGlobalSetting* setting = controller.GetSpawnPieceGlobalSetting(*first->createdEntity);
    if (!setting) Log::Error(fmt::format("Target spawn setting is null: {0}", *first->createdEntity));
    return setting && LevelVerifyUtility::IsValidSpawnSetting(*setting);
}

bool LevelVerifyUtility::IsSpawnable(const IGameController& controller, const Entity& entity)
{
    return Guard([&]
    {
        // Climbers and durable covers have one source each, so the sources below are not asked
        // about them.
        if (entity.As<ClimberPiece>()) return controller.GetEntityCount(EntityIndex::CLIMBER_CHANGER) >= 1;
        if (entity.As<DurableCover>()) return controller.GetEntityCount(EntityIndex::MAKE_DURABLE_COVER_PANEL) >= 1;
        return ComesFromSpreader(controller, entity) ||
               std::ranges::any_of(controller.Tiles(), [&](const Tile* tile) { return ComesFromPanel(*tile, entity); }) ||
               ComesFromBoss(controller, entity) ||
               std::ranges::any_of(controller.Tiles(), [&](const Tile* tile) { return ComesFromCreator(controller, *tile, entity); });
    });
}

}
