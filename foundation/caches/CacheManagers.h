/*
 * Holds a manager for each kind of cached asset, all built on NameCache, which does the lookup and
 * logs the misses. Three of them can grow and shrink after construction; the one for styles is
 * fixed once made. The sprite manager alone also keeps atlases, from which it fills its name cache
 * on demand.
 */
#pragma once

#include "foundation/caches/CacheScriptables.h"
#include "foundation/caches/NameCache.h"

namespace Q7NModule::ResourceCacheSystem
{

template <class T> using Scriptables = std::vector<Engine::Ref<T>>;

// A constructor throws when a list or an entry is absent or a name comes twice. Adding and removing stop there, with a warning and false.

class SpriteCacheManager
{
public:
    // The empty default lets a manager be made with nothing in it and filled later.
    explicit SpriteCacheManager(const Scriptables<SpriteCacheScriptable>& scriptables = {});

    bool AddSpriteCacheScriptable(Engine::Ptr<SpriteCacheScriptable> scriptable);
    bool RemoveSpriteCacheScriptable(Engine::Ptr<SpriteCacheScriptable> scriptable);
    bool AddSpriteAtlasDynamically(const Engine::Ref<SpriteAtlas>& atlas);
    void RemoveSpriteAtlasDynamically(Engine::Ptr<SpriteAtlas> atlas);

    /// A listed sprite, or that of the first atlas that has one.
    Engine::Ref<Engine::Sprite> GetSprite(std::string_view name);

private:
    // An atlas with what it has lent to spriteCache. The reference keeps the atlas alive while it
    // is registered.
    struct RegisteredAtlas
    {
        Engine::Ref<SpriteAtlas> atlas;
        // Names in spriteCache that came from this atlas, and not from a list; they go when it
        // goes.
        std::vector<std::string> takenNames;
    };
    // The end of atlasCache when it is not registered. Adding or erasing an atlas may invalidate
    // the result.
    std::vector<RegisteredAtlas>::iterator Find(Engine::Ptr<SpriteAtlas> atlas);
    // Throws if the atlas is registered already, so callers outside a constructor wrap it in
    // Attempt.
    void Add(const Engine::Ref<SpriteAtlas>& atlas);

    // In order of registration, which decides who supplies a name that several atlases have.
    std::vector<RegisteredAtlas> atlasCache;
    // The name asked for replaces {0}. A missing sprite is logged at a different level from the
    // other kinds, which use Error.
    NameCache<Engine::Sprite> spriteCache{"<color=red> CANNOT FIND SPRITE: {0}</color>", Engine::LogLevel::Log};
};

class MaterialCacheManager
{
public:
    explicit MaterialCacheManager(const Scriptables<MaterialCacheScriptable>& scriptables = {});

    bool AddMaterialCacheScriptable(Engine::Ptr<MaterialCacheScriptable> scriptable);
    bool RemoveMaterialCacheScriptable(Engine::Ptr<MaterialCacheScriptable> scriptable);
    // Can be const, unlike GetSprite, because a lookup here puts nothing into the cache.
    Engine::Ref<Engine::Material> GetMaterial(std::string_view name) const { return materialCache.Get(name); }

private:
    NameCache<Engine::Material> materialCache{"<color=red>CANNOT FIND MATERIAL: {0}</color>", Engine::LogLevel::Error};
};

class FontAssetCacheManager
{
public:
    explicit FontAssetCacheManager(const Scriptables<FontAssetCacheScriptable>& scriptables = {});

    bool AddFontAssetCacheScriptable(Engine::Ptr<FontAssetCacheScriptable> scriptable);
    bool RemoveFontAssetCacheScriptable(Engine::Ptr<FontAssetCacheScriptable> scriptable);
    Engine::Ref<Engine::Font> GetFontAsset(std::string_view name) const { return fontCache.Get(name); }

private:
    NameCache<Engine::Font> fontCache{"<color=red>CANNOT FIND FONT ASSET: {0}</color>", Engine::LogLevel::Error};
};

class GUIStyleCacheManager
{
public:
    // No default argument: a style manager is made only from lists that are passed in, even if
    // there are none in the vector.
    explicit GUIStyleCacheManager(const Scriptables<GUIStyleCacheScriptable>& scriptables);

    Engine::Ref<GUIStyle> GetGUIStyle(std::string_view name) const { return guiStyleCache.Get(name); }

private:
    NameCache<GUIStyle> guiStyleCache{"<color=red>CANNOT FIND GUISTYLE: {0}</color>", Engine::LogLevel::Error};
};

}
