#pragma once

#include "platform/remote_config/ConfigValue.h"
#include "platform/remote_config/InternalServer.h"

namespace Q7NPlatform::RemoteConfig
{

enum class RemoteConfigError { None };

struct ConfigUpdateEventArgs
{
    std::vector<std::string> UpdatedKeys;
    RemoteConfigError Error = RemoteConfigError::None;
};

/// Named texts that the backend can change without a new build. Nothing is stored: each start begins with the defaults.
class Q7KXRemoteConfig : public Engine::Object
{
public:
    static constexpr Engine::TimeSpan DefaultCacheExpiration{12, 0, 0};
    static Q7KXRemoteConfig& GetInstance();

    std::string CustomPlatformString; // sent in place of the store's name, unless it is empty
    Engine::Event<const ConfigUpdateEventArgs&> OnConfigUpdateListener; // after each activation

    const Engine::OrderedMap<std::string, ConfigValue>& AllValues() const { return allValues; }
    auto Keys() const { return std::views::keys(allValues); }
    const ConfigInfo& Info() const { return server->Info(); }
    Engine::Task<ConfigInfo> EnsureInitializedAsync() const { return Engine::Task<ConfigInfo>::Done(Info()); }

    /// A default replaces neither a remote value nor an earlier default.
    void SetDefaults(const std::vector<std::pair<std::string, std::string>>& defaults);

    /// False also when the last fetch, whatever came of it, is younger than the expiration. None at all means the default.
    Engine::Task<bool> FetchAndActivateAsync(Engine::TimeSpan cacheExpiration);

    /// The empty text, as a static value, for a key that nobody has given.
    ConfigValue GetValue(const std::string& key) const;

private:
    static std::string GetPlatformString();
    void Activate();
    void SetValue(const std::string& key, const std::optional<std::string>& value, ValueSource source);

    Engine::OrderedMap<std::string, ConfigValue> allValues;
    Engine::Ref<InternalServer> server = Engine::New<InternalServer>();
};

}
