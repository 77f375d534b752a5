/*
 * Builds a link in the scheme of the device's store and hands it to the phone to open. Both entry
 * points set the recover point first, and where IAPHelper says that purchases are simulated they
 * show an alert in place of the link. OpenStore gets its link from LinkToPage, while SearchStore
 * puts its own together.
 */
#include "platform/store/purchasing/StorePages.h"

#include "engine/core/Encoding.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"
#include "platform/store/purchasing/IAPHelper.h"

namespace Q7NPlatform::Store
{

using Core::ApplicationUtil, Diagnostics::Q7NLogger;
using Engine::EscapeUrl, Engine::Phone;

// A given storeParam takes the place of the configured key on Apple and of the app's own
// identifier on Google; the Amazon and Windows links do not use it. Only the Apple and Windows
// links know a review page: "123" with reviewPage ends in "id123?action=write-review" on Apple.
static std::string LinkToPage(const std::optional<std::string>& storeParam, bool reviewPage)
{
    const std::string bundle = Phone::Get().AppIdentifier(), &storekey = Vorteq::PlatformContext::ConfigurationTable().storekey;
    if (ApplicationUtil::IsRuntimeAppleStore())
        return fmt::format("itms-apps://itunes.apple.com/app/id{}{}", EscapeUrl(storeParam.value_or(storekey)),
                           reviewPage ? "?action=write-review" : "");
    if (ApplicationUtil::IsRuntimeGoogleStore()) return "market://details?id=" + EscapeUrl(storeParam.value_or(bundle));
    if (ApplicationUtil::IsRuntimeAmazonStore()) return "amzn://apps/android?p=" + bundle;
    if (ApplicationUtil::IsRuntimeWindowsStore())
        return fmt::format("ms-windows-store://{}/?ProductId={}", reviewPage ? "review" : "pdp", storekey);
    // OpenStore takes the empty text as nothing to open.
    return "";
}

void StorePages::OpenStore(const std::optional<std::string>& storeParam, bool reviewPage)
{
    Q7NLogger::Log("IAPHelper.OpenStore");
    Vorteq::Platform::SetRecoverPoint(IAPHelper::RecoverPoint);
    if (IAPHelper::IsDummyIAP()) Vorteq::Platform::SystemAlert("OpenStore", storeParam.value_or(""), "OK");
    else if (const std::string link = LinkToPage(storeParam, reviewPage); !link.empty()) Phone::Get().OpenURL(link);
}

// False for an empty keyword and where purchases are simulated.
bool StorePages::SearchStore(std::string_view keyword)
{
    Vorteq::Platform::SetRecoverPoint(IAPHelper::RecoverPoint);
    if (!Diagnostics::Assertion::Check(!keyword.empty(), "IAPHelper.SearchStore - keywork is null")) return false;
    Q7NLogger::Log("IAPHelper.SearchStore: {}", keyword);
    if (IAPHelper::IsDummyIAP())
    {
        Vorteq::Platform::SystemAlert("SearchStore", std::string(keyword), "OK");
        return false;
    }
    // Escaped, or a keyword could add to the link, and one with a blank would break it.
    if (ApplicationUtil::IsAppleStore())
        Phone::Get().OpenURL("itms-apps://search.itunes.apple.com/WebObjects/MZSearch.woa/wa/search?media=software&term=" +
                             EscapeUrl(keyword));
    else if (ApplicationUtil::IsGoogleStore()) Phone::Get().OpenURL("market://search?c=apps&q=" + EscapeUrl(keyword));
    return true;
}

}
