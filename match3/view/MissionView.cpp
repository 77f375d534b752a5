/*
 * Shows a mission's goal with an icon and a number, and flies a copy of the mission's entity to
 * its goal. Counts are registered per removed entity and shown once that entity is finished, in
 * the order of registration even if the flights end in another.
 */
#include "match3/view/MissionView.h"

#include "match3/model/IPlayGameController.h"
#include "match3/view/PlayGameView.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Gildrake::View
{

REGISTER(MissionView)
REGISTER(DestroyEntityByColorMissionView)

// ---- the counter

void MissionView::OnCreate(Mission& shown, Ptr<EntityView> icon, Ref<Entity> iconEntity)
{
    mission = &shown;
    entityView = icon;
    // The icon's view merely watches its entity, which stands on no board, so the reference is
    // kept here for as long as the icon is shown.
    missionEntity = std::move(iconEntity);
    if (icon) icon->Transform().SetParent(GetNode(), false);
    missionCounters.clear();
    ToggleGoalCount(true);
}

void MissionView::DestroySelf()
{
    // The icon is taken out of the field before it is destroyed, so a repeated call finds none.
    // Its entity is let go only afterwards.
    if (const Ptr<EntityView> icon = std::exchange(entityView, nullptr)) DestroyIcon(*icon);
    missionEntity = nullptr;
    Q7NModule::VQPool::Pool::AbandonImmediate(GetNode());
}

void MissionView::DrawGoal(int missionCount) { goalCount->SetText(std::to_string(missionCount)); }
void MissionView::DrawGoal(int missionCount, int missionTotalCount)
{
    goalCount->SetText(fmt::format("{0}/{1}", missionCount, missionTotalCount));
}

void MissionView::ToggleGoalCount(bool active) { goalCount->GetNode().SetActive(active); }

void MissionView::RegisterMissionCounter(const Entity& removedEntity, int missionCount)
{
    missionCounters.push_back({&removedEntity, missionCount});
}

void MissionView::FinishMissionCounter(const Entity& removedEntity)
{
    // Entities are compared by address and not read. Every entry of the same entity is completed
    // at once.
    for (MissionCounter& counter : missionCounters)
        if (counter.removedEntity == &removedEntity) counter.completed = true;
    // Only finished entries at the front are released. If A is registered with 9 and B with 8, and
    // B finishes first, nothing changes; when A finishes, 9 and then 8 are passed on, so the
    // number doesn't jump back.
    while (!missionCounters.empty() && missionCounters.front().completed)
    {
        const int missionCount = missionCounters.front().missionCount;
        missionCounters.pop_front();
        OnChangeMissionCount(missionCount);
    }
}

// ---- the flight there

void MissionAnimator::CreateMissionEntityView(IPlayGameController& controller, Mission& mission, Ptr<Entity>)
{
    const Ref<Entity> shown = mission.CreateMissionEntity(controller);
    SetEntityView(ViewFactory::CreateEntityView(controller, nullptr, *shown, DrawMode::MISSION), shown);
    GetEntityView().ResetRenderers(SortingLayer::MissionEffect, "MaskSprite0");
}

Task<> MissionAnimator::Animate(PlayGameView& view, Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity, Vector3 startPosition,
                                Vector3 goalPosition)
{
    CreateMissionEntityView(*view.Controller(), mission, removedEntity);
    GetEntityView().Transform().SetParent(view.GetCameraOffset(), false);
    // Set after the parent, so that moving the view under the camera's node can't shift the start
    // of the flight.
    GetEntityView().Transform().SetPosition(startPosition);
    co_await GetEntityView().OnAchieveMission(view, goalPosition, tile, removedEntity);
    DestroySelf();
}

}
