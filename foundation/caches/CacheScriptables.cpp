/*
 * Reads the JSON lists that say what goes into each cache and turns their names into assets. Every
 * reader parses the text into the same Listing and takes from it just the members of its own kind.
 * Sprites, materials and fonts are looked up by name at once, styles are built from their entries,
 * and atlases remain patterns that are resolved when a sprite is asked for. The Info types wrap
 * the same results for the older endings.
 */
#include "foundation/caches/CacheScriptables.h"

namespace Q7NModule::ResourceCacheSystem
{

using namespace Engine;

namespace
{

struct ListedStyle
{
    DESCRIBE_RECORD(ListedStyle, name, fontSize, textColor)
    std::string name;
    float fontSize = 24;
    std::string textColor;
};

// One record for all kinds of file: fontAssets serves FontAssetCacheScriptable, while fonts serves
// FontCacheInfo.
struct Listing
{
    DESCRIBE_RECORD(Listing, atlases, sprites, materials, fontAssets, fonts, guiStyles)
    std::vector<std::string> atlases, sprites, materials, fontAssets, fonts;
    std::vector<ListedStyle> guiStyles;
};

Listing ReadListing(const std::string& json)
{
    Listing listing;
    FromJson(listing, ParseJson(json));
    return listing;
}

// Keeps the order of the names. A "*" stands for the files of the folder, and does not leave out
// what is named beside it: ["Grey", "*"] gives Grey twice if it has a file there, and NameCache
// throws at a name that is taken.
template <class T> std::vector<Ref<T>> AllNamed(const std::vector<std::string>& names, std::string_view folder)
{
    std::vector<Ref<T>> items;
    for (const std::string& name : names)
    {
        if (name != "*") items.push_back(T::Named(name));
        else
            for (const std::filesystem::path file : Resources::List(folder))
                if (file.extension() == T::Endings[0]) items.push_back(T::Named(file.stem().string()));
    }
    return items;
}

}

Ref<Sprite> SpriteAtlas::GetSprite(std::string_view spriteName) const
{
    // Sprites handed over in the constructor come before the pattern and must match in full.
    for (const Ref<Sprite>& sprite : sprites)
        if (sprite->Name() == spriteName) return sprite;
    // "mission_*" takes "mission_star" and not "star_mission"; a name without a star at its end
    // takes no packed art. Testing for the star first also keeps size() - 1 from wrapping round on
    // an empty name.
    const bool isPacked = name.ends_with('*') && spriteName.starts_with(std::string_view(name).substr(0, name.size() - 1));
    // Must be empty when the art does not exist, since SpriteCacheManager goes on to the next
    // atlas only then.
    return isPacked && Sprite::Exists(spriteName) ? Sprite::Named(spriteName) : nullptr;
}

Ref<SpriteCacheScriptable> SpriteCacheScriptable::Read(const std::string& json, const std::string&)
{
    const Listing listing = ReadListing(json);
    Ref<SpriteCacheScriptable> made = New<SpriteCacheScriptable>();
    // No art is looked up for an atlas here. In the sprites below, "*" has no special meaning,
    // unlike in the lists read by AllNamed.
    for (const std::string& pattern : listing.atlases) made->atlases.push_back(New<SpriteAtlas>(pattern));
    for (const std::string& name : listing.sprites) made->sprites.push_back(Sprite::Named(name));
    return made;
}

Ref<MaterialCacheScriptable> MaterialCacheScriptable::Read(const std::string& json, const std::string&)
{
    Ref<MaterialCacheScriptable> made = New<MaterialCacheScriptable>();
    made->materials = AllNamed<Material>(ReadListing(json).materials, "materials");
    return made;
}

Ref<FontAssetCacheScriptable> FontAssetCacheScriptable::Read(const std::string& json, const std::string&)
{
    Ref<FontAssetCacheScriptable> made = New<FontAssetCacheScriptable>();
    made->fontAssets = AllNamed<Font>(ReadListing(json).fontAssets, "fonts");
    return made;
}

Ref<GUIStyleCacheScriptable> GUIStyleCacheScriptable::Read(const std::string& json, const std::string&)
{
    Ref<GUIStyleCacheScriptable> made = New<GUIStyleCacheScriptable>();
    // The temporary Listing lives as long as the loop, because the range is a member of it.
    for (const ListedStyle& listed : ReadListing(json).guiStyles)
    {
        GUIStyle& style = *made->guiStyles.emplace_back(New<GUIStyle>());
        style.name = listed.name;
        style.fontSize = listed.fontSize;
        // Without a colour the style keeps GUIStyle's white. One that cannot be read gives up the
        // whole list, not just this style.
        if (!listed.textColor.empty() && !FromText(style.textColor, listed.textColor))
            throw std::invalid_argument(listed.textColor + " is no colour");
    }
    return made;
}

Ref<FontCacheInfo> FontCacheInfo::Read(const std::string& json, const std::string&)
{
    Ref<FontCacheInfo> made = New<FontCacheInfo>();
    made->converted = New<FontAssetCacheScriptable>();
    // The names come from another member than in the successor's format, so its Read cannot be
    // used as it is for the other two.
    made->converted->fontAssets = AllNamed<Font>(ReadListing(json).fonts, "fonts");
    return made;
}

Ref<MaterialCacheInfo> MaterialCacheInfo::Read(const std::string& json, const std::string& path)
{
    Ref<MaterialCacheInfo> made = New<MaterialCacheInfo>();
    made->converted = MaterialCacheScriptable::Read(json, path);
    return made;
}

Ref<SpriteCacheInfo> SpriteCacheInfo::Read(const std::string& json, const std::string& path)
{
    Ref<SpriteCacheInfo> made = New<SpriteCacheInfo>();
    made->converted = SpriteCacheScriptable::Read(json, path);
    return made;
}

}
