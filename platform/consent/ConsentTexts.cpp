/*
 * Puts the module's texts into the device's language and opens the pages behind their links. When
 * the component is enabled it listens to its own string manager and sets that manager to the
 * system's language; the change comes back as a call that rewords the labels below it. For each
 * label it looks up the node's name, picks a typeface that suits the language found, and fills in
 * the publisher's name last.
 */
#include "platform/consent/ConsentTexts.h"

#include "engine/core/Words.h"
#include "engine/device/Phone.h"
#include "engine/scene/Node.h"
#include "platform/consent/ConsentModule.h"
#include "platform/consent/VQConsentSetting.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

REGISTER(FindAndLocalizeAllText)
REGISTER(TextLinker)

void CustomLocalizationManager::Initialize()
{
    // Guard keeps a failed load from stopping the base's initialisation.
    Guard([this] { LoadResources(); });
    BaseLocalizationManager::Initialize();
}

void CustomLocalizationManager::LoadResources()
{
    const Ref<TextAsset> textAsset = Resources::Load<TextAsset>("VQConsentLocalization");
    if (Assertion::Check(bool(textAsset), "CustomLocalizationManager.LoadResources textAsset is null"))
        localizationString.LoadStringInfosFromJson(textAsset->text);
}

void CustomLocalizationManager::ChangeLanguage(DeviceLanguage language)
{
    // The exchange stores the new language before anyone hears of the change, and passes the old
    // one on. Setting the same language again tells nobody.
    if (language != currentLanguage) OnChangeLanguage(std::exchange(currentLanguage, language), language);
}

std::optional<std::string> CustomLocalizationManager::TryGetEnglishString(std::string_view key) const
{
    return localizationString.TryGetString(DeviceLanguage::English, key);
}

VQConsentFontLoader::VQConsentFontLoader(DeviceLanguage language)
{
    // Korean, Japanese and Chinese have one face each, which serves as both the default and the
    // bold one. Any other language gets NotoSans in two weights.
    const char* ownFace = language == DeviceLanguage::Korean     ? "FontAssets/VQConsent_NotoSansKR-Regular SDF"
                          : language == DeviceLanguage::Japanese ? "FontAssets/NotoSansJP-Regular SDF"
                          : language == DeviceLanguage::Chinese  ? "FontAssets/NotoSansSC-Regular SDF"
                                                                 : nullptr;
    DefaultAsset = Resources::Load<Font>(ownFace ? ownFace : "FontAssets/NotoSans-Regular SDF");
    BoldAsset = Resources::Load<Font>(ownFace ? ownFace : "FontAssets/NotoSans-Bold SDF");
    Assertion::Check(bool(DefaultAsset), "VQConsentFontLoader.VQConsentFontLoader DefaultAsset is null");
    Assertion::Check(bool(BoldAsset), "VQConsentFontLoader.VQConsentFontLoader BoldAsset is null");
}

void FindAndLocalizeAllText::OnEnabled()
{
    customLocalizationManager->AddListener(*this);
    // ChangeLanguage stays silent when the language is already the system's, so that case needs a
    // reload of its own. Otherwise the change itself causes the reload, and the texts are worded
    // once either way.
    if (customLocalizationManager->GetLanguage() == SystemLanguage()) ReloadAll(SystemLanguage());
    customLocalizationManager->ChangeLanguage(SystemLanguage());
}

void FindAndLocalizeAllText::OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage)
{
    if (oldLanguage != newLanguage) ReloadAll(newLanguage);
}

// An exception ends the pass with a warning: labels already done keep their new words, the rest
// keep their old ones.
void FindAndLocalizeAllText::ReloadAll(DeviceLanguage language)
try
{
    const VQConsentFontLoader fontLoader(language), englishFontLoader(DeviceLanguage::English);
    const auto labels = GetNode().GetAllBelow<Text>(true);
    Assertion::Check(!labels.empty(), "FindAndLocalizeAllText.ReloadAll resource.Any() is false");
    for (Text* label : labels)
    {
        if (IsBlank(label->GetText())) continue;
        // A missing entry and an empty one count the same. English words come with the English
        // fonts, and without any entry the label keeps the text of its layout.
        const std::string& key = label->GetNode().Name();
        if (const std::string own = customLocalizationManager->TryGetString(key).value_or(""); !own.empty())
            ApplyLocalizedText(*label, fontLoader, own);
        else if (const std::string english = customLocalizationManager->TryGetEnglishString(key).value_or(""); !english.empty())
            ApplyLocalizedText(*label, englishFontLoader, english);
        // Stands outside the lookup, so a text straight from the layout gets the publisher's name
        // too.
        if (label->GetText().find("{0}") != std::string::npos)
            label->SetText(Format(label->GetText(), VQConsentSetting::LoadSetting().companyDisplayName));
    }
}
catch (const std::exception& error)
{
    Q7NLogger::LogWarning("FindAndLocalizeAllText.ReloadAll Exception {0}", error.what());
}

void FindAndLocalizeAllText::ApplyLocalizedText(Text& uiText, const VQConsentFontLoader& languageFontLoader, std::string message)
{
    const std::string& style = uiText.Style();
    const bool isBold = style.find("Bold") != style.npos || style.find("Outline") != style.npos;
    // Without a loaded font the label keeps the one it has.
    if (const Ref<Font> font = isBold ? languageFontLoader.BoldAsset : languageFontLoader.DefaultAsset) uiText.SetFont(font);
    // The table may hold a line break as a backslash and an n. In A\nB, written with those four
    // characters, the two at index 1 become one real line break, and the search goes on from
    // there.
    for (size_t at = message.find("\\n"); at != message.npos; at = message.find("\\n", at)) message.replace(at, 2, "\n");
    uiText.SetText(std::move(message));
}

void TextLinker::OnClickLink(std::string id)
{
    const VQConsentSetting setting = VQConsentSetting::LoadSetting();
    const std::map<std::string, std::string> pages{{"TOS", setting.termsOfServiceURL},
                                                   {"PrivacyPolicy", setting.privacyPolicyURL},
                                                   {"Ads", setting.advertisingPartnersURL},
                                                   {"TOS_KR", setting.termsOfServiceKRURL},
                                                   {"PrivacyPolicy_KR", setting.privacyPolicyKRURL}};
    // Checked first so that the error names the unknown link.
    if (!pages.contains(id)) throw std::out_of_range("no page for the link " + id);
    Phone::Get().OpenURL(pages.at(id));
}

}
