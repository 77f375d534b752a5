/*
 * Holds the rules for charging the characters' boosters and for letting special pieces and
 * treasures fall. A booster setting is a mission with a goal plus the pieces it yields, both put
 * into the parameter by the common constructor; the classes for the characters only supply the
 * values. A spawn setting is asked in two steps, CanSpawn() and then Spawn(), and both look at the
 * board afresh, comparing what lies there with what missions or collecting locks still need.
 */
#include "game/rules/definition/CustomGlobalSettings.h"

#include "engine/core/Random.h"
#include "game/rules/board/CustomHitRandomPiece.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/definition/CustomMissions.h"
#include "game/rules/overlays/CustomCollectEntityLock.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

// ---- character boosters

BoosterGlobalSettingIndex CustomCharacterBoosterIndex::GetRandomIndex()
{
    // Range() leaves out its upper bound, hence the + 1: with MaxIndex 2 it yields 0, 1 or 2, so
    // Red, Yellow or Blue, and never Green or Rainbow.
    return BoosterGlobalSettingIndex(Random::Range(0, MaxIndex + 1));
}

CustomBoosterGlobalSetting::CustomBoosterGlobalSetting(IGameInitializer& initializer, BoosterGlobalSettingIndex index,
                                                       Ref<Entity> missionEntity, int basicGoalCount,
                                                       std::vector<Ref<Entity>> createBoosters)
    : BoosterGlobalSetting(initializer, index)
{
    auto mission = New<CustomDestroyEntityMission>(std::move(missionEntity));
    mission->SetGoal(basicGoalCount);
    parameter.boosterMission = mission;
    parameter.createBoosters = std::move(createBoosters);
}

std::vector<Ref<CustomBoosterGlobalSetting>> CustomBoosterGlobalSetting::OfAll(IGameInitializer& game)
{
    // In the order of the booster indices, where Blue is 2 and Green is 3. The colour indices have
    // these two the other way round, so the one must not be used for the other.
    return {New<CustomRedBoosterGlobalSetting>(game), New<CustomYellowBoosterGlobalSetting>(game),
            New<CustomBlueBoosterGlobalSetting>(game), New<CustomGreenBoosterGlobalSetting>(game),
            New<CustomRainbowBoosterGlobalSetting>(game)};
}

Ref<CustomBoosterGlobalSetting> CustomBoosterGlobalSetting::GetDefault(BoosterGlobalSettingIndex index)
{
    // Makes all the settings anew and keeps the one that fits, so the caller may change the result
    // without touching any level. Must not be called while the shared initializer is being
    // constructed, because Initializer() would then enter its own static initialisation again.
    for (const Ref<CustomBoosterGlobalSetting>& setting : OfAll(CustomGameInitializer::Initializer()))
        if (setting->parameter.index == index) return setting;
    return nullptr;
}

// Passes this setting on to whatever has registered in Initialized; the controller is not handed
// over.
void CustomBoosterGlobalSetting::AfterInitialize(IGameController&) { Initialized.Run(*this); }

static Ref<Entity> PieceOf(ColorIndex color) { return New<NormalPiece>(color); }

// BasicGoalCount is the constant of the class itself, here and in the constructors below: 25 red
// pieces bring two fly-away pieces, while yellow asks for 50.
CustomRedBoosterGlobalSetting::CustomRedBoosterGlobalSetting(IGameInitializer& initializer)
    : CustomBoosterGlobalSetting(initializer, CustomCharacterBoosterIndex::Red, PieceOf(CustomColorIndex::RED), BasicGoalCount,
                                 {New<CustomFlyAwayPiece>(), New<CustomFlyAwayPiece>()})
{}

CustomYellowBoosterGlobalSetting::CustomYellowBoosterGlobalSetting(IGameInitializer& initializer)
    : CustomBoosterGlobalSetting(initializer, CustomCharacterBoosterIndex::Yellow, PieceOf(CustomColorIndex::YELLOW), BasicGoalCount,
                                 {New<CustomRainbowPiece>(0)})
{}

CustomBlueBoosterGlobalSetting::CustomBlueBoosterGlobalSetting(IGameInitializer& initializer)
    : CustomBoosterGlobalSetting(initializer, CustomCharacterBoosterIndex::Blue, PieceOf(CustomColorIndex::BLUE), BasicGoalCount,
                                 {New<CustomBombPiece>()})
{}

// One line piece for each direction, so that the two differ.
CustomGreenBoosterGlobalSetting::CustomGreenBoosterGlobalSetting(IGameInitializer& initializer)
    : CustomBoosterGlobalSetting(initializer, CustomCharacterBoosterIndex::Green, PieceOf(CustomColorIndex::GREEN), BasicGoalCount,
                                 {New<CustomLinePiece>(LineDirection::HORIZONTAL), New<CustomLinePiece>(LineDirection::VERTICAL)})
{}

CustomRainbowBoosterGlobalSetting::CustomRainbowBoosterGlobalSetting(IGameInitializer& initializer)
    : CustomBoosterGlobalSetting(initializer, CustomCharacterBoosterIndex::Rainbow, New<RainbowPiece>(), BasicGoalCount,
                                 {New<CustomHitRandomPiece>(20)})
{
    // The base's mission knows only the rainbow piece, so the other special pieces are kept here
    // for IsValidTarget(). at() throws if the game has no template of a kind.
    for (const EntityIndex kind : {EntityIndex::FLY_AWAY_PIECE, EntityIndex::BOMB_PIECE, EntityIndex::LINE_PIECE})
        missionEntities.push_back(initializer.EntityTemplates().at(kind));
}

