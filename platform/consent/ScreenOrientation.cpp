/*
 * Tells landscape from portrait by the screen's size, fits a canvas to the result and turns an
 * orientation into a word.
 */
#include "platform/consent/ScreenOrientation.h"

#include "engine/drawing/Canvas.h"
#include "engine/scene/Node.h"
#include "platform/consent/ConsentModule.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

// Gives only LandscapeLeft or Portrait. A square screen, say 800 by 800, counts as portrait, since
// its width is not the greater.
ScreenOrientation ScreenOrientationProvider::GetOrientation() const
{
    return Screen::Size().x > Screen::Size().y ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
}

void PopupUtility::UpdateUIWithOrientation(const Component& context, ScreenOrientation orientation)
{
    Canvas* scaler = context.GetNode().Get<Canvas>();
    // A node without a canvas is reported and left as it is.
    if (!Assertion::Check(scaler != nullptr, fmt::format("{}.UpdateUIWithOrientation: scaler is null", ShortName(typeid(context))))) return;
    scaler->SetReference(IsLandscape(orientation) ? Vector2{1136, 640} : Vector2{640, 1136});
}

std::string PopupUtility::ConvertOrientationToNoDirectionName(ScreenOrientation orientation)
{
    if (IsLandscape(orientation)) return "landscape";
    // Values such as Unknown or AutoRotation are reported, and still give "portrait".
    Assertion::Check(
        orientation == ScreenOrientation::Portrait || orientation == ScreenOrientation::PortraitUpsideDown,
        fmt::format("AccountDeletionBehaviour.ConvertOrientationToNoDirectionName invalid orientation: {0}", NameOf(orientation)));
    return "portrait";
}

}
