/*
 * Takes entity and mission views from the pool and binds them to the model objects they show. Both
 * methods give null without a controller and do the rest inside Guard.
 */
#include "match3/view/ViewFactory.h"

#include "match3/model/IGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/Mission.h"
#include "match3/view/MissionView.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Gildrake::View
{

using Q7NModule::VQPool::Pool;

Ptr<EntityView> ViewFactory::CreateEntityView(Ptr<IGameController> controller, Ptr<Tile> tile, Entity& entity, DrawMode mode,
                                              Layer visibleMaxLayer)
{
    if (!controller) return nullptr;
    return Guard([&]() -> Ptr<EntityView>
    {
        const Ptr<EntityView> view = Pool::GetItem<EntityView>(entity.PrefabName());
        view->OnCreate(tile, entity, mode, visibleMaxLayer, controller->Initializer().CreateEntityMoveStrategy());
        return view;
    });
}

Ptr<MissionView> ViewFactory::CreateMissionView(Ptr<IGameController> controller, Mission& mission, Node& parent)
{
    if (!controller) return nullptr;
    return Guard([&]() -> Ptr<MissionView>
    {
        const Ptr<MissionView> view = Pool::GetItem<MissionView>("Mission");
        const Ref<Entity> entity = mission.CreateMissionEntity(*controller);
        // The entity stands on no tile and its view only watches it, while the local Ref ends with
        // this lambda. That is why the Ref is handed to the mission view as well.
        view->OnCreate(mission, CreateEntityView(controller, nullptr, *entity, DrawMode::MISSION_FOR_PLACEMENT), entity);
        view->GetNode().SetParent(parent, false);
        // A pooled view can still have the scale of its last use.
        view->GetNode().SetScale(1);
        return view;
    });
}

}
