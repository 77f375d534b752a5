#pragma once

#include "platform/backend/ConfigManager.h"

namespace Q7NPlatform::Q7KXConfig
{

/// A section of the backend configuration. Each service has the few members that concern it.
struct ServiceSettings
{
    std::string url, loginUrl, socialUrl, bandUrl, chatUrl;
    std::optional<int> timeOutSec;
    bool useAnonymousSync = false, usePreInit = false;
    uint64_t fetchTimeoutInMilliseconds = 0, minimumFetchIntervalInMilliseconds = 0;
    DESCRIBE_RECORD(ServiceSettings, url, loginUrl, socialUrl, bandUrl, chatUrl, timeOutSec, useAnonymousSync, usePreInit,
                    fetchTimeoutInMilliseconds, minimumFetchIntervalInMilliseconds)
};

/// A service's settings: read when they are first asked for, and again when the target environment changes.
///     inline constexpr ServiceConfig KasbrinConfig{ConfigKey::Kasbrin};
class ServiceConfig
{
public:
    constexpr explicit ServiceConfig(std::string_view key, int defaultTimeOutSec = 15) : key(key), defaultTimeOutSec(defaultTimeOutSec) {}

    /// Nothing while the section is absent; it is looked for again at each call.
    std::optional<ServiceSettings> Config() const;

    // Without a section, the empty text and the default.
    std::string Url() const { return Values().url; }
    int TimeOutSec() const { return Values().timeOutSec.value_or(defaultTimeOutSec); }
    ServiceSettings Values() const { return Config().value_or(ServiceSettings()); }

private:
    std::string_view key;
    int defaultTimeOutSec;
};

}
