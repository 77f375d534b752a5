#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Component.h"
#include "ui_framework/ScreenHandler.h"

namespace Q7NModule::Thimbrel
{

/// A full-screen view of the game, on the root of its template. One page is current at a time; PageManager changes it by the name
/// of the page's class, and each page hears of it in this order:
///     OnWillEnter, OnWillEnterAsync (IAsyncInitializeOnEnter), the transition, OnDidEnter … OnWillLeave, the transition, OnDidLeave
class PageHandler : public Engine::Component, public IHandler, public Core::IEscapeListener
{
    DESCRIBE(PageHandler, Component, OnEscape)

public:
    virtual void Destroy(); // with its node
    virtual void Show();
    virtual void Hide();
    virtual std::string GetName() const; // its class: "PlayPage"
    void OnEscape() override {}
    std::string EscapeListenerName() const override { return GetName(); }
};

}
