#include "game/play/InGameEvents.h"

#include "game/levels/InterruptedLevel.h"

namespace Custom
{

bool InGameEventController::IsRecovered() { return GameSave::InterruptedLevel::IsWaiting(); }

void InGameEventController::Dispose()
{
    for (const Ref<InGameEventBase>& event : std::exchange(inGameEvents, {})) Guard([&] { event->Dispose(); });
}

}
