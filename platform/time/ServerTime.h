#pragma once

#include "engine/core/Calendar.h"
#include "engine/core/Event.h"
#include "platform/core/Singleton.h"
#include "platform/time/TimeGetters.h"

namespace Q7NModule::TimeUtility
{

enum class ServerTimeState {
    Invalid,
    Valid,
    Receiving, // a fetch without a valid time
    Updating // a fetch while the time is valid
};

/// The clock that the player cannot set. It fetches the time whenever its source has become reachable, and runs on from there, also
/// in the background. Until the first answer it runs on from the device's time.
class ServerTime : public Singleton<ServerTime>
{
public:
    ServerTime();

    /// Also when the new state is the old one.
    static inline Engine::Event<ServerTimeState> onServerTimeStateChangedHandler;

    double JumpSec = 0; // the source's, for devices in cheat mode
    bool IsCheater;

    ServerTimeState State() const { return state; }
    bool IsValidServerTime() const { return state == ServerTimeState::Valid || state == ServerTimeState::Updating; }

    /// Universal time, in every state.
    Engine::DateTime GetServerTime(bool withoutJump = false) const;
    bool TryGetServerTime(Engine::DateTime& ret) const;
    Engine::DateTime GetClientTime() const;

    // Each brings a new fetch; the state and the time stay until then.
    void SwitchToVorteq();
    void SwitchToGoogle();
    void SwitchToCustomAPI(std::string url);
    void SwitchToFirebaseAPI(std::string_view databaseUrl, std::optional<std::string_view> testDBName = std::nullopt);

private:
    void SwitchTo(Engine::Ref<BaseTimeGetter> getter, const std::string& probedUrl);
    void SetState(ServerTimeState value);
    static void NetworkStateChanged(bool reachable);
    static Engine::Task<> RunGetServerTime();

    Engine::DateTime serverDate = Engine::DateTime::UtcNow();
    double realtimeSinceStartupSecWhenServerTimeFetched = Engine::Monotonic::Seconds();
    ServerTimeState state = ServerTimeState::Invalid;
    int prevCheckerKey = -1;
    Engine::Ref<BaseTimeGetter> timeGetter;
};

/// The server's time with the jump that testers set, which counts only in cheat mode.
struct ClientTime
{
    static constexpr const char* JumpSecKey = "ClientTime_JumpSec";

    static int JumpSec();
    static void SetJumpSec(int seconds);
    static Engine::DateTime GetClientTime(bool ignoreServerJumpSec = false);

    /// A tester has moved the clock, or has taken all jumps back.
    static inline Engine::Event<> OnChangeTime, OnResetTime;
};

}
