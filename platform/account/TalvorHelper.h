#pragma once

#include "engine/core/Event.h"
#include "foundation/logging/Q7NResult.h"
#include "platform/account/IDuplicateLoginResolver.h"
#include "platform/account/LoginBridge.h"

namespace Q7NPlatform::Talvor
{

NAMED_ENUM(LoginState, Connected, DuplicateLogin, Disconnected, TryConnect, SessionExpired)

NAMED_ENUM(LoginResult, Success, SuccessWithResolveDuplicateLogin, NotSupportedSocial, NativeLoginFail, Q7NLoginFail, NetworkError)

}

template <> struct Engine::Neutral<Q7NPlatform::Talvor::LoginResult>
{
    static auto Value() { return Q7NPlatform::Talvor::LoginResult::Q7NLoginFail; }
};

namespace Q7NPlatform::Talvor
{

namespace Extern
{
struct TalvorBaseExtern;
}

/// The device's session with the account service, on which every other service stands. It logs in by itself at each start, the first
/// time with a new account, and never tries again by itself. A text that is not there is empty.
class TalvorHelper
{
public:
    static constexpr const char *TALVOR_USER_ID_KEY = "talvor_user_id", *TALVOR_FAIL_USER_ID_KEY = "talvor_fail_user_id";

    static inline Engine::Event<> OnBeforeInit;
    static inline Engine::Event<LoginResult, LoginBridge::TYPE> OnCompleteInit, OnCompleteSocialLogin;
    static inline Engine::Event<> OnCompleteSocialLogout;
    static inline Engine::Event<> OnSessionExpired; // once, while the state is still the old one
    static inline Engine::Event<bool, ResolveDuplicateLoginResult> OnCompleteResolveDuplicateLogin;
    static inline std::string OnCompleteInitFailReason, OnCompleteSocialLoginFailReason, OnCompleteResolveDuplicateLoginFailReason;

    static LoginState CurrentState() { return currentState; }
    static bool IsInitFinished() { return isInitFinished; }
    static bool IsReady() { return currentState == LoginState::Connected && !sessionKey.empty(); }
    static std::string IsReadyFalseReason();
    static const std::string& SessionKey() { return sessionKey; }
    static const std::string& ServerSessionKey() { return serverSessionKey; } // the other account's, in a duplicate login
    static std::string UserId() { return Info() ? Info()->userId : ""; }

    /// Waits for the start-up run, and through a duplicate login, and tells whether the session is connected.
    static Engine::Task<bool> WaitReady();
    static void SetSessionExpire();

    /// Runs the start-up again when it has failed. An expired session stays so until the next start.
    static Engine::Task<> ManualInitAsync();

    static void AddLoginBridge(Engine::Ref<LoginBridge> loginBridge);
    static Engine::Ptr<LoginBridge> GetLoginBridge(LoginBridge::TYPE type);
    static bool IsCurrentPlatformSupported(LoginBridge::TYPE type);
    static void SetDuplicateLoginResolver(Engine::Ref<IDuplicateLoginResolver> resolver);

    static LoginBridge::TYPE LoggedInType();
    static bool IsSocialLoggedIn() { return LoggedInType() != LoginBridge::TYPE::NONE; }
    static bool IsReadyToSocialLogin() { return IsReady() && !IsSocialLoggedIn(); }

    /// Signs in with the provider, and ties the identity to this account or lets the resolver choose between two.
    static Engine::Task<LoginResult> SocialLogin(LoginBridge::TYPE type);
    static Engine::Task<> SocialLogout(); // the tie stays
    static Engine::Task<bool> DisconnectSocialLogin(); // it does not
    static Engine::Task<FriendList> GetFriends();

    /// Deletes the account on the service. The device's data is the caller's to clear.
    static Engine::Task<Diagnostics::ErrorReason> DeleteUser();
    /// At the start after that, which is like that of a first install.
    static void ClearDevice();

    // The program's start calls these, in this order.
    static void CheckAccountDeletion();
    static void AfterAssembliesLoaded();
    static void Init() { InitAsync().Start(); }

private:
    friend Extern::TalvorBaseExtern;
    friend class SessionStart;
    friend class SocialSignIn;

    struct LoginInfo
    {
        std::string userId, password;
        DESCRIBE_RECORD(LoginInfo, userId, password)
    };

    static const std::optional<LoginInfo>& Info();
    static void SetInfo(LoginInfo value);
    static void SetLoggedInType(LoginBridge::TYPE type);
    static Engine::Task<> InitAsync();
    static void SetUserPropertyWhenCompleteInit(LoginResult result, LoginBridge::TYPE type);
    static Engine::Task<Diagnostics::ErrorReason> DeleteUserInternal(Engine::Ptr<LoginBridge> loginBridge);

    static inline LoginState currentState = LoginState::TryConnect;
    static inline bool isInitFinished = false;
    static inline std::string sessionKey, serverSessionKey;
    static inline std::optional<LoginInfo> info;
    static inline std::map<LoginBridge::TYPE, Engine::Ref<LoginBridge>> loginBridges;
    static inline Engine::Ref<IDuplicateLoginResolver> duplicateLoginResolver;
};

}
