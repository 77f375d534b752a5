/*
 * Restyles the label after the base class handles a state change; a press, an empty style name or
 * an unchanged style leaves it alone.
 */
#include "game/ui/spare/CustomButton.h"

REGISTER(CustomButton)

void CustomButton::OnStateChanged()
{
    Button::OnStateChanged();
    if (!targetText || (IsInteractableSelf() && IsPressed())) return;
    const std::string& style = IsInteractableSelf() ? normalFontMaterial : disabledFontMaterial;
    if (!style.empty() && style != targetText->Style()) targetText->SetStyle(style);
}
