// What flies to the missions' counters and to collecting entities: PlayGameView's missions.

#include "match3/model/IPlayGameController.h"
#include "match3/play/Mission.h"
#include "match3/view/MissionView.h"
#include "match3/view/PlayGameView.h"
#include "match3/view/ViewFactory.h"

using namespace Engine;

namespace Gildrake::View
{

Ptr<MissionView> PlayGameView::GetMissionView(const Mission& mission) const
{
    // The list holds weak references, so an entry whose mission is gone compares as null and
    // matches nothing; a mission that was never listed gives nullptr.
    for (const auto& [shown, view] : missionViews)
        if (shown.IfAlive() == &mission) return view;
    return nullptr;
}

Ptr<MissionView> PlayGameView::CreateMissionView(Mission& mission)
{
    return ViewFactory::CreateMissionView(Controller(), mission, *missionParent);
}

void PlayGameView::OnCreateMission(Mission& mission)
{
    const Ptr<MissionView> view = CreateMissionView(mission);
    // A mission for which the factory gives no view stays out of the list, and OnAchieveMission
    // later passes over it.
    if (!view) return;
    missionViews.emplace_back(&mission, view);
    view->DrawGoal(mission.GetRemainCount(*controller));
}

void PlayGameView::OnChangeMission(Mission& mission, Ptr<Tile>, Ptr<Entity>)
{
    GetMissionView(mission)->DrawGoal(mission.GetRemainCount(*controller));
}

Task<> PlayGameView::OnAchieveMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity)
{
    if (!GetMissionView(mission)) co_return;
    // The count read here already includes this achievement, so zero means that the goal is
    // reached. Completion is announced before the flight to the counter begins, not after it
    // lands.
    if (mission.GetRemainCount(*controller) == 0) OnMissionCompleted(mission);
    if (tile && removedEntity.Get()) co_await AnimateAchievedMission(mission, tile, removedEntity);
    else OnChangeMission(mission, tile, removedEntity); // a score, which stands nowhere
}

void PlayGameView::OnMissionCompleted(Mission& mission)
{
    // Each reaction is started and left to run by itself, so the flight does not wait for it.
    for (EntityView* view : GetEntityViews(Ptr(mission.MissionEntity())->Index())) view->OnMissionCompleted().Start();
}

Task<> PlayGameView::AnimateAchievedMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity)
{
    const Ref<MissionView> missionView = GetMissionView(mission);
    // The counter's view may go out of use during the flight. The token is taken before the wait
    // and asked after it, so that a view released meanwhile is not told of a landing.
    const Cancellation::Token inUse = missionView->WhileInUse();
    const Vector3 start = GetTileView(*tile)->GetNode().Position(), goal = missionView->GetNode().Position() + Vector3(0, 0, -10);
    // The remaining count is read before the wait, so achievements that come during this flight do
    // not change the number registered for this entity. FinishMissionCounter closes the
    // registration under the same entity.
    missionView->RegisterMissionCounter(*removedEntity, mission.GetRemainCount(*controller));

    const Ref<MissionAnimator> animator = New<MissionAnimator>();
    co_await animator->Animate(*this, mission, tile, removedEntity, start, goal);
    animator->DestroySelf();
    if (!inUse.IsCancelled()) missionView->FinishMissionCounter(*removedEntity);
}

Ptr<EntityView> PlayGameView::CreateEntityViewForCollect(Entity& entity)
{
    return ViewFactory::CreateEntityView(Controller(), nullptr, entity);
}

Task<> PlayGameView::OnCollectEntity(Tile& startTile, Entity& entity, Tile& endTile, Entity& collectEntity, int displayDurability,
                                     int order)
{
    {
        // The inner block bounds the life of the flying view: it goes out of scope before the
        // collector reacts below.
        const PassingView collected(CreateEntityViewForCollect(entity), Ref(&entity));
        collected->ResetRenderers(SortingLayer::MissionEffect, "MaskSprite0");
        collected->Transform().SetParent(cameraOffset, false);
        collected->Transform().SetPosition(GetTileView(startTile)->GetNode().Position());

        Vector3 target = GetTilePosition(endTile);
        // A collector that covers several tiles is aimed at in its middle, halfway between endTile
        // and the far corner. At (3,4) with a size of 2 by 2 the corner is (3+2-1, 4+2-1) = (4,5).
        // Without a tile at that corner the target stays endTile.
        if (const IRect* rect = collectEntity.As<IRect>())
            if (const Tile* corner = controller->GetTile(rect->X() + rect->Width() - 1, rect->Y() + rect->Height() - 1))
                target = (target + GetTilePosition(*corner)) / 2;
        // The order staggers entities collected together: order 0 leaves at once, order 3 after a
        // delay of 0.3.
        co_await Shown(MoveLocalTo(collected->Transform(), target, 1).SetDelay(float(order) * 0.1f)).OrThrow();
    }
    // The tile's view and the collector's are looked up only after the flight, as either may have
    // gone by then; in that case no reaction is played.
    const Ptr<TileView> endView = GetTileView(endTile);
    if (const Ptr<EntityView> collector = endView ? endView->GetEntityView(collectEntity) : nullptr)
        co_await collector->OnCollectEntity(startTile, entity, endTile, displayDurability);
}

}
