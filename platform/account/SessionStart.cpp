#include "platform/account/SessionStart.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Window.h"
#include "engine/store/Store.h"
#include "platform/account/Secrets.h"
#include "platform/account/SocialSignIn.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Platform.h"
#include "platform/network/CheckRoutine.h"

namespace Q7NPlatform::Talvor
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger, Engine::NameOf, Engine::Ptr, Engine::Task;

Task<> SessionStart::Run()
{
    TalvorHelper::OnBeforeInit();
    type = TalvorHelper::LoggedInType();
    TalvorHelper::currentState = LoginState::TryConnect;

    const Outcome outcome = co_await Connect();
    if (isAccountDeleted)
    {
        Engine::Store::Main().SetInt(AccountDeletedKey, 1);
        co_await ShowAccountDeletedAlert();
        co_return Engine::Window::AskToClose(); // a maker may have unsaved work
    }
    TalvorHelper::currentState = outcome.reason.empty() ? LoginState::Connected : LoginState::Disconnected;
    TalvorHelper::OnCompleteInitFailReason = outcome.reason;
    TalvorHelper::isInitFinished = true;
    TalvorHelper::OnCompleteInit(outcome.result, type);
}

Task<SessionStart::Outcome> SessionStart::Connect()
{
    const bool hasNetwork = Q7NModule::Network::HasNetwork();
    const bool hasService = (co_await Backend::CheckNetwork()).data.value_or(false);
    Q7NLogger::Log(Engine::Format("engineNetworkConnected : {0} / serverNetworkConnected : {1}", hasNetwork, hasService));
    if (!hasNetwork || !hasService)
    {
        Q7NLogger::Log("TalvorHelper :: InitAsync :: Network is not connected");
        co_return Outcome{LoginResult::NetworkError, "Network is not connected"};
    }
    if (TalvorHelper::Info()) co_return co_await LogIn();
    co_return co_await CreateAccount();
}

template <class T> SessionStart::Outcome SessionStart::DealWithRequestError(std::string_view operation, const Result<T>& result) const
{
    const std::string reason = fmt::format("{0} fail. Backend.{0} error:{1} message:{2}", operation, NameOf(result.error), result.message);
    Q7NLogger::Log("Talvor Init Fail. type : {} / reason : {}", NameOf(type), reason);
    return {LoginResult::Q7NLoginFail, reason};
}

Task<SessionStart::Outcome> SessionStart::CreateAccount()
{
    Q7NLogger::Log("First Login. try CreateId");
    const auto created = co_await Backend::CreateId();
    if (created.HasError())
    {
        AnalyticsBase::AnalyticsHelper::LogEvent("TalvorCreateIdFail", {NameOf(created.error), created.message, NameOf(type)});
        co_return DealWithRequestError("CreateId", created);
    }
    const CreateIdResponse& account = *created.data;
    if (!Assertion::Check(!account.userId.empty(), "TalvorHelper.InitAsync :: CreateId success but userId is null or empty") ||
        account.password.empty())
        co_return DealWithRequestError("CreateId", Result<>{ErrorCode::DeserializeFailed, "credentials are empty"});

    TalvorHelper::SetInfo({account.userId, account.password});
    TalvorHelper::sessionKey = account.session;
    Q7NLogger::Log("Success CreateId : {}", account.userId);
    if (type != LoginBridge::TYPE::NONE)
    {
        Q7NLogger::Log("you are old login-base user. will logout");
        co_await TalvorHelper::SocialLogout();
    }
    co_return Connected();
}

Task<SessionStart::Outcome> SessionStart::LogIn()
{
    Q7NLogger::Log("try Login by local userId : {}", TalvorHelper::UserId());
    AnalyticsBase::AnalyticsHelper::SetUserProperty("TalvorId", TalvorHelper::UserId());
    const auto login = co_await Backend::Login({TalvorHelper::UserId(), TalvorHelper::Info()->password});
    isAccountDeleted = login.error == ErrorCode::ServerError && login.data->result == "deleted";
    if (isAccountDeleted) co_return Outcome();
    if (login.HasError()) co_return DealWithRequestError("Login", login);

    TalvorHelper::sessionKey = login.data->session;
    if (login.data->session.empty())
    {
        Q7NLogger::LogWarning("Login fail. empty SessionKey");
        co_return Outcome{LoginResult::Q7NLoginFail, "Login fail. empty SessionKey"};
    }
    if (type != LoginBridge::TYPE::NONE) co_return co_await CheckSocialIdentity();
    Q7NLogger::Log("Login Success !!");
    co_return Connected();
}

