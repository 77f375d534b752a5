#pragma once

#include "engine/core/Event.h"

#include <any>
#include <string>

namespace Q7NModule
{

namespace Core
{

/// Hears the back key while it is on top of the stack (EscapeButtonHandler).
class IEscapeListener
{
public:
    virtual ~IEscapeListener() = default;
    virtual void OnEscape() = 0;
    virtual std::string EscapeListenerName() const { return "Anonymous"; } // in logs
};

}

namespace Thimbrel
{

/// What pages, popups and overlays hear as they come and go. The parameter is what the caller handed to the change or the show:
///     if (const auto* level = std::any_cast<int>(&param)) …
class IHandler
{
public:
    virtual ~IHandler() = default;
    virtual void OnWillEnter(const std::any& param) {}
    virtual void OnDidEnter(const std::any& param) {}
    virtual void OnWillLeave() {}
    virtual void OnDidLeave() {}
};

/// For a page or popup that needs frames to get ready: it is awaited between OnWillEnter and the opening animation.
class IAsyncInitializeOnEnter
{
public:
    virtual ~IAsyncInitializeOnEnter() = default;
    virtual Engine::Task<> OnWillEnterAsync() = 0;
};

/// Developers' tools that belong to the page or popup in play, such as hot keys and cheat buttons, install themselves here.
struct DebugTools
{
    [[clang::no_destroy]] static inline Engine::Event<Engine::Object&> Entered, Left;
};

}

}
