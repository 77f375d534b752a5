/*
 * Decides the language of the game and keeps LocalizationHelper in step with it. A stored choice
 * goes before the device's language, and whatever comes out is checked against the supported list.
 * Initialize has to run before texts are shown, as it installs the manager that the helper works
 * with.
 */
#include "game/app/LocalizationMediator.h"

#include "foundation/localization/LocalizationHelper.h"
#include "foundation/logging/Q7NLogger.h"
#include "game/app/CustomLocalizationManager.h"
#include "game/data/SavedValue.h"

static SavedValue<int> chosenLanguage{"SYSTEM_LOCALIZATION_LANGUAGE", OnPhone};

const std::vector<DeviceLanguage>& LocalizationMediator::SupportedLanguages()
{
    static const std::vector languages{DeviceLanguage::English, DeviceLanguage::Korean, DeviceLanguage::Japanese, DeviceLanguage::Spanish};
    return languages;
}

DeviceLanguage LocalizationMediator::Language()
{
    const auto chosen = chosenLanguage.IsStored() ? DeviceLanguage(chosenLanguage()) : SystemLanguage();
    // A stored number is cast without a check, so this also catches values that are no longer
    // offered. A phone set to a language outside the four gets English.
    return std::ranges::count(SupportedLanguages(), chosen) > 0 ? chosen : DefaultLanguage;
}

bool LocalizationMediator::NeedLocalization() { return Language() != LocalizationHelper::GetLanguage(); }

void LocalizationMediator::ChangeLanguage(DeviceLanguage language)
{
    chosenLanguage = int(language);
    // Goes through Language() again instead of using the argument, so an unsupported choice is
    // stored but the texts turn to English.
    LocalizationHelper::ChangeLanguage(Language());
}

void LocalizationMediator::Initialize()
{
    LocalizationHelper::SetManager(New<Localization::CustomLocalizationManager>());
    const auto setting = New<Q7NModule::Localization::LocalizationGlobalSetting>();
    setting->autoInitializeComponent = setting->enableChangeFontByComponent = setting->enableChangeMaterialByComponent = false;
    LocalizationHelper::Initialize(setting);
    if (!NeedLocalization()) return;
    LocalizationHelper::ChangeLanguage(Language());
    Q7NPlatform::Diagnostics::Q7NLogger::Log("LocalizationMediator.Initialize :: Language Changed : {0} -> {1}",
                                             NameOf(LocalizationHelper::GetLanguage()), NameOf(Language()));
}
