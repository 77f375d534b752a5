#pragma once

#include "engine/core/Describe.h"
#include "engine/drawing/Renderer.h"
#include "ui_framework/ScreenHandler.h"

namespace Q7NModule::Thimbrel
{

/// How a popup opens and closes: a component on its node (ScaleAnimation), or one that all popups share.
class IPopupAnimation
{
public:
    virtual ~IPopupAnimation() = default;
    virtual Engine::Task<> AnimationIn() = 0;
    virtual Engine::Task<> AnimationOut() = 0;
};

/// A popup, on the root of its template. PopupManager opens it by the template's name, and it hears of it in this order:
///     OnWillEnter, OnWillEnterAsync (IAsyncInitializeOnEnter), the animation, OnDidEnter … OnWillLeave, the animation, OnDidLeave
class PopupHandler : public Engine::Component, public IHandler, public Core::IEscapeListener
{
    DESCRIBE(PopupHandler, Component, OnEscape)

public:
    static constexpr int SortingOrderInterval = 1000;

    virtual void Show();
    virtual void Hide();
    virtual std::string GetName() const; // its class: "AlarmPopup"
    virtual bool IsActivePopup() const { return IsActive(); }
    void OnEscape() override {}
    std::string EscapeListenerName() const override { return GetName(); }

    // What the controller calls, for a base that has steps of its own before these hooks.
    virtual void BeginLeaving() { OnWillLeave(); }
    virtual void EndLeaving() { OnDidLeave(); }

    virtual Engine::Ptr<IPopupAnimation> GetAnimation();

    // The order of its canvases and sorting groups. While it is open they all have the same; then each has its own again.
    virtual int GetSortingOrder();
    virtual void SetSortingOrder(int value);
    virtual void ResetSortingOrder();

protected:
    void OnEnabled() override;

    struct SortingObject
    {
        Engine::Weak<Engine::Sorted> carrier;
        int initialValue;
    };
    const std::vector<SortingObject>& SortingObjects();

private:
    std::optional<std::vector<SortingObject>> sortingObjects;
    Engine::Weak<IPopupAnimation> animation;
};

/// Hides by switching its canvases off; its node stays in play.
class CanvasPopupHandler : public PopupHandler
{
    DESCRIBE(CanvasPopupHandler, PopupHandler)

public:
    void Show() override;
    void Hide() override;
    bool IsActivePopup() const override;

protected:
    void OnCreated() override;

private:
    std::vector<Engine::Weak<Engine::Component>> canvases;
};

}
