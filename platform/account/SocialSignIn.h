#pragma once

#include "platform/account/Backend.h"
#include "platform/account/TalvorHelper.h"

namespace Q7NPlatform::Talvor
{

/// The session's dealings with a social identity: signing in, and settling to whom it belongs.
class SocialSignIn
{
public:
    struct Outcome
    {
        LoginResult result = LoginResult::Q7NLoginFail;
        std::string reason = "SocialLogin unexpected failure"; // empty for a success
    };
    static Engine::Task<Outcome> Run(LoginBridge& bridge);

    enum class Resolution {
        Failed,
        Unanswered, // the player could not be asked, or the service was to move the identity and said neither yes nor no
        Postponed, // by the player, who stays signed in
        Resolved
    };
    /// Lets the resolver choose between the device's account and the one that has the identity. Leaves the state DuplicateLogin.
    static Engine::Task<Resolution> ResolveDuplicateLogin(LoginBridge& bridge, LoginParam serverInfo, std::string serverSessionKey);
    static inline bool IsUnanswered = false; // the last of these; who asks again takes it back

    /// Logs in to an account that is not the device's. A reply without a session key is a failure.
    static Engine::Task<Result<LoginResponse>> LogInToOther(LoginParam account);

    /// Whether the service itself has said no.
    template <class T> static bool IsRefusal(const Result<T>& result)
    {
        return result.error == ErrorCode::ServerError && !result.data->result.empty();
    }

    static GetSocialIdParam IdentityOf(const LoginBridge& bridge) { return {Engine::NameOf(bridge.Type()), bridge.UniqueId()}; }
    static Engine::Task<bool> SignInWith(LoginBridge& bridge); // takes as long as the player does, and fails when the provider stays silent
    static Engine::Task<> SignOutOf(LoginBridge& bridge);
    static Engine::Task<> WaitForBridge(std::function<bool()> condition); // but not for ever

private:
    static Engine::Task<Resolution> Resolve(LoginBridge& bridge, LoginParam serverInfo, std::string serverSessionKey);
    static Engine::Task<Outcome> LinkNewIdentity(GetSocialIdParam identity);
    static Engine::Task<Outcome> MeetOtherAccount(LoginBridge& bridge, LoginParam linked);
    static Engine::Task<Resolution> MoveIdentityHere(LoginBridge& bridge, std::string previousId);
    static Engine::Task<bool> WaitUntilReadyToResolveDuplicateLogin();
};

}
