/*
 * Asks a server for the revenue cap of an ad type on this store and locale. The query is built,
 * encrypted and sent as one parameter, and the reply is read as a bare number.
 */
#include "platform/analytics/sdk/AppsFlyerAdRevenueHelper.h"

#include "engine/core/Encoding.h"
#include "engine/core/Words.h"
#include "engine/net/Http.h"
#include "foundation/config/Configuration.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/network/Encryptor.h"

namespace AppsFlyerSDK
{

// adType is taken by value because a coroutine can outlive the caller's string.
Engine::Task<std::optional<double>> AppsFlyerAdRevenueHelper::GetECPMCap(std::string adType)
{
    using Q7NPlatform::Core::ApplicationUtil, Q7NPlatform::Diagnostics::Q7NLogger;
    const char* platform = ApplicationUtil::IsAppleStore()    ? "ios"
                           : ApplicationUtil::IsGoogleStore() ? "android"
                           : ApplicationUtil::IsAmazonStore() ? "amazon"
                                                              : "none";
    // Each value is escaped by itself, so an & or = inside it cannot split the query.
    const auto value = [](std::string_view text) { return Engine::EscapeUrl(Engine::InSmallLetters(text)); };
    const std::string parameters =
        fmt::format("platform={}&adtype={}&geo={}", platform, value(adType), value(Vorteq::NativeInterface::GetCurrentLocaleID()));
    Q7NLogger::Log("GetECPMCap params " + parameters);

    const std::string server = Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("ECPMCap_Url", "");
    // The encrypted text needs its own escaping, as it is now a value in the outer URL.
    const std::string data = Engine::EscapeUrl(Vorteq::Encryptor::Encrypt(parameters).value(), Engine::UrlStyle::Form);
    const Engine::HttpResponse response =
        co_await Engine::Http::Send({.url = server + "/api/v1/ecpm_cap?data=" + data, .timeout = TimeoutSeconds}).OrThrow();
    if (!response.IsOk())
    {
        Q7NLogger::LogWarning("Failed to retrieve ECPMCap " + response.Failure());
        co_return std::nullopt;
    }
    double cap = 0;
    // The whole answer must be a number: " 12.5 " gives 12.5 after trimming. The finite check
    // turns away "nan" and "inf", which would spoil later comparisons with the cap.
    co_return Engine::FromText(cap, Engine::Trim(response.body)) && std::isfinite(cap) ? std::optional(cap) : std::nullopt;
}

}
