/*
 * Mounts a pack among the resource sources, and on Unload takes out both the pack and the shelf
 * entries noted for it.
 */
#include "engine/resources/AssetBundle.h"

namespace Engine
{

Ref<PackSource> AssetBundle::Read(const std::filesystem::path& file)
{
    const Ref<PackSource> pack = New<PackSource>(file);
    // The contents are dropped: reading each one is the check, as damage throws.
    for (const std::string& path : pack->List("")) pack->Read(path);
    return pack;
}

AssetBundle::AssetBundle(Ref<PackSource> content, Resources::Priority priority) : pack(std::move(content))
{
    Resources::Add(pack, priority);
}

void AssetBundle::Unload(bool unloadAllLoadedObjects)
{
    Resources::Remove(*pack);
    // The list is emptied first, so a second Unload forgets nothing.
    for (const auto& [path, asset] : std::exchange(loaded, {}))
    {
        if (asset && unloadAllLoadedObjects) asset->Retire();
        Resources::Forget(path);
    }
}

}
