#include "game/play/InGameEvents.h"

#include "game/data/LevelServices.h"

namespace Custom
{

bool InGameEventController::IsRecovered() { return LevelServices::NeedToRecoverGameData(); }

void InGameEventController::Dispose()
{
    for (const Ref<InGameEventBase>& event : std::exchange(inGameEvents, {})) Guard([&] { event->Dispose(); });
}

}
