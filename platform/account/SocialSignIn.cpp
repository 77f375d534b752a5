#include "platform/account/SocialSignIn.h"

#include "engine/core/Patience.h"
#include "platform/account/Secrets.h"
#include "platform/consent/ConsentModule.h"
#include "platform/core/tasks/ReadinessWait.h"

namespace Q7NPlatform::Talvor
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger, Engine::NameOf, Engine::Task;

namespace
{

using Choice = ResolveDuplicateLoginResult;

constexpr int secondsForBridge = 15;

SocialSignIn::Outcome SignInFailure(std::string reason) { return {LoginResult::Q7NLoginFail, std::move(reason)}; }

SocialSignIn::Resolution Conclude(bool isResolved, Choice choice, std::string reason = "")
{
    TalvorHelper::OnCompleteResolveDuplicateLoginFailReason = std::move(reason);
    TalvorHelper::OnCompleteResolveDuplicateLogin(isResolved, choice);
    return isResolved ? SocialSignIn::Resolution::Resolved : SocialSignIn::Resolution::Failed;
}

std::string_view MaskedId(const GetSocialIdParam& identity) { return Secrets::Mask(identity.socialId.value_or("")); }

}

Task<SocialSignIn::Outcome> SocialSignIn::Run(LoginBridge& bridge)
{
    if (!TalvorHelper::IsSocialLoggedIn()) bridge.Logout(); // who has tried before him, and failed, may have been somebody else
    if (TalvorHelper::SessionKey().empty())
    {
        Q7NLogger::Log("TalvorHelper :: SocialLogin : SessionKey is null");
        co_return SignInFailure("SessionKey is null");
    }
    if (!co_await SignInWith(bridge))
    {
        Q7NLogger::Log("TalvorHelper :: SocialLogin : fail bridge login");
        co_return Outcome{LoginResult::NativeLoginFail, "SocialLogin fail bridge login"};
    }

    const GetSocialIdParam identity = IdentityOf(bridge);
    Q7NLogger::Log("TalvorBase :: SocialLogin :: getSocialParam : {} / {}", identity.socialType, MaskedId(identity));
    const auto found = co_await Backend::GetSocialId(TalvorHelper::SessionKey(), identity);
    Q7NLogger::Log("TalvorBase :: SocialLogin :: socialId : {}", MaskedId(identity));
    if (!found.data) co_return SignInFailure("SocialLogin GetSocialId response is null");
    const GetSocialIdResponse& linked = *found.data;
    Q7NLogger::Log("TalvorBase :: SocialLogin :: getSocialIdResponse result : {} / reason : {}", linked.result, linked.reason);
    Q7NLogger::Log("TalvorBase :: SocialLogin :: getSocialIdResponse userId : {}", linked.userId);

    if (linked.result == "not found") co_return co_await LinkNewIdentity(identity);
    if (linked.userId.empty() || linked.password.empty())
    {
        const std::string reason = linked.userId.empty() ? "linkedUserId is null" : "linkedPassword is null";
        Q7NLogger::Log(reason);
        co_return SignInFailure(reason);
    }
    if (linked.userId == TalvorHelper::UserId()) co_return Outcome{LoginResult::Success, ""};
    co_return co_await MeetOtherAccount(bridge, {linked.userId, linked.password});
}

Task<SocialSignIn::Outcome> SocialSignIn::LinkNewIdentity(GetSocialIdParam identity)
{
    Q7NLogger::Log("TalvorHelper :: SocialLogin : result is not found");
    Q7NLogger::Log("TalvorHelper :: SocialLogin : LinkSocialId param : socialType : {} / socialId : {} / previousId : ",
                   identity.socialType, MaskedId(identity));
    const auto link = co_await Backend::LinkSocialId(TalvorHelper::SessionKey(), {identity.socialType, identity.socialId, ""});
    if (link.data) Q7NLogger::Log("TalvorHelper :: SocialLogin : LinkSocialId Response : {} / {}", link.data->result, link.data->reason);
    if (!link.HasError()) co_return Outcome{LoginResult::Success, ""};
    Q7NLogger::Log("TalvorHelper :: SocialLogin : LinkSocialId fail. {}", link.ToString());
    co_return SignInFailure("SocialLogin LinkSocialId fail. " + link.ToString());
}

Task<SocialSignIn::Outcome> SocialSignIn::MeetOtherAccount(LoginBridge& bridge, LoginParam linked)
{
    Q7NLogger::Log("TalvorHelper :: social linked userId : {} / local saved userId : {}", linked.userId, TalvorHelper::UserId());
    Q7NLogger::Log("TalvorHelper :: login with social linked id and pw. id : {}", linked.userId);
    const auto login = co_await LogInToOther(linked);
    if (login.data) Q7NLogger::Log("TalvorHelper :: SocialLogin : Login Response : {} / {}", login.data->result, login.data->reason);
    if (login.HasError()) co_return SignInFailure("SocialLogin Login fail. " + login.ToString());

    const Resolution resolution = co_await ResolveDuplicateLogin(bridge, linked, login.data->session);
    TalvorHelper::currentState = LoginState::Connected;
    if (resolution == Resolution::Postponed) co_return Outcome{LoginResult::Success, ""};
    if (resolution != Resolution::Resolved) co_return SignInFailure("ResolveDuplicateLogin fail");
    co_return Outcome{LoginResult::SuccessWithResolveDuplicateLogin, ""};
}

