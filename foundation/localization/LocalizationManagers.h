#pragma once

#include "engine/core/Object.h"
#include "foundation/localization/LocalizationString.h"

namespace Engine
{
class Font;
class Material;
class Sprite;
}

namespace Q7NModule::Localization
{

/// Whoever listens removes himself before he goes.
class ILocalizationListener
{
public:
    virtual void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage) = 0;

protected:
    ~ILocalizationListener() = default;
};

/// LocalizationHelper tells what each of these does.
class ILocalizationManager : public Engine::Object
{
public:
    virtual void ChangeLanguage(DeviceLanguage language) = 0;
    virtual DeviceLanguage GetLanguage() const = 0;
    virtual void AddListener(ILocalizationListener& listener) = 0;
    virtual void RemoveListener(ILocalizationListener& listener) = 0;
    virtual void Initialize() = 0;
    virtual std::string GetString(std::string_view key) const = 0;
    virtual std::string GetString(std::string_view key, std::string_view defaultValue) const = 0;
    virtual std::optional<std::string> TryGetString(std::string_view key) const = 0;
    virtual Engine::Ref<Engine::Font> GetFont(std::string_view key) const = 0;
    virtual Engine::Ref<Engine::Material> GetMaterial(std::string_view key) const = 0;
    virtual Engine::Ref<Engine::Sprite> GetSprite(std::string_view key) const = 0;
};

/// Holds the texts of all languages, and remembers the language from one run to the next; at first it is the device's.
class BaseLocalizationManager : public ILocalizationManager
{
public:
    static constexpr std::string_view currentLanguageKey = "Q7NMODULE_LOCALIZATION_LANGUAGE";

    void ChangeLanguage(DeviceLanguage language) override;
    DeviceLanguage GetLanguage() const override { return currentLanguage; }
    void AddListener(ILocalizationListener& listener) override { listeners.push_back(&listener); }
    void RemoveListener(ILocalizationListener& listener) override;
    void Initialize() override { OnChangeLanguage(DeviceLanguage::Unknown, currentLanguage); }
    std::string GetString(std::string_view key) const override { return GetString(key, key); }
    std::string GetString(std::string_view key, std::string_view defaultValue) const override;
    std::optional<std::string> TryGetString(std::string_view key) const override;
    Engine::Ref<Engine::Font> GetFont(std::string_view key) const override;
    Engine::Ref<Engine::Material> GetMaterial(std::string_view key) const override;
    Engine::Ref<Engine::Sprite> GetSprite(std::string_view key) const override;

protected:
    BaseLocalizationManager();
    virtual void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage);
    virtual void LogChangeLanguage() const;

    DeviceLanguage currentLanguage;
    LocalizationString localizationString;

private:
    std::vector<ILocalizationListener*> listeners;
};

/// Loads all that lies in assets/Localization: the string tables (.json), then the lists of fonts, materials and sprites.
class LoadAllLocalizationManager : public BaseLocalizationManager
{
public:
    void Initialize() override;

protected:
    virtual void LoadResource(const std::string& path);
    static void LoadResourceByType(const std::string& path);

private:
    void LoadResources();
    static void LoadObsoleteResource(const std::string& path);
};

/// Tells nobody of a change. Whoever uses it fills its table.
class LoadOnlyLocalizationManager : public BaseLocalizationManager
{
public:
    LocalizationString& Table() { return localizationString; }

protected:
    void OnChangeLanguage(DeviceLanguage, DeviceLanguage) override {}
};

}
