/*
 * Rebuilds the row at each update: the old views go first, then every mission for which the
 * factory has a view gets a new one.
 */
#include "game/flow/level_popups/widgets/MissionsHolder.h"

#include "game/views/pieces/CustomViewFactory.h"
#include "game/views/play/HudCounters.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/Mission.h"

using namespace Custom;

REGISTER(MissionsHolder)

void MissionsHolder::UpdateMissions(Ptr<IGameController> controller)
{
    // This comes before Clear, so a null controller leaves the row as it is.
    if (!controller) return;
    Clear();
    for (const Ref<Mission>& mission : controller->Missions())
    {
        if (!mission) continue;
        const auto view = CustomViewFactory::CreateMissionViewForUI<CustomMissionView>(controller, *mission, *missionsParent, viewTemplate);
        if (!view) continue;
        const int remaining = mission->GetRemainCount(*controller);
        view->DrawGoal(remaining);
        // Both states are set explicitly, tick or no tick, since a view from the pool may have
        // served another mission.
        view->ToggleSuccessIcons(marksFulfilled && remaining < 1);
    }
}

void MissionsHolder::Clear() { CustomViewFactory::ResetMissionsParent(*missionsParent); }
