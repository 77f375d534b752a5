#pragma once

#include "engine/device/DeviceLanguage.h"
#include "game/Prelude.h"

/// Which languages the game offers, and which of them the player reads: his device's, unless another was chosen.
struct LocalizationMediator
{
    static constexpr DeviceLanguage DefaultLanguage = DeviceLanguage::English;

    /// A new one needs a column in each table of assets/Localization, and its tone and its names of things in docs/look.md.
    static const std::vector<DeviceLanguage>& SupportedLanguages();
    static DeviceLanguage Language(); // always one of these
    static bool NeedLocalization(); // the texts are in another one
    static void ChangeLanguage(DeviceLanguage language);

    /// Loads the string tables, before anything shows a text.
    static void Initialize();
};
