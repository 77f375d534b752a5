#pragma once

#include "engine/core/Task.h"
#include "engine/device/Service.h"

#include <string>

namespace Engine
{

/// Sign-in with a Google account, by OpenID Connect.
class GoogleSignIn
{
public:
    static GoogleSignIn& Get() { return Service<GoogleSignIn>::Get(); }
    virtual ~GoogleSignIn() = default;

    struct UserInfo
    {
        std::string sub, name, given_name, family_name, picture, email, locale;
        bool email_verified = false;
    };
    struct Answer
    {
        std::optional<UserInfo> user; // nothing when the player cancelled, or it failed
        std::string error;
    };

    /// The player is not asked again while the credentials of the last sign-in are kept.
    virtual Task<Answer> SignIn() = 0;

    /// Revokes them.
    virtual void SignOut() = 0;
};

}
