/*
 * Signs the player in with Google and keeps his email and id under one key of the stored
 * preferences. Login answers from that info if it is there; otherwise it holds the callback and
 * starts SignInAndTell, which passes on what SignIn gives. Reset forgets the info, and Logout
 * signs out of Google as well.
 */
#include "platform/account/GoogleLoginBridge.h"

#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/account/Secrets.h"
#include "platform/core/PlayerPrefsUtil.h"

namespace Q7NPlatform::Talvor
{

using Core::PlayerPrefsUtil, Diagnostics::Assertion, Diagnostics::Q7NLogger, Engine::GoogleSignIn, Engine::Store, Engine::Task;

static constexpr std::string_view googleInfoKey = "GO_LB_INFO";

std::optional<GoogleLoginBridge::LoginInfo> GoogleLoginBridge::Info() { return PlayerPrefsUtil::GetObject<LoginInfo>(googleInfoKey); }

std::optional<std::string> GoogleLoginBridge::UniqueId() const
{
    if (const auto info = Info()) return info->id;
    Q7NLogger::Log("GoogleLoginBridge's Info is null !!");
    return std::nullopt;
}

void GoogleLoginBridge::Login(LoginCallback callback)
{
    Assertion::Check(bool(callback), "callback is null");
    if (Info()) return callback ? callback(true) : void();
    // Only one callback is held. The new one is in place before the earlier is told false, so a
    // Login made from within that call finds a consistent state.
    if (const LoginCallback earlier = std::exchange(loginCallback, std::move(callback))) earlier(false);
    SignInAndTell().Start();
}

Task<> GoogleLoginBridge::SignInAndTell()
{
    const bool success = co_await SignIn();
    // Emptied before the call, so that the callback may start another Login without its new
    // callback being lost.
    if (const LoginCallback callback = std::exchange(loginCallback, {})) callback(success);
}

Task<bool> GoogleLoginBridge::SignIn()
{
    const auto [user, error] = co_await GoogleSignIn::Get().SignIn();
    // The sub becomes the stored id, which UniqueId gives out, so a user without one counts as a
    // failed sign-in.
    if (!user || user->sub.empty()) co_return false;
    Q7NLogger::Log("GoogleSignIn::UserInfo::sub {}", Secrets::Mask(user->sub));
    Q7NLogger::Log("GoogleSignIn::UserInfo::email {}", Secrets::Mask(user->email));
    Q7NLogger::Log("GoogleSignIn::UserInfo::picture {}", Secrets::Mask(user->picture));
    Q7NLogger::Log("GoogleSignIn::UserInfo::name {}", Secrets::Mask(user->name));
    Q7NLogger::Log("GoogleSignIn::UserInfo::email_verified {}", user->email_verified ? "True" : "False");
    Q7NLogger::Log("GoogleSignIn::UserInfo::locale {}", user->locale);
    PlayerPrefsUtil::SetObject(googleInfoKey, LoginInfo{.email = user->email, .id = user->sub});
    co_return true;
}

void GoogleLoginBridge::Logout()
{
    Q7NLogger::Log("GoogleLoginBridge :: Logout !!");
    // Comes before the sign-out, so that the info is gone even if that fails.
    Reset();
    Engine::Guard([] { GoogleSignIn::Get().SignOut(); });
}

void GoogleLoginBridge::Reset()
{
    Q7NLogger::Log("GoogleLoginBridge :: Reset");
    if (!Store::Main().HasKey(googleInfoKey)) return;
    Q7NLogger::Log("Remove GoogleLoginBridge Info");
    Store::Main().DeleteKey(googleInfoKey);
}

}
