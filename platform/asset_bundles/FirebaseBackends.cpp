/*
 * Puts Firebase behind the storage and database interfaces of the asset bundles: files go through
 * FirebaseStorage, JSON values through FirebaseDatabase. A start hook installs one of each in
 * AssetBundleHelper after the first scene. Both ask FirebaseInitializer whether the game's own
 * Firebase check is finished, and otherwise fall back on the state of the SDK or on a check of
 * their own. Storage has to be initialized before a transfer, or it throws; a database write
 * initializes on demand, while a read logs and returns nothing.
 */
#include "platform/asset_bundles/FirebaseBackends.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/device/Phone.h"
#include "engine/sdk/FirebaseDataSdk.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/asset_bundles/AssetBundleHelper.h"

namespace Q7NModule::AssetBundleManager
{

using namespace Engine;

namespace
{

const AtStart installsTheBackends(StartStage::AfterFirstScene, []
{
    AssetBundleHelper::Storage = New<FirebaseStorage>();
    AssetBundleHelper::Database = New<FirebaseDatabase>();
});

FirebaseDataSdk& Sdk() { return FirebaseDataSdk::Get(); }

// A code that is not in the table writes no line.
void LogStorageError(int errorCode)
{
    static constexpr std::pair<int, const char*> lines[] = {
        {-13000, "알 수 없는 오류가 발생했습니다."},
        {-13010, "해당 참조에 객체가 없습니다."},
        {-13011, "Cloud Storage에 구성된 버킷이 없습니다."},
        {-13012, "Cloud Storage에 구성된 프로젝트가 없습니다."},
        {-13013, "Cloud Storage 버킷의 할당량이 초과되었습니다."},
        {-13020, "사용자가 인증되지 않았습니다. 인증한 후 다시 시도해 보세요."},
        {-13021, "사용자에게 작업을 할 권한이 없습니다. 규칙이 올바른지 확인해 보세요."},
        {-13030, "작업(업로드, 다운로드, 삭제 등)의 최대 제한 시간이 초과되었습니다. 다시 업로드해 보세요."},
        {-13031, "클라이언트의 파일과 서버에서 수신한 파일의 체크섬이 일치하지 않습니다. 다시 업로드해 보세요."},
        {-13040, "사용자가 작업을 취소했습니다."},
    };
    for (const auto& [code, line] : lines)
        if (code == errorCode) Log::Error(line);
}

}

// ---- files

bool FirebaseStorage::Initialized() const { return Q7NPlatform::FirebaseInitializer::FinishedCheckFirebase() || isInitialized; }

void FirebaseStorage::ThrowUnlessInitialized() const
{
    if (!Initialized()) throw NullReference("FirebaseStorageHelper is not initialized!!");
}

Task<bool> FirebaseStorage::InitializeAsync(Cancellation::Token token)
{
    if (!Sdk().HasDefaultInstances())
    {
        // A status other than "Available" leaves isInitialized as it was, so a later call can
        // check again.
        if (const std::string status = co_await Sdk().CheckAndFixDependencies().OrThrow(); status != "Available")
        {
            Log::Error(fmt::format("Could not resolve all Firebase dependencies: {0}", status));
            co_return false;
        }
        co_await Frame.Until([] { return Sdk().HasDefaultInstances(); }, token);
    }
    co_return isInitialized = true;
}

std::string FirebaseStorage::GetStorageBucketName() const { return Sdk().StorageBucket(); }

Task<bool> FirebaseStorage::DownloadFileAsync(std::string path, std::filesystem::path savePath, float timeout,
                                              DownloadProgress progressHandler)
{
    ThrowUnlessInitialized();
    std::filesystem::create_directories(savePath.parent_path());
    Log::Info("Try download from: " + path);
    // The old file goes first, so that after a failed download it cannot be taken for the new one.
    // Removing a file that does not exist is no error.
    std::filesystem::remove(savePath);
    const RuntimePlatform runtime = Phone::Get().Runtime();
    const bool wantsUrl = runtime == RuntimePlatform::IPhonePlayer || runtime == RuntimePlatform::OSXPlayer;

    Cancellation stall;
    // Shared with the callback, which keeps its own hold on the record: a report that comes after
    // this coroutine has ended still has a place to write.
    const auto info = std::make_shared<DownloadInfo>();
    const Task<> download =
        Sdk().GetFile(path, (wantsUrl ? "file://" : "") + savePath.string(), [info, progressHandler](int64_t transferred, int64_t total)
    {
        *info = {transferred, total};
        if (progressHandler) Guard([&] { progressHandler(*info); });
    }, stall.GetToken());

    // The frames are counted here and not in the reports, for a line that is dead sends none.
    int64_t lastByteCount = 0;
    for (float stalled = 0; !download.IsDone() && !stall.IsCancelled();)
    {
        co_await Frame.Next();
        // The time-out limits the silence, not the whole transfer: a frame with new bytes sets the
        // count back to 0. With a timeout of 10, a download may take minutes, but more than 10
        // seconds without a new byte cancel it.
        stalled = info->BytesTransferred > std::exchange(lastByteCount, info->BytesTransferred) ? 0 : stalled + Frame.RealDelta;
        if (stalled > timeout) stall.Cancel();
    }
    try
    {
        co_await download.OrThrow();
        // A download that completes although it has just been cancelled counts as failed.
        co_return !stall.IsCancelled();
    }
    catch (const FirebaseDataSdk::StorageException& failure)
    {
        LogStorageError(failure.errorCode);
    }
    catch (const Cancelled&)
    {
        Log::Error("GetFileAsync() Operation Canceled!!");
    }
    // Storage errors and cancellations end here as false; other exceptions go on to the caller.
    co_return false;
}

Task<> FirebaseStorage::UploadFile(std::string remoteFilePath, std::filesystem::path localFilePath, std::string contentType)
{
    ThrowUnlessInitialized();
    Log::Info(fmt::format("Upload file: {} -> {}/{}", localFilePath.string(), GetStorageBucketName(), remoteFilePath));
    try
    {
        co_await Sdk().PutFile(remoteFilePath, localFilePath).OrThrow();
        // Comes second because the content type is set on an object that must exist by then. With
        // an empty contentType this step is left out.
        if (!contentType.empty()) co_await Sdk().UpdateContentType(remoteFilePath, contentType).OrThrow();
    }
    catch (const Cancelled&)
    {
        Log::Error(fmt::format("업로드 실패!!!: local file path: {0}, storage path: {1}, {2}", localFilePath.string(), remoteFilePath,
                               "cancelled"));
    }
}

// ---- values

Task<std::optional<std::string>> FirebaseDatabase::GetJsonAsync(std::string key, Cancellation::Token token)
{
    // The storage may have made the SDK ready before the game's start has: then an empty answer would pass for an empty database.
    if (!Q7NPlatform::FirebaseInitializer::FinishedCheckFirebase() && !Sdk().HasDefaultInstances())
    {
        Log::Error("Firebase is not initialized");
        co_return std::nullopt;
    }
    const auto read = Sdk().GetRawJsonValue(fmt::format("{}/{}", dbRootKey, key));
    // Waits by frames so that the token can end the wait; OrThrow then takes the finished result
    // or raises its error.
    co_await Frame.Until([&read] { return read.IsDone(); }, token);
    const std::optional<std::string> json = co_await read.OrThrow();
    if (!json) Log::Error("snapshot.Exists == false");
    co_return json;
}

Task<bool> FirebaseDatabase::SetJsonAsync(std::string key, std::string json)
{
    // Stands outside the try: an exception from the dependency check reaches the caller, while a
    // failed write gives false.
    co_await InitializeIfNotInitialized();
    try
    {
        co_await Sdk().SetRawJsonValue(fmt::format("{}/{}", dbRootKey, key), json).OrThrow();
        co_return true;
    }
    catch (const std::exception&)
    {
        co_return false;
    }
}

Task<bool> FirebaseDatabase::InitializeIfNotInitialized()
{
    if (Q7NPlatform::FirebaseInitializer::FinishedCheckFirebase()) co_return true;
    if (co_await Sdk().CheckAndFixDependencies().OrThrow() == "Available") co_await Frame.Until([] { return Sdk().HasDefaultInstances(); });
    if (!Sdk().HasDefaultInstances() || Sdk().HasCurrentUser()) co_return true;
    // Reached when the SDK is ready but has no user; a user who is signed in already is kept and
    // not replaced by an anonymous one.
    Log::Info("Anonymous login to firebase...");
    try
    {
        co_await Sdk().SignInAnonymously().OrThrow();
        co_return true;
    }
    catch (const Cancelled&)
    {
        Log::Error("SignInAnonymouslyAsync was canceled.");
    }
    catch (const std::exception& failure)
    {
        Log::Error(fmt::format("SignInAnonymouslyAsync encountered an error: {}", failure.what()));
    }
    co_return false;
}

}
