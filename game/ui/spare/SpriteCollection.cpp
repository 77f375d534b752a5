/*
 * Builds a lookup of sprites once, at initialization, and answers GetSprite from the shared
 * instance. The key is the sprite's own name, not the listed one, and listed names without a
 * sprite are skipped.
 */
#include "game/ui/spare/SpriteCollection.h"

#include "game/Prelude.h"

REGISTER(SpriteCollection)

void SpriteCollection::OnInitialize()
{
    for (const std::string& name : sprites)
        if (const Ref<Sprite> sprite = Sprite::Named(name)) dict[sprite->Name()] = sprite;
}

Ref<Sprite> SpriteCollection::GetSprite(std::string_view name)
{
    if (const Ptr<SpriteCollection> collection = Instance())
        if (const auto found = collection->dict.find(name); found != collection->dict.end()) return found->second;
    Q7NLogger::LogError("스프라이트가 존재하지 않음: {}", name);
    return nullptr;
}
