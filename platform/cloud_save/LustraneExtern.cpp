/*
 * Lets tools send data to the cloud, fetch it, or overwrite the device's state without a sync. The
 * four request methods run alike: they give up on a cancelled token or when not ready, start one
 * Backend call, wait in AwaitAndLog and judge the reply by its result. Calls that carry the
 * device's data need ready converters too, the others just a ready login.
 */
#include "platform/cloud_save/LustraneExtern.h"

#include "engine/core/Clock.h"
#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Lustrane::Extern
{

using Diagnostics::Q7NLogger, Engine::Task, Talvor::TalvorHelper;

/// No reply is an empty record.
template <class T> static Task<T> AwaitAndLog(Backend::Reply<T> request, const char* line, LustraneExtern::Token token)
{
    co_await Engine::Frame.Until([&request] { return request.IsDone(); }, token);
    const std::optional<T> reply = co_await request;
    Q7NLogger::Log("LustraneExtension.{}({})", line, reply ? reply->ToString() : "");
    // The empty record's result matches none of the words the callers compare it with, so a lost
    // reply counts as a refusal there and needs no check of its own.
    co_return reply.value_or(T());
}

std::string LustraneExtern::DateTimeNow() { return Engine::DateTime::Now().ToString(); }

Task<bool> LustraneExtern::SendMyDeviceIdToServerAsync(Token token)
{
    if (token.IsCancelled() || !IsReadyToRequest()) co_return false;
    const auto reply = co_await AwaitAndLog(LustraneHelper::UpdateDeviceId(), "SendMyDeviceIdToServerAsync_response", token).OrThrow();
    co_return reply.result == Constants::Success;
}

Task<bool> LustraneExtern::ReplaceDataIfNotEqualAsync(JsonDatas gameData, Token token)
{
    if (token.IsCancelled() || !IsReadyToUpload()) co_return false;
    const auto request = Backend::ReplaceDataIfNotEqual(TalvorHelper::SessionKey(), {DeviceId(), DateTimeNow(), gameData});
    const auto reply = co_await AwaitAndLog(request, "UploadMyClientGameDataToServerAsync_response", token).OrThrow();
    // NoNeed counts as done as well: the service found nothing to replace.
    co_return reply.result == Constants::Success || reply.result == Constants::NoNeed;
}

Task<bool> LustraneExtern::UpdateDataAsync(JsonDatas updatedData, Token token)
{
    if (token.IsCancelled() || !IsReadyToUpload()) co_return false;
    const auto request = Backend::UpdateData(TalvorHelper::SessionKey(), {DeviceId(), updatedData});
    const auto reply = co_await AwaitAndLog(request, "UpdateDataAsync_response", token).OrThrow();
    co_return reply.result == Constants::Success;
}

Task<std::optional<JsonDatas>> LustraneExtern::DownloadServerGameDataAsync(std::string session, Token token)
{
    if (token.IsCancelled() || !IsReadyToRequest()) co_return std::nullopt;
    const auto request = Backend::LoadData(session, {DeviceId(), DateTimeNow()});
    const auto reply = co_await AwaitAndLog(request, "DownloadServerGameDataAsyn::response", token).OrThrow();
    // Even a successful reply may carry no data, so an absent value does not tell the caller
    // whether the request was refused or had nothing to bring.
    co_return reply.result == Constants::Success ? reply.serverData : std::nullopt;
}

bool LustraneExtern::ReplaceCurrentGameDataWithRequestedData(const JsonDatas& requestedData)
{
    if (!IsReadyToUpload())
    {
        Q7NLogger::Log("LustraneExtension.ReplaceCurrentGameDataWithRequestedData::Failed/Not Ready to Sync");
        return false;
    }
    if (!LustraneHelper::SaveExternalDataToClient(requestedData)) return false;
    // The events come after the write and in the order that ProcessSyncResults uses, so listeners
    // already find the new state.
    LustraneHelper::OnSuccessDataSync();
    LustraneHelper::OnCompleteDataSync(SyncResult::Success, ResolveDataConflictResult::SelectServer);
    return true;
}

}
