#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/text/Font.h"

namespace Q7NModule::ResourceCacheSystem
{

/// Sprites that come and go together.
class SpriteAtlas final : public Engine::Object
{
public:
    /// The packed art whose names begin so, up to a star: "mission_*", or "*" for all of it.
    explicit SpriteAtlas(std::string pattern) : name(std::move(pattern)) {}
    SpriteAtlas(std::string name, std::vector<Engine::Ref<Engine::Sprite>> sprites) : name(std::move(name)), sprites(std::move(sprites)) {}

    const std::string& Name() const { return name; }
    Engine::Ref<Engine::Sprite> GetSprite(std::string_view spriteName) const; // empty when it has none

private:
    std::string name;
    std::vector<Engine::Ref<Engine::Sprite>> sprites;
};

/// How a text that a developer's tool draws over the game looks.
class GUIStyle final : public Engine::Object
{
public:
    const std::string& Name() const { return name; }

    std::string name;
    float fontSize = 24;
    Engine::Color textColor{1, 1, 1, 1};
};

// What goes into a cache is listed by name in a JSON file, whose ending tells its kind. A name that leads nowhere is an absent entry.

/// {"atlases": ["*"], "sprites": ["logo_ko"]}
class SpriteCacheScriptable final : public Engine::Asset
{
public:
    static constexpr std::string_view Endings[] = {".sprites"};
    static Engine::Ref<SpriteCacheScriptable> Read(const std::string& json, const std::string& path);

    std::vector<Engine::Ref<SpriteAtlas>> atlases;
    std::vector<Engine::Ref<Engine::Sprite>> sprites;
};

/// {"materials": ["Grey"]}; "*" stands for all that there are.
class MaterialCacheScriptable final : public Engine::Asset
{
public:
    static constexpr std::string_view Endings[] = {".materials"};
    static Engine::Ref<MaterialCacheScriptable> Read(const std::string& json, const std::string& path);

    std::vector<Engine::Ref<Engine::Material>> materials;
};

/// {"fontAssets": ["Default"]}; "*" stands for all that there are.
class FontAssetCacheScriptable final : public Engine::Asset
{
public:
    static constexpr std::string_view Endings[] = {".fonts"};
    static Engine::Ref<FontAssetCacheScriptable> Read(const std::string& json, const std::string& path);

    std::vector<Engine::Ref<Engine::Font>> fontAssets;
};

/// {"guiStyles": [{"name": "Label", "fontSize": 24, "textColor": "#ffffff"}]}
class GUIStyleCacheScriptable final : public Engine::Asset
{
public:
    static constexpr std::string_view Endings[] = {".guistyles"};
    static Engine::Ref<GUIStyleCacheScriptable> Read(const std::string& json, const std::string& path);

    std::vector<Engine::Ref<GUIStyle>> guiStyles;
};

/// The older lists, which only the string tables' folder may still hold: "x.fontinfo" with {"fonts": […]}, and "x.materialinfo" and
/// "x.spriteinfo" with the members of their successors.
template <class Successor> class CacheInfo : public Engine::Asset
{
public:
    Engine::Ref<Successor> converted;
};
class FontCacheInfo final : public CacheInfo<FontAssetCacheScriptable>
{
public:
    static constexpr std::string_view Endings[] = {".fontinfo"};
    static Engine::Ref<FontCacheInfo> Read(const std::string& json, const std::string& path);
};
class MaterialCacheInfo final : public CacheInfo<MaterialCacheScriptable>
{
public:
    static constexpr std::string_view Endings[] = {".materialinfo"};
    static Engine::Ref<MaterialCacheInfo> Read(const std::string& json, const std::string& path);
};
class SpriteCacheInfo final : public CacheInfo<SpriteCacheScriptable>
{
public:
    static constexpr std::string_view Endings[] = {".spriteinfo"};
    static Engine::Ref<SpriteCacheInfo> Read(const std::string& json, const std::string& path);
};

}
