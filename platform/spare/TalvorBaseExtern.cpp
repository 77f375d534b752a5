/*
 * Links a social identity to an account, finds the account behind an identity and moves the device
 * to it. GetLinkedSocialInfoAsync looks up the user id and password and passes them to
 * LoginWithRequestedInfoAsync, which adds a session. The caller then hands the resulting LoginInfo
 * to ReplaceCurrentUserInfoWithRequestedInfo, the one step here that changes the device's account
 * in TalvorHelper.
 */
#include "platform/spare/TalvorBaseExtern.h"

#include "platform/account/Secrets.h"
#include "platform/account/SocialSignIn.h"

namespace Q7NPlatform::Talvor::Extern
{

using Engine::OrCancelled, Engine::Task;

// Asked before each request to the server. A token that is cancelled by then gives a plain
// refusal; a later cancellation is left to OrCancelled.
static bool MayAsk(const TalvorBaseExtern::Token& token) { return !token.IsCancelled() && TalvorHelper::IsReady(); }

std::string TalvorBaseExtern::LoginInfo::ToString() const
{
    // The password and the session are masked, so use this text for logs and not the fields
    // themselves.
    return fmt::format("userId:{}|password:{}|session:{}", userId, Secrets::Mask(password), Secrets::Mask(session));
}

Task<bool> TalvorBaseExtern::LinkSocialInfoToServerAsync(std::string socialType, std::string socialId, Token token)
{
    if (socialId.empty() || !MayAsk(token)) co_return false;
    const auto link = co_await OrCancelled(Backend::LinkSocialId(TalvorHelper::SessionKey(), {socialType, socialId, ""}), token).OrThrow();
    co_return !link.HasError();
}

Task<std::optional<TalvorBaseExtern::LoginInfo>> TalvorBaseExtern::GetLinkedSocialInfoAsync(std::string socialType, std::string socialId,
                                                                                            Token token)
{
    if (socialId.empty() || !MayAsk(token)) co_return std::nullopt;
    const auto found = co_await OrCancelled(Backend::GetSocialId(TalvorHelper::SessionKey(), {socialType, socialId}), token).OrThrow();
    if (found.HasError()) co_return std::nullopt;
    // The login asks MayAsk again, so a token cancelled between the two requests ends in nothing.
    co_return co_await LoginWithRequestedInfoAsync(found.data->userId, found.data->password, token).OrThrow();
}

Task<std::optional<TalvorBaseExtern::LoginInfo>> TalvorBaseExtern::LoginWithRequestedInfoAsync(std::string userId, std::string password,
                                                                                               Token token)
{
    if (userId.empty() || password.empty() || !MayAsk(token)) co_return std::nullopt;
    const auto login = co_await OrCancelled(SocialSignIn::LogInToOther({userId, password}), token).OrThrow();
    if (login.HasError()) co_return std::nullopt;
    // The session comes from the answer; the id and password are those the caller gave.
    co_return LoginInfo{userId, password, login.data->session};
}

bool TalvorBaseExtern::ReplaceCurrentUserInfoWithRequestedInfo(const LoginInfo& info)
{
    // All three parts are needed. The empty LoginInfo of a device without an account is refused
    // before anything is changed.
    if (info.userId.empty() || info.password.empty() || info.session.empty()) return false;
    TalvorHelper::SetInfo({info.userId, info.password});
    TalvorHelper::sessionKey = info.session;
    // Announced last, so that listeners find the new account and its session in place.
    TalvorHelper::OnCompleteSocialLogin(LoginResult::Success, TalvorHelper::LoggedInType());
    return true;
}

TalvorBaseExtern::LoginInfo TalvorBaseExtern::GetCurrentLoginInfo()
{
    const auto& info = TalvorHelper::Info();
    return info ? LoginInfo{info->userId, info->password, TalvorHelper::SessionKey()} : LoginInfo();
}

}
