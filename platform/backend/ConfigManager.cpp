/*
 * Reads the backend configuration from a JSON resource and hands out the sections of an
 * environment. LoadConfig keeps the asset once it has been parsed; GetEnvironmentConfig takes one
 * environment's block from it, and GetConfigKeys and SectionText list or read what is in that
 * block. The target environment is the one given to SetTargetEnvironment, or else the asset's
 * TargetEnv, or else Staging.
 */
#include "platform/backend/ConfigManager.h"

#include "engine/core/OrderedMap.h"
#include "engine/resources/Resources.h"
#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Q7KXConfig
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger, Json::JsonValidator;

namespace
{

constexpr std::string_view resourceName = "q7kx.configuration";
// In the order of the Environment enum, as From and ToEnv convert by index: Development is 2 and
// gives "dev".
constexpr std::array<std::string_view, 3> environmentNames{"staging", "production", "dev"};

using Entries = Engine::OrderedMap<std::string, Engine::Json>;

struct Config
{
    std::string TargetEnv;
    Entries configs;
    DESCRIBE_RECORD(Config, TargetEnv, configs)
};

std::optional<Config> loadedConfig;
// Empty until SetTargetEnvironment is called; from then on it outranks the asset's TargetEnv.
std::optional<Environment> chosenEnvironment;

/// Tries again each time until it has worked.
const std::optional<Config>& LoadConfig()
{
    if (loadedConfig) return loadedConfig;
    const auto resource = Engine::Resources::Load<Engine::TextAsset>(resourceName);
    if (!resource) Q7NLogger::LogWarning("q7kx.configuration not found - {}", resourceName);
    else if (JsonValidator::Validate(resource->text)) loadedConfig = JsonConverter::Deserialize<Config>(resource->text);
    return loadedConfig;
}

/// Blocks and sections stand there as objects, or as texts that hold one.
std::optional<std::string> TextForm(const Engine::Json& entry)
{
    // A string is taken as the JSON text itself; writing it out would wrap it in quotes and hide
    // the object inside.
    std::string text = entry.is_string() ? std::string(entry.get_string()) : Engine::WriteJson(entry);
    return JsonValidator::Validate(text) ? std::optional(std::move(text)) : std::nullopt;
}

std::optional<Entries> GetEnvironmentConfig(Environment env)
{
    const std::optional<Config>& config = LoadConfig();
    if (!Assertion::Check(config.has_value(), "q7kx.configuration is not loaded")) return std::nullopt;
    const std::string name(EnvironmentsString::From(env));
    const Engine::Json* block = config->configs.Find(name);
    if (!block) Q7NLogger::LogWarning("------- not contains env key : {}", name);
    // A missing block and a block whose text is not valid JSON both end as nullopt.
    const std::optional<std::string> text = block ? TextForm(*block) : std::nullopt;
    return text ? JsonConverter::Deserialize<Entries>(*text) : std::nullopt;
}

std::string NoBlockMessage(Environment env) { return fmt::format("------- envConfig is null {}", EnvironmentsString::From(env)); }

}

std::string_view EnvironmentsString::From(Environment env)
{
    // A value outside the enum gives an empty name; a negative one becomes huge as size_t and is
    // caught too.
    return size_t(env) < environmentNames.size() ? environmentNames[size_t(env)] : "";
}

Environment EnvironmentsString::ToEnv(std::string_view name)
{
    const auto found = std::ranges::find(environmentNames, name);
    return found == environmentNames.end() ? Environment::Staging : Environment(found - environmentNames.begin());
}

Environment ConfigManager::TargetEnvironment()
{
    if (chosenEnvironment) return *chosenEnvironment;
    const std::optional<Config>& config = LoadConfig();
    return config ? EnvironmentsString::ToEnv(config->TargetEnv) : Environment::Staging;
}

void ConfigManager::SetTargetEnvironment(Environment env)
{
    // Stored before the event is raised, so a listener that calls TargetEnvironment gets the new
    // value.
    chosenEnvironment = env;
    OnChangeTargetEnvironment(env);
}

std::optional<std::vector<std::string>> ConfigManager::GetConfigKeys(Environment env)
{
    const std::optional<Entries> block = GetEnvironmentConfig(env);
    if (!block)
    {
        Q7NLogger::LogWarning(NoBlockMessage(env));
        return std::nullopt;
    }
    std::vector<std::string> keys;
    for (const auto& [key, section] : *block) keys.push_back(key);
    return keys;
}

std::optional<std::string> ConfigManager::SectionText(Environment env, std::string_view key)
{
    const std::optional<Entries> block = GetEnvironmentConfig(env);
    // A missing block is an assertion here but a warning in GetConfigKeys; a missing key is just a
    // log line.
    if (!Assertion::Check(block.has_value(), NoBlockMessage(env))) return std::nullopt;
    if (const Engine::Json* section = block->Find(std::string(key))) return TextForm(*section);
    Q7NLogger::Log("------- not contains config key : {}", key);
    return std::nullopt;
}

void ConfigManager::ReportMisfit(Environment env, std::string_view key)
{
    Assertion::Check(false, fmt::format("fail load config // env : {}, key : {}", EnvironmentsString::From(env), key));
}

}
