#include "game/views/pieces/CustomViewFactory.h"

#include "game/views/pieces/Zaffle3MoveStrategy.h"
#include "match3/play/Mission.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

Ptr<View::MissionView> CustomViewFactory::CreateForUI(Ptr<IGameController> controller, Mission& mission, Node& parent,
                                                      std::string_view templateName)
{
    const Ptr<View::MissionView> view = CreateMissionView(controller, mission, parent, templateName);
    if (view && view->GetEntityView()) view->GetEntityView()->ResetRenderers(SortingLayer::Default, "MaskSprite0");
    return view;
}

Ptr<View::MissionView> CustomViewFactory::CreateMissionView(Ptr<IGameController> controller, Mission& mission, Node& parent,
                                                            std::string_view templateName)
{
    if (!controller) return nullptr;
    const Ptr<View::MissionView> view = Pool::GetItem<View::MissionView>(templateName);
    if (!view)
    {
        Q7NLogger::LogError("(CreateMissionView) missionView is null!");
        return nullptr;
    }
    const Ref<Entity> entity = mission.CreateMissionEntity(*controller);
    view->OnCreate(mission, CreateMissionPlacementEntityView(nullptr, *entity), entity);
    view->GetNode().SetParent(parent, false);
    view->GetNode().SetScale(1);
    return view;
}

Ptr<View::EntityView> CustomViewFactory::CreateMissionPlacementEntityView(Ptr<Tile> tile, Entity& entity)
{
    const Ref<Template> origin = Template::Named(entity.PrefabName());
    if (!origin.Get())
    {
        Q7NLogger::LogError("(CreateMissionPlacementEntityView) origin is null!");
        return nullptr;
    }
    const Ptr<View::EntityView> view = origin->Make()->Get<View::EntityView>();
    view->OnCreate(tile, entity, DrawMode::MISSION_FOR_PLACEMENT, Layer::END, Zaffle3MoveStrategy::Create());
    return view;
}

void CustomViewFactory::ResetMissionsParent(const Node& missionsParent)
{
    for (View::MissionView* view : missionsParent.GetAllBelow<View::MissionView>()) view->DestroySelf();
}

}
