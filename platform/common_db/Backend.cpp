/*
 * Sends the four calls of the common user record through one coroutine and one shared client. They
 * can share it because the response types are all aliases of ReadResponse.
 */
#include "platform/common_db/Backend.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/backend/Q7KXBackend.h"

namespace Q7NPlatform::CommonDB
{

using Talvor::Q7KXCommon::BackendOptions, Talvor::Q7KXCommon::Q7KXBackend, Talvor::Q7KXCommon::RequestBody;

// The parameters are taken by value because the coroutine is suspended during the call and may
// outlive the caller's arguments. Create and Read pass no body.
static Backend::Reply<ReadResponse> CallRestApi(std::string path, std::string apiKey, RequestBody body = {})
{
    // Made at the first call and kept for later ones; its destructor is not run at exit.
    [[clang::no_destroy]] static const auto client =
        Engine::New<Q7KXBackend>("CommonDB", CommonDBConfig, BackendOptions::Trace::Service, BackendOptions::Misfit::Line);
    // The body is not moved, since its text is logged after the reply.
    const auto reply = co_await client->CallRestApi<ReadResponse>(std::move(path), body, std::move(apiKey));
    Diagnostics::Q7NLogger::Log("CommonDB :: Backend :: requestJsonStr : {}", body.text);
    co_return reply.data;
}

auto Backend::Create(std::string apiKey) -> Reply<CreateResponse> { return CallRestApi("/Create", std::move(apiKey)); }
auto Backend::Read(std::string apiKey) -> Reply<ReadResponse> { return CallRestApi("/Read", std::move(apiKey)); }

auto Backend::Replace(std::string apiKey, const ReplaceRequest& request) -> Reply<ReplaceResponse>
{
    return CallRestApi("/Replace", std::move(apiKey), request);
}

auto Backend::Update(std::string apiKey, const UpdateRequest& request) -> Reply<UpdateResponse>
{
    return CallRestApi("/Update", std::move(apiKey), request);
}

}
