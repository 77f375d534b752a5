/*
 * Keeps the hooks that events attach to the level being played. A hook is set up while it is being
 * added, is asked for its counts on each save, and is disposed when the level ends.
 */
#include "game/play/InGameEvents.h"

#include "game/levels/InterruptedLevel.h"

namespace Custom
{

void InGameEventController::AddInGameEvent(Ref<InGameEventBase> event)
{
    const auto classOf = [](const InGameEventBase& hook) -> const std::type_info& { return typeid(hook); };
    const auto isOfItsClass = [&](const Ref<InGameEventBase>& other) { return classOf(*other) == classOf(*event); };
    if (std::ranges::any_of(inGameEvents, isOfItsClass)) return;
    inGameEvents.push_back(event);
    const Ref<IPlayGameController> controller(gameController.IfAlive());
    const GameSave::GameSaveData* const saved = GameSave::InterruptedLevel::Saved();
    // Init comes first because it gives the hook its subject manager; Load follows only when an
    // interrupted level was saved.
    Guard([&] { event->Init(*controller); });
    if (saved) Guard([&] { event->Load(saved->inGameCollectEventData); });
    Guard([&] { event->AfterInitialize(*controller, saved != nullptr); });
}

InGameCounts InGameEventController::Save() const
{
    InGameCounts counts;
    for (const Ref<InGameEventBase>& event : inGameEvents) event->Save(counts);
    return counts;
}

void InGameEventController::Begin(IPlayGameController& level, bool takesPart)
{
    played = New<InGameEventController>(level);
    if (takesPart) played->AddRunningEvents();
}

void InGameEventController::End()
{
    // The exchange empties played before Dispose runs, so Playing and SavePlaying already find no
    // level while the hooks let go.
    if (const auto hooks = std::exchange(played, nullptr); hooks.Get()) hooks->Dispose();
}

void InGameEventController::Dispose()
{
    for (const Ref<InGameEventBase>& event : std::exchange(inGameEvents, {})) Guard([&] { event->Dispose(); });
}

}
