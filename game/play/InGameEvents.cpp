#include "game/play/InGameEvents.h"

#include "game/play/save/GameSaveManager.h"

namespace Custom
{

bool InGameEventController::IsRecovered() { return GameSave::GameSaveManager::NeedToRecoverGameData(); }

void InGameEventController::Dispose()
{
    for (const Ref<InGameEventBase>& event : std::exchange(inGameEvents, {})) Guard([&] { event->Dispose(); });
}

}
