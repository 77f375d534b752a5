#pragma once

#include "engine/core/Task.h"

#include <string>

namespace Q7NModule::ConfigurationSystem
{

template <class T> concept Setting =
    std::same_as<T, bool> || std::same_as<T, int> || std::same_as<T, float> || std::same_as<T, std::string>;

/// Settings that developers ship with the app to switch its modules. They are read when the first is asked for; changes last until
/// the program ends or the settings are read anew.
class Configuration
{
public:
    static constexpr const char* FileName = "q7nmodule.configuration";

    /// Where the key is missing, its first reader's default becomes its value. Numbers, texts and truth values are turned into each other;
    /// throws std::invalid_argument for a text that is none, std::out_of_range for a number that does not fit.
    template <Setting T> static T Get(const std::string& key, std::type_identity_t<T> defaultValue);

    /// The same without holding up the frame while the settings are read.
    template <Setting T> static Engine::Task<T> GetAsync(std::string key, T defaultValue);

    template <Setting T> static void Set(const std::string& key, T value);

    /// Throws JsonError when the asset is damaged. Without one there are no settings.
    static void LoadOrCreate();
    static Engine::Task<> LoadOrCreateAsync();

    /// The asset's text, or "{}" where there is none.
    static std::string LoadJson();
    static Engine::Task<std::string> LoadJsonAsync();

private:
    static void SetDictionaryFromJson(const std::string& text);
};

}
