#pragma once

#include "engine/core/OrderedList.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/GameSaveData.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/PlayEvents.h"

namespace Custom
{

/// What the hooks of all events have counted in a level, as it is saved.
using InGameCounts = GameSave::InGameCollectEventGameSaveData;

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
    virtual void Load(InGameCounts saved) {} // of a level that goes on after the end of the program
    virtual void AfterInitialize(IPlayGameController& controller, bool isRecovered) {}
    virtual void Save(InGameCounts& counts) const {}

    /// Unsubscribes and forgets. Those who override it call the base last.
    virtual void Dispose() { subjectManager = nullptr; }

protected:
    /// The level's hub, null before Init and after Dispose.
    SubjectManager* Subjects() const { return subjectManager; }

private:
    SubjectManager* subjectManager = nullptr;
};

/// The hooks of one level, one of each class.
class InGameEventController : public Object
{
public:
    explicit InGameEventController(IPlayGameController& gameController) : gameController(&gameController) {}

    /// One whose class is there already is left out.
    void AddInGameEvent(Ref<InGameEventBase> event);

    template <class T> Ptr<T> GetInGameEvent() const
    {
        for (const Ref<InGameEventBase>& event : inGameEvents)
            if (T* found = dynamic_cast<T*>(event.Get())) return found;
        return nullptr;
    }
    InGameCounts Save() const; // fails when one of them does: a level is not saved without a count
    void Dispose();

    /// Each event adds its hook to a level of the map that begins, if the event runs. Other kinds of level have none.
    static inline OrderedList<void(InGameEventController&)> Hooks;
    void AddRunningEvents() { Hooks.Run(*this); }

    // ---- of the level that is played; empty without one
    template <class T> static Ptr<T> Playing() { return played.Get() ? played->GetInGameEvent<T>() : nullptr; }
    static InGameCounts SavePlaying() { return played.Get() ? played->Save() : InGameCounts(); }
    static void Begin(IPlayGameController& level, bool takesPart);
    static void End();

private:
    Weak<IPlayGameController> gameController;
    std::vector<Ref<InGameEventBase>> inGameEvents;
    [[clang::no_destroy]] static inline Ref<InGameEventController> played;
};

}
