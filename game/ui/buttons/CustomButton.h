#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"

/// A button whose label has one style while it can be pressed and another while it cannot.
class CustomButton : public Engine::Button
{
    DESCRIBE(CustomButton, Engine::Button, targetText, normalFontMaterial, disabledFontMaterial)

protected:
    void OnStateChanged() override;

private:
    Engine::Weak<Engine::Text> targetText;
    std::string normalFontMaterial, disabledFontMaterial;
};
