#pragma once

#include "match3/model/Declarations.h"
#include "match3/play/DynamicDifficulty.h"

namespace Gildrake
{

/// How much the next pieces help, by the moves that are left. The first option that has at least as many holds.
struct CascadingConfiguration
{
    struct Option
    {
        DESCRIBE_RECORD(Option, remainMove, rate)
        int remainMove = 0, rate = 0;
    };
    DESCRIBE_RECORD(CascadingConfiguration, options)
    std::vector<Option> options;
};

/// The tables of a configuration have difficulties for keys. What a text says is added to what is there.
template <class T> Engine::Json WriteOwnJson(const std::map<DynamicDifficulty, T>& table)
{
    Engine::JsonObject object;
    for (const auto& [difficulty, value] : table) object[std::to_string(difficulty.Value())] = Engine::ToJson(value);
    return object;
}
template <class T> void ReadOwnJson(std::map<DynamicDifficulty, T>& table, const Engine::Json& json)
{
    if (!json.is_object()) throw Engine::JsonError("expected an object", true);
    for (const auto& [key, value] : json.get_object())
    {
        const std::optional<DynamicDifficulty> difficulty = DynamicDifficulty::Parse(key);
        if (!difficulty) throw Engine::JsonError(fmt::format("{} is no difficulty", std::string_view(key)), true);
        T& entry = table[*difficulty];
        if (!value.is_null()) entry = T(); // also that of an earlier key for the same difficulty
        Engine::FromJson(entry, value);
    }
}

/// The framework's tuning values, from a text resource of the game.
class Configuration : public Object
{
    DESCRIBE_RECORD(Configuration, maximumFailCount, cascadingConfigurations, normalPieceHighRatio, textAssetDirectories, initializerName,
                    hideEntityTooltip)

    int maximumFailCount = 0; // so many failed attempts make a level easy
    std::map<DynamicDifficulty, CascadingConfiguration> cascadingConfigurations;
    std::map<DynamicDifficulty, int> normalPieceHighRatio{
        {DynamicDifficulty::EASY, 284}, {DynamicDifficulty::NORMAL, 163}, {DynamicDifficulty::HARD, 100}};
    std::vector<std::string> textAssetDirectories; // these three are for tools
    std::string initializerName = "Custom.CustomGameInitializer, Game";
    bool hideEntityTooltip = false;

    /// What holds without a resource.
    static Ref<Configuration> CreateDefault();

    /// Null, and a warning, when the difficulty has none.
    const CascadingConfiguration* GetCascadingConfig(DynamicDifficulty difficulty) const;
};

struct ConfigurationUtility
{
    static constexpr const char* configDirectory = "Gildrake/Configuration";
    static constexpr const char* defaultConfigName = "default";
    static constexpr const char* configExt = ".txt"; // lookups go without it
    static inline std::string currentConfigName = defaultConfigName;

    /// The configuration of the current name. It is read once and lives as long as the program.
    static Ref<const Configuration> GetCurrentConfiguration();
};

}
