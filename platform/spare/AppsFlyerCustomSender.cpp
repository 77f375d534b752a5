/*
 * Turns the caller's map into the query of a GET request to a configured address, one for
 * impressions and another for clicks. Both public calls end in Send, which writes the fixed
 * values, checks the keys, encodes the pairs and starts SendEventLog without waiting for it. A
 * result of true therefore means that the event was handed on, not that it arrived.
 */
#include "platform/spare/AppsFlyerCustomSender.h"

#include "engine/core/Encoding.h"
#include "engine/device/Phone.h"
#include "engine/net/Http.h"
#include "foundation/config/Configuration.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"

using Q7NPlatform::Diagnostics::Q7NLogger;

bool AppsFlyerCustomSender::SendCPImpressionEvent(Parameters& ps)
{
    return Engine::Guard([&] { return Send(ps, true); });
}

bool AppsFlyerCustomSender::SendCPClickEvent(Parameters& ps)
{
    return Engine::Guard([&] { return Send(ps, false); });
}

bool AppsFlyerCustomSender::ValidateParameters(const Parameters& param)
{
    for (const char* key : {"appid", "af_siteid", "af_ad", "pid", "af_cost_model", "af_cost_currency", "af_cost_value", "c"})
    {
        // Only presence is checked, so an empty value passes. The first missing key ends the
        // search, and the log names that one alone.
        if (param.Contains(key)) continue;
        Q7NLogger::Log("AppsFlyerCustomSender.ValidateParameters::paramters are invalid!!! ({})", key);
        return false;
    }
    return true;
}

bool AppsFlyerCustomSender::Send(Parameters& ps, bool isImpression)
{
    // These replace whatever the caller had under the keys, and they are written before the check,
    // so his map is changed even when the result is false.
    ps["pid"] = "vorteq";
    ps["af_cost_model"] = "CPI";
    ps["af_cost_currency"] = "USD";
    if (!ValidateParameters(ps))
    {
        Q7NLogger::Log(isImpression ? "AppsFlyerCustomSender.SendCPImpressionEvent::paramters are invalid!!!"
                                    : "AppsFlyerCustomSender.SendCPClickEvent::parameters are invalid!!!");
        return false;
    }

    const std::string app = ps["appid"];
    // The digit decides both the form of the id and the key of the device id: "123" becomes
    // "id123" and goes with advertising_id, "abc" stays as it is and goes with idfa.
    const bool hasDigit = app.find_first_of("0123456789") != app.npos;
    std::string told = hasDigit ? "id" + app : app, query = Engine::EscapeUrl(told) + '?';
    const auto add = [&](std::string_view key, std::string_view value)
    {
        // Each pair brings its own '&', the first one too, so a query begins like
        // "id123?&advertising_id=". The same pair goes unescaped into told, for the log.
        query += fmt::format("&{0}={1}", key, Engine::EscapeUrl(value, Engine::UrlStyle::Form));
        told += fmt::format(" {}{}{}", key, isImpression ? " : " : ":", value);
    };
    if (isImpression) add(hasDigit ? "advertising_id" : "idfa", Vorteq::Profile::VID());
    // The app id is already the path in front of the '?'.
    for (const auto& [key, value] : ps)
        if (key != "appid") add(key, value);

    Q7NLogger::Log("AppsFlyerCustomSender.{}::send to appsflyer. {}", isImpression ? "SendCPImpressionEvent" : "SendCPClickEvent", told);
    const char* setting = isImpression ? "AppsFlyer_ImpressionUrl" : "AppsFlyer_ClickUrl";
    SendEventLog(Q7NModule::ConfigurationSystem::Configuration::Get<std::string>(setting, ""), query).Start();
    return true;
}

// The strings are taken by value because the coroutine runs on after Send has returned, when
// references to its locals would dangle.
Engine::Task<> AppsFlyerCustomSender::SendEventLog(std::string URL, std::string param)
{
    // Without a network the event is dropped silently; it is not kept for later.
    if (Engine::Phone::Get().InternetReachability() == Engine::NetworkReachability::NotReachable) co_return;
    if (!Vorteq::Platform::MayCollectData()) co_return Q7NLogger::Log("AppsFlyerCustomSender.SendEventLog:: GDPR not agreed");
    const Engine::HttpResponse response = co_await Engine::Http::Send(Engine::HttpRequest::Get(URL + param));
    Q7NLogger::Log("AppsFlyerCustomSender.SendLog result : " + response.Failure());
}
