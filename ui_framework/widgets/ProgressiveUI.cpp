/*
 * Each display here writes its value straight into a node, image, opacity or text. ChangeAsync in
 * the base class drives the same setters through a tween that starts from what Value returns.
 */
#include "ui_framework/widgets/ProgressiveUI.h"

#include "engine/core/Format.h"

namespace Q7NModule::ProgressiveUI
{

using namespace Engine;

REGISTER(Fader)
REGISTER(ProgressBar)
REGISTER(Stretcher)
REGISTER(TextNumberCounter)
REGISTER(ProgressiveUIWithFloat)

Text& TextNumberCounter::Shown() const
{
    if (!numberText) numberText = GetNode().Get<Text>();
    return *numberText;
}

int TextNumberCounter::Value() const
{
    std::string digits = Shown().GetText();
    // SetValue may have written 1,234; without the commas it reads back as 1234.
    std::erase(digits, ',');
    int number = 0;
    return FromText(number, digits) ? number : 0;
}

void TextNumberCounter::SetValue(int value) { Shown().SetText(FormatValue(value).ToString(thousandSeparation ? "N0" : "D")); }

void ProgressBar::SetValue(float value)
{
    // The fill is stored in either mode because Value reads it back. A bar that is not Filled also
    // gets its right anchor: 0.25 puts it at a quarter.
    barImage->SetFill(value);
    if (barImage->Mode() != ImageMode::Filled) barImage->GetNode().SetAnchors({0, 0}, {std::clamp(value, 0.f, 1.f), 1});
}

void ProgressiveUIWithFloat::SetValue(float to)
{
    value = to;
    if (useFader && canvasGroup) canvasGroup->SetAlpha(isFaderRevered ? 1 - value : value);
    if (useLocalMover) GetNode().SetLocalPosition(Lerp(localPositionFrom, localPositionTo, value));
    if (useLocalScaler) GetNode().SetScale(Lerp(localScaleFrom, localScaleTo, value));
    if (useAnchoredPosition) GetNode().SetAnchoredPosition(Lerp(anchoredPositionFrom, anchoredPositionTo, value));
}

}
