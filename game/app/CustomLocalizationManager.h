#pragma once

#include "foundation/localization/LocalizationManagers.h"
#include "game/data/QualitySettingHandler.h"
#include "game/Prelude.h"

namespace Localization
{

/// The game's texts. It takes no lists of the older kind. A damaged table costs its own texts, not those of the others.
class CustomLocalizationManager final : public Q7NModule::Localization::LoadAllLocalizationManager
{
public:
    /// A weak device has let go of some typefaces.
    DeviceLanguage GetLanguage() const override
    {
        return Optimization::QualitySettingHandler::IsLowSpecAndroidDevice() ? DeviceLanguage::English : currentLanguage;
    }

protected:
    void LoadResource(const std::string& path) override { LoadResourceByType(path); }
};

}
