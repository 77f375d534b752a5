/*
 * Limits how often one kind of entity is spawned. OnStartGame and OnStartNewTurn keep the
 * countdown and the count of the turn, CanSpawn weighs them against the board and the missions,
 * and Spawn makes the entity and counts it. Who makes the entity without Spawn has to call
 * AddSpawnCount, or neither the limit of the turn nor the interval sees it.
 */
#include "match3/model/SpawnPieceGlobalSetting.h"

#include "match3/model/IPlayGameController.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/Mission.h"

using namespace Engine;

namespace Gildrake
{

SpawnPieceGlobalSetting::SpawnPieceGlobalSetting(IGameInitializer& initializer, Ref<Entity> creatorEntity)
    : GlobalSettingWithParameter(GlobalSettingIndex::SPAWN_PIECE, initializer)
{
    parameter.creatorEntity = std::move(creatorEntity);
    parameter.maxCount = 100;
    parameter.spawnCountPerTurn = 1;
}

bool SpawnPieceGlobalSetting::IsEqual(const GlobalSetting* other) const
{
    const auto* spawn = CachedCast<const SpawnPieceGlobalSetting>(other);
    // Settings without a creator entity equal nothing, not even each other.
    return spawn && spawn->Index() == Index() && parameter.creatorEntity.Get() && spawn->parameter.creatorEntity.Get() &&
           spawn->parameter.creatorEntity->IsValidCreation(*parameter.creatorEntity);
}

void SpawnPieceGlobalSetting::OnStartGame(IPlayGameController& controller)
{
    spawnedPreviousTurn = false;
    remainTurn = parameter.generateInterval;
    spawnCount = 0;
    controller.GetSubjectManager().SubscribeSubjects(*this);
}

void SpawnPieceGlobalSetting::OnStartNewTurn(IPlayGameController& controller)
{
    // The interval starts again only after a turn that spawned. With an interval of 2, a spawn at
    // 0 makes the next turn 1 and the one after it 0; without a spawn the countdown runs on below
    // zero and stays due.
    if (spawnedPreviousTurn && remainTurn < 1) remainTurn = parameter.generateInterval;
    spawnedPreviousTurn = false;
    --remainTurn;
    spawnCount = 0;
}

bool SpawnPieceGlobalSetting::CanSpawn(IPlayGameController& controller)
{
    if (!parameter.creatorEntity.Get()) return false;
    return Guard([&]
    {
        const Entity& entity = *parameter.creatorEntity;
        const int count = GetEntityCount(controller, entity);
        return !IsCovered(controller, entity, count) && IsDue(controller, count);
    });
}

bool SpawnPieceGlobalSetting::IsCovered(const IPlayGameController& controller, const Entity& entity, int count)
{
    return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
    { return mission && mission->IsValid(nullptr, entity) && mission->IsSuppressSpawn() && count >= mission->GetRemainCount(controller); });
}

bool SpawnPieceGlobalSetting::IsDue(IPlayGameController& controller, int count)
{
    // Below the minimum neither the interval, the limit of the turn nor chance has a say.
    if (count < parameter.minCount) return true;
    if (count >= parameter.maxCount || remainTurn >= 1 || spawnCount >= parameter.spawnCountPerTurn) return false;
    // With 5 on the board and 45 placeable tiles the rate is 5 / 50 = 0.1. The 1 avoids a division
    // by zero on an empty board.
    const float rate = float(count) / float(std::max(1, GetPlaceableTileCount(controller) + count));
    // A number is drawn only when the rate allows a spawn, so changing this order changes the
    // random sequence of a level.
    return rate <= parameter.maxRate && controller.Random().NextDouble() <= parameter.spawnProbability;
}

int SpawnPieceGlobalSetting::GetEntityCount(IPlayGameController& controller, const Entity& createEntity) const
{
    return createEntity.SeparateSpawnSettingByDisplayType() ? controller.GetEntityCount(createEntity)
                                                            : controller.GetEntityCount(createEntity.Index());
}

int SpawnPieceGlobalSetting::GetPlaceableTileCount(const IGameController& controller) const
{
    const auto isPlaceable = [](const Tile* tile)
    {
        return tile->Visible() && !tile->HasLock() &&
               std::ranges::none_of(tile->Entities(), [](const Entity* entity) { return entity->PreventMatch(); });
    };
    return int(std::ranges::count_if(controller.Tiles(), isPlaceable));
}

Ref<Entity> SpawnPieceGlobalSetting::Spawn(IPlayGameController& controller)
{
    // Counted before the entity is made, so a failed attempt uses up its turn as well.
    AddSpawnCount();
    return Guard([&]
    {
        Ref<Entity> spawned = parameter.creatorEntity->Clone();
        spawned->OnCreateInGame(controller);
        return spawned;
    });
}

void SpawnPieceGlobalSetting::AddSpawnCount()
{
    ++spawnCount;
    spawnedPreviousTurn = true;
}

}