/// Only a refusal signs the player out, for his cloud save ends with it. What the service leaves unanswered is asked again at the next
/// start.
Task<SessionStart::Outcome> SessionStart::CheckSocialIdentity()
{
    Q7NLogger::Log("already social login ({}). but need check conflict. try GetSocialId", NameOf(type));
    const Ptr<LoginBridge> bridge = TalvorHelper::GetLoginBridge(type);
    if (!bridge)
    {
        Q7NLogger::Log("TalvorHelper :: InitAsync :: not supported social type : {}", NameOf(type));
        co_return co_await FinishInitWithSocialLogout(nullptr);
    }

    const GetSocialIdParam identity = SocialSignIn::IdentityOf(*bridge);
    Q7NLogger::Log("------------ Talvor :: type : {} / social id : {}", identity.socialType, Secrets::Mask(identity.socialId.value_or("")));
    const auto found = co_await Backend::GetSocialId(TalvorHelper::SessionKey(), identity);
    if (SocialSignIn::IsRefusal(found)) co_return co_await FinishInitWithSocialLogout(bridge);
    if (found.HasError()) co_return Connected();

    const GetSocialIdResponse& linked = *found.data;
    Q7NLogger::Log("------------ Talvor :: result : {} / reason {}", linked.result, linked.reason);
    if (linked.userId == TalvorHelper::UserId() || linked.userId.empty() || linked.password.empty()) co_return Connected();
    co_return co_await MeetOtherAccount(*bridge, {linked.userId, linked.password});
}

Task<SessionStart::Outcome> SessionStart::MeetOtherAccount(LoginBridge& bridge, LoginParam linked)
{
    Q7NLogger::Log("Conflict !! (Duplicate Login)");
    Q7NLogger::Log("local userId : {}", TalvorHelper::UserId());
    Q7NLogger::Log("server userId : {}", linked.userId);
    Q7NLogger::Log("try Login by server userId");
    Q7NLogger::Log("TalvorHelper :: InitAsync :: try login by social linked info : {}", linked.userId);
    const auto login = co_await SocialSignIn::LogInToOther(linked);
    if (login.data) Q7NLogger::Log("TalvorHelper :: InitAsync :: login response : {} / {}", login.data->result, login.data->reason);
    if (SocialSignIn::IsRefusal(login)) co_return co_await FinishInitWithSocialLogout(&bridge);
    if (login.HasError()) co_return Connected();

    Q7NLogger::Log("get server userId's info. try resolve conflict");
    const auto resolution = co_await SocialSignIn::ResolveDuplicateLogin(bridge, linked, login.data->session);
    if (resolution == SocialSignIn::Resolution::Failed) co_return co_await FinishInitWithSocialLogout(&bridge);
    co_return Connected(resolution == SocialSignIn::Resolution::Resolved ? LoginResult::SuccessWithResolveDuplicateLogin
                                                                         : LoginResult::Success);
}

Task<SessionStart::Outcome> SessionStart::FinishInitWithSocialLogout(Ptr<LoginBridge> bridge)
{
    Q7NLogger::Log("TalvorHelper :: InitAsync :: FinishInitWithSocialLogout");
    if (Assertion::Check(bool(bridge), "TalvorHelper.FinishInitWithSocialLogout bridge instance is null"))
        co_await SocialSignIn::SignOutOf(*bridge);
    type = LoginBridge::TYPE::NONE;
    TalvorHelper::SetLoggedInType(type);
    co_return Connected();
}

Task<> SessionStart::ShowAccountDeletedAlert()
{
    const auto isAnswered = std::make_shared<bool>(false);
    Vorteq::Platform::SystemAlert(
        "Account Deleted",
        "Your account has been deleted.\nThis game will be automatically closed after tapping the 'Quit Game' button.\n\n"
        "When you open the app again, it will be started from the tutorial.",
        "Quit Game", "", [isAnswered](bool) { *isAnswered = true; });
    co_await Engine::Frame.Until([isAnswered] { return *isAnswered; });
}

}
