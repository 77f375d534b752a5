#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Component.h"

namespace Q7NModule::VQConsent
{

NAMED_ENUM(ScreenOrientation, Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, AutoRotation)

class IScreenOrientationProvider
{
public:
    virtual ~IScreenOrientationProvider() = default;
    virtual ScreenOrientation GetOrientation() const = 0;
};

/// By the shape of the screen.
class ScreenOrientationProvider final : public IScreenOrientationProvider
{
public:
    ScreenOrientation GetOrientation() const override;
};

struct PopupUtility
{
    static bool IsLandscape(ScreenOrientation orientation)
    {
        return orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight;
    }
    /// The module's layouts are made for 640 by 1136, or for that turned over.
    static void UpdateUIWithOrientation(const Engine::Component& context, ScreenOrientation orientation);
    static std::string ConvertOrientationToNoDirectionName(ScreenOrientation orientation); // "portrait" or "landscape"
};

}
