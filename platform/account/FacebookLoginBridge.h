#pragma once

#include "engine/sdk/FacebookSdk.h"
#include "platform/account/ATTChecker.h"
#include "platform/account/LoginBridge.h"
#include "platform/core/ApplicationEventHelper.h"

namespace Q7NPlatform::Talvor
{

/// Takes the classic login where the player allows tracking, and the limited one elsewhere. A sign-in fails when the SDK has not
/// answered three seconds after the player came back to the game.
class FacebookLoginBridge final : public LoginBridge, public Base::IApplicationEventListener
{
public:
    FacebookLoginBridge();

    TYPE Type() const override { return TYPE::FACEBOOK; }
    bool IsReady() const override { return Engine::FacebookSdk::Get().IsInitialized(); }
    bool IsCurrentPlatformSupported() const override { return true; }
    std::optional<std::string> UniqueId() const override;
    void Login(LoginCallback callback) override;
    void Logout() override;
    void Reset() override;

    /// Calls back at once with a list that fills when the answer comes, and once more with an empty one if the request fails.
    void GetFriends(FriendsCallback callback) override;

    void OnApplicationPause(bool paused) override;

private:
    struct LoginInfo
    {
        std::string token; // sealed in the store
        std::string userId;
        std::optional<std::string> picture;
        DESCRIBE_RECORD(LoginInfo, token, userId, picture)
    };

    static std::optional<LoginInfo> Info();
    static bool StoreLoginInfo(const std::string& tokenString, const std::string& userID, std::optional<std::string> picture);

    Engine::Task<> SignInAndTell();
    Engine::Task<bool> SignIn();
    Engine::Task<bool> FacebookLoginCallbackWithATT(std::optional<Engine::FacebookSdk::LoginResult> result);
    Engine::Task<bool> FacebookLoginCallbackWithoutATT(std::optional<Engine::FacebookSdk::LoginResult> result);
    bool IsLoginResultError(bool hasResult, std::string_view tokenType, std::optional<std::string> details);
    void OnCompleteWithResult(bool result);
    Engine::Task<> WaitAndHandleLoginResult();
    Engine::Task<> FillFriends(FriendList friends, FriendsCallback callback);

    bool isProcessingLogin = false;
    bool isCompleteFacebookLoginCallback = true;
    int attempt = 0; // what is left of an earlier sign-in must not end a later one
    ATTrackingAuthorizationStatus authorizingStatus = ATTrackingAuthorizationStatus::NOT_DETERMINED;
    LoginCallback OnCompleteLogin;
};

}
