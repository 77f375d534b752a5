#pragma once

#include "foundation/localization/LocalizationManagers.h"

namespace Localization
{

/// The game's texts. It takes no lists of the older kind.
class CustomLocalizationManager final : public Q7NModule::Localization::LoadAllLocalizationManager
{
protected:
    void LoadResource(const std::string& path) override { LoadResourceByType(path); }
};

}
