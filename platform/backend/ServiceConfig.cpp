/*
 * Keeps the settings of the sections in one map that every ServiceConfig shares, and reads those
 * asked for so far again when the target environment changes.
 */
#include "platform/backend/ServiceConfig.h"

namespace Q7NPlatform::Q7KXConfig
{

std::optional<ServiceSettings> ServiceConfig::Config() const
{
    static std::map<std::string_view, std::optional<ServiceSettings>> sections;
    // Empty only at the first call, which then adds an entry, so the handler is added once.
    if (sections.empty())
        ConfigManager::OnChangeTargetEnvironment.Add([](Environment env)
        {
            for (auto& [name, settings] : sections) settings = ConfigManager::GetConfig<ServiceSettings>(env, name);
        });

    std::optional<ServiceSettings>& settings = sections[key];
    if (!settings) settings = ConfigManager::GetConfig<ServiceSettings>(key);
    return settings;
}

}
