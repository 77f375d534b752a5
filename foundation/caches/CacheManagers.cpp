/*
 * Fills and empties the name caches from lists. Constructors let an exception out, while later
 * additions and removals of lists run in Attempt, which makes it a warning and false. Sprites have
 * two levels: listed ones go straight into the name cache, while atlases are only registered and
 * asked when a name is missed. A sprite found that way is kept in the name cache and its name
 * noted with its atlas, so that both leave together.
 */
#include "foundation/caches/CacheManagers.h"

namespace Q7NModule::ResourceCacheSystem
{

using namespace Engine;

SpriteCacheManager::SpriteCacheManager(const Scriptables<SpriteCacheScriptable>& scriptables)
{
    for (const auto& scriptable : scriptables) spriteCache.Add(scriptable->sprites);
    for (const auto& scriptable : scriptables)
        for (const Ref<SpriteAtlas>& atlas : scriptable->atlases) Add(atlas);
}

std::vector<SpriteCacheManager::RegisteredAtlas>::iterator SpriteCacheManager::Find(Ptr<SpriteAtlas> atlas)
{
    // Compares the objects, not their names, so two atlases of the same name can both be
    // registered.
    return std::ranges::find_if(atlasCache, [&](const RegisteredAtlas& one) { return one.atlas.Get() == atlas.Get(); });
}

void SpriteCacheManager::Add(const Ref<SpriteAtlas>& atlas)
{
    const std::string& name = atlas->Name();
    if (Find(atlas) != atlasCache.end()) throw std::invalid_argument(fmt::format("the atlas {} is in the cache already", name));
    atlasCache.push_back({atlas, {}});
}

bool SpriteCacheManager::AddSpriteCacheScriptable(Ptr<SpriteCacheScriptable> scriptable)
{
    return Attempt([&]
    {
        // Nothing is undone on failure: if the second atlas is refused, the sprites and the first
        // atlas stay in.
        spriteCache.Add(scriptable->sprites);
        for (const Ref<SpriteAtlas>& atlas : scriptable->atlases) Add(atlas);
    });
}

bool SpriteCacheManager::RemoveSpriteCacheScriptable(Ptr<SpriteCacheScriptable> scriptable)
{
    return Attempt([&]
    {
        spriteCache.Remove(scriptable->sprites);
        for (const Ref<SpriteAtlas>& atlas : scriptable->atlases)
        {
            // RemoveSpriteAtlasDynamically passes over an unknown atlas in silence, so it is
            // checked here to make the removal fail.
            if (Find(atlas) == atlasCache.end())
                throw std::invalid_argument(fmt::format("the atlas {} is not in the cache", atlas->Name()));
            RemoveSpriteAtlasDynamically(atlas);
        }
    });
}

bool SpriteCacheManager::AddSpriteAtlasDynamically(const Ref<SpriteAtlas>& atlas)
{
    return Attempt([&] { Add(atlas); });
}

void SpriteCacheManager::RemoveSpriteAtlasDynamically(Ptr<SpriteAtlas> atlas)
{
    const auto found = Find(atlas);
    if (found == atlasCache.end()) return;
    // Must come before the erase, which destroys the names. Afterwards a request for one of them
    // asks the remaining atlases anew.
    for (const std::string& name : found->takenNames) spriteCache.Remove(name);
    atlasCache.erase(found);
}

Ref<Sprite> SpriteCacheManager::GetSprite(std::string_view name)
{
    // Find and not Get, since a miss at this point is normal and must not be logged.
    if (Ref<Sprite> known = spriteCache.Find(name)) return known;
    for (auto& [atlas, takenNames] : atlasCache)
        if (const Ref<Sprite> sprite = atlas->GetSprite(name))
        {
            // Keeps the sprite under the name asked for. The name cannot be taken, as the Find
            // above has just missed it, so Add does not throw for a duplicate.
            spriteCache.Add(takenNames.emplace_back(name), sprite);
            break;
        }
    // Logs the miss if no atlas had the sprite. Misses are not remembered, so the same name goes
    // through all atlases again next time.
    return spriteCache.Get(name);
}

MaterialCacheManager::MaterialCacheManager(const Scriptables<MaterialCacheScriptable>& scriptables)
{
    for (const auto& scriptable : scriptables) materialCache.Add(scriptable->materials);
}

bool MaterialCacheManager::AddMaterialCacheScriptable(Ptr<MaterialCacheScriptable> scriptable)
{
    return Attempt([&] { materialCache.Add(scriptable->materials); });
}

bool MaterialCacheManager::RemoveMaterialCacheScriptable(Ptr<MaterialCacheScriptable> scriptable)
{
    return Attempt([&] { materialCache.Remove(scriptable->materials); });
}

FontAssetCacheManager::FontAssetCacheManager(const Scriptables<FontAssetCacheScriptable>& scriptables)
{
    for (const auto& scriptable : scriptables) fontCache.Add(scriptable->fontAssets);
}

bool FontAssetCacheManager::AddFontAssetCacheScriptable(Ptr<FontAssetCacheScriptable> scriptable)
{
    return Attempt([&] { fontCache.Add(scriptable->fontAssets); });
}

bool FontAssetCacheManager::RemoveFontAssetCacheScriptable(Ptr<FontAssetCacheScriptable> scriptable)
{
    return Attempt([&] { fontCache.Remove(scriptable->fontAssets); });
}

GUIStyleCacheManager::GUIStyleCacheManager(const Scriptables<GUIStyleCacheScriptable>& scriptables)
{
    for (const auto& scriptable : scriptables) guiStyleCache.Add(scriptable->guiStyles);
}

}
