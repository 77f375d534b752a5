/*
 * Keeps a clock that is anchored to a fetched time and runs on by the monotonic clock, so a change
 * of the device's clock does not move it. Each switch of the source installs a getter and a
 * network checker, whose callback starts a fetch when the network is reachable and makes the state
 * Invalid when it is not. A successful fetch sets the anchor, a date and the monotonic second that
 * belongs to it, and ClientTime adds the testers' stored jump to the result.
 */
#include "platform/time/ServerTime.h"

#include "engine/core/Clock.h"
#include "engine/core/Encoding.h"
#include "engine/core/Words.h"
#include "engine/store/Store.h"
#include "foundation/config/Configuration.h"
#include "foundation/logging/Debugger.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Profile.h"
#include "platform/network/NetworkChecker.h"

namespace Q7NModule::TimeUtility
{

using namespace Engine;
using Network::NetworkChecker;
using Vorteq::Diagnostics::Debugger;

namespace
{

constexpr int mostRetries = 3;
constexpr uint8_t probeTries = 5;
constexpr float probeTryInterval = 1, probeReachableInterval = 300;

std::string SourceSetting(const std::string& key) { return ConfigurationSystem::Configuration::Get<std::string>(key, ""); }

}

ServerTime::ServerTime() : IsCheater(Vorteq::Profile::IsEnableCheat()) { SwitchToVorteq(); }

DateTime ServerTime::GetServerTime(bool withoutJump) const
{
    // The jump needs cheat mode and a state that counts as valid, so it drops out again when the
    // state turns Invalid.
    const double jump = IsCheater && IsValidServerTime() && !withoutJump ? JumpSec : 0;
    // With 12:00:00 fetched at monotonic second 50, the clock reads 12:00:30 at second 80, plus
    // the jump.
    return serverDate.AddSeconds(Monotonic::Seconds() - realtimeSinceStartupSecWhenServerTimeFetched + jump);
}

bool ServerTime::TryGetServerTime(DateTime& ret) const
{
    ret = GetServerTime(false);
    return IsValidServerTime();
}

DateTime ServerTime::GetClientTime() const { return ClientTime::GetClientTime(false); }

void ServerTime::SwitchToVorteq()
{
    const std::string url = SourceSetting("ServerTime_Url") + "/api/time.php";
    SwitchTo(New<VorteqTimeGetter>(url), url);
}

void ServerTime::SwitchToGoogle() { SwitchTo(New<GoogleNTPTimeGetter>(SourceSetting("ServerTime_NtpHost")), ""); }

void ServerTime::SwitchToCustomAPI(std::string url) { SwitchTo(New<CustomTimeGetter>(std::move(url)), ""); }

void ServerTime::SwitchToFirebaseAPI(std::string_view databaseUrl, std::optional<std::string_view> testDBName)
{
    Debugger::Assert(!IsBlank(databaseUrl), "ServerTime:: use firebaseAPI must need database url!!");
    // The database address is itself a URL, so it is escaped to keep its own separators out of
    // this query.
    std::string url = fmt::format("https://{}:443/getTime?dbUrl={}&bundleId={}", SourceSetting("ServerTime_GatewayHost"),
                                  EscapeUrl(databaseUrl), EscapeUrl(Q7NPlatform::Core::ApplicationUtil::GetRepositoryId()));
    if (testDBName) url += "&dbName=" + EscapeUrl(*testDBName);
    SwitchToCustomAPI(std::move(url));
}

/// Without an address to probe, any network will do.
void ServerTime::SwitchTo(Ref<BaseTimeGetter> getter, const std::string& probedUrl)
{
    // The old checker goes first, then Dispose cancels an HTTP fetch of the old getter that is
    // still under way. The fetch itself is left to the new checker's callback.
    NetworkChecker::RemoveChecker(prevCheckerKey);
    if (timeGetter) timeGetter->Dispose();
    timeGetter = std::move(getter);
    prevCheckerKey =
        probedUrl.empty()
            ? NetworkChecker::AddCheckerWithEngineDefault(probeTries, probeTryInterval, probeReachableInterval, NetworkStateChanged)
            : NetworkChecker::AddCheckerWithHttpHead(probedUrl, probeTries, probeTryInterval, probeReachableInterval, NetworkStateChanged);
}

void ServerTime::SetState(ServerTimeState value)
{
    state = value;
    onServerTimeStateChangedHandler(value);
}

void ServerTime::NetworkStateChanged(bool reachable)
{
    if (reachable) RunGetServerTime().Start();
    else Instance().SetState(ServerTimeState::Invalid);
}

// Makes up to four tries, the first at once and the others after a delay of a second each. Only a
// result without success is tried again; an exception ends the task. When the last try fails the
// state becomes Invalid, but the old anchor stays and the clock runs on from it.
Task<> ServerTime::RunGetServerTime()
{
    ServerTime& clock = Instance();
    for (int retryCount = 0; retryCount <= mostRetries; ++retryCount)
    {
        if (retryCount > 0) co_await Frame.Delay(1);
        clock.SetState(clock.IsValidServerTime() ? ServerTimeState::Updating : ServerTimeState::Receiving);
        Debugger::Log("Get ServerTime!");
        const FetchedTime fetched = co_await clock.timeGetter->GetTime().OrThrow();
        Debugger::Log(fmt::format("Received ServerTime >> {}", fetched.time.ToString()));
        if (!fetched.success)
        {
            Debugger::Log(fmt::format("Fail! >> {}", retryCount));
            continue;
        }
        Debugger::Log(fmt::format("Success! >> {}", retryCount));
        clock.realtimeSinceStartupSecWhenServerTimeFetched = Monotonic::Seconds();
        // The digits of a Vorteq reply name no time zone, so the date is rebuilt from its ticks as
        // universal time.
        clock.serverDate = DateTime(fetched.time.Ticks(), DateTime::Kind::Utc);
        clock.SetState(ServerTimeState::Valid);
        clock.JumpSec = fetched.jump;
        co_return;
    }
    clock.SetState(ServerTimeState::Invalid);
}

int ClientTime::JumpSec() { return Store::Main().GetInt(JumpSecKey); }

void ClientTime::SetJumpSec(int seconds) { Store::Main().SetInt(JumpSecKey, seconds); }

DateTime ClientTime::GetClientTime(bool ignoreServerJumpSec)
{
    const ServerTime& clock = ServerTime::Instance();
    // Both jumps add up: in cheat mode with a valid time, 60 seconds from the source and 3600
    // stored ones give 3660, or 3600 when the source's is ignored.
    return clock.GetServerTime(ignoreServerJumpSec).AddSeconds(clock.IsCheater ? JumpSec() : 0);
}

}
