// What happens to entities in play: PlayGameController's reports and its score.

#include "engine/core/GuardEach.h"
#include "match3/model/CameraParameter.h"
#include "match3/play/MissionKinds.h"
#include "match3/play/PlayGameController.h"

using namespace Engine;

namespace Gildrake
{

// ---- score

void PlayGameController::AddScore(int addedScore) { AddScoreWithList(addedScore, {}, nullptr); }

// Missions hear of the points first, then the total grows, then the view is told, so a mission
// that asks for Score meanwhile still sees the old total.
void PlayGameController::AddScoreWithList(int addedScore, const std::vector<Tile*>& tiles, Ptr<Entity> entity)
{
    // Zero and negative amounts end here, so the total can't fall and the view isn't called for
    // nothing.
    if (addedScore < 1) return;
    for (const Ref<Mission>& mission : Missions())
    {
        if (!mission.Get() || mission->Index() != MissionIndex::REACH_TO_SCORE) continue;
        // The Guard is inside the loop, so that a mission that fails keeps neither the other
        // missions nor the total from getting the points.
        if (auto* reach = CachedCast<ReachScoreMission>(mission.Get()))
            Guard([&] { HandleMissionResult(nullptr, nullptr, reach->OnScore(addedScore), *reach); });
    }
    score += addedScore;
    // The view gets the new total and the step: 100 with 30 added is told as 130 and 30.
    Tell([&](IPlayGameView& view) { view.OnChangeScore(score, addedScore, tiles, entity); });
}

void PlayGameController::AddMatchScore(int matchedCount, int combo, int destroyedScore, const std::vector<Tile*>& tiles, Ptr<Entity> entity)
{
    // Both parts go in as one sum, so 60 for the pieces and 40 for the match show as a single
    // change of 100. If the sum is 0 no change is shown, but the combo below still is.
    AddScoreWithList(destroyedScore + CalculateMatchScore(matchedCount, combo), tiles, entity);
    Tell([&](IPlayGameView& view) { view.OnCombo(combo); });
}

void PlayGameController::AddScoreOnSimulation(int score, const std::string& commentForLog)
{
    // This goes to the subscribers alone; the level's own score and its missions stay as they are.
    subjectManager.Send(&ISimulationEvent::AddScore, score, commentForLog);
}

// ---- missions

void PlayGameController::HandleMissionResult(Ptr<Tile> tile, Ptr<Entity> entity, MissionResult missionResult, Mission& mission)
{
    if (missionResult == MissionResult::CHANGED) Tell([&](IPlayGameView& view) { view.OnChangeMission(mission, tile, entity); });
    if (missionResult != MissionResult::ACHIEVED) return;
    // The entity hears of it before the view does. Score missions come with neither tile nor
    // entity, hence the check.
    if (entity) entity->OnAchieveMission(mission);
    // The task is started and not awaited, so play goes on while the achievement is being shown.
    Tell([&](IPlayGameView& view) { view.OnAchieveMission(mission, tile, entity).Start(); });
}

/// The missions of the camera's stage count too, but are not shown.
template <class Report> void PlayGameController::TellMissions(Tile& tile, Entity& entity, Report&& report)
{
    GuardEach(Missions(), [&](const Ref<Mission>& mission)
    {
        if (mission.Get()) HandleMissionResult(tile, entity, report(*mission), *mission);
    });
    if (!currentCamera) return;
    // The call to report is what makes these missions count. Its result is dropped, so the
    // entity's OnAchieveMission isn't called for them either.
    GuardEach(currentCamera->missions, [&](const Ref<Mission>& mission)
    {
        if (mission.Get()) report(*mission);
    });
}

// ---- entities that come, are hit and go

Ref<Entity> PlayGameController::CreateEntity(EntityIndex index)
{
    // Subscribers hear of the index before the entity is made.
    subjectManager.Send(&IPlayGameCreateEntityEvent::OnCreateEntity, *this, index);
    return GameController::CreateEntity(index);
}

void PlayGameController::SendCreateEntity(Tile& tile, Entity& createdEntity, bool isLoading, bool ignoreMission)
{
    if (!isLoading) Guard([&] { createdEntity.OnCreateInGame(*this, tile); });
    // ignoreMission holds back the score as well as the missions; the states and the view are told
    // in either case.
    if (!ignoreMission)
    {
        AddScoreWithList(createdEntity.CreateScore(), {&tile}, createdEntity);
        TellMissions(tile, createdEntity, [&](Mission& mission) { return mission.OnCreateEntity(tile, createdEntity); });
    }
    GuardEach(states, [&](const auto& state) { state.second->OnCreateEntity(createdEntity); });
    if (createdEntity.Index() == EntityIndex::MULTI_ENTITY) return; // what was in it has taken its place, and is shown
    Tell([&](IPlayGameView& view) { view.OnCreateEntity(tile, createdEntity); });
}

void PlayGameController::SendHitEntity(Tile& tile, Entity& entity, HitType hitType)
{
    // There is no flag here as there is for destruction, so an entity that is hit three times
    // scores three times.
    if (const int score = entity.HitScore(); score > 0) AddScoreWithList(score, {&tile}, entity);
    TellMissions(tile, entity, [&](Mission& mission) { return mission.OnHitEntity(tile, entity); });
    GuardEach(states, [&](const auto& state) { state.second->OnHitEntity(entity); });
}

Task<> PlayGameController::SendDestroyEntity(Tile& tile, Entity& destroyedEntity, bool ignoreMission, bool ignoreEffect, HitType hitType)
{
    // A hearer below may let go of the entity, so this reference keeps it alive until the method
    // returns.
    const Ref<Entity> kept(&destroyedEntity);
    const auto tell = [&](Tile* other) { Guard([&] { other->OnDestroyEntities(*this, tile, destroyedEntity); }); };
    // An ordinary entity is told to the tiles that the board lists under IHearsDestruction, which
    // spares a walk over the whole board. A tile that has to react must be in that list.
    if (!destroyedEntity.As<IRect>()) std::ranges::for_each(board.With<IHearsDestruction>(), tell);
    else std::ranges::for_each(Tiles(), tell); // it may stand on others too
    if (!ignoreMission)
    {
        if (!destroyedEntity.DidCalculatedScore())
        {
            // The flag is set before the points are given, so a second report of the same entity,
            // even one caused by these points, adds none. Missions don't look at the flag and hear
            // each report that doesn't ignore them.
            destroyedEntity.SetDidCalculatedScore(true);
            AddScoreWithList(destroyedEntity.DestroyScore(), {&tile}, destroyedEntity);
        }
        TellMissions(tile, destroyedEntity, [&](Mission& mission) { return mission.OnDestroyEntity(tile, destroyedEntity); });
    }
    GuardEach(states, [&](const auto& state) { state.second->OnDestroyEntity(tile, destroyedEntity); });

    // With a view, subscribers hear of the destruction when it has been shown. Without one they
    // hear at once and the returned task is already done, so a simulation doesn't wait.
    if (view) return ShowDestroyedEntity(tile, destroyedEntity, ignoreEffect);
    subjectManager.Send(&IPlayGameDestroyEntityEvent::OnDestroyEntity, tile, destroyedEntity);
    return Task<>::Done();
}

Task<> PlayGameController::ShowDestroyedEntity(Tile& tile, Entity& destroyedEntity, bool ignoreEffect)
{
    {
        // The inner block ends the hold before the event below goes out, so subscribers meet the
        // tile without it.
        const TileHold hold = tile.HoldDrop();
        co_await view->OnDestroyEntity(tile, destroyedEntity, ignoreEffect);
    }
    subjectManager.Send(&IPlayGameDestroyEntityEvent::OnDestroyEntity, tile, destroyedEntity);
}

void PlayGameController::OnCreateEntityAtCreator(Tile& tile, const std::vector<Ref<Entity>>& createdEntities)
{
    for (const Ref<Entity>& entity : createdEntities)
        subjectManager.Send(&IPlayGameCreateEntityAtCreator::OnCreateEntityWithDrop, *this, tile, *entity);
}

void PlayGameController::OnHit(Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility)
{
    subjectManager.Send(&IPlayGameHitEvent::OnHit, *this, tile, entity, hitType, hitAbility);
}

void PlayGameController::OnSplashHit(Tile& tile, Tile& caller, HitType hitType, Entity* hitEntity, Entity& entity, Ability* hitAbility)
{
    subjectManager.Send(&IPlayGameSplashHitEvent::OnSplashHit, *this, tile, caller, hitType, hitEntity, entity, hitAbility);
}

void PlayGameController::OnShuffle() { subjectManager.Send(&IPlayGameShuffleEvent::OnShuffle); }
void PlayGameController::OnCascade(int count) { subjectManager.Send(&IPlayGameCascadeEvent::OnCascade, count); }

// ---- entities that change and move

void PlayGameController::OnAddEntity(Tile& root, Tile& tile, Entity& entity)
{
    Tell([&](IPlayGameView& view) { view.OnAddEntity(root, tile, entity); });
}
void PlayGameController::OnUpdateTile(Tile& tile)
{
    Tell([&](IPlayGameView& view) { view.OnUpdateTile(tile); });
}
// With one tile the view gets OnUpdateEntity; the overload with a start and an end calls
// OnChangeEntity instead.
void PlayGameController::OnChangeEntity(Tile& tile, Entity& entity)
{
    Tell([&](IPlayGameView& view) { view.OnUpdateEntity(tile, entity); });
}
void PlayGameController::OnChangeEntity(Tile& start, Tile& end, Entity& entity)
{
    Tell([&](IPlayGameView& view) { view.OnChangeEntity(start, end, entity); });
}

std::vector<Ref<Entity>> PlayGameController::MoveEntities(Tile& toTile, const std::vector<Ref<Entity>>& moveEntities)
{
    // Detaching has to come first, or the newcomers could be taken off again with the old
    // entities. The caller gets what stood here and must place it: moving A onto the tile of B
    // leaves A there and returns B. The view isn't told.
    std::vector<Ref<Entity>> detached = toTile.DetachCanMoveEntities();
    toTile.AddOrUpdateEntities(moveEntities);
    return detached;
}

Task<> PlayGameController::OnMoveEntities(Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> moveEntities)
{
    // The entities are told while the list is still whole, since the next line may move it away.
    // They hear of the move without a view too.
    for (const Ref<Entity>& entity : moveEntities) entity->OnMoved(*this, fromTile, toTile);
    return Show([&](IPlayGameView& view) { return view.OnMoveEntities(fromTile, toTile, std::move(moveEntities)); });
}

Task<> PlayGameController::OnMoveEntitiesAsync(Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> moveEntities)
{
    // The hold lives in the coroutine, so it lasts until the move has been shown, and it covers
    // the target tile, not the one left behind. The list is taken by value because the caller's
    // own may be gone by then.
    const TileHold hold = toTile.HoldDrop();
    co_await OnMoveEntities(fromTile, toTile, std::move(moveEntities));
}

// As in the operations below, the caller gets the view's task to wait for, or a finished one if
// there is no view. Show puts no Guard round the call, so what it throws reaches the caller,
// unlike with Tell.
Task<> PlayGameController::OnHitEntity(Tile& tile, Entity& entity, HitType hitType)
{
    return Show([&](IPlayGameView& view) { return view.OnHitEntity(tile, entity, hitType); });
}

Task<> PlayGameController::OnMove(Tile& dropFromTile, Tile& tile)
{
    return Show([&](IPlayGameView& view) { return view.OnMove(dropFromTile, tile); });
}

Task<> PlayGameController::OnMoveOnly(Entity& entity, Tile& dropFromTile, Tile& tile)
{
    return Show([&](IPlayGameView& view) { return view.OnMoveOnly(entity, dropFromTile, tile); });
}

Task<> PlayGameController::OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity)
{
    return Show([&](IPlayGameView& view) { return view.OnConvert(tile, entity, previousEntity); });
}

// This just shows the booster; score, missions, states and subscribers aren't reached from here.
Task<> PlayGameController::OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason reason)
{
    return Show([&](IPlayGameView& view) { return view.OnCreateBooster(tile, entity, previousEntity, reason); });
}

}
