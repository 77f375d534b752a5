#pragma once

#include "engine/core/Event.h"
#include "platform/core/json/JsonConverter.h"

namespace Q7NPlatform::Q7KXConfig
{

enum class Environment { Staging, Production, Development };

struct EnvironmentsString
{
    static std::string_view From(Environment env); // "staging", "production", "dev"
    static Environment ToEnv(std::string_view name); // Staging for any other text
};

/// The names of the services' sections.
struct ConfigKey
{
    static constexpr std::string_view Talvor = "talvor", Lustrane = "lustrane", Kasbrin = "kasbrin", Vudazadaz = "vudazadaz", Band = "band",
                                      BandChest = "bandchest", BandBattle = "bandbattle", Merrik = "merrik", LevelPatch = "levelpatch",
                                      CommonDB = "commondb", Brindle = "brindle", RemoteConfig = "remoteconfig";
};

/// Where the backend's services are: the asset "q7kx.configuration" has a block for each environment, and in it a section for each
/// service. What is missing or damaged there is logged and absent; nothing here throws. Services read theirs through ServiceConfig.
class ConfigManager
{
public:
    static Environment TargetEnvironment();
    static void SetTargetEnvironment(Environment env);
    static inline Engine::Event<Environment> OnChangeTargetEnvironment;

    /// The names of an environment's sections, in the asset's order.
    static std::optional<std::vector<std::string>> GetConfigKeys(Environment env);
    static std::optional<std::vector<std::string>> TargetServices() { return GetConfigKeys(TargetEnvironment()); }

    template <class T> static std::optional<T> GetConfig(std::string_view key) { return GetConfig<T>(TargetEnvironment(), key); }
    template <class T> static std::optional<T> GetConfig(Environment env, std::string_view key)
    {
        const std::optional<std::string> section = SectionText(env, key);
        if (!section) return std::nullopt;
        std::optional<T> config = JsonConverter::Deserialize<T>(*section);
        if (!config) ReportMisfit(env, key);
        return config;
    }

private:
    static std::optional<std::string> SectionText(Environment env, std::string_view key);
    static void ReportMisfit(Environment env, std::string_view key); // of a section whose members are not the service's
};

}
