/*
 * Describes what the account service is sent and what it answers, and declares the calls for it.
 * CreateId and GetSocialId both answer with a userId and password, the two fields that LoginParam
 * takes; Login then answers with a session.
 */
#pragma once

#include "platform/backend/Q7KXBackend.h"

namespace Q7NPlatform::Talvor
{

using Q7KXCommon::ErrorCode, Q7KXCommon::Q7KXResponse, Q7KXCommon::Result;

inline constexpr Q7KXConfig::ServiceConfig TalvorConfig{Q7KXConfig::ConfigKey::Talvor};

struct LoginParam
{
    std::string userId, password;
    DESCRIBE_RECORD(LoginParam, userId, password)
};

struct GetSocialIdParam
{
    std::string socialType; // "FACEBOOK"
    std::optional<std::string> socialId;
    DESCRIBE_RECORD(GetSocialIdParam, socialType, socialId)
};
using UnlinkSocialIdParam = GetSocialIdParam;

// Has the fields of GetSocialIdParam and previousId besides, since a link can move an identity
// from one account to another.
struct LinkSocialIdParam
{
    std::string socialType;
    std::optional<std::string> socialId;
    std::string previousId; // the account from which the identity is taken; empty for a first link
    DESCRIBE_RECORD(LinkSocialIdParam, socialType, socialId, previousId)
};

struct CreateIdResponse : Q7KXResponse
{
    std::string userId, password, session;
    DESCRIBE(CreateIdResponse, Q7KXResponse, userId, password, session)
};

// Brings the session alone, as the caller has just sent the user id and password himself.
struct LoginResponse : Q7KXResponse
{
    std::string session;
    DESCRIBE(LoginResponse, Q7KXResponse, session)
};

// Carries no session: that has to come from a Login with these two values.
struct GetSocialIdResponse : Q7KXResponse
{
    std::string userId, password;
    DESCRIBE(GetSocialIdResponse, Q7KXResponse, userId, password)
};

using DeleteIdResponse = Q7KXResponse;
using LinkSocialIdResponse = Q7KXResponse;
using UnlinkSocialIdResponse = Q7KXResponse;

/// The account service. Its addresses are read at the first call.
struct Backend
{
    static Engine::Task<Result<CreateIdResponse>> CreateId();
    static Engine::Task<Result<LoginResponse>> Login(const LoginParam& param);
    // This call and the three for social identities need an apiKey that is not empty; otherwise
    // they end with InvalidInput and send nothing.
    static Engine::Task<Result<DeleteIdResponse>> DeleteId(const std::string& apiKey);
    static Engine::Task<Result<GetSocialIdResponse>> GetSocialId(const std::string& apiKey, const GetSocialIdParam& param);
    static Engine::Task<Result<LinkSocialIdResponse>> LinkSocialId(const std::string& apiKey, const LinkSocialIdParam& param);
    static Engine::Task<Result<UnlinkSocialIdResponse>> UnlinkSocialId(const std::string& apiKey, const UnlinkSocialIdParam& param);

    /// That the service cannot be reached is no error, but the data false.
    static Engine::Task<Result<bool>> CheckNetwork();
};

}
