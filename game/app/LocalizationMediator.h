#pragma once

#include "engine/device/DeviceLanguage.h"

/// Which languages the game offers, and which of them the player reads: his device's, unless another was chosen.
struct LocalizationMediator
{
    static constexpr Engine::DeviceLanguage DefaultLanguage = Engine::DeviceLanguage::English;

    /// A new one needs a column in each table of assets/Localization, and its tone and its names of things in docs/look.md.
    static const std::vector<Engine::DeviceLanguage>& SupportedLanguages();
    static Engine::DeviceLanguage Language(); // always one of these
    static bool NeedLocalization(); // the texts are in another one
    static void ChangeLanguage(Engine::DeviceLanguage language);

    /// Loads the string tables, before anything shows a text.
    static void Initialize();
};