Task<Result<LoginResponse>> SocialSignIn::LogInToOther(LoginParam account)
{
    const Result<LoginResponse> login = co_await Backend::Login(account);
    if (!login.HasError() && login.data->session.empty()) co_return Result<LoginResponse>(ErrorCode::DeserializeFailed, "session is empty");
    co_return login;
}

Task<SocialSignIn::Resolution> SocialSignIn::ResolveDuplicateLogin(LoginBridge& bridge, LoginParam serverInfo, std::string serverSessionKey)
{
    const Resolution resolution = co_await Resolve(bridge, std::move(serverInfo), std::move(serverSessionKey));
    IsUnanswered = resolution == Resolution::Unanswered;
    co_return resolution;
}

Task<SocialSignIn::Resolution> SocialSignIn::Resolve(LoginBridge& bridge, LoginParam serverInfo, std::string serverSessionKey)
{
    TalvorHelper::serverSessionKey = serverSessionKey;
    TalvorHelper::currentState = LoginState::DuplicateLogin;
    const auto& resolver = TalvorHelper::duplicateLoginResolver;
    if (!Assertion::Check(bool(resolver), "TalvorHelper :: ResolveDuplicateLogin : duplicateLoginResolver is null"))
        co_return Conclude(false, Choice::Error, "ResolveDuplicateLogin duplicateLoginResolver is null");
    Choice choice = Choice::NotAsked;
    if (co_await WaitUntilReadyToResolveDuplicateLogin())
        choice =
            co_await resolver->Execute(TalvorHelper::UserId(), TalvorHelper::SessionKey(), serverInfo.userId, serverSessionKey).OrThrow();
    if (choice == Choice::NotAsked)
    {
        Conclude(false, Choice::Error, "ResolveDuplicateLogin is not ready");
        co_return Resolution::Unanswered;
    }
    if (choice == Choice::Later)
    {
        Conclude(false, choice, "ResolveDuplicateLogin is postponed");
        co_return Resolution::Postponed;
    }
    if (choice == Choice::SelectClient) co_return co_await MoveIdentityHere(bridge, serverInfo.userId);
    if (choice == Choice::SelectServer)
    {
        Q7NLogger::Log("TalvorHelper :: ResolveDuplicateLogin : select server");
        TalvorHelper::SetInfo({serverInfo.userId, serverInfo.password});
        TalvorHelper::sessionKey = serverSessionKey;
        co_return Conclude(co_await resolver->ProcessAfterResolve(choice), choice);
    }
    Q7NLogger::Log("TalvorHelper :: ResolveDuplicateLogin : fail resolve (select) : {}", NameOf(choice));
    const bool isResolved = co_await resolver->ProcessAfterResolve(choice);
    co_return Conclude(isResolved, Choice::Error, "ResolveDuplicateLogin fail resolve (select) : " + NameOf(choice));
}

Task<SocialSignIn::Resolution> SocialSignIn::MoveIdentityHere(LoginBridge& bridge, std::string previousId)
{
    Q7NLogger::Log("TalvorHelper :: ResolveDuplicateLogin : select client");
    const GetSocialIdParam identity = IdentityOf(bridge);
    Q7NLogger::Log("TalvorHelper :: ResolveDuplicateLogin : linkSocialParam : {} / {} / {}", identity.socialType, MaskedId(identity),
                   previousId);
    const auto link = co_await Backend::LinkSocialId(TalvorHelper::SessionKey(), {identity.socialType, identity.socialId, previousId});
    if (link.data)
        Q7NLogger::Log("TalvorHelper :: ResolveDuplicateLogin : linkSocialResponse : {} / {}", link.data->result, link.data->reason);
    if (link.HasError())
    {
        Conclude(false, Choice::Error, "ResolveDuplicateLogin LinkSocialId fail. " + link.ToString());
        co_return IsRefusal(link) ? Resolution::Failed : Resolution::Unanswered;
    }
    co_return Conclude(co_await TalvorHelper::duplicateLoginResolver->ProcessAfterResolve(Choice::SelectClient), Choice::SelectClient);
}

Task<bool> SocialSignIn::WaitUntilReadyToResolveDuplicateLogin()
{
    return Core::WaitForReadiness("Talvor :: WaitUntilReadyToResolveDuplicateLogin", "Talvor :: WaitUnitlReadyToResolve",
                                  [] { return TalvorHelper::duplicateLoginResolver->IsReadyToResolve(); });
}

Task<bool> SocialSignIn::SignInWith(LoginBridge& bridge)
{
    const auto answer = std::make_shared<std::optional<bool>>();
    bridge.Login([answer](bool success) { *answer = success; });
    co_await Q7NModule::VQConsent::WaitForThePlayer([answer] { return answer->has_value(); });
    co_return answer->value_or(false);
}

Task<> SocialSignIn::SignOutOf(LoginBridge& bridge)
{
    co_await WaitForBridge([&bridge] { return bridge.IsReady(); });
    bridge.Logout();
}

Task<> SocialSignIn::WaitForBridge(std::function<bool()> condition)
{
    if (!condition()) co_await Engine::AtMostRealTime(secondsForBridge, condition);
}

}
