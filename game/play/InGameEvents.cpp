#include "game/play/InGameEvents.h"

#include "game/data/LevelServices.h"

namespace Custom
{

std::multimap<int, InGameEventController::Hook>& InGameEventController::Hooks()
{
    [[clang::no_destroy]] static std::multimap<int, Hook> hooks;
    return hooks;
}

void InGameEventController::AddRunningEvents()
{
    for (const auto& [order, hook] : Hooks()) Guard([&] { hook(*this); });
}

bool InGameEventController::IsRecovered() { return LevelServices::NeedToRecoverGameData(); }

void InGameEventController::Dispose()
{
    for (const Ref<InGameEventBase>& event : std::exchange(inGameEvents, {})) Guard([&] { event->Dispose(); });
}

}
