#pragma once

#include "engine/drawing/Image.h"

namespace Custom
{

/// On the effect that shows a word across the board.
class TextEffectHandler : public Engine::Component
{
    DESCRIBE(TextEffectHandler, Engine::Component, image)

public:
    void Show(std::string_view spriteName)
    {
        image->SetSprite(spriteName);
        image->SetNativeSize();
    }

private:
    Engine::Weak<Engine::Image> image;
};

}
