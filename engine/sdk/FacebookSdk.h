#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Task.h"
#include "engine/device/Service.h"

#include <string>
#include <vector>

namespace Engine
{

/// Sign-in with a Facebook account. The player does it in another app, so the game is paused meanwhile.
class FacebookSdk
{
public:
    static FacebookSdk& Get() { return Service<FacebookSdk>::Get(); }
    virtual ~FacebookSdk() = default;

    struct AccessToken
    {
        std::string tokenString, userId;
        DateTime expirationTime;
    };
    struct AuthenticationToken
    {
        std::string tokenString, nonce;
    };
    struct LoginResult
    {
        std::optional<AccessToken> accessToken; // of the classic login
        std::optional<AuthenticationToken> authenticationToken; // of the limited one
    };
    struct GraphResult
    {
        std::string error; // empty when it succeeded
        std::string rawResult; // JSON
    };
    struct ProfileResult : GraphResult
    {
        std::string userId, imageUrl;
    };

    virtual bool IsInitialized() = 0;
    virtual Task<> Init() = 0;
    virtual void ActivateApp() = 0; // counts a start of the game
    virtual void SetDataProcessingOptions(const std::vector<std::string>& options, int country, int state) = 0; // it keeps them
    virtual bool IsLoggedIn() = 0;

    // Nothing when the player cancels.
    virtual Task<std::optional<LoginResult>> LogInWithReadPermissions(std::vector<std::string> permissions) = 0;
    virtual Task<std::optional<LoginResult>> LogInWithLimitedTracking(std::vector<std::string> permissions) = 0;
    virtual void LogOut() = 0;

    /// For test drivers: ends the login that is open as if the player with this token had chosen himself. False when none is.
    virtual bool CompleteLogin(const std::string& accessToken) = 0;

    virtual Task<GraphResult> GraphGet(std::string query) = 0;
    virtual Task<ProfileResult> CurrentProfile() = 0;
};

}
