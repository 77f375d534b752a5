#pragma once

#include "engine/drawing/Image.h"

namespace Custom
{

/// On the effect that shows a word across the board.
class TextEffectHandler : public Engine::Component
{
    DESCRIBE(TextEffectHandler, Engine::Component, textImage)

public:
    void SetSpriteName(std::string_view spriteName) { textImage->SetSprite(spriteName); }
    void SetNativeSize() { textImage->SetNativeSize(); }

private:
    Engine::Weak<Engine::Image> textImage;
};

}
