#pragma once

#include "engine/text/Text.h"
#include "match3/play/Mission.h"
#include "match3/view/ViewFactory.h"

#include <deque>

namespace Gildrake::View
{

/// A mission's icon with the number of what is left. It is a component on the root of the template "Mission".
///
/// What was achieved flies here first, and is counted when it lands: in the order in which the flights began.
class MissionView : public Engine::Component
{
    DESCRIBE(MissionView, Component, goalCount)

public:
    Ptr<Mission> GetMission() const { return mission; }
    Ptr<EntityView> GetEntityView() const { return entityView; }

    /// The icon shows an entity that stands on no board, so it is kept here. Without an icon there is the number alone.
    virtual void OnCreate(Mission& mission, Ptr<EntityView> entityView, Ref<Entity> missionEntity);
    virtual void DestroySelf(); // back to the pool
    virtual void DrawGoal(int missionCount);
    virtual void DrawGoal(int missionCount, int missionTotalCount);
    virtual void ToggleGoalCount(bool active);

    /// A flight begins, after which this many are left; and lands.
    void RegisterMissionCounter(const Entity& removedEntity, int missionCount);
    void FinishMissionCounter(const Entity& removedEntity);
    int GetMissionCounterCount() const { return int(missionCounters.size()); }

protected:
    virtual void OnChangeMissionCount(int missionCount) { DrawGoal(missionCount); }
    virtual void DestroyIcon(EntityView& icon) { icon.DestroySelf(); }
    Engine::Text& GoalCount() const { return *goalCount; }

private:
    struct MissionCounter
    {
        const Entity* removedEntity; // only compared
        int missionCount;
        bool completed = false;
    };

    Weak<Engine::Text> goalCount;
    Weak<EntityView> entityView;
    Ref<Entity> missionEntity;
    std::deque<MissionCounter> missionCounters;
    Weak<Mission> mission;
};

/// Flies a copy of what was achieved from its tile to the mission's view. One for each flight.
class MissionAnimator : public Object
{
public:
    virtual Task<> Animate(PlayGameView& view, Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity, Engine::Vector3 startPosition,
                           Engine::Vector3 goalPosition);
    virtual void DestroySelf() { entityView.reset(); }

protected:
    virtual void CreateMissionEntityView(IPlayGameController& controller, Mission& mission, Ptr<Entity> removedEntity);
    void SetEntityView(Ptr<EntityView> view, Ref<Entity> shown) { entityView.emplace(view, std::move(shown)); }
    bool HasEntityView() const { return entityView.has_value(); }
    EntityView& GetEntityView() const { return **entityView; }

private:
    std::optional<PassingView> entityView;
};

/// Marks the mission views of a game that counts by colour.
class DestroyEntityByColorMissionView : public Engine::Component
{
    DESCRIBE(DestroyEntityByColorMissionView, Component)
};

}
