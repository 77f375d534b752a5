#pragma once

#include "engine/core/Cancellation.h"

#include <string>

namespace Q7NPlatform::Talvor::Extern
{

/// For components that move the device between accounts: they look up the account that has an identity, and make it the device's.
/// Every refusal and failure is false or nothing; a token that is cancelled during a call cancels the operation.
struct TalvorBaseExtern
{
    struct LoginInfo
    {
        std::string userId, password, session;
        std::string ToString() const; // without the secrets
    };
    using Token = Engine::Cancellation::Token;

    static Engine::Task<bool> LinkSocialInfoToServerAsync(std::string socialType, std::string socialId, Token token);
    static Engine::Task<std::optional<LoginInfo>> GetLinkedSocialInfoAsync(std::string socialType, std::string socialId, Token token);

    /// Only gets a session for that account; the device's stays as it is.
    static Engine::Task<std::optional<LoginInfo>> LoginWithRequestedInfoAsync(std::string userId, std::string password, Token token);

    /// Announced as a completed social login.
    static bool ReplaceCurrentUserInfoWithRequestedInfo(const LoginInfo& info);

    /// All empty while the device has no account.
    static LoginInfo GetCurrentLoginInfo();
};

}
