#pragma once

#include "engine/core/Cancellation.h"
#include "platform/cloud_save/LustraneHelper.h"

namespace Q7NPlatform::Lustrane::Extern
{

/// For tools: the cloud's copy and the device's, read and written directly. It keeps no stamp and resolves no conflict.
struct LustraneExtern
{
    using Token = Engine::Cancellation::Token;

    /// Whenever an upload is asked for, whether or not it goes out.
    [[clang::no_destroy]] static inline Engine::Event<const JsonDatas&> OnUploadClientData;

    static std::string DeviceId() { return LustraneHelper::DeviceId(); }
    static bool IsReadyToUpload() { return LustraneHelper::IsReadyToSync(); }
    static bool IsReadyToRequest() { return Talvor::TalvorHelper::IsReady(); }
    static std::string DateTimeNow();

    // The token ends the wait; the request runs on.
    static Engine::Task<bool> SendMyDeviceIdToServerAsync(Token token = {});
    static Engine::Task<bool> ReplaceDataIfNotEqualAsync(JsonDatas gameData, Token token = {});
    static Engine::Task<bool> UpdateDataAsync(JsonDatas updatedData, Token token = {});
    static Engine::Task<std::optional<JsonDatas>> DownloadServerGameDataAsync(std::string session, Token token = {});

    static std::optional<JsonDatas> GetAllClientGameData() { return LustraneHelper::SerializeAllClientData(); }
    /// As if a sync had chosen this as the server's data. Nobody hears of one that could not be written.
    static bool ReplaceCurrentGameDataWithRequestedData(const JsonDatas& requestedData);
};

}
