/*
 * Signs the player in with Facebook and keeps the user id, the sealed token and the picture under
 * one key of the stored preferences. Login answers from that info if there is any; otherwise a
 * coroutine takes the classic or the limited flow by the tracking status, and both flows end in
 * StoreLoginInfo. The outcome reaches the caller through OnCompleteWithResult, which takes the
 * callback out before calling it, so that none is called twice. A return to the app during a
 * sign-in starts a watch that fails it when the SDK stays silent.
 */
#include "platform/account/FacebookLoginBridge.h"

#include "engine/core/Clock.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/account/Secrets.h"
#include "platform/core/json/JsonValidator.h"
#include "platform/core/PlayerPrefsUtil.h"

namespace Q7NPlatform::Talvor
{

using Core::PlayerPrefsUtil, Diagnostics::Q7NLogger, Engine::FacebookSdk, Engine::Member, Engine::Store, Engine::Task;

namespace
{

constexpr std::string_view facebookInfoKey = "FB_LB_INFO";
constexpr const char *pictureQuery = "me/picture?type=normal&redirect=false", *friendsQuery = "/me/friends?fields=id,name";
constexpr int secondsForAnswer = 3;

/// What an answer has under "data"; null when it is no JSON.
Engine::Json DataOf(const FacebookSdk::GraphResult& answer)
{
    try
    {
        return Member(Engine::ParseJson(answer.rawResult), "data");
    }
    catch (const Engine::JsonError&)
    {
        return {};
    }
}

// Adds a line for each member of each object in the array: an entry with id "7" and level 3 gives
// "id : 7" and "level : 3". Strings are taken without quotes, other values as JSON. Data that is
// no array adds nothing. The log gets the masked text, the list the full one.
void AddFriendLines(std::vector<std::string>& lines, const Engine::Json& data)
{
    if (!data.is_array()) return;
    for (const Engine::Json& entry : data.get_array())
    {
        if (!entry.is_object()) continue;
        for (const auto& member : entry.get_object())
        {
            const std::string key(member.key());
            const std::string text =
                member.value().is_string() ? std::string(member.value().get_string()) : Engine::WriteJson(member.value());
            Q7NLogger::Log("{} : {}", key, Secrets::Mask(text));
            lines.push_back(key + " : " + text);
        }
        Q7NLogger::Log("---------------------------------------");
    }
}

}

// Without this, OnApplicationPause would not be heard and no sign-in would ever time out.
FacebookLoginBridge::FacebookLoginBridge() { Base::ApplicationEventHelper::AddListener(*this); }

std::optional<FacebookLoginBridge::LoginInfo> FacebookLoginBridge::Info() { return PlayerPrefsUtil::GetObject<LoginInfo>(facebookInfoKey); }

std::optional<std::string> FacebookLoginBridge::UniqueId() const
{
    if (const auto info = Info()) return info->userId;
    Q7NLogger::Log("TalvorFacebook :: FacebookLoginBridge's Info is null !!");
    return std::nullopt;
}

void FacebookLoginBridge::Login(LoginCallback callback)
{
    // Fails the sign-in that is still running, so that its caller gets an answer. It has to come
    // before the new callback is stored, or that one would get the false.
    if (isProcessingLogin) OnCompleteWithResult(false);
    ++attempt;
    OnCompleteLogin = std::move(callback);
    isProcessingLogin = true;
    // The callback runs inside Login here, before it returns to the caller.
    if (Info()) OnCompleteWithResult(true);
    else SignInAndTell().Start();
}

Task<> FacebookLoginBridge::SignInAndTell()
{
    // Taken before the wait, because another Login raises the member meanwhile. When the numbers
    // differ, the callback now stored belongs to that later sign-in.
    const int mine = attempt;
    const bool success = co_await SignIn();
    if (attempt == mine) OnCompleteWithResult(success);
}

Task<bool> FacebookLoginBridge::SignIn()
{
    // Cleared before the SDK is asked, so that the watch finds the question open;
    // IsLoginResultError sets it again.
    isCompleteFacebookLoginCallback = false;
    // Kept in a member because FillFriends chooses its request by it later.
    authorizingStatus = ATTChecker::GetAuthorizationStatus();
    // Every other status, NOT_DETERMINED among them, leads to the limited login.
    const bool mayTrack = authorizingStatus == ATTrackingAuthorizationStatus::AUTHORIZED;
    const std::vector<std::string> permissions{"public_profile", "email"};
    const auto login =
        mayTrack ? FacebookSdk::Get().LogInWithReadPermissions(permissions) : FacebookSdk::Get().LogInWithLimitedTracking(permissions);
    Q7NLogger::Log("TalvorFacebook :: Users AdvertisingID :: {}", Secrets::Mask(ATTChecker::GetIdentifierForAdvertising().value_or("")));

    const std::optional<FacebookSdk::LoginResult> result = co_await login;
    // Goes by the same mayTrack as the login above, not by a new status: the classic login is
    // judged by its access token, the limited one by its authentication token.
    const Task<bool> finishing = mayTrack ? FacebookLoginCallbackWithATT(result) : FacebookLoginCallbackWithoutATT(result);
    co_return co_await finishing;
}

Task<bool> FacebookLoginBridge::FacebookLoginCallbackWithATT(std::optional<FacebookSdk::LoginResult> result)
{
    Q7NLogger::Log("TalvorFacebook :: call FacebookLoginCallbackWithATT !!");
    const auto token = result ? result->accessToken : std::nullopt;
    // The expiry time is there exactly when the token is, so a missing token counts as an error
    // here and the code below may dereference it.
    if (IsLoginResultError(bool(result), "AccessToken", token ? std::optional(token->expirationTime.ToString()) : std::nullopt))
        co_return false;

    const FacebookSdk::GraphResult answer = co_await FacebookSdk::Get().GraphGet(pictureQuery).OrThrow();
    if (!answer.error.empty())
    {
        Q7NLogger::LogWarning("TalvorFacebook :: FB.API :: {} error : {}", pictureQuery, answer.error);
        co_return false;
    }
    const Engine::Json url = Member(DataOf(answer), "url");
    // A url that is no string does not fail the sign-in; the info is then stored without a
    // picture.
    co_return StoreLoginInfo(token->tokenString, token->userId,
                             url.is_string() ? std::optional(std::string(url.get_string())) : std::nullopt);
}

Task<bool> FacebookLoginBridge::FacebookLoginCallbackWithoutATT(std::optional<FacebookSdk::LoginResult> result)
{
    Q7NLogger::Log("TalvorFacebook :: call FacebookLoginCallbackWithoutATT !!");
    const auto token = result ? result->authenticationToken : std::nullopt;
    if (IsLoginResultError(bool(result), "AuthenticationToken", token ? std::optional(token->nonce) : std::nullopt)) co_return false;

    const FacebookSdk::ProfileResult profile = co_await FacebookSdk::Get().CurrentProfile().OrThrow();
    if (!profile.error.empty())
    {
        Q7NLogger::LogWarning("TalvorFacebook :: CurrentProfile error : {}", profile.error);
        co_return false;
    }
    // The token comes from the login, but the user id and picture come from the profile.
    co_return StoreLoginInfo(token->tokenString, profile.userId, profile.imageUrl);
}

/// There are details when there is a token.
bool FacebookLoginBridge::IsLoginResultError(bool hasResult, std::string_view tokenType, std::optional<std::string> details)
{
    // Logs the reason and gives true, so that a check can log and return in one statement.
    const auto error = [](std::string_view why)
    {
        Q7NLogger::Log("TalvorFacebook :: {}", why);
        return true;
    };
    // Set ahead of the checks: a cancelled login is an answer too, and has to end the wait in
    // WaitAndHandleLoginResult.
    isCompleteFacebookLoginCallback = true;
    // The timeout has cleared the flag and told the caller false. An answer that comes after it
    // must not be stored as a success.
    if (!isProcessingLogin) return error("FacebookLoginCallback :: has already failed by timeout");
    if (!hasResult) return error("User cancelled login");
    if (!details) return error(fmt::format("result.{} is NULL", tokenType));
    Q7NLogger::Log("TalvorFacebook :: {}: *** :: {}", tokenType, *details);
    // No error, thus false, only if the SDK itself counts the player as logged in.
    return !FacebookSdk::Get().IsLoggedIn() && error("User cancelled login");
}

bool FacebookLoginBridge::StoreLoginInfo(const std::string& tokenString, const std::string& userID, std::optional<std::string> picture)
{
    Q7NLogger::Log("TalvorFacebook :: FacebookLoginBridge _ TokenString : {}", Secrets::Mask(tokenString));
    Q7NLogger::Log("TalvorFacebook :: FacebookLoginBridge _ UserId : {}", Secrets::Mask(userID));
    // Stored info counts as signed in for Login, so none may be written without a user id.
    if (userID.empty()) return false;
    PlayerPrefsUtil::SetObject(facebookInfoKey, LoginInfo{Secrets::Seal(tokenString), userID, std::move(picture)});
    return true;
}

void FacebookLoginBridge::OnCompleteWithResult(bool result)
{
    Q7NLogger::Log("TalvorFacebook :: OnCompleteWithResult !! : {}", result ? "True" : "False");
    // The flag is cleared and the callback taken out before the call. The callback may thus start
    // a new Login, which is neither failed as a second one nor loses its own callback.
    isProcessingLogin = false;
    if (const LoginCallback callback = std::exchange(OnCompleteLogin, {})) Engine::Guard([&] { callback(result); });
}

void FacebookLoginBridge::OnApplicationPause(bool paused)
{
    // Going to the background is passed over. Each return during a sign-in starts a watch of its
    // own.
    if (isProcessingLogin && !paused) WaitAndHandleLoginResult().Start();
}

Task<> FacebookLoginBridge::WaitAndHandleLoginResult()
{
    Q7NLogger::Log("TalvorFacebook :: WaitAndHandleLoginResult");
    const int mine = attempt;
    int count = 0;
    // With no answer, count runs from 0 to 3 and the sign-in is failed below. An answer during the
    // second wait ends the loop with count at 2, which is no timeout.
    for (; count < secondsForAnswer && !isCompleteFacebookLoginCallback; ++count)
    {
        Q7NLogger::Log("Talvor :: WaitUntilReadyToResolveDuplicateLogin : wait ..");
        co_await Engine::Frame.Delay(1);
    }
    if (count == secondsForAnswer && attempt == mine)
    {
        Q7NLogger::Log("--------------------- TalvorFacebook :: WaitAndHandleLoginResult : timeout !! call fail callback");
        OnCompleteWithResult(false);
    }
    Q7NLogger::Log("TalvorFacebook :: WaitAndHandleLoginResult :: wait complete");
}

void FacebookLoginBridge::Logout()
{
    Q7NLogger::Log("FacebookLoginBridge :: Logout !!");
    // The info goes first, so that the next Login asks the SDK again whatever becomes of the
    // logout below.
    Reset();
    Engine::Guard([] { FacebookSdk::Get().LogOut(); });
}

// Forgets only the stored info; the SDK's own login is left as it is.
void FacebookLoginBridge::Reset()
{
    Q7NLogger::Log("FacebookLoginBridge :: Reset");
    if (!Store::Main().HasKey(facebookInfoKey)) return;
    Q7NLogger::Log("Remove FacebookLoginBridge Info");
    Store::Main().DeleteKey(facebookInfoKey);
}

void FacebookLoginBridge::GetFriends(FriendsCallback callback)
{
    // Shared between the caller and the coroutine, which adds its lines to this same vector after
    // the callback has had it. When nobody is logged in it stays empty.
    const auto friends = std::make_shared<std::vector<std::string>>();
    if (FacebookSdk::Get().IsLoggedIn()) FillFriends(friends, callback).Start();
    if (callback) callback(friends);
}

Task<> FacebookLoginBridge::FillFriends(FriendList friends, FriendsCallback callback)
{
    const bool asksGraph = authorizingStatus == ATTrackingAuthorizationStatus::AUTHORIZED;
    // Either answer ends up in this one variable, so that the error check and the reading below
    // serve both.
    FacebookSdk::GraphResult answer;
    if (asksGraph) answer = co_await FacebookSdk::Get().GraphGet(friendsQuery).OrThrow();
    else answer = co_await FacebookSdk::Get().CurrentProfile().OrThrow();

    // Only the graph's answer must be valid JSON. A profile text that is none makes DataOf give
    // null, and no line is added.
    if (!answer.error.empty() || (asksGraph && !Json::JsonValidator::Validate(answer.rawResult)))
    {
        if (asksGraph) Q7NLogger::LogWarning("TalvorFacebook :: FB.API :: {} error : {}", friendsQuery, answer.error);
        else Q7NLogger::LogWarning("TalvorFacebook :: FB.CurrentProfile error : {}", answer.error);
        // Named with its class, since a plain GetFriends would call the override here and send the
        // request again.
        co_return LoginBridge::GetFriends(callback);
    }
    Q7NLogger::Log("TalvorFacebook :: raw result : {}", Secrets::Mask(answer.rawResult));
    AddFriendLines(*friends, DataOf(answer));
}

}
