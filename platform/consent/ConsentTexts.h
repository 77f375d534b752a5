#pragma once

#include "engine/text/Text.h"
#include "foundation/localization/LocalizationManagers.h"

namespace Q7NModule::VQConsent
{

/// The module's own string table, assets/VQConsentLocalization.json. Its language is its own too: the player's choice stays as it is.
class CustomLocalizationManager final : public Localization::BaseLocalizationManager
{
public:
    CustomLocalizationManager() { Initialize(); }
    void Initialize() override;
    void ChangeLanguage(Engine::DeviceLanguage language) override;
    std::optional<std::string> TryGetEnglishString(std::string_view key) const;

private:
    void LoadResources();
};

/// The typefaces that can draw a language.
struct VQConsentFontLoader
{
    explicit VQConsentFontLoader(Engine::DeviceLanguage language);
    Engine::Ref<Engine::Font> DefaultAsset, BoldAsset;
};

/// Words every text below it in the device's language, or else in English. A text's key is the name of its node, and one that is blank
/// stays so. {0} is the publisher's name. A style with "Bold" or "Outline" in its name asks for the bold typeface.
class FindAndLocalizeAllText final : public Engine::Component, Localization::ILocalizationListener
{
    DESCRIBE(FindAndLocalizeAllText, Engine::Component)

public:
    void ReloadAll(Engine::DeviceLanguage language);

protected:
    void OnCreated() override { customLocalizationManager = Engine::New<CustomLocalizationManager>(); }
    void OnEnabled() override;
    void OnDisabled() override { customLocalizationManager->RemoveListener(*this); }

private:
    void OnChangeLanguage(Engine::DeviceLanguage oldLanguage, Engine::DeviceLanguage newLanguage) override;
    static void ApplyLocalizedText(Engine::Text& uiText, const VQConsentFontLoader& languageFontLoader, std::string message);

    Engine::Ref<CustomLocalizationManager> customLocalizationManager;
};

/// Opens the publisher's pages for the links of the texts below it: <TextLinks click="OnClickLink"/>.
class TextLinker final : public Engine::Component
{
    DESCRIBE(TextLinker, Engine::Component, OnClickLink)

public:
    void OnClickLink(std::string id); // TOS, PrivacyPolicy, Ads, TOS_KR or PrivacyPolicy_KR
};

}
