/*
 * Keeps the player's language and finds texts, fonts, materials and sprites for it. Loading reads
 * the string tables first, then passes the lists of assets to the shared caches, and only then are
 * the listeners told, so that they reload from what has been loaded. A table may give the name of
 * an asset instead of words, and that name is then looked up in the cache.
 */
#include "foundation/localization/LocalizationManagers.h"

#include "engine/core/Guard.h"
#include "engine/core/Words.h"
#include "engine/store/Store.h"
#include "engine/text/Text.h"
#include "foundation/caches/CacheHelpers.h"
#include "foundation/logging/Debugger.h"
#include "foundation/utility/Define.h"
#include "foundation/utility/StringExtension.h"

namespace Q7NModule::Localization
{

using namespace Engine;
using namespace ResourceCacheSystem;
using Q7NPlatform::Diagnostics::Debugger;

/// What a cache has under the name that the tables give.
template <class Helper> static auto GetUnlessBlank(const std::string& name) { return IsBlank(name) ? nullptr : Helper::Get(name); }

/// The asset at a path, if its ending is that of this kind.
template <class T> static Ref<T> LoadIfOfKind(std::string_view path)
{
    // Only the first ending of a kind counts, and it is cut off because Load is given the path
    // without it.
    return path.ends_with(T::Endings[0]) ? Resources::Load<T>(path.substr(0, path.size() - T::Endings[0].size())) : nullptr;
}

// The device's language is only a fallback here and is not stored, so until ChangeLanguage stores
// one, each start follows the device.
BaseLocalizationManager::BaseLocalizationManager()
    : currentLanguage(DeviceLanguage(Store::Main().GetInt(currentLanguageKey, int(SystemLanguage()))))
{}

void BaseLocalizationManager::RemoveListener(ILocalizationListener& listener)
{
    // Erases one entry at most: a listener that was added twice has to be removed twice, and one
    // that is not in the list is ignored.
    if (const auto found = std::ranges::find(listeners, &listener); found != listeners.end()) listeners.erase(found);
}

std::string BaseLocalizationManager::GetString(std::string_view key, std::string_view defaultValue) const
{
    // The default passes through here too, so a missing key such as "Hello[newline]you" is still
    // shown on two lines.
    return Utility::Replace(Utility::Replace(localizationString.GetString(GetLanguage(), key, defaultValue), "\\n", "\n"), "[newline]",
                            "\n");
}

std::optional<std::string> BaseLocalizationManager::TryGetString(std::string_view key) const
{
    return localizationString.TryGetString(GetLanguage(), key);
}

Ref<Font> BaseLocalizationManager::GetFont(std::string_view key) const
{
    const Ref<Font> font = FontAssetCacheHelper::Get(key);
    // The key may be the name of a font itself. If it is not, the table's text for it is taken as
    // the name; a key without a text comes back unchanged, so the cache is then asked for the same
    // name again.
    return font ? font : GetUnlessBlank<FontAssetCacheHelper>(GetString(key));
}

Ref<Material> BaseLocalizationManager::GetMaterial(std::string_view key) const
{
    const Ref<Material> material = MaterialCacheHelper::Get(key);
    return material ? material : GetUnlessBlank<MaterialCacheHelper>(GetString(key));
}

Ref<Sprite> BaseLocalizationManager::GetSprite(std::string_view key) const { return GetUnlessBlank<SpriteCacheHelper>(GetString(key)); }

void BaseLocalizationManager::ChangeLanguage(DeviceLanguage language)
{
    if (language == currentLanguage) return;
    // The new language is in place before anyone is told, because listeners look up their texts
    // through GetLanguage() while they are being called.
    const DeviceLanguage oldLanguage = std::exchange(currentLanguage, language);
    Store::Main().SetInt(currentLanguageKey, int(language));
    OnChangeLanguage(oldLanguage, language);
    LogChangeLanguage();
}

// The loop goes over a copy of the listeners, so the list itself may change meanwhile. The second
// search skips those removed since, whose pointers may no longer be valid. One added during the
// loop is not called.
void BaseLocalizationManager::OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage)
{
    // Initialize passes Unknown as the old language, so that the first announcement gets past this
    // test.
    if (oldLanguage == newLanguage) return;
    Text::LanguageChanged();
    // One that fails, or that adds or removes others, leaves nobody in the old language.
    for (ILocalizationListener* const listener : std::vector(listeners))
        if (std::ranges::find(listeners, listener) != listeners.end()) Guard([&] { listener->OnChangeLanguage(oldLanguage, newLanguage); });
    // Comes last, since until the listeners have reloaded they still hold the assets of the old
    // language.
    Resources::UnloadUnused();
}

void BaseLocalizationManager::LogChangeLanguage() const
{
    if (Utility::Define::IS_EDITOR) Debugger::Info(fmt::format("<color=lime>ChangeLocale to {0}</color>", NameOf(currentLanguage)));
}

void LoadAllLocalizationManager::Initialize()
{
    // A failure while loading is caught here, so that the listeners are told all the same.
    Guard([&] { LoadResources(); });
    BaseLocalizationManager::Initialize();
}

void LoadAllLocalizationManager::LoadResources()
{
    // All tables fill one map in which the first text of a key stays, so the order of these paths
    // decides between two files with the same key.
    const std::vector<std::string> paths = Resources::List("Localization");
    for (const std::string& path : paths)
        if (path.ends_with(".json") && !localizationString.LoadStringInfosFromJson(Resources::ReadBytes(path).value_or("")))
            Debugger::Warning(fmt::format("{} is damaged", path));
    for (const std::string& path : paths) Guard([&] { LoadResource(path); }); // a damaged list costs the player no other pictures
}

void LoadAllLocalizationManager::LoadResource(const std::string& path)
{
    LoadObsoleteResource(path);
    LoadResourceByType(path);
}

void LoadAllLocalizationManager::LoadObsoleteResource(const std::string& path)
{
    // These kinds carry their list in converted, which goes into the same caches as the lists of
    // LoadResourceByType.
    if (const auto info = LoadIfOfKind<FontCacheInfo>(path)) FontAssetCacheHelper::AddFontAssetCacheScriptable(info->converted);
    if (const auto info = LoadIfOfKind<MaterialCacheInfo>(path)) MaterialCacheHelper::AddMaterialCacheScriptable(info->converted);
    if (const auto info = LoadIfOfKind<SpriteCacheInfo>(path)) SpriteCacheHelper::AddSpriteCacheScriptable(info->converted);
}

void LoadAllLocalizationManager::LoadResourceByType(const std::string& path)
{
    if (const auto list = LoadIfOfKind<FontAssetCacheScriptable>(path)) FontAssetCacheHelper::AddFontAssetCacheScriptable(list);
    if (const auto list = LoadIfOfKind<MaterialCacheScriptable>(path)) MaterialCacheHelper::AddMaterialCacheScriptable(list);
    if (const auto list = LoadIfOfKind<SpriteCacheScriptable>(path)) SpriteCacheHelper::AddSpriteCacheScriptable(list);
}

}
