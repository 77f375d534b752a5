#pragma once

#include "platform/account/Backend.h"
#include "platform/account/TalvorHelper.h"

namespace Q7NPlatform::Talvor
{

/// One run of the session's start: makes an account or logs in to it, and checks that its social identity is still its own.
/// However it goes, it finishes the session's start; only the news that the account is deleted ends the program instead.
class SessionStart : public Engine::Object
{
public:
    static constexpr std::string_view AccountDeletedKey = "ACCOUNT_DELETED_BY_TALVOR";

    Engine::Task<> Run();

private:
    struct Outcome
    {
        LoginResult result = LoginResult::Q7NLoginFail;
        std::string reason = "InitAsync unexpected failure"; // empty when the session is connected
    };

    Engine::Task<Outcome> Connect();
    Engine::Task<Outcome> CreateAccount();
    Engine::Task<Outcome> LogIn();
    Engine::Task<Outcome> CheckSocialIdentity();
    Engine::Task<Outcome> MeetOtherAccount(LoginBridge& bridge, LoginParam linked);
    Engine::Task<Outcome> FinishInitWithSocialLogout(Engine::Ptr<LoginBridge> bridge);
    template <class T> Outcome DealWithRequestError(std::string_view operation, const Result<T>& result) const;
    static Engine::Task<> ShowAccountDeletedAlert();

    static Outcome Connected(LoginResult result = LoginResult::Success) { return {result, ""}; }

    LoginBridge::TYPE type = LoginBridge::TYPE::NONE; // what the run reports
    bool isAccountDeleted = false;
};

}
