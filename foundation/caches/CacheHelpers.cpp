/*
 * Passes static calls on to the program's cache managers, which live here as file-wide state.
 * Sprites, materials and styles each sit in a LateCache, which stays empty until a list replaces
 * it or, for sprites and materials, one is added; until then a lookup logs an error and gives
 * nothing. Fonts differ: their manager is built on first use and is there from then on.
 * InitializeAsync fills the three late caches from their default lists, one after another.
 */
#include "foundation/caches/CacheHelpers.h"

#include "engine/core/Clock.h"
#include "foundation/caches/CacheManagers.h"

namespace Q7NModule::ResourceCacheSystem
{

using namespace Engine;

namespace
{

/// A cache that is there only once it has been given a list.
template <class Manager, class Scriptable> struct LateCache
{
    std::string_view listName, contents;
    std::optional<Manager> manager;

    // The new manager is complete before it is assigned, so when its constructor throws, Attempt
    // warns and the former cache stays in use.
    bool Replace(const Scriptables<Scriptable>& scriptables)
    {
        // An empty vector, or one with nothing but empty references, counts as success and changes
        // nothing. One real list among empty ones goes on to the constructor.
        if (std::ranges::none_of(scriptables, [](const auto& one) { return bool(one); })) return true;
        return Attempt([&] { manager = Manager(scriptables); });
    }
    void ReplaceByDefault() { Replace({Resources::Load<Scriptable>(listName)}); }

    Manager* Find()
    {
        if (manager) return &*manager;
        // For sprites the path in the message comes out as assets/SpriteCacheScriptable.sprites,
        // from listName and the first of the type's endings.
        Log::Error(fmt::format("{0}이 없어서 초기화되지 않았어요. assets/{0}{1} 파일을 만들고 {2} 등록해 주세요.", listName,
                               Scriptable::Endings[0], contents));
        return nullptr;
    }
    // Needs a Manager that can be made without lists. GUIStyleCacheManager cannot, so this must
    // not be called on styleShelf; it compiles only because an unused template member is not
    // instantiated.
    Manager& FindOrMake() { return manager ? *manager : manager.emplace(); }
    // True means absent. Callers test it before they reach into the optional, which must not be
    // dereferenced while empty.
    bool WarnsIfAbsent() const
    {
        if (!manager) Q7NPlatform::Diagnostics::Debugger::Warning(fmt::format("nothing to remove from: {} was not loaded", listName));
        return !manager;
    }
};

// The second text is the object of the sentence that Find logs, with its Korean particle, so it
// cannot be changed to a bare noun.
LateCache<SpriteCacheManager, SpriteCacheScriptable> spriteShelf{"SpriteCacheScriptable", "아틀라스를"};
LateCache<MaterialCacheManager, MaterialCacheScriptable> materialShelf{"MaterialCacheScriptable", "머티리얼을"};
LateCache<GUIStyleCacheManager, GUIStyleCacheScriptable> styleShelf{"GUIStyleCacheScriptable", "GUI 스타일을"};

FontAssetCacheManager& FontShelf()
{
    // Built once, by the first call to any font helper. Without a default list it starts empty,
    // and the list is not looked for again.
    static FontAssetCacheManager manager = []
    {
        FontAssetCacheManager made;
        if (const auto list = Resources::Load<FontAssetCacheScriptable>("FontAssetCacheScriptable")) made.AddFontAssetCacheScriptable(list);
        return made;
    }();
    return manager;
}

}

Ref<Sprite> SpriteCacheHelper::Get(std::string_view name)
{
    SpriteCacheManager* const manager = spriteShelf.Find();
    return manager ? manager->GetSprite(name) : nullptr;
}

bool SpriteCacheHelper::InitializeManually(const Scriptables<SpriteCacheScriptable>& scriptables)
{
    return spriteShelf.Replace(scriptables);
}

void SpriteCacheHelper::AddSpriteCacheScriptable(Ptr<SpriteCacheScriptable> scriptable)
{
    // Makes an empty cache first if there is none, after which Find no longer reports it as
    // missing. A failed addition shows only as the manager's warning.
    spriteShelf.FindOrMake().AddSpriteCacheScriptable(scriptable);
}

bool SpriteCacheHelper::RemoveSpriteCacheScriptable(Ptr<SpriteCacheScriptable> scriptable)
{
    return !spriteShelf.WarnsIfAbsent() && spriteShelf.manager->RemoveSpriteCacheScriptable(scriptable);
}

void SpriteCacheHelper::AddSpriteAtlasDynamically(const Ref<SpriteAtlas>& atlas)
{
    // Unlike adding a list, this makes no cache: without one the atlas is not registered and Find
    // logs the error.
    if (SpriteCacheManager* const manager = spriteShelf.Find()) manager->AddSpriteAtlasDynamically(atlas);
}

void SpriteCacheHelper::RemoveSpriteAtlasDynamically(Ptr<SpriteAtlas> atlas)
{
    if (SpriteCacheManager* const manager = spriteShelf.Find()) manager->RemoveSpriteAtlasDynamically(atlas);
}

Ref<Material> MaterialCacheHelper::Get(std::string_view name)
{
    const MaterialCacheManager* const manager = materialShelf.Find();
    return manager ? manager->GetMaterial(name) : nullptr;
}

bool MaterialCacheHelper::InitializeManually(const Scriptables<MaterialCacheScriptable>& scriptables)
{
    return materialShelf.Replace(scriptables);
}

void MaterialCacheHelper::AddMaterialCacheScriptable(Ptr<MaterialCacheScriptable> scriptable)
{
    materialShelf.FindOrMake().AddMaterialCacheScriptable(scriptable);
}

bool MaterialCacheHelper::RemoveMaterialCacheScriptable(Ptr<MaterialCacheScriptable> scriptable)
{
    return !materialShelf.WarnsIfAbsent() && materialShelf.manager->RemoveMaterialCacheScriptable(scriptable);
}

Ref<GUIStyle> GUIStyleCacheHelper::Get(std::string_view name)
{
    const GUIStyleCacheManager* const manager = styleShelf.Find();
    return manager ? manager->GetGUIStyle(name) : nullptr;
}

bool GUIStyleCacheHelper::InitializeManually(const Scriptables<GUIStyleCacheScriptable>& scriptables)
{
    return styleShelf.Replace(scriptables);
}

Ref<Font> FontAssetCacheHelper::Get(std::string_view name) { return FontShelf().GetFontAsset(name); }

void FontAssetCacheHelper::InitializeManually(const Scriptables<FontAssetCacheScriptable>& scriptables)
{
    // Adds to what is there instead of replacing it. Each list is attempted by itself, so one that
    // is refused does not keep the next from being added.
    for (const auto& scriptable : scriptables) FontShelf().AddFontAssetCacheScriptable(scriptable);
}

bool FontAssetCacheHelper::AddFontAssetCacheScriptable(Ptr<FontAssetCacheScriptable> scriptable)
{
    return FontShelf().AddFontAssetCacheScriptable(scriptable);
}

bool FontAssetCacheHelper::RemoveFontAssetCacheScriptable(Ptr<FontAssetCacheScriptable> scriptable)
{
    return FontShelf().RemoveFontAssetCacheScriptable(scriptable);
}

// The callback is taken by value so that it lives in the coroutine across the waits. Without one,
// nothing here is awaited.
Task<> ResourcesCacheHelper::InitializeAsync(std::function<void(float)> progress)
{
    // The result of the replacement is dropped: a refused list leaves its cache as it was, and the
    // progress still runs on to 1.
    spriteShelf.ReplaceByDefault();
    if (progress)
    {
        progress(0.33f);
        // Waits for a frame after the report, so that the new progress can be seen before the next
        // list blocks.
        co_await Frame.Next();
    }
    materialShelf.ReplaceByDefault();
    if (progress)
    {
        progress(0.66f);
        co_await Frame.Next();
    }
    styleShelf.ReplaceByDefault();
    if (progress) progress(1);
}

}
