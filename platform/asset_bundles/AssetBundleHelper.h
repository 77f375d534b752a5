#pragma once

#include "engine/resources/AssetBundle.h"
#include "platform/asset_bundles/AssetBundleBackends.h"
#include "platform/asset_bundles/AssetBundleVersion.h"

namespace Q7NModule::AssetBundleManager
{

/// Every bundle ships with the game, and a newer one may be downloaded. A download takes the place of the one before only when all of it
/// has arrived and is sound, and a downloaded copy that is damaged gives way to the shipped one. Of a damaged shipped one, only the damaged
/// files are missing.
class AssetBundleHelper
{
public:
    [[clang::no_destroy]] static inline Engine::Ref<IStorage> Storage = Engine::New<DummyStorage>();
    [[clang::no_destroy]] static inline Engine::Ref<IDatabase> Database = Engine::New<DummyDatabase>();

    // One of these comes before any load.
    static void InitializeOffline();
    /// Tells which bundles it has downloaded. One that is loaded already stays as it is until it is unloaded.
    static Engine::Task<std::vector<std::string>> InitializeAsync(Engine::Ref<IStorage> storage, bool isTest,
                                                                  DownloadProgress progressHandler, float timeout);
    static bool IsInitialized() { return localVersionCatalog.has_value(); }

    /// A bundle that could not be loaded is not tried again until it is unloaded.
    static Engine::Task<Engine::Ref<Engine::AssetBundle>> GetOrLoadAssetBundleAsync(std::string bundleName);
    static void UnloadAssetBundleIfLoaded(const std::string& bundleName, bool unloadAllLoadedObjects);
    static int GetAssetBundleVersion(const std::string& bundleName); // 0 for one that was never loaded

    /// Empty, and logged, when it is not there.
    template <class T> static Engine::Ref<T> LoadAsset(const std::string& bundleName, const std::string& path, bool autoUnload = false)
    {
        const Engine::Ref<Engine::AssetBundle> bundle = GetOrLoadAssetBundle(bundleName);
        const Engine::Ref<T> asset = bundle ? bundle->LoadAsset<T>(path) : Engine::Resources::Load<T>(path); // a developer's loose file
        if (!bundle && !asset) LogMissingBundle(typeid(T), bundleName, path);
        AfterLoad(bool(asset), bundleName, path, autoUnload);
        return asset;
    }
    template <class T> static Engine::Task<Engine::Ref<T>> LoadAssetAsync(std::string bundleName, std::string path, bool autoUnload = false)
    {
        const Engine::Ref<Engine::AssetBundle> bundle = co_await GetOrLoadAssetBundleAsync(bundleName).OrThrow();
        if (!bundle) throw Engine::NullReference(("로드된 에셋 번들이 null임!!: " + bundleName).c_str());
        const Engine::Ref<T> asset = co_await bundle->LoadAssetAsync<T>(path);
        AfterLoad(bool(asset), bundleName, path, autoUnload);
        co_return asset;
    }
    /// For what a bundle may well lack, or the game the whole bundle.
    static bool HasAsset(const std::string& bundleName, const std::string& path);

    /// Deletes all downloads. What is loaded stays.
    static void RemoveCache();

private:
    static const AssetBundleVersionCatalog& ShippedCatalog();
    static Engine::Task<bool> InitializeStorageAsync(Engine::Ref<IStorage> storage);
    static Engine::Task<bool> DownloadAssetBundleAsync(Engine::Ref<IStorage> storage, std::string bundleName, int version, float timeout,
                                                       DownloadProgress progressHandler);
    static Engine::Ref<Engine::AssetBundle> GetOrLoadAssetBundle(const std::string& bundleName, bool isAsync = false);
    static void LogMissingBundle(const std::type_info& type, const std::string& bundleName, const std::string& path);
    static void AfterLoad(bool isThere, const std::string& bundleName, const std::string& path, bool autoUnload);

    [[clang::no_destroy]] static inline std::map<std::string, Engine::Ref<Engine::AssetBundle>> AssetBundles;
    static inline std::map<std::string, int> AssetBundleVersions;
    static inline std::optional<AssetBundleVersionCatalog> localVersionCatalog;
};

}

using Q7NModule::AssetBundleManager::AssetBundleHelper;
