/*
 * Announces the steps in which pages or popups come and go, through static events that need no
 * object. Because StepEvents takes the type derived from it, pages and popups have four events
 * each, and a listener for one doesn't hear the other.
 */
#pragma once

#include "engine/core/Event.h"
#include "foundation/logging/Debugger.h"

namespace Q7NModule::SceneBase
{

/// Tells the whole program of each step in which pages, or popups, come and go.
template <class Kind> struct StepEvents
{
    // Their destructors don't run when the program ends, so objects that go late can still reach
    // them.
    [[clang::no_destroy]] static inline Engine::Event<> OnWillEnter, OnDidEnter, OnWillLeave, OnDidLeave;

    static void PublishOnWillEnter() { Publish(OnWillEnter, "PublishOnWillEnter"); }
    static void PublishOnDidEnter() { Publish(OnDidEnter, "PublishOnDidEnter"); }
    static void PublishOnWillLeave() { Publish(OnWillLeave, "PublishOnWillLeave"); }
    static void PublishOnDidLeave() { Publish(OnDidLeave, "PublishOnDidLeave"); }

private:
    static void Publish(Engine::Event<>& event, const char* step)
    {
        // Logged before the listeners run, so the step is on record even if one of them fails.
        Vorteq::Diagnostics::Debugger::Verbose(fmt::format("{}.{} START", Kind::Name, step));
        event();
    }
};

struct GameSceneEvent : StepEvents<GameSceneEvent>
{
    static constexpr const char* Name = "GameSceneEvent";
};
struct PopupEvent : StepEvents<PopupEvent>
{
    static constexpr const char* Name = "PopupEvent";
};

}

namespace Q7NModule::Thimbrel
{

/// For page controllers.
using PageEventPublisher = SceneBase::GameSceneEvent;

}
