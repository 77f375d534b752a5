#pragma once

#include "engine/core/Format.h"
#include "foundation/localization/LocalizationManagers.h"

namespace Q7NModule::Localization
{

/// How much the localised components may change.
class IGlobalSetting : public Engine::Object
{
public:
    virtual bool AutoInitializeComponent() const = 0; // empty keys are filled from the node
    virtual bool EnableChangeFontByComponent() const = 0;
    virtual bool EnableChangeMaterialByComponent() const = 0;
};

class LocalizationGlobalSetting final : public IGlobalSetting
{
public:
    static Engine::Ref<LocalizationGlobalSetting> CreateDefault() { return Engine::New<LocalizationGlobalSetting>(); }

    bool AutoInitializeComponent() const override { return autoInitializeComponent; }
    bool EnableChangeFontByComponent() const override { return enableChangeFontByComponent; }
    bool EnableChangeMaterialByComponent() const override { return enableChangeMaterialByComponent; }

    bool autoInitializeComponent = true, enableChangeFontByComponent = true, enableChangeMaterialByComponent = true;
};

class LocalizationHelperInitializedException : public std::runtime_error
{
    using runtime_error::runtime_error;
};

/// The player's texts. Each feature has one table with all languages, assets/Localization/Feature.json, and a key is in one table only:
///     [
///       {"key": "Language", "values": ["English", "Korean", "Japanese", "Spanish"]},
///       {"key": "LEVEL_NUMBER", "values": ["Level {0}", "레벨 {0}", "レベル {0}", "Nivel {0}"]}
///     ]
/// Templates write <Text key="Play"/>, code writes Localized("LEVEL_NUMBER", 12).
struct LocalizationHelper
{
    /// Listeners stay with the manager that they were added to. Until there is one, an empty one serves.
    static void SetManager(Engine::Ref<ILocalizationManager> localizationManager);
    static void Initialize(Engine::Ref<IGlobalSetting> setting = nullptr);
    static const IGlobalSetting& GlobalSetting();

    static void ChangeLanguage(DeviceLanguage language) { Manager().ChangeLanguage(language); }
    static DeviceLanguage GetLanguage() { return Manager().GetLanguage(); }
    static void AddListener(ILocalizationListener& listener) { Manager().AddListener(listener); }
    static void RemoveListener(ILocalizationListener& listener) { Manager().RemoveListener(listener); }

    /// In the player's language, else in English, else the key or the default. "\n" and "[newline]" become line feeds.
    static std::string GetString(std::string_view key) { return Manager().GetString(key); }
    static std::string GetString(std::string_view key, std::string_view defaultValue) { return Manager().GetString(key, defaultValue); }
    /// Just what the player's language has, as it is stored.
    static std::optional<std::string> TryGetString(std::string_view key) { return Manager().TryGetString(key); }

    /// The one that is called so, else the one that the tables name.
    static Engine::Ref<Engine::Font> GetFont(std::string_view key);
    static Engine::Ref<Engine::Material> GetMaterial(std::string_view key);
    /// The one that the tables name.
    static Engine::Ref<Engine::Sprite> GetSprite(std::string_view key);

    /// Puts values into a translation, as Format does, but never throws: a place that cannot be filled stays, and is said once.
    static std::string Fill(std::string_view text, std::initializer_list<Engine::FormatValue> values);

private:
    static ILocalizationManager& Manager();
};

}

using Q7NModule::Localization::LocalizationHelper;

/// The player's text of a key, with values in its {0}, {1:N0}. The tests check that a key which is written here is in the tables.
template <class... T> std::string Localized(std::string_view key, const T&... values)
{
    if constexpr (sizeof...(T) == 0) return LocalizationHelper::GetString(key);
    else return LocalizationHelper::Fill(LocalizationHelper::GetString(key), {Engine::FormatValue(values)...});
}
