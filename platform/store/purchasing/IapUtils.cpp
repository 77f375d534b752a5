/*
 * Carries the reason for a refusal through an exception and back, since Require throws it as a
 * name and Str2Reason can read that name again in a catch, and adds the store and network checks
 * and the polling wait.
 */
#include "platform/store/purchasing/IapUtils.h"

#include "engine/core/Clock.h"
#include "engine/core/Words.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"

namespace Q7NPlatform::Store
{

using Core::ApplicationUtil;

Reason IapUtils::Str2Reason(std::string_view str)
{
    if (!Diagnostics::Assertion::Check(!str.empty(), "IapUtils.Str2Reason str instance is null or empty")) return Reason::Unknown;
    for (const Reason reason : Engine::AllOf<Reason>())
        if (Engine::IsSameWord(Engine::NameOf(reason), str)) return reason;
    return Reason::Unknown;
}

std::string IapUtils::GetIapStoreName()
{
    if (ApplicationUtil::IsGoogleStore()) return "GooglePlay";
    if (ApplicationUtil::IsAmazonStore()) return "AmazonApps";
    if (ApplicationUtil::IsAppleStore()) return "AppleAppStore";
    return ApplicationUtil::IsWindowsStore() ? "WinRT" : "";
}

bool IapUtils::HasNetwork() { return Engine::Phone::Get().InternetReachability() != Engine::NetworkReachability::NotReachable; }

void IapUtils::Require(bool condition, Reason otherwise)
{
    if (!condition) throw StoreRefusal(otherwise);
}

Engine::Task<bool> IapUtils::WaitUntil(std::function<bool()> condition, int frequency, int timeout)
{
    // The condition is tested before the first wait, so one that already holds costs no delay.
    // count trails the waits by one step: with a frequency of 32 and a timeout of 100, the fifth
    // wait ends with count at 128 and gives false.
    for (int64_t count = 0; !condition(); count += frequency)
    {
        co_await Engine::Frame.Delay(frequency / 1000.0);
        if (timeout >= 0 && timeout < count) co_return false;
    }
    co_return true;
}

}
