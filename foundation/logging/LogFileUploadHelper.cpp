/*
 * Turns captured log lines into gzip files in one folder and posts them to a server. A start waits
 * until the writer allows capture; a stop takes the lines, compresses them and writes a file named
 * after the repo id, the account and the time. The upload reads the account back from that name,
 * so MakeFileName and UserOf must agree on the underscores. A dispatch first closes a running
 * capture, so that its lines are among the files, and then starts one request for each selected
 * file.
 */
#include "foundation/logging/LogFileUploadHelper.h"

#include "engine/core/DateTime.h"
#include "engine/core/Words.h"
#include "engine/net/Http.h"
#include "engine/store/Folders.h"
#include "foundation/logging/Compressor.h"
#include "foundation/logging/Q7NLogger.h"

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger;

namespace Q7NPlatform::LogFileUploader
{

namespace
{

/// The account for which the dump was written: the second part of its name.
std::string UserOf(const std::string& fileName)
{
    const size_t first = fileName.find('_');
    if (first == fileName.npos) throw std::invalid_argument(fmt::format("{} names no user", fileName));
    // For "12_ab-c_20240102030405+09.zip" the underscores stand at 2 and 7, so four letters from 3
    // give "ab-c". Without a second underscore the count becomes huge and substr stops at the end
    // of the name.
    return fileName.substr(first + 1, fileName.find('_', first + 1) - first - 1);
}

// The parameters are taken by value because the coroutine goes on after the caller's loop has
// moved to the next path.
Task<> Upload(std::string url, std::filesystem::path path, FileDispatcher::Completion endCall)
{
    HttpRequest request{.url = std::move(url), .method = "POST", .timeout = std::nullopt};
    const std::string name = path.filename().string();
    try
    {
        request.parts = {{"file", ReadFile(path), name, "application/zip"}, {"username", UserOf(name), "", ""}};
    }
    catch (...)
    {
        Log::Error(Describe(std::current_exception()));
        co_return;
    }
    Log::Info(fmt::format("Send : zip file ({})", name));
    const HttpResponse response = co_await Http::Send(std::move(request));
    if (response.IsOk())
    {
        Log::Info(fmt::format("File upload complete! (Response : {})", response.body.empty() ? "0" : response.body));
        if (endCall) endCall(UploadResult::Success, path, std::nullopt);
        co_return;
    }
    // A status of zero means that no HTTP answer came, so the error is the transport's own and the
    // result ConnectionError. A 404 gives "HTTP/1.1 404" and ProtocolError.
    const std::string error = response.status ? fmt::format("HTTP/1.1 {}", response.status) : response.error;
    Log::Error(error);
    if (endCall) endCall(response.status ? UploadResult::ProtocolError : UploadResult::ConnectionError, path, error);
}

}

void LogWriterBase::Write()
{
    if (!IsValid()) return;
    isLogging = true;
    Log::Info("업로드 할 로그를 쓰기 시작합니다.");
    StartToWrite();
}

void LogWriterBase::Stop()
{
    // The flag is cleared first and its old value decides about the file, so a second Stop in a
    // row writes none.
    const bool wasLogging = std::exchange(isLogging, false);
    StopWriting();
    if (wasLogging) Guard([&] { WriteFile(); });
    Log::Info("로그 쓰기를 멈춥니다.");
}

void LogWriterBase::WriteFile()
{
    // Permission may have ended since the capture began, so it is asked again before anything
    // reaches the disk.
    if (!IsValid()) return Log::Error("Error : 로그 쓰기 조건이 충족되지 않았습니다.");
    const std::string text = fmt::format("{}", fmt::join(GetTargetLogData(), "\n"));
    Engine::WriteFile(LogStorageBase::Folder() / MakeFileName(), GZipCompressor::Compressor::CompressFromString(text));
}

std::string LogWriterBase::MakeFileName() const
{
    const DateTime now = DateTime::Now();
    // Local time minus UTC in whole hours: 18:00 against 09:00 gives 9, printed "+09"; five hours
    // behind prints "-05". An offset of 5:30 is cut to 5.
    const int hours = int((now.Ticks() - now.ToUniversalTime().Ticks()) / TimeSpan::TicksPerHour);
    std::string user = address->GetTalvorId().substr(0, 100); // the server chose it: it must not choose the folder
    // Underscores are replaced too, since UserOf takes them as separators.
    std::ranges::replace_if(user, [](unsigned char letter) { return !std::isalnum(letter); }, '-');
    return fmt::format("{}_{}_{}{:+03}.zip", address->GetRepoId(), user, now.ToString("yyyyMMddhhmmss"), hours);
}

std::filesystem::path LogStorageBase::Folder()
{
    const std::filesystem::path folder = Folders::Data() / LOG_DIR;
    std::filesystem::create_directories(folder);
    return folder;
}

std::vector<std::filesystem::path> LogStorageBase::GetLogFileInfos() const
{
    return Guard([]
    {
        std::vector<std::filesystem::path> found;
        for (const auto& entry : std::filesystem::directory_iterator(Folder()))
            if (entry.is_regular_file() && entry.path().string().ends_with(".zip")) found.push_back(entry.path());
        // Files with the same write time are ordered by path, which keeps the order stable between
        // calls.
        std::ranges::sort(found, {}, [](const std::filesystem::path& path) { return std::pair(last_write_time(path), path); });
        return found;
    });
}

void LogStorageBase::ClearAllLogFiles()
{
    Guard([&]
    {
        for (const std::filesystem::path& path : GetLogFileInfos()) std::filesystem::remove(path);
    });
}

void LogStorageBase::ControlQuantity()
{
    const std::vector<std::filesystem::path> paths = GetLogFileInfos();
    // With 33 files and a limit of 30, the first 3 go; with 12 files the result is 0. The inner
    // min keeps the unsigned subtraction from wrapping, and a negative limit counts as 0.
    const size_t surplus = paths.size() - std::min(paths.size(), size_t(std::max(maxFileCount, 0)));
    Guard([&]
    {
        for (size_t i = 0; i < surplus; ++i) std::filesystem::remove(paths[i]);
    });
}

void FileDispatcher::Dispatch(const std::string& url, const std::vector<std::filesystem::path>& filePaths, const Completion& endCall)
{
    for (const std::filesystem::path& path : filePaths) Upload(url, path, endCall).Start();
}

LogFileUploadHelper::LogFileUploadHelper(Ref<IAddressData> data, Ref<LogStorageBase> logStorage, Ref<LogWriterBase> logWriter)
    : address(std::move(data)), storage(std::move(logStorage)), writer(std::move(logWriter))
{
    if (writer) writer->SetAddress(address);
    Q7NLogger::LogWarning("LogFileUploadHelper :: Instantiated, Ready to start debug logging");
}

Task<> LogFileUploadHelper::CoStartLogging()
{
    if (isStartPending) co_return;
    if (!writer)
    {
        Log::Error("Error : LogWriterBase의 구체클래스의 객체가 없습니다. 초기화를 종료합니다.");
        co_return;
    }
    // Raised before the first wait, so that another start in the meantime returns at once instead
    // of waiting beside this one.
    isStartPending = true;
    while (!writer->IsInitialized()) co_await Frame.Delay(5, start.GetToken());
    isStartPending = false;
    writer->Write();
}

void LogFileUploadHelper::Stop()
{
    start.Renew();
    // A start cut off during its wait does not reach the line that lowers the flag; left up, it
    // would block later starts.
    isStartPending = false;
    if (writer) writer->Stop();
}

void LogFileUploadHelper::StopLogging()
{
    Stop();
    storage->ControlQuantity();
}

void LogFileUploadHelper::ClearAllLogFiles()
{
    Log::Info("LogFileUploaderHelper :: ClearAllLogFiles");
    storage->ClearAllLogFiles();
}

void LogFileUploadHelper::DispatchLog(std::function<void(UploadResult, const std::filesystem::path&)> onResult,
                                      std::function<void(const std::string&)> onError)
{
    if (!writer || !writer->IsInitialized()) return;
    if (writer->IsLogging())
    {
        // Stop is used rather than StopLogging, so no older file is deleted before it can be
        // selected for upload.
        Stop();
        StartLogging();
    }
    // Uploads can end after this call has returned, so the lambda keeps its own reference to the
    // storage and does not touch the helper.
    const auto tell = [storage = storage, onResult, onError](UploadResult result, const std::filesystem::path& file,
                                                             const std::optional<std::string>& error)
    {
        Log::Info(fmt::format("LogFileUpload Result : {} error : {}", NameOf(result), error.value_or("")));
        // Trimming follows a successful upload; a failed one deletes nothing here, so its file
        // stays for another attempt.
        if (!error) storage->ControlQuantity();
        if (onResult) onResult(result, file);
        if (error && onError) onError(*error);
    };
    FileDispatcher::Dispatch(address->GetURL(), storage->GetLogPaths(), tell);
}

}
