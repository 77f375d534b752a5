#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

/// A button whose label has one style while it can be pressed and another while it cannot.
class CustomButton : public Button
{
    DESCRIBE(CustomButton, Button, targetText, normalFontMaterial, disabledFontMaterial)

protected:
    void OnStateChanged() override;

private:
    Weak<Text> targetText;
    std::string normalFontMaterial, disabledFontMaterial;
};
