/*
 * Declares the login with a Google account, for which stored info stands for being signed in.
 */
#pragma once

#include "engine/sdk/GoogleSignIn.h"
#include "platform/account/LoginBridge.h"

namespace Q7NPlatform::Talvor
{

class GoogleLoginBridge final : public LoginBridge
{
public:
    TYPE Type() const override { return TYPE::GOOGLE; }
    bool IsReady() const override { return true; }
    bool IsCurrentPlatformSupported() const override { return true; }
    std::optional<std::string> UniqueId() const override;
    void Login(LoginCallback callback) override;
    void Logout() override;
    void Reset() override;

private:
    struct LoginInfo
    {
        /* A sign-in fills email and id and leaves the other three nullopt. */
        std::optional<std::string> email, id, idToken, serverAuthCode, displayName;
        DESCRIBE_RECORD(LoginInfo, email, id, idToken, serverAuthCode, displayName)
    };

    static std::optional<LoginInfo> Info();
    static Engine::Task<bool> SignIn();
    Engine::Task<> SignInAndTell();

    /* Waits here from Login until the sign-in ends or another Login replaces it; a Login answered
       from stored info does not touch it. */
    LoginCallback loginCallback;
};

}
