/*
 * Sends the requests for user records to the service, each under its own path below "/user", with
 * one shared client. The functions differ only in path, request and reply type, and CallRestApi
 * does the work for all of them. Whether a reply reports success is left to the caller.
 */
#include "platform/user_record/Backend.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/backend/Q7KXBackend.h"

namespace Q7NPlatform::Brindle
{

using Talvor::Q7KXCommon::Q7KXBackend, Talvor::Q7KXCommon::RequestBody;

namespace
{

// The client is made at the first call and not destroyed at exit, so a call still running then
// does not lose it.
Q7KXBackend& Client()
{
    [[clang::no_destroy]] static const auto client = Engine::New<Q7KXBackend>("Brindle", BrindleConfig);
    return *client;
}

// The parameters are taken by value because the coroutine may outlive the caller's arguments. The
// path "/Read" becomes "/user/Read", and only the data part of the answer is passed on.
template <class T> Backend::Reply<T> CallRestApi(std::string path, std::string apiKey, RequestBody body = {})
{
    Diagnostics::Assertion::Check(!body.text.empty(), "Brindle :: Backend :: CallRestApi : requestJsonStr is null or empty");
    co_return (co_await Client().CallRestApi<T>("/user" + path, std::move(body), std::move(apiKey))).data;
}

}

auto Backend::Create(std::string apiKey) -> Reply<CreateResponse> { return CallRestApi<CreateResponse>("/Create", std::move(apiKey)); }

auto Backend::Read(std::string apiKey, const ReadRequest& request) -> Reply<ReadResponse>
{
    return CallRestApi<ReadResponse>("/Read", std::move(apiKey), request);
}

auto Backend::ReadAll(std::string apiKey, const ReadAllRequest& request) -> Reply<ReadAllResponse>
{
    return CallRestApi<ReadAllResponse>("/ReadAll", std::move(apiKey), request);
}

auto Backend::Replace(std::string apiKey, const ReplaceRequest& request) -> Reply<ReplaceResponse>
{
    return CallRestApi<ReplaceResponse>("/Replace", std::move(apiKey), request);
}

auto Backend::UpdatePurchase(std::string apiKey, const UpdatePurchaseRequest& request) -> Reply<UpdatePurchaseResponse>
{
    return CallRestApi<UpdatePurchaseResponse>("/UpdatePurchase", std::move(apiKey), request);
}

auto Backend::UpdateSocial(std::string apiKey, const UpdateSocialRequest& request) -> Reply<UpdateSocialResponse>
{
    return CallRestApi<UpdateSocialResponse>("/UpdateSocial", std::move(apiKey), request);
}

}
