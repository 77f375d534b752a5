#pragma once

#include "engine/resources/Resources.h"

namespace Engine
{

/// A pack that is delivered as a whole. From its loading to its Unload, Resources finds the files in it.
class AssetBundle final : public Object
{
public:
    /// Throws, naming the file, unless all of it is there and sound.
    static Ref<PackSource> Read(const std::filesystem::path& file);

    AssetBundle(Ref<PackSource> pack, Resources::Priority priority);

    template <class T> Ref<T> LoadAsset(std::string_view path) { return Noted(Resources::Load<T>(path)); }
    template <class T> Task<Ref<T>> LoadAssetAsync(std::string path) { co_return Noted(co_await Resources::LoadAsync<T>(path).OrThrow()); }

    /// What was loaded from it stays with those who hold it, unless that is to end too.
    void Unload(bool unloadAllLoadedObjects);

private:
    template <class T> Ref<T> Noted(Ref<T> asset)
    {
        if (asset) loaded[asset->Path()] = asset.Get();
        return asset;
    }

    Ref<PackSource> pack;
    std::map<std::string, Weak<Asset>> loaded;
};

}
