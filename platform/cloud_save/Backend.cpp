/*
 * Sends the cloud save's requests to the service and hands back its typed results. Each public
 * method turns its parameters into a request body, as JSON for reading and for the device id, as a
 * gzipped form for uploads of save data. CallRestApi then picks one of two shared clients by the
 * kind of body, posts to the path named after the operation, and returns the data of the reply.
 * The reasons that come back as text are mapped to UploadFailReason separately.
 */
#include "platform/cloud_save/Backend.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/backend/Q7KXBackend.h"
#include "platform/cloud_save/ObjectExt.h"

namespace Q7NPlatform::Lustrane
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Talvor::Q7KXCommon::BackendOptions, Talvor::Q7KXCommon::Q7KXBackend, Talvor::Q7KXCommon::RequestBody;

namespace
{

/// Only uploads report a reply that they cannot read.
Q7KXBackend& Client(bool isUpload)
{
    const auto make = [](BackendOptions::Misfit misfit)
    { return Engine::New<Q7KXBackend>("Lustrane", LustraneConfig, BackendOptions::Trace::Service, misfit); };
    // Both clients are made at the first call, whichever is asked for, and differ only in how they
    // treat a misfit. They are never destroyed, so a call made late, while the program shuts down,
    // still finds them.
    [[clang::no_destroy]] static const auto uploads = make(BackendOptions::Misfit::Error), others = make(BackendOptions::Misfit::Nothing);
    return isUpload ? *uploads : *others;
}

template <class T> Backend::Reply<T> CallRestApi(std::string operation, std::string apiKey, RequestBody body)
{
    Assertion::Check(!apiKey.empty(), fmt::format("Backend.{} apiKey instance is null or empty", operation));
    // The client is chosen before the body is moved into the call below.
    Q7KXBackend& client = Client(body.isGzipForm);
    co_return (co_await client.CallRestApi<T>("/" + operation, std::move(body), std::move(apiKey))).data;
}

RequestBody AsJson(std::string_view nameInLog, RequestBody body)
{
    Q7NLogger::Log("Lustrane :: Backend :: {} param : {}", nameInLog, body.text);
    return body;
}

/// The lines of what seldom happens stand out in the log.
RequestBody AsForm(std::string_view nameInLog, const Engine::Json& param, bool isRare)
{
    const auto log = [isRare](const std::string& line) { Q7NLogger::Log(isRare ? fmt::format("<color=cyan>{}</color>", line) : line); };
    log(fmt::format("transform to uriForm : from {}", nameInLog));
    std::string form = ObjectExt::ToUriString(param);
    Q7NLogger::Log("------------ after transform to uriForm");
    // Only the size is logged, and it has to be read before the form is moved into the body.
    log(fmt::format("Lustrane :: Backend :: {} param : {} bytes", nameInLog, form.size()));
    return RequestBody::GzipForm(std::move(form));
}

}

std::string LoadDataResult::ToString() const
{
    return Engine::Format("result:{0}|reason:{1}|isEqual:{2}|lastUpdatedAt:{3}", result, reason, isEqual, lastUpdatedAt);
}

UploadFailReason Constants::ReasonStrToUploadFailReason(std::string_view reason)
{
    if (reason == "Unauthorized device") return UploadFailReason::SessionExpired;
    // The texts are compared whole, so the spelling and the space at the end belong to the match.
    // Without that space the reason would come out as Unknown.
    if (reason == "Error occured in update server data ") return UploadFailReason::ServerUpdateFail;
    if (reason == "Invalid input") return UploadFailReason::NeedUpdateClient;
    if (reason == "Error occured in update data") return UploadFailReason::NeedHelpContact;
    return UploadFailReason::Unknown;
}

auto Backend::LoadData(std::string apiKey, const LoadDataParam& param) -> Reply<LoadDataResult>
{
    // The first name becomes the path of the request, the second is only a label in the log.
    return CallRestApi<LoadDataResult>("LoadData", std::move(apiKey), AsJson("LoadDataParam", param));
}

auto Backend::LoadDataIfNotEqual(std::string apiKey, const LoadDataIfNotEqualParam& param) -> Reply<LoadDataIfNotEqualResult>
{
    return CallRestApi<LoadDataIfNotEqualResult>("LoadDataIfNotEqual", std::move(apiKey), AsJson("LoadDataIfNotEqualParam", param));
}

auto Backend::ReplaceDataIfNotEqual(std::string apiKey, const ReplaceDataIfNotEqualParam& param) -> Reply<ReplaceDataIfNotEqualResult>
{
    return CallRestApi<ReplaceDataIfNotEqualResult>("ReplaceDataIfNotEqual", std::move(apiKey),
                                                    AsForm("ReplaceDataIfNotEqual", Engine::ToJson(param), true));
}

// The parameters are turned into a form before the task is created, so param need not outlive this
// call.
auto Backend::UpdateData(std::string apiKey, const UpdateDataParam& param) -> Reply<UpdateDataResult>
{
    return CallRestApi<UpdateDataResult>("UpdateData", std::move(apiKey), AsForm("UpdateData", Engine::ToJson(param), false));
}

auto Backend::UpdateDeviceId(std::string apiKey, const UpdateDeviceIdParam& param) -> Reply<UpdateDeviceIdResult>
{
    return CallRestApi<UpdateDeviceIdResult>("UpdateDeviceId", std::move(apiKey), AsJson("UpdateDevicId", param));
}

}
