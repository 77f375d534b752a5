#pragma once

#include "engine/animation/TweenAnimation.h"
#include "game/Prelude.h"

class IHideControl
{
public:
    virtual ~IHideControl() = default;
    virtual void Hide() = 0;
    virtual void Restore() = 0;
};

/// Moves all parts of the interface out of the way of a full-screen show, and brings them back.
class UIHideController
{
public:
    static void Subscribe(IHideControl& component); // who does so twice is told twice, and has to leave twice
    static void Unsubscribe(IHideControl& component);
    static void HideUI() { TellAll(&IHideControl::Hide); }
    static void RestoreUI() { TellAll(&IHideControl::Restore); }

private:
    static void TellAll(void (IHideControl::*operation)());

    [[clang::no_destroy]] static inline std::vector<IHideControl*> components;
    static inline int changes = 0;
};

/// Hides its node by the TweenAnimation beside it.
class UIHideComponent : public Component, public IHideControl
{
    DESCRIBE(UIHideComponent, Component)

public:
    Ptr<TweenAnimation> TweenAnimator();
    void Hide() override;
    void Restore() override;

protected:
    void OnCreated() override { UIHideController::Subscribe(*this); }
    void OnDestroyed() override { UIHideController::Unsubscribe(*this); }

private:
    Weak<TweenAnimation> tweenAnimator;
};
