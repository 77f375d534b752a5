#pragma once

#include "engine/core/OrderedList.h"
#include "game/levels/CurrentGameData.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/PlayEvents.h"

namespace Custom
{

/// An entity goes. Unlike the framework's event this one comes before it is shown, and says what hit it.
struct IPlayGameDestroyEntity : ISubjectEvent
{
    virtual void SendDestroyEntity(IPlayGameController& controller, Tile& tile, Entity& destroyedEntity, HitType hitType) = 0;
};

/// Follows one level for an event that is running, and counts what the player earns there. It hears the board's events whose
/// interfaces it implements, once it has subscribed in Init.
class InGameEventBase : public Object
{
public:
    virtual void Init(IPlayGameController& controller) { subjectManager = &controller.GetSubjectManager(); }
    virtual void AfterInitialize(IPlayGameController& controller, bool isRecovered) {}

    /// Unsubscribes and forgets. Those who override it call the base last.
    virtual void Dispose() { subjectManager = nullptr; }

protected:
    /// The level's hub, null before Init and after Dispose.
    SubjectManager* Subjects() const { return subjectManager; }

private:
    SubjectManager* subjectManager = nullptr;
};

/// A hook whose count survives the end of the program. T is its record in the saved game.
template <class T> class InGameEventWithRecovery
{
public:
    virtual void Load(const T& gameSaveData) = 0;
    virtual T Save() const = 0;

protected:
    ~InGameEventWithRecovery() = default;
};

/// The hooks of one level, one of each class.
class InGameEventController : public Object
{
public:
    explicit InGameEventController(IPlayGameController& gameController) : gameController(&gameController) {}

    /// With what was saved of it, if the level goes on after an interruption. One whose class is there already is left out.
    template <class T> void AddInGameEvent(Ref<T> inGameEvent)
    {
        if (!GetInGameEvent<T>()) Register(std::move(inGameEvent), [] {});
    }
    template <class T, class Data> void AddInGameEvent(Ref<T> inGameEvent, std::optional<Data> gameSaveData)
    {
        if (GetInGameEvent<T>()) return;
        T* const added = inGameEvent.Get();
        Register(std::move(inGameEvent), [&]
        {
            if (gameSaveData) static_cast<InGameEventWithRecovery<Data>&>(*added).Load(*gameSaveData);
        });
    }

    template <class T> Ptr<T> GetInGameEvent() const
    {
        for (const Ref<InGameEventBase>& event : inGameEvents)
            if (T* found = dynamic_cast<T*>(event.Get())) return found;
        return nullptr;
    }

    void Dispose();

    /// Each event adds its hook to a level that begins, if the event runs.
    static inline OrderedList<void(InGameEventController&)> Hooks;
    void AddRunningEvents() { Hooks.Run(*this); }

private:
    template <class Restore> void Register(Ref<InGameEventBase> event, Restore&& restore)
    {
        inGameEvents.push_back(event);
        const Ref<IPlayGameController> controller(gameController.Get());
        Guard([&] { event->Init(*controller); });
        Guard(restore);
        Guard([&] { event->AfterInitialize(*controller, IsRecovered()); });
    }
    static bool IsRecovered();

    Weak<IPlayGameController> gameController;
    std::vector<Ref<InGameEventBase>> inGameEvents;
};

}
