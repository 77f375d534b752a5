#pragma once

#include "foundation/caches/CacheScriptables.h"
#include "foundation/utility/EnumAlt.h"

namespace Q7NModule::ResourceCacheSystem
{

// The program's one cache of each kind. Get gives nothing for a name that is not there, and says so. False is a logged failure.
// InitializeManually puts a new cache in the old one's place, unless it is given no list or fails.

struct SpriteCacheHelper
{
    static Engine::Ref<Engine::Sprite> Get(std::string_view name);

    static bool InitializeManually(const std::vector<Engine::Ref<SpriteCacheScriptable>>& scriptables);
    static void AddSpriteCacheScriptable(Engine::Ptr<SpriteCacheScriptable> scriptable);
    static bool RemoveSpriteCacheScriptable(Engine::Ptr<SpriteCacheScriptable> scriptable);
    static void AddSpriteAtlasDynamically(const Engine::Ref<SpriteAtlas>& atlas);
    static void RemoveSpriteAtlasDynamically(Engine::Ptr<SpriteAtlas> atlas);
};

class MaterialType : public Utility::EnumAlt<MaterialType>
{
public:
    using EnumAlt::EnumAlt;
    constexpr std::string_view MaterialName() const { return name; }
};

struct MaterialCacheHelper
{
    static Engine::Ref<Engine::Material> Get(std::string_view name);
    static Engine::Ref<Engine::Material> Get(MaterialType type) { return Get(type.MaterialName()); }

    static bool InitializeManually(const std::vector<Engine::Ref<MaterialCacheScriptable>>& scriptables);
    static void AddMaterialCacheScriptable(Engine::Ptr<MaterialCacheScriptable> scriptable);
    static bool RemoveMaterialCacheScriptable(Engine::Ptr<MaterialCacheScriptable> scriptable);
};

struct GUIStyleCacheHelper
{
    static Engine::Ref<GUIStyle> Get(std::string_view name);

    static bool InitializeManually(const std::vector<Engine::Ref<GUIStyleCacheScriptable>>& scriptables);
};

/// This one fills itself when it is first used, and is only ever added to.
struct FontAssetCacheHelper
{
    static Engine::Ref<Engine::Font> Get(std::string_view name);

    static void InitializeManually(const std::vector<Engine::Ref<FontAssetCacheScriptable>>& scriptables);
    static bool AddFontAssetCacheScriptable(Engine::Ptr<FontAssetCacheScriptable> scriptable);
    static bool RemoveFontAssetCacheScriptable(Engine::Ptr<FontAssetCacheScriptable> scriptable);
};

struct ResourcesCacheHelper
{
    /// Fills the caches of sprites, materials and styles: at once, or a frame apart when somebody watches the progress.
    static Engine::Task<> InitializeAsync(std::function<void(float)> progress = {});
};

}
