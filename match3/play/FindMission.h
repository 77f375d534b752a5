#pragma once

#include "match3/model/IGameController.h"
#include "match3/play/Mission.h"

namespace Gildrake
{

/// The level's first mission about an entity that passes the test, or null.
template <std::predicate<const Entity&> Test> Mission* FindMission(const IGameController& controller, Test&& test)
{
    for (const Ref<Mission>& mission : controller.Missions())
        if (mission.Get() && mission->MissionEntity() && test(*mission->MissionEntity())) return mission.Get();
    return nullptr;
}

}
