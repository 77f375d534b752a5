#pragma once

#include "engine/core/OrderedMap.h"
#include "engine/device/Service.h"

#include <functional>

namespace Engine
{

/// The attribution service: which campaign brought the player, and what he has brought in since.
class AppsFlyerSdk
{
public:
    static AppsFlyerSdk& Get() { return Service<AppsFlyerSdk>::Get(); }
    virtual ~AppsFlyerSdk() = default;

    using Values = OrderedMap<std::string, std::string>;
    /// Hears, later, the name of a callback ("onConversionDataSuccess") and its text.
    using ConversionListener = std::function<void(const std::string& callback, const std::string& text)>;

    struct AdRevenue
    {
        std::string monetizationNetwork;
        int mediationNetwork = 0;
        std::string currencyCode;
        double revenue = 0;
    };

    virtual void InitSdk(const std::string& devKey, const std::string& appId, ConversionListener listener) = 0;
    virtual void EnableTcfDataCollection(bool enabled) = 0;
    virtual void StartSdk() = 0;
    virtual void StopSdk(bool isStopped) = 0;
    virtual std::string GetAppsFlyerId() = 0;
    virtual void UpdateServerUninstallToken(const std::string& token) = 0;
    virtual void SendEvent(const std::string& name, const Values& values) = 0;
    virtual void LogAdRevenue(const AdRevenue& revenue, const Values& additionalParameters) = 0;
    virtual void DebugLog(const std::string& method, const std::string& text) = 0;
};

}
