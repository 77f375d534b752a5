/*
 * Keeps one table of named values, filled from the defaults and from the service.
 * FetchAndActivateAsync lets the server object fetch, then copies the fetched data into the table
 * and tells the listeners. SetValue is the one place that writes the table, and it decides which
 * source wins.
 */
#include "platform/remote_config/Q7KXRemoteConfig.h"

#include "platform/core/ApplicationUtil.h"
#include "platform/remote_config/InternalLog.h"

namespace Q7NPlatform::RemoteConfig
{

Q7KXRemoteConfig& Q7KXRemoteConfig::GetInstance()
{
    static const auto instance = Engine::New<Q7KXRemoteConfig>();
    return *instance;
}

void Q7KXRemoteConfig::SetDefaults(const std::vector<std::pair<std::string, std::string>>& defaults)
{
    for (const auto& [key, value] : defaults) SetValue(key, value, ValueSource::DefaultValue);
}

Engine::Task<bool> Q7KXRemoteConfig::FetchAndActivateAsync(Engine::TimeSpan cacheExpiration)
{
    // Zero stands for the 12 hours, so it cannot be used to force a fetch.
    if (cacheExpiration == Engine::TimeSpan()) cacheExpiration = DefaultCacheExpiration;
    const std::string platform = CustomPlatformString.empty() ? GetPlatformString() : CustomPlatformString;
    if (!co_await server->GetFetchAsync(cacheExpiration, platform)) co_return false;
    Activate();
    co_return true;
}

ConfigValue Q7KXRemoteConfig::GetValue(const std::string& key) const
{
    const ConfigValue* value = allValues.Find(key);
    return value ? *value : ConfigValue{"", ValueSource::StaticValue};
}

std::string Q7KXRemoteConfig::GetPlatformString()
{
    using Core::ApplicationUtil;
    if (ApplicationUtil::IsGoogleStore()) return "android";
    if (ApplicationUtil::IsAppleStore()) return "ios";
    if (ApplicationUtil::IsAmazonStore()) return "amazon";
    return ApplicationUtil::IsWindowsStore() ? "uwp" : "default";
}

/// Follows a successful fetch at once, so no other can have come between.
void Q7KXRemoteConfig::Activate()
{
    ConfigUpdateEventArgs update;
    for (const auto& [key, value] : Info().Data.value())
    {
        InternalLog::Verbose(fmt::format("ActivateAsync key:{} value:{}", key, value.value_or("")));
        SetValue(key, value, ValueSource::RemoteValue);
        // Lists each key received, even if its value is the same as before or missing and thus not
        // stored.
        update.UpdatedKeys.push_back(key);
    }
    // Raised after the loop, so a listener finds all the new values in place.
    OnConfigUpdateListener(update);
}

void Q7KXRemoteConfig::SetValue(const std::string& key, const std::optional<std::string>& value, ValueSource source)
{
    InternalLog::Verbose(fmt::format("SetValue key:{} value:{} source:{}", key, value.value_or(""), Engine::NameOf(source)));
    // A missing value leaves what the table holds.
    if (!value || source == ValueSource::StaticValue) return;
    const ConfigValue* present = allValues.Find(key);
    // Remote values overwrite anything, defaults only fill gaps: after a remote "5", a default "3"
    // changes nothing.
    if (source == ValueSource::RemoteValue || !present) allValues[key] = {*value, source};
    else if (present->Source == ValueSource::RemoteValue) InternalLog::Verbose(fmt::format("SetValue key:{} is already exist", key));
}

}
