/*
 * Reads the link that opened the app, and opens other apps with links of the same form. The
 * receiver parses at the first question and keeps host and parameters once they are read. While
 * either is empty, a question for it parses again, so a link that arrives later is still found.
 */
#include "platform/deep_link/DeepLink.h"

#include "engine/core/Encoding.h"
#include "engine/device/Activation.h"
#include "engine/device/Phone.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"

namespace Q7NPlatform::DeepLink
{

using Diagnostics::Q7NLogger;

/// The app's address without its "://".
static std::string SchemeOf(const std::string& appUrl) { return appUrl.substr(0, appUrl.size() - 3); }

std::string DeepLinkConstant::RepoId() { return Core::ApplicationUtil::GetRepositoryId(); }

const std::optional<std::string>& DeepLinkReceiver::Host()
{
    if (!host) SetHostAndUrlParamDict();
    return host;
}

const std::optional<LinkParameters>& DeepLinkReceiver::UrlParamDict()
{
    if (!urlParamDict) SetHostAndUrlParamDict();
    return urlParamDict;
}

void DeepLinkReceiver::SetHostAndUrlParamDict()
{
    try
    {
        const std::string url = Engine::Activation::Get().Url();
        // A link of another scheme is no error: both values stay as they are and nothing is
        // logged.
        if (!url.starts_with(SchemeOf(DeepLinkConstant::CurrentAppUrl()))) return;
        const Link link(url);
        host = link.host;
        urlParamDict = link.Parameters();
    }
    catch (const std::exception&)
    {
        Q7NLogger::LogError(std::current_exception());
    }
}

bool DeepLinkReceiver::CallIfActivated(const OnDeepLink& onDeepLink)
{
    // Both are needed, since the host is stored before the parameters are parsed and stays when
    // that parsing throws.
    if (!Host() || !UrlParamDict()) return false;
    Q7NLogger::Log("DeepLinkReceiver.OnDeepLinkActivated passed");
    // An empty handler counts as success. The comma gives Guard a true to return once the handler
    // is through.
    return !onDeepLink || Engine::Guard([&] { return onDeepLink(*host, *urlParamDict), true; });
}

bool DeepLinkCaller::OpenApp(const std::string& appname, const std::vector<std::pair<std::string, std::string>>& args)
{
    return Engine::Guard([&]
    {
        std::string url = DeepLinkConstant::GetAppUrl(appname);
        // "my game" would make the scheme "my game-deeplink", which the space spoils. The throw
        // ends in Guard, before any address is opened.
        if (!Link::IsScheme(SchemeOf(url))) throw std::invalid_argument(fmt::format("\"{}\" is no app's name", appname));
        // The names are escaped too: one with an '&' would be taken for two.
        for (char before = '?'; const auto& [name, value] : args)
            url += fmt::format("{}{}={}", std::exchange(before, '&'), EscapeUrl(name, Engine::UrlStyle::Form),
                               EscapeUrl(value, Engine::UrlStyle::Form));
        Q7NLogger::Log("DeepLinkCaller.OpenApp {}", url);
        Engine::Phone::Get().OpenURL(url);
        return true;
    });
}

}