bool CustomRainbowBoosterGlobalSetting::IsValidTarget(const Entity& collectedEntity) const
{
    // There is no tile to pass, as only the kinds are compared. A rainbow piece passes by the
    // base's check, a line, bomb or fly-away piece by the list.
    const auto counts = [&](const Ref<Entity>& entity) { return collectedEntity.IsValidMission(nullptr, *entity); };
    return BoosterGlobalSetting::IsValidTarget(collectedEntity) || std::ranges::any_of(missionEntities, counts);
}

// ---- creators

bool CustomSpawnPieceGlobalSetting::CanSpawn(IPlayGameController& controller)
{
    if (!parameter.creatorEntity) return false;
    return Guard([&]
    {
        const Entity& entity = *parameter.creatorEntity;
        const int count = GetEntityCount(controller, entity);
        // Once the missions are covered, only collecting locks can justify another piece. If those
        // want more, the piece still has to be due like any other.
        if (IsCovered(controller, entity, count))
        {
            // Without locks both sums below would be 0 and the answer the same; this saves two
            // walks over the board.
            if (controller.GetEntityCount(EntityIndex::COLLECT_ENTITY_LOCK) == 0) return false;
            // Pieces already inside a lock cannot fill what is still open, so only those outside
            // count. With 5 on the board, 2 of them inside, and 3 still to collect, 5 - 2 >= 3
            // holds and none is made; with 4 still to collect one may come.
            if (count - GetEntityCountInCollector(controller, entity) >= GetRemainCountOfEntityCollector(controller, entity)) return false;
        }
        return IsDue(controller, count);
    });
}

/// The sum over the locks that collect such an entity.
template <class Value> static int SumOfCollectors(const IPlayGameController& controller, const Entity& entity, Value&& value)
{
    int sum = 0;
    for (const Tile* tile : controller.PlayingTiles())
    {
        const auto* lock = tile->GetEntity<CustomCollectEntityLock>();
        // Only the root tile adds the value: a lock with durability 5 that is found on four tiles
        // counts 5 and not 20. A lock without a target is passed over.
        if (lock && lock->IsRootTile(*tile) && lock->TargetEntity() && entity.IsValidMission(tile, *lock->TargetEntity()))
            sum += value(*lock);
    }
    return sum;
}

int CustomSpawnPieceGlobalSetting::GetRemainCountOfEntityCollector(const IPlayGameController& controller, const Entity& createEntity) const
{
    // The durability of a lock is the number that it still has to collect.
    return SumOfCollectors(controller, createEntity, [](const CustomCollectEntityLock& lock) { return lock.Durability(); });
}

int CustomSpawnPieceGlobalSetting::GetEntityCountInCollector(const IPlayGameController& controller, const Entity& createEntity) const
{
    return SumOfCollectors(controller, createEntity,
                           [&](const CustomCollectEntityLock& lock) { return lock.GetInsideEntityCount(controller, createEntity); });
}

// The smallest treasure is only the prototype for the base; which one really falls is decided by
// the mission in Spawn().
CustomTreasureSpawnGlobalSetting::CustomTreasureSpawnGlobalSetting(IGameInitializer& initializer)
    : SpawnPieceGlobalSetting(initializer, New<CustomTreasurePiece>(CustomTreasurePiece::TYPE::R1X1))
{}

// Writes lacking only when it finds a mission, so look at the result first. A mission that is
// found may still lack nothing: the number can be 0 or negative when enough treasures lie on the
// board.
const Mission* CustomTreasureSpawnGlobalSetting::FindMostLacking(IPlayGameController& controller, int& lacking) const
{
    const Mission* found = nullptr;
    for (const Ref<Mission>& mission : controller.Missions())
    {
        const Entity* treasure = mission ? mission->MissionEntity() : nullptr;
        if (!treasure || treasure->Index() != EntityIndex::TREASURE_PIECE) continue;
        const int lacks = mission->GetRemainCount(controller) - GetEntityCount(controller, *treasure);
        // Only a larger lack replaces the one found, so the first wins a tie. If 3 remain and 1 is
        // on the board, the lack is 2; a later mission with 2 remaining and none there also lacks
        // 2 and changes nothing, but one that lacks 3 takes over.
        if (found && lacks <= lacking) continue;
        found = mission.Get();
        lacking = lacks;
    }
    return found;
}

bool CustomTreasureSpawnGlobalSetting::CanSpawn(IPlayGameController& controller)
{
    return Guard([&]
    {
        int lacking = 0;
        if (!FindMostLacking(controller, lacking) || lacking < 1) return false;
        const int count = controller.GetEntityCount(EntityIndex::TREASURE_PIECE);
        // Below the minimum a treasure comes at once, whatever the turn limits say. From there up
        // to the maximum it also needs the waiting turns to be over and room in this turn's count.
        // The count covers treasures of every kind, unlike the lack, which is reckoned for one
        // kind.
        if (count < parameter.minCount) return true;
        return count < parameter.maxCount && remainTurn < 1 && spawnCount < parameter.spawnCountPerTurn;
    });
}

Ref<Entity> CustomTreasureSpawnGlobalSetting::Spawn(IPlayGameController& controller)
{
    // Counts before the search, so the turn's limit is used up even if no mission is found and the
    // result is null.
    AddSpawnCount();
    return Guard([&]
    {
        int lacking = 0;
        const Mission* mission = FindMostLacking(controller, lacking);
        // A copy, so that the mission keeps its own entity. The lack is not tested here, so
        // CanSpawn() has to be asked first.
        return mission ? mission->MissionEntity()->Clone() : nullptr;
    });
}

int CustomTreasureSpawnGlobalSetting::GetEntityCount(IPlayGameController& controller, const Entity& entity) const
{
    return int(std::ranges::count_if(controller.Tiles(), [&](const Tile* tile) { return tile->HasEntityByCompareTo(entity); }));
}

}
