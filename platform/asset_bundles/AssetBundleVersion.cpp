/*
 * Picks which version of an asset bundle this app uses and builds the local, cache and remote
 * paths that bundles and their version data are found under. A catalogue read from JSON has the
 * '|' in its names turned back to '/'; ChangeForbiddenChar makes the opposite change when a name
 * goes into a remote path. The platform's folder comes from one lookup, BundleFolderOf, which
 * throws for a platform it does not know. LoadLocalVersionData builds the resource path, loads the
 * text there and parses it, and returns an empty catalogue if either fails.
 */
#include "platform/asset_bundles/AssetBundleVersion.h"

#include "engine/core/Format.h"
#include "engine/device/Phone.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "foundation/serialization/SerializeHelper.h"
#include "foundation/utility/Define.h"
#include "foundation/utility/Version.h"

namespace Q7NModule::AssetBundleManager
{

using namespace Engine;
using Utility::Version;

std::string AssetBundleVersion::ToString() const
{
    return Format("Version: {0}, MinAppVer: {1}, isTestVer: {2}", version, minAppVersion, isTestVersion);
}

// ---- the catalogue

std::vector<std::string> AssetBundleVersionCatalog::GetBundleNames() const
{
    std::vector<std::string> names;
    for (const auto& [name, versions] : versionDict) names.push_back(name);
    return names;
}

int AssetBundleVersionCatalog::GetHighestAvailableVersion(const std::string& bundleName, bool includeTestVersion) const
{
    const auto isWanted = [&](const AssetBundleVersion& entry) { return includeTestVersion || !entry.isTestVersion; };
    const std::vector<AssetBundleVersion>* const versions = versionDict.Find(bundleName);
    // An unknown bundle, an empty list and a list of unwanted test versions all give 0, so front()
    // below always has an entry.
    if (!versions || std::ranges::none_of(*versions, isWanted)) return 0;
    int highest = versions->front().version;
    // The number is compared first, so minAppVersion is parsed just for entries that could raise
    // the result. In app 1.5, entries 3 (needs 1.0), 5 (needs 1.2) and 7 (needs 2.0) give 5: 3 is
    // the start, 5 passes, 7 wants a newer app.
    for (const AssetBundleVersion& entry : *versions)
        if (entry.version > highest && isWanted(entry) && Version(entry.minAppVersion) <= Version(Phone::Get().AppVersion()))
            highest = entry.version;
    return highest;
}

Json WriteOwnJson(const AssetBundleVersionCatalog& catalog) { return JsonObject{{"versionDict", ToJson(catalog.versionDict)}}; }

void ReadOwnJson(AssetBundleVersionCatalog& catalog, const Json& json)
{
    if (const Json* const listed = json.as_object().if_contains("versionDict")) FromJson(catalog.versionDict, *listed);
    // GetBundleNames returns a copy, so entries can be removed and added while the loop runs.
    for (const std::string& key : catalog.GetBundleNames())
    {
        std::string name = key;
        std::ranges::replace(name, '|', '/');
        if (name == key) continue;
        Log::Info("Deserialized Key converted: " + key + " -> " + name);
        // The list has to be moved out before Remove destroys its entry. "dataset|master" ends up
        // as "dataset/master", and a list already under that name is replaced.
        auto versions = std::move(catalog.versionDict[key]);
        catalog.versionDict.Remove(key);
        catalog.versionDict[name] = std::move(versions);
    }
}

// ---- paths and keys

std::string ChangeForbiddenChar(std::string bundleName)
{
    std::ranges::replace(bundleName, '/', '|');
    return bundleName;
}

static std::string BundleFolderOf(std::string_view platformString, std::string_view complaint = "")
{
    // Stands in the order of Literals, since the index found there picks the folder:
    // "IPhonePlayer" is 1 and gives "AssetBundle/iOS/". A platform added to one list must take the
    // same place in the other.
    constexpr std::string_view folders[] = {"Android", "iOS", "StandaloneOSX", "StandaloneWindows64", "WSAPlayer", "StandaloneLinux64"};
    const auto& platforms = AssetBundleVersionHelper::Literals;
    const auto found = std::ranges::find(platforms, platformString);
    if (found == std::end(platforms)) throw std::invalid_argument(fmt::format("{}{}", complaint, platformString));
    return fmt::format("AssetBundle/{}/", folders[found - platforms]);
}

std::string_view AssetBundleVersionHelper::GetCurrentRuntimePlatformString()
{
    using Build = Utility::Define;
    // Each string returned here is one of Literals, so the path methods accept it. Targets without
    // a case count as Android.
    switch (Build::Target)
    {
    case Build::BuildTarget::IOS: return "IPhonePlayer";
    case Build::BuildTarget::OSX: return "OSXPlayer";
    case Build::BuildTarget::Windows: return "WindowsPlayer";
    case Build::BuildTarget::Linux: return "LinuxPlayer";
    default: return "Android";
    }
}

std::filesystem::path AssetBundleVersionHelper::GetLocalPath(std::string_view platformString, const std::string& bundleName)
{
    return Folders::BuiltAssets() / (BundleFolderOf(platformString, "platformString=") + bundleName);
}

std::filesystem::path AssetBundleVersionHelper::GetCachePath(const std::string& bundleName)
{
    return Folders::Data() / "AssetBundleCaches" / bundleName;
}

std::string AssetBundleVersionHelper::GetRemotePath(const std::string& bundleName, std::string_view platformString, int version)
{
    // Bundle "dataset/master" on "Android" in version 3 gives
    // "Assets/AssetBundle/Android/dataset|master/ver_3": the '|' keeps the name a single step of
    // the path.
    return fmt::format("Assets/{}{}/ver_{}", BundleFolderOf(platformString), ChangeForbiddenChar(bundleName), version);
}

std::string AssetBundleVersionHelper::GetResourcePath(std::string_view platformString)
{
    return BundleFolderOf(platformString) + "version";
}

std::string AssetBundleVersionHelper::GetRemoteVersionPath(std::string_view platformString)
{
    // Uses the platform string itself and not its folder: "version_data/IPhonePlayer".
    return fmt::format("version_data/{}", platformString);
}

std::string AssetBundleVersionHelper::GetRemoteVersionPath(std::string_view platformString, const std::string& bundleName)
{
    return GetRemoteVersionPath(platformString) + "/versionDict/" + ChangeForbiddenChar(bundleName);
}

int AssetBundleVersionHelper::GetUserVersion(const std::string& bundleName)
{
    return Store::Main().GetInt(GetUserVersionKey(bundleName), 0);
}

void AssetBundleVersionHelper::SetUserVersion(const std::string& bundleName, int version)
{
    Store::Main().SetInt(GetUserVersionKey(bundleName), version);
}

AssetBundleVersionCatalog AssetBundleVersionHelper::LoadLocalVersionData(std::string_view platformString)
{
    const std::string path = GetResourcePath(platformString);
    const Ref<TextAsset> file = Resources::Load<TextAsset>(path);
    if (!file)
    {
        Log::Info("리소스폴더에 버전 데이터 파일이 없음: " + path);
        return {};
    }
    const auto catalog = ::Utility::SerializeHelper::Deserialize<std::optional<AssetBundleVersionCatalog>>(file->text);
    // What is wrong has been said, but not where.
    if (!catalog) Log::Error(fmt::format("리소스폴더에 있는 버전 데이터 파일 Deserialize 오류 발생 ({0}): {1}", path, "no catalogue"));
    return catalog.value_or(AssetBundleVersionCatalog());
}

}
