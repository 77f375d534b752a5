/*
 * Decides for each bundle whether the shipped file or a downloaded one is used, fetches newer ones
 * and keeps the loaded ones in a static map. Either start fills the shipped catalog, which names
 * the bundles and without which ShippedCatalog throws. Online, the remote catalog is compared with
 * it and with the stored user versions. Loading looks only at the shipped and the user version, so
 * downloads of an earlier run also serve offline.
 */
#include "platform/asset_bundles/AssetBundleHelper.h"

#include "engine/core/Clock.h"
#include "engine/core/Format.h"
#include "engine/core/Patience.h"
#include "engine/device/Phone.h"
#include "foundation/logging/Debugger.h"

namespace Q7NModule::AssetBundleManager
{

using namespace Engine;

namespace
{

using Versions = AssetBundleVersionHelper;

std::string ThisPlatform() { return std::string(Versions::GetCurrentRuntimePlatformString()); }

/// A downloaded one has to be sound, for the shipped one can take its place. Behind that stands none: a file that is damaged there is
/// missing, and the others stay.
Ref<AssetBundle> LoadAssetBundleFromFile(const std::filesystem::path& path, Resources::Priority priority, bool isAsync)
{
    Log::Info((isAsync ? "Load asset bundle from file async: " : "Load asset bundle from file: ") + path.string());
    try
    {
        const bool isDownloaded = priority == Resources::Priority::Downloaded;
        return New<AssetBundle>(isDownloaded ? AssetBundle::Read(path) : New<PackSource>(path), priority);
    }
    catch (const std::exception& failure)
    {
        Log::Error(Format(isAsync ? "LoadLocalAssetBundleAsync({0}) error: {1}" : "Asset bundle load error: {0}, {1}", path.string(),
                          failure.what()));
        // Null, not an exception, lets GetOrLoadAssetBundle go on from a damaged download to the
        // shipped file.
        return nullptr;
    }
}

}

// ---- which versions there are

void AssetBundleHelper::InitializeOffline()
{
    Log::Info("Initialize Offline");
    if (!localVersionCatalog) localVersionCatalog = Versions::LoadLocalVersionData(ThisPlatform());
}

const AssetBundleVersionCatalog& AssetBundleHelper::ShippedCatalog()
{
    if (!localVersionCatalog) throw NullReference("the asset bundles are not initialised");
    return *localVersionCatalog;
}

Task<std::optional<AssetBundleVersionCatalog>> AssetBundleVersionHelper::DownloadVersionAsync(std::string platformString, float timeout)
{
    const Cancellation cancellation;
    const auto read = AssetBundleHelper::Database->GetValueAsync<AssetBundleVersionCatalog>(GetRemoteVersionPath(platformString),
                                                                                            cancellation.GetToken());
    if (!co_await EndsWithin(std::nearbyint(timeout), read).OrThrow())
    {
        Log::Error("Get version data timeout!!");
        co_return std::nullopt;
    }
    const auto catalog = co_await read.OrThrow();
    if (!catalog) Log::Info("DB에 저장된 버전데이터가 없음.: " + platformString);
    // An empty catalog says that the database answered without usable data, and InitializeAsync
    // goes on to compare versions. Nothing at all says that the time ran out, and it starts
    // offline.
    co_return catalog.value_or(AssetBundleVersionCatalog());
}

Task<bool> AssetBundleHelper::InitializeStorageAsync(Ref<IStorage> storage)
{
    const Cancellation cancellation;
    const Task<bool> isReady = storage->InitializeAsync(cancellation.GetToken());
    if (co_await EndsWithin(3, isReady).OrThrow()) co_return co_await isReady.OrThrow();
    Log::Error("FirebaseStorage init timeout!!");
    co_return false;
}

Task<std::vector<std::string>> AssetBundleHelper::InitializeAsync(Ref<IStorage> storage, bool isTest, DownloadProgress progressHandler,
                                                                  float timeout)
{
    std::vector<std::string> downloaded;
    std::optional<AssetBundleVersionCatalog> remote;
    // The storage is not touched without a network. No network, a storage that does not get ready
    // or no answer in time leaves remote empty and leads to the offline start.
    if (Phone::Get().InternetReachability() != NetworkReachability::NotReachable && co_await InitializeStorageAsync(storage).OrThrow())
        remote = co_await Versions::DownloadVersionAsync(ThisPlatform(), timeout).OrThrow();
    if (!remote)
    {
        InitializeOffline();
        co_return downloaded;
    }
    localVersionCatalog = Versions::LoadLocalVersionData(ThisPlatform());
    try
    {
        for (const std::string& name : ShippedCatalog().GetBundleNames())
        {
            const int version = remote->GetHighestAvailableVersion(name, isTest);
            // With remote version 7, shipped 5 and user 6 the bundle is downloaded; with either of
            // the two at 7 it is skipped. The shipped version is asked for with true whatever
            // isTest says, as in GetOrLoadAssetBundle, so both agree on it.
            if (Versions::GetUserVersion(name) >= version || ShippedCatalog().GetHighestAvailableVersion(name, true) >= version) continue;
            const bool isThere = co_await DownloadAssetBundleAsync(storage, name, version, timeout, progressHandler).OrThrow();
            if (isThere) downloaded.push_back(name);
            Log::Info((isThere ? "Download Success!!: " : "Download Failed...: ") + name);
        }
    }
    catch (const std::exception& failure)
    {
        Log::Error(failure.what());
    }
    co_return downloaded;
}

Task<bool> AssetBundleHelper::DownloadAssetBundleAsync(Ref<IStorage> storage, std::string bundleName, int version, float timeout,
                                                       DownloadProgress progressHandler)
{
    // The suffix is added to the whole path, so both files lie in one directory and the rename
    // below replaces the old copy.
    const std::filesystem::path cached = Versions::GetCachePath(bundleName), aside = cached.string() + ".download";
    const bool hasArrived =
        co_await storage->DownloadFileAsync(Versions::GetRemotePath(bundleName, ThisPlatform(), version), aside, timeout, progressHandler)
            .OrThrow();
    try
    {
        if (hasArrived)
        {
            // Read is called for its check alone: if it throws, the old copy and its version
            // stand. The version is set after the rename, so that the number does not run ahead of
            // the file; a stop between the two leaves the old number, and the bundle still counts
            // as outdated.
            AssetBundle::Read(aside);
            std::filesystem::rename(aside, cached);
            Versions::SetUserVersion(bundleName, version);
            co_return true;
        }
    }
    catch (const std::exception& failure)
    {
        Log::Error(failure.what());
    }
    std::filesystem::remove(aside);
    co_return false;
}

void AssetBundleHelper::RemoveCache()
{
    if (!localVersionCatalog) localVersionCatalog = Versions::LoadLocalVersionData(ThisPlatform());
    for (const std::string& name : ShippedCatalog().GetBundleNames())
    {
        std::filesystem::remove_all(Versions::GetCachePath(name).parent_path());
        // At 0 the user version is no longer above the shipped one, so the next load takes the
        // shipped file.
        Versions::SetUserVersion(name, 0);
    }
}

// ---- loading

Ref<AssetBundle> AssetBundleHelper::GetOrLoadAssetBundle(const std::string& bundleName, bool isAsync)
{
    if (const auto found = AssetBundles.find(bundleName); found != AssetBundles.end()) return found->second;
    // The download has to be strictly newer: shipped 5 and user 7 reads the cache, while shipped
    // 8, as after an update of the game, or an equal 7 takes the shipped file.
    const int shipped = ShippedCatalog().GetHighestAvailableVersion(bundleName, true), user = Versions::GetUserVersion(bundleName);
    Ref<AssetBundle> bundle;
    if (shipped < user)
    {
        bundle = LoadAssetBundleFromFile(Versions::GetCachePath(bundleName), Resources::Priority::Downloaded, isAsync);
        if (!bundle) Versions::SetUserVersion(bundleName, 0); // so that it is downloaded again
    }
    // Here bundle is set only if the cached copy was read; otherwise the shipped version is noted,
    // as that file is tried next.
    AssetBundleVersions[bundleName] = bundle ? user : shipped;
    if (!bundle) bundle = LoadAssetBundleFromFile(Versions::GetLocalPath(ThisPlatform(), bundleName), Resources::Priority::Pack, isAsync);
    return AssetBundles[bundleName] = bundle;
}

/// Reading a bundle takes a small part of a frame: it gets one of its own.
Task<Ref<AssetBundle>> AssetBundleHelper::GetOrLoadAssetBundleAsync(std::string bundleName)
{
    // Two callers may both pass this test and wait for the next frame. GetOrLoadAssetBundle looks
    // again, so the second gets what the first has loaded.
    if (AssetBundles.contains(bundleName)) co_return AssetBundles[bundleName];
    co_await Frame.Next();
    const Ref<AssetBundle> bundle = GetOrLoadAssetBundle(bundleName, true);
    Vorteq::Diagnostics::Debugger::Assert(bool(bundle), "Fail to Load AssetBundle : " + bundleName);
    co_return bundle;
}

bool AssetBundleHelper::HasAsset(const std::string& bundleName, const std::string& path)
{
    // A name that the shipped catalog lacks is not loaded, so asking about it does not log a
    // failed load. The answer itself goes by path alone.
    if (ShippedCatalog().versionDict.Contains(bundleName)) GetOrLoadAssetBundle(bundleName);
    return Resources::Exists(path);
}

void AssetBundleHelper::LogMissingBundle(const std::type_info& type, const std::string& bundleName, const std::string& path)
{
    Log::Error(fmt::format("AssetBundle.LoadAsset<{}> exception!! 에셋번들 이름: {}, 경로: {}, e.Message=there is no bundle",
                           ShortName(type), bundleName, path));
}

void AssetBundleHelper::AfterLoad(bool isThere, const std::string& bundleName, const std::string& path, bool autoUnload)
{
    if (!isThere) Log::Error("loaded asset is null!!: 에셋번들 이름: " + bundleName + ", 경로: " + path);
    if (autoUnload) UnloadAssetBundleIfLoaded(bundleName, false);
}

void AssetBundleHelper::UnloadAssetBundleIfLoaded(const std::string& bundleName, bool unloadAllLoadedObjects)
{
    // The entry is taken out even if it holds null, which is what lets a failed bundle be tried
    // again.
    if (const auto entry = AssetBundles.extract(bundleName); entry && entry.mapped()) entry.mapped()->Unload(unloadAllLoadedObjects);
}

int AssetBundleHelper::GetAssetBundleVersion(const std::string& bundleName)
{
    // Unloading leaves this entry, so the version last noted can still be asked for afterwards.
    const auto found = AssetBundleVersions.find(bundleName);
    return found == AssetBundleVersions.end() ? 0 : found->second;
}

}
