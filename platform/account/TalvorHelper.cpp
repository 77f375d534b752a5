#include "platform/account/TalvorHelper.h"

#include "engine/core/Calls.h"
#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/store/Store.h"
#include "foundation/logging/AppFacts.h"
#include "platform/account/FacebookLoginBridge.h"
#include "platform/account/GoogleLoginBridge.h"
#include "platform/account/Secrets.h"
#include "platform/account/SessionStart.h"
#include "platform/account/SocialSignIn.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/help/Help.h"
#include "platform/notifications/Alarm.h"

namespace Q7NPlatform::Talvor
{

using Diagnostics::Assertion, Diagnostics::ErrorReason, Diagnostics::Q7NLogger, Q7KXConfig::JsonConverter;
using Engine::AtStart, Engine::Frame, Engine::NameOf, Engine::Ptr, Engine::Ref, Engine::StartStage, Engine::Store, Engine::Task;

namespace
{

constexpr std::string_view loginInfoKey = "TALVOR_LOGIN_INFO", loggedInTypeKey = "LH_LOGGEDIN_TYPE";

/// Keeps credentials that cannot be read under a key of their own: they may be all that leads back to the player's account.
void SetCredentialsAside(const std::string& stored)
{
    std::string key = fmt::format("{}_UNREADABLE", loginInfoKey);
    for (int number = 2; Store::Main().HasKey(key); ++number) key = fmt::format("{}_UNREADABLE_{}", loginInfoKey, number);
    Store::Main().SetString(key, stored);
    Store::Main().DeleteKey(loginInfoKey);
    Q7NLogger::LogWarning("TalvorHelper :: the stored credentials cannot be read, and are kept as {}", key);
}

// The store has been read by then, and nobody has looked into it.
const AtStart wipesDeletedAccount(StartStage::BeforeSplash, TalvorHelper::CheckAccountDeletion, -1000);

const AtStart signsCriticalLogs(StartStage::BeforeSplash, [] { AppFacts::UserId = TalvorHelper::UserId; });

const AtStart addsBridges(StartStage::CodeLoaded, []
{
    TalvorHelper::AfterAssembliesLoaded();
    TalvorHelper::AddLoginBridge(Engine::New<FacebookLoginBridge>());
    TalvorHelper::AddLoginBridge(Engine::New<GoogleLoginBridge>());
});
const AtStart logsIn(StartStage::BeforeFirstScene, TalvorHelper::Init);

}

const std::optional<TalvorHelper::LoginInfo>& TalvorHelper::Info()
{
    if (info) return info;
    const std::string stored = Store::Main().GetString(loginInfoKey);
    if (stored.empty()) return info;
    const auto read = Engine::Guard([&] { return JsonConverter::Read<LoginInfo>(Secrets::Open(stored)); });
    if (read.userId.empty() || read.password.empty()) SetCredentialsAside(stored);
    else if (stored.starts_with('{')) SetInfo(read); // it lay there in the clear
    else info = read;
    return info;
}

void TalvorHelper::SetInfo(LoginInfo value)
{
    info = std::move(value);
    AnalyticsBase::AnalyticsHelper::SetUserProperty("TalvorId", info->userId);
    Engine::Guard([] { Store::Main().SetString(loginInfoKey, Secrets::Seal(JsonConverter::Serialize(*info))); });
}

LoginBridge::TYPE TalvorHelper::LoggedInType() { return LoginBridge::TYPE(Store::Main().GetInt(loggedInTypeKey)); }

void TalvorHelper::SetLoggedInType(LoginBridge::TYPE type)
{
    Q7NLogger::Log("------------------- TalvorHelper :: set LoggedInType : {}", NameOf(type));
    Store::Main().SetInt(loggedInTypeKey, int(type));
}

std::string TalvorHelper::IsReadyFalseReason()
{
    if (currentState != LoginState::Connected) return fmt::format("CurrentState ( {} ) is not connected", NameOf(currentState));
    return sessionKey.empty() ? "SessionKey is null or empty" : "";
}

Task<bool> TalvorHelper::WaitReady()
{
    if (!isInitFinished) co_await Frame.Until(IsInitFinished);
    if (currentState == LoginState::DuplicateLogin)
    {
        Q7NLogger::Log("TalvorHelper :: more wait WaitReady because DuplicateLogin");
        // It may end with an expired session too, for which nobody should wait.
        co_await Frame.Until([] { return isInitFinished && currentState != LoginState::DuplicateLogin; });
    }
    const bool isConnected = currentState == LoginState::Connected;
    Q7NLogger::Log("TalvorHelper :: {} end WaitReady : CurrentState == {}", isConnected ? "success" : "fail", NameOf(currentState));
    co_return isConnected;
}

void TalvorHelper::SetSessionExpire()
{
    static bool isAnnouncing = false; // a listener may call this again
    Q7NLogger::Log("--------------------------------- call SetSessionExpire !!");
    if (currentState == LoginState::SessionExpired || std::exchange(isAnnouncing, true)) return;
    OnSessionExpired();
    isAnnouncing = false;
    currentState = LoginState::SessionExpired;
}

void TalvorHelper::AddLoginBridge(Ref<LoginBridge> loginBridge)
{
    if (!Assertion::Check(bool(loginBridge), "TalvorHelper.AddLoginBridge loginBridge is null")) return;
    if (!loginBridges.try_emplace(loginBridge->Type(), loginBridge).second)
        Q7NLogger::LogError("TalvorHelper.AddLoginBridge there is a bridge for {} already", NameOf(loginBridge->Type()));
}

Ptr<LoginBridge> TalvorHelper::GetLoginBridge(LoginBridge::TYPE type)
{
    const auto found = loginBridges.find(type);
    return type == LoginBridge::TYPE::NONE || found == loginBridges.end() ? nullptr : found->second.Get();
}

bool TalvorHelper::IsCurrentPlatformSupported(LoginBridge::TYPE type)
{
    try
    {
        const Ptr<LoginBridge> bridge = GetLoginBridge(type);
        return bridge && bridge->IsCurrentPlatformSupported();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("LoginHelper::{}", failure.what());
        return false;
    }
}

void TalvorHelper::SetDuplicateLoginResolver(Ref<IDuplicateLoginResolver> resolver)
{
    if (!Assertion::Check(bool(resolver), "TalvorHelper.SetDuplicateLoginResolver resolver is null")) return;
    if (!duplicateLoginResolver || resolver->executeOrder() < duplicateLoginResolver->executeOrder()) duplicateLoginResolver = resolver;
}

void TalvorHelper::CheckAccountDeletion()
{
    if (Store::Main().GetInt(SessionStart::AccountDeletedKey) != 0) ClearDevice();
}

void TalvorHelper::ClearDevice()
{
    Vorteq::Alarm::AllUnregister(); // while it is known which the phone has
    Store::Main().DeleteAll();
}

void TalvorHelper::AfterAssembliesLoaded()
{
    OnCompleteInit.Add(SetUserPropertyWhenCompleteInit);
    OnCompleteSocialLogin.Add(SetUserPropertyWhenCompleteInit);
}

void TalvorHelper::SetUserPropertyWhenCompleteInit(LoginResult result, LoginBridge::TYPE type)
{
    if (result != LoginResult::Success && result != LoginResult::SuccessWithResolveDuplicateLogin)
    {
        Q7NLogger::Log("TalvorHelper :: could not set userId to user property. because login result : {} / bridge : {}", NameOf(result),
                       NameOf(type));
        if (!Info()) return;
        Q7NLogger::Log("$TalvorHelper :: but have a UserId");
        Help::SetCustomMetaData(TALVOR_FAIL_USER_ID_KEY, UserId());
    }
    else if (!Info())
    {
        Q7NLogger::Log("TalvorHelper :: could not set userId to user property. because userId is null");
        Q7NLogger::LogError("TalvorHelper : userId is null");
    }
    else
    {
        FirebaseInitializer::SetUserPropertyWithInitSafety(TALVOR_USER_ID_KEY, UserId());
        Help::SetCustomMetaData(TALVOR_USER_ID_KEY, UserId());
    }
}

Task<> TalvorHelper::InitAsync() { return Engine::New<SessionStart>()->Run(); }

Task<> TalvorHelper::ManualInitAsync()
{
    if (currentState == LoginState::Connected || currentState == LoginState::TryConnect)
        co_return Q7NLogger::LogWarning("TalvorHelper :: ManualInitAsync : already {}", NameOf(currentState));
    if (currentState == LoginState::SessionExpired) co_return Q7NLogger::LogWarning("TalvorHelper :: ManualInitAsync : SessionExpired");
    isInitFinished = false;
    currentState = LoginState::TryConnect;
    co_await InitAsync();
}

Task<LoginResult> TalvorHelper::SocialLogin(LoginBridge::TYPE type)
{
    SocialSignIn::Outcome outcome{LoginResult::NotSupportedSocial, "Not Supported Social"};
    if (const Ptr<LoginBridge> bridge = GetLoginBridge(type)) outcome = co_await SocialSignIn::Run(*bridge);
    if (outcome.reason.empty()) SetLoggedInType(type);
    OnCompleteSocialLoginFailReason = outcome.reason;
    OnCompleteSocialLogin(outcome.result, type);
    co_return outcome.result;
}

Task<> TalvorHelper::SocialLogout()
{
    Q7NLogger::Log("TalvorHelper :: SocialLogout");
    const Ptr<LoginBridge> bridge = GetLoginBridge(LoggedInType());
    if (bridge) co_await SocialSignIn::SignOutOf(*bridge);
    SetLoggedInType(LoginBridge::TYPE::NONE);
    if (bridge) Q7NLogger::Log("TalvorHelper :: success SocialLogout .. ?");
    OnCompleteSocialLogout();
}

Task<bool> TalvorHelper::DisconnectSocialLogin()
{
    Q7NLogger::Log("TalvorHelper :: DisconnectSocialLogin");
    if (!IsReady())
    {
        Q7NLogger::Log("TalvorHelper :: fail DisconnectSocialLogin : IsReady is false");
        co_return false;
    }
    const Ptr<LoginBridge> bridge = GetLoginBridge(LoggedInType());
    if (!Assertion::Check(bool(bridge), "TalvorHelper.DisconnectSocialLogin there is no social login")) co_return false;
    const auto unlinked = co_await Backend::UnlinkSocialId(sessionKey, SocialSignIn::IdentityOf(*bridge));
    if (unlinked.HasError())
    {
        Q7NLogger::Log("TalvorHelper::DisconnectSocialLogin fail. reason : {}", unlinked.ToString());
        co_return false;
    }
    Q7NLogger::Log("TalvorHelper::Logout {}", NameOf(LoggedInType()));
    bridge->Logout();
    SetLoggedInType(LoginBridge::TYPE::NONE);
    co_return true;
}

Task<FriendList> TalvorHelper::GetFriends()
{
    const auto delivered = std::make_shared<FriendList>();
    try
    {
        if (IsSocialLoggedIn())
        {
            GetLoginBridge(LoggedInType())->GetFriends([delivered](FriendList friends) { *delivered = std::move(friends); });
            co_await SocialSignIn::WaitForBridge([delivered] { return *delivered != nullptr; }).OrThrow();
        }
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("LoginHelper::{}", failure.what());
    }
    co_return *delivered ? *delivered : std::make_shared<std::vector<std::string>>();
}

/// The failure's own message, and a line for each of those that it combines.
static std::string TextOf(const CombinedFailure& combined)
{
    std::string text = combined.what();
    for (const std::exception_ptr& inner : combined.failures)
    {
        try
        {
            std::rethrow_exception(inner);
        }
        catch (const std::exception& failure)
        {
            text += fmt::format("{}. {}\n", Engine::ShortName(typeid(failure)), failure.what());
            Q7NLogger::LogWarning("TalvorHelper.DeleteUser failed exception {}, {}.", failure.what(), Engine::CallStack(failure));
        }
    }
    Q7NLogger::LogWarning("TalvorHelper.DeleteUser failed exception {}.", text);
    return text;
}

Task<ErrorReason> TalvorHelper::DeleteUser()
{
    Q7NLogger::Log("TalvorHelper.DeleteUser type:{}", NameOf(LoggedInType()));
    ErrorReason error{false, "Not Logined"};
    try
    {
        if (IsReady()) error = co_await DeleteUserInternal(GetLoginBridge(LoggedInType())).OrThrow();
    }
    catch (const CombinedFailure& failure)
    {
        error = {false, TextOf(failure)};
    }
    catch (const std::exception& failure)
    {
        error = {false, failure.what()};
    }
    if (!error.isOk) AnalyticsBase::AnalyticsHelper::LogAccountDeleteFailed(error.reason);
    co_return error;
}

Task<ErrorReason> TalvorHelper::DeleteUserInternal(Ptr<LoginBridge> loginBridge)
{
    Q7NLogger::Log("TalvorHelper.DeleteUserInternal");
    Q7NLogger::Log("TalvorHelper.DeleteUserInternal. Relogin");
    if (loginBridge)
    {
        if (LoggedInType() == LoginBridge::TYPE::APPLE) loginBridge->Reset();
        const Task<bool> signingIn = SocialSignIn::SignInWith(*loginBridge);
        Q7NLogger::Log("TalvorHelper.DeleteUser. Relogin Done");
        if (!co_await signingIn.OrThrow()) co_return ErrorReason{false, "Login Failed"};
    }
    const auto deleted = co_await Backend::DeleteId(sessionKey);
    if (deleted.HasError()) co_return ErrorReason{false, "DeleteId fail. " + deleted.ToString()};
    Q7NLogger::Log("TalvorHelper.DeleteUserAsync. userid: {}", UserId());
    Q7NLogger::Log("TalvorHelper.DeleteUserAsync success. userid: {}", UserId());
    co_return ErrorReason::Ok();
}

}
