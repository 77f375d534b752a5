#pragma once

#include "engine/drawing/Sprite.h"
#include "foundation/utility/SingletonScriptableBase.h"
#include "game/Prelude.h"

/// The sprites that assets/SpriteCollection.json lists, by their plain names.
class SpriteCollection : public Q7NModule::Utility::SingletonScriptableBase<SpriteCollection>
{
    DESCRIBE(SpriteCollection, void, sprites)

public:
    static Ref<Sprite> GetSprite(std::string_view name); // empty, and logged, when it is not among them
    std::string GetPathUnderResourcesFolder() const override { return "SpriteCollection"; }

protected:
    void OnInitialize() override;

private:
    std::vector<std::string> sprites;
    std::map<std::string, Ref<Sprite>, std::less<>> dict;
};
