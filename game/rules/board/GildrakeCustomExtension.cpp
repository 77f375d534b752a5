#include "game/rules/board/GildrakeCustomExtension.h"

#include "match3/model/IGameController.h"
#include "match3/play/Mission.h"

namespace Custom
{

bool GildrakeCustomExtension::HasRemainMission(const Entity& entity, const IGameController& controller)
{
    return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
    {
        const Entity* target = mission ? mission->MissionEntity() : nullptr;
        return target && entity.IsValidMission(nullptr, *target) && mission->GetRemainCount(controller) > 0;
    });
}

bool GildrakeCustomExtension::IsOnRoot(const Entity& entity, const Tile& tile)
{
    const IRect* rect = entity.As<IRect>();
    return !rect || rect->IsRootTile(tile);
}

bool GildrakeCustomExtension::HasSpreadMission(const IGameController& controller) { return FindSpreadMission(controller); }

const Mission* GildrakeCustomExtension::FindSpreadMission(const IGameController& controller)
{
    for (const Ref<Mission>& mission : controller.Missions())
        if (mission && mission->MissionEntity() && mission->MissionEntity()->Index() == EntityIndex::SPREAD) return mission.Get();
    return nullptr;
}

}
