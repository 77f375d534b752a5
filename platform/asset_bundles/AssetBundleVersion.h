#pragma once

#include "engine/core/Describe.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/Task.h"

#include <filesystem>

namespace Q7NModule::AssetBundleManager
{

/// One published version of a bundle. They rank by their numbers alone.
struct AssetBundleVersion
{
    DESCRIBE_RECORD(AssetBundleVersion, version, minAppVersion, isTestVersion)
    int version = 0;
    std::string minAppVersion;
    bool isTestVersion = false;

    AssetBundleVersion() = default;
    AssetBundleVersion(int version, std::string minAppVersion)
        : version(version), minAppVersion(std::move(minAppVersion)), isTestVersion(true)
    {}

    bool operator==(const AssetBundleVersion&) const = default;
    std::weak_ordering operator<=>(const AssetBundleVersion& other) const { return version <=> other.version; }
    std::string ToString() const;
};

/// The versions of all bundles, as they ship with the game or as they are published.
struct AssetBundleVersionCatalog
{
    Engine::OrderedMap<std::string, std::vector<AssetBundleVersion>> versionDict;

    std::vector<std::string> GetBundleNames() const;

    /// The highest that this app may use, or else the first that is listed; 0 when there is none. Throws when a version of the app
    /// cannot be read that the choice hangs on: the others cost the player no levels.
    int GetHighestAvailableVersion(const std::string& bundleName, bool includeTestVersion) const;

    friend Engine::Json WriteOwnJson(const AssetBundleVersionCatalog& catalog);
    friend void ReadOwnJson(AssetBundleVersionCatalog& catalog, const Engine::Json& json); // gives names their slashes back
};

/// A bundle's name as a key of the database, or as a step of a remote path: "dataset|master".
std::string ChangeForbiddenChar(std::string bundleName);

/// Where bundles and their versions are. What takes a platform throws for one that is not among the Literals.
struct AssetBundleVersionHelper
{
    static constexpr std::string_view Literals[] = {"Android", "IPhonePlayer", "OSXPlayer", "WindowsPlayer", "WSAPlayer", "LinuxPlayer"};
    static std::string_view GetCurrentRuntimePlatformString();

    static std::filesystem::path GetLocalPath(std::string_view platformString, const std::string& bundleName);
    static std::filesystem::path GetCachePath(const std::string& bundleName); // one file, whatever its version
    static std::string GetRemotePath(const std::string& bundleName, std::string_view platformString, int version);
    static std::string GetResourcePath(std::string_view platformString);
    static std::string GetRemoteVersionPath(std::string_view platformString);
    static std::string GetRemoteVersionPath(std::string_view platformString, const std::string& bundleName);

    /// Of the downloaded copy; 0 for none.
    static std::string GetUserVersionKey(const std::string& bundleName) { return "user_asset_bundle_version_key_" + bundleName; }
    static int GetUserVersion(const std::string& bundleName);
    static void SetUserVersion(const std::string& bundleName, int version);

    static AssetBundleVersionCatalog LoadLocalVersionData(std::string_view platformString); // empty, and logged, when it is not there

    /// Nothing after the time-out, which is in seconds.
    static Engine::Task<std::optional<AssetBundleVersionCatalog>> DownloadVersionAsync(std::string platformString, float timeout);
};

}
