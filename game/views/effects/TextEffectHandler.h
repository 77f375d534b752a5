#pragma once

#include "engine/drawing/Image.h"
#include "foundation/caches/CacheHelpers.h"

namespace Custom
{

/// On the effect that shows a word across the board.
class TextEffectHandler : public Engine::Component
{
    DESCRIBE(TextEffectHandler, Engine::Component, textImage)

public:
    void SetSpriteName(std::string_view spriteName)
    {
        textImage->SetSprite(Q7NModule::ResourceCacheSystem::SpriteCacheHelper::Get(spriteName));
    }
    void SetNativeSize() { textImage->SetNativeSize(); }

private:
    Engine::Weak<Engine::Image> textImage;
};

}
