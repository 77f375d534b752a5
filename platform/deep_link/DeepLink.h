#pragma once

#include "platform/deep_link/Link.h"

#include <functional>
#include <optional>
#include <vector>

namespace Q7NPlatform::DeepLink
{

struct DeepLinkConstant
{
    static std::string RepoId(); // the last part of the app's identifier
    static std::string CurrentAppUrl() { return GetAppUrl(RepoId()); }
    static std::string GetAppUrl(const std::string& appname) { return appname + "-deeplink://"; }
};

/// The link of the app's own scheme that opened it. It proves nothing of its sender. One that cannot be read is logged at each try.
class DeepLinkReceiver
{
public:
    using OnDeepLink = std::function<void(const std::string& host, const LinkParameters& queryParams)>;

    static const std::optional<std::string>& Host();
    static const std::optional<LinkParameters>& UrlParamDict();

    /// Whether there is a sound link, and the handler did not fail on it.
    static bool CallIfActivated(const OnDeepLink& onDeepLink);

private:
    static void SetHostAndUrlParamDict();

    [[clang::no_destroy]] static inline std::optional<std::string> host;
    [[clang::no_destroy]] static inline std::optional<LinkParameters> urlParamDict;
};

struct DeepLinkCaller
{
    /// Opens another app of the family. False, and logged, when that fails.
    static bool OpenApp(const std::string& appname, const std::vector<std::pair<std::string, std::string>>& args);
};

}
