/*
 * Sends the account service's requests through one shared client, which takes its addresses and
 * timeout from TalvorConfig. CreateId and Login go out without a key; the calls on an existing
 * account pass through CallWithKey, which stops an empty key before anything is sent. CheckNetwork
 * goes past the client with a HEAD request of its own.
 */
#include "platform/account/Backend.h"

#include "platform/network/WebRequestHelper.h"

namespace Q7NPlatform::Talvor
{

using Diagnostics::Assertion, Engine::Task, Q7KXCommon::BackendOptions, Q7KXCommon::Q7KXBackend;

namespace
{

struct AccountClient
{
    std::string LoginApiRootUrl = TalvorConfig.Values().loginUrl, SocialApiRootUrl = TalvorConfig.Values().socialUrl;
    Engine::Ref<Q7KXBackend> envelope = Engine::New<Q7KXBackend>(BackendOptions{.name = "TalvorHelper",
                                                                                .timeoutSec = float(TalvorConfig.TimeOutSec()),
                                                                                .expiry = BackendOptions::Expiry::WithoutErrorStatus,
                                                                                .trace = BackendOptions::Trace::Envelope});

    AccountClient()
    {
        Assertion::Check(!LoginApiRootUrl.empty(), "TalvorHelper::Backend.LoginApiRootUrl is null or empty");
        Assertion::Check(!SocialApiRootUrl.empty(), "TalvorHelper::Backend.SocialApiRootUrl is null or empty");
    }
};

// The static is built once, at the first call, even if several threads arrive together. The
// addresses are copied then, so a later change of the configuration does not reach these calls.
const AccountClient& Client()
{
    static const AccountClient client;
    return client;
}

// Puts the slash between root and operation itself. An empty key gives a task that is already done
// with InvalidInput, so the caller handles it like any other failed result.
template <class T>
Task<Result<T>> CallWithKey(const std::string& root, std::string_view operation, const std::string& apiKey, Q7KXCommon::RequestBody body)
{
    if (!Assertion::Check(!apiKey.empty(), fmt::format("TalvorHelper::Backend.{} apiKey is null or empty", operation)))
        return Task<Result<T>>::Done(ErrorCode::InvalidInput, "apiKey is null or empty");
    return Client().envelope->CallRestApi<T>(fmt::format("{}/{}", root, operation), std::move(body), apiKey);
}

}

Task<Result<CreateIdResponse>> Backend::CreateId()
{
    return Client().envelope->CallRestApi<CreateIdResponse>(Client().LoginApiRootUrl + "/CreateId");
}

Task<Result<LoginResponse>> Backend::Login(const LoginParam& param)
{
    return Client().envelope->CallRestApi<LoginResponse>(Client().LoginApiRootUrl + "/Login", param);
}

Task<Result<DeleteIdResponse>> Backend::DeleteId(const std::string& apiKey)
{
    return CallWithKey<DeleteIdResponse>(Client().LoginApiRootUrl, "DeleteId", apiKey, {});
}

Task<Result<GetSocialIdResponse>> Backend::GetSocialId(const std::string& apiKey, const GetSocialIdParam& param)
{
    return CallWithKey<GetSocialIdResponse>(Client().SocialApiRootUrl, "GetSocialId", apiKey, param);
}

Task<Result<LinkSocialIdResponse>> Backend::LinkSocialId(const std::string& apiKey, const LinkSocialIdParam& param)
{
    return CallWithKey<LinkSocialIdResponse>(Client().SocialApiRootUrl, "LinkSocialId", apiKey, param);
}

Task<Result<UnlinkSocialIdResponse>> Backend::UnlinkSocialId(const std::string& apiKey, const UnlinkSocialIdParam& param)
{
    return CallWithKey<UnlinkSocialIdResponse>(Client().SocialApiRootUrl, "UnlinkSocialId", apiKey, param);
}

Task<Result<bool>> Backend::CheckNetwork()
{
    // Read afresh at each call, unlike the addresses in Client().
    const std::string loginUrl = TalvorConfig.Values().loginUrl;
    if (loginUrl.empty()) co_return Result<bool>(ErrorCode::InvalidInput, "login url is empty", false);
    try
    {
        const auto reply = co_await Q7NModule::Network::WebRequestHelper::Head(loginUrl, float(TalvorConfig.TimeOutSec())).OrThrow();
        // An empty error text gives true. Any other text gives the data false with no error code,
        // whereas what is thrown ends below as InternalError.
        co_return Result<bool>(reply.error.text.empty());
    }
    catch (const std::exception& failure)
    {
        co_return Result<bool>(ErrorCode::InternalError, failure.what(), false);
    }
}

}
