#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Vector.h"
#include "engine/scene/Component.h"

namespace Q7NModule::Utility
{

/// Changes the area that the safe area beside it keeps to.
class AbstractSafeAreaExtension : public Engine::Component
{
    DESCRIBE(AbstractSafeAreaExtension, Component)

public:
    virtual bool NeedUpdate() { return false; } // asked each frame
    virtual void ChangeSafeAreaInPixel(Engine::Rect& safeArea) const {}
    virtual void ChangeSafeAreaInRatio(Engine::Rect& safeArea) const {} // in shares of the screen
};

/// Keeps its node, and with it a screen's contents, clear of notches and rounded corners.
class ExtensibleSafeArea : public Engine::Component
{
    DESCRIBE(ExtensibleSafeArea, Component, fakeNotch)

protected:
    void OnStarted() override;
    void OnUpdate() override;

private:
    void UpdateAnchor();

    bool fakeNotch = false; // as if there were one, on a developer's desktop
    std::vector<Engine::Weak<AbstractSafeAreaExtension>> extensions; // on the same node
};

/// Moves the upper and lower edge on iOS devices with a notch, in shares of the screen.
class IosNotchOffsetSafeAreaExtension : public AbstractSafeAreaExtension
{
    DESCRIBE(IosNotchOffsetSafeAreaExtension, AbstractSafeAreaExtension, topRatioOffset, bottomRatioOffset, fakeDevice)

public:
    void ChangeSafeAreaInRatio(Engine::Rect& safeArea) const override;

private:
    float topRatioOffset = 0, bottomRatioOffset = 0;
    bool fakeDevice = false; // as if it were one, on a developer's desktop
};

/// Keeps the area upright on screens that are wider than this.
class PortraitSafeArea : public AbstractSafeAreaExtension
{
    DESCRIBE(PortraitSafeArea, AbstractSafeAreaExtension, maxScreenWidth, maxScreenHeight)

public:
    bool NeedUpdate() override; // after the screen has changed its size
    void ChangeSafeAreaInRatio(Engine::Rect& safeArea) const override;

private:
    float maxScreenWidth = 3, maxScreenHeight = 4;
    Engine::Vector2 previous;
};

}
