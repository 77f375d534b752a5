/*
 * Declares the notices that a running level sends to subscribers, one interface with one method
 * for each kind, so a subscriber takes on only what it wants to hear. The sender names the method
 * by a member pointer, as the controller does in DecreaseAllowedMove. The methods return nothing,
 * so unlike the view's tasks they give the level nothing to wait for.
 */
#pragma once

#include "foundation/utility/SubjectManager.h"
#include "match3/model/EntityEnums.h"

namespace Gildrake
{

using Q7NModule::Vessimer::ISubjectEvent;
using Q7NModule::Vessimer::SubjectManager;

class MergeCondition;

// What a level in play announces. Whoever wants to hear it subscribes to the controller's SubjectManager.

struct IAllowedMoveEvent : ISubjectEvent
{
    // Gets the number after the decrease: going from 10 to 9 sends 9. The view has been told by
    // then.
    virtual void OnDecreaseAllowedMove(int allowedMove) = 0;
};

struct IPlayGameStartNewTurnEvent : ISubjectEvent
{
    virtual void OnStartNewTurn(IPlayGameController& controller) = 0;
};

struct IPlayGameCreateEntityEvent : ISubjectEvent
{
    // Tells only the kind, not where it was made; OnCreateEntityWithDrop passes the tile and the
    // entity instead.
    virtual void OnCreateEntity(IPlayGameController& controller, EntityIndex index) = 0;
};

struct IPlayGameCreateEntityAtCreator : ISubjectEvent
{
    virtual void OnCreateEntityWithDrop(IPlayGameController& controller, Tile& tile, Entity& createdEntity) = 0;
};

struct IPlayGameDestroyEntityEvent : ISubjectEvent
{
    virtual void OnDestroyEntity(Tile& tile, Entity& destroyedEntity) = 0;
};

struct IPlayGameHitEvent : ISubjectEvent
{
    virtual void OnHit(IPlayGameController& controller, Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility) = 0;
};

struct IPlayGameSplashHitEvent : ISubjectEvent
{
    virtual void OnSplashHit(IPlayGameController& controller, Tile& tile, Tile& caller, HitType hitType, Entity* hitEntity, Entity& entity,
                             Ability* hitAbility) = 0;
};

struct IPlayGameControllerMergeEvent : ISubjectEvent
{
    virtual void OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition) = 0;
};

struct IPlayGameShuffleEvent : ISubjectEvent
{
    virtual void OnShuffle() = 0;
};

struct IPlayGameCascadeEvent : ISubjectEvent
{
    virtual void OnCascade(int count) = 0;
};

/// Points that a simulation gives for its own judgement of a move.
struct ISimulationEvent : ISubjectEvent
{
    virtual void AddScore(int score, const std::string& commentForLog) = 0;
};

}
