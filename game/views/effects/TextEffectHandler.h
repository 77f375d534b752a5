#pragma once

#include "engine/drawing/Image.h"
#include "foundation/caches/CacheHelpers.h"
#include "game/Prelude.h"

namespace Custom
{

/// On the effect that shows a word across the board.
class TextEffectHandler : public Component
{
    DESCRIBE(TextEffectHandler, Component, textImage)

public:
    void SetSpriteName(std::string_view spriteName)
    {
        textImage->SetSprite(Q7NModule::ResourceCacheSystem::SpriteCacheHelper::Get(spriteName));
    }
    void SetNativeSize() { textImage->SetNativeSize(); }

private:
    Weak<Image> textImage;
};

}
