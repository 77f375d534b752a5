#pragma once

#include "engine/core/Cancellation.h"

#include <filesystem>
#include <functional>

// For support: while the player's profile asks for it, log lines are captured; when capture stops they become a compressed
// file, and on request the files go to the log-collection server.

namespace Q7NPlatform::LogFileUploader
{

/// Where the dumps go and whose they are.
class IAddressData : public Engine::Object
{
public:
    virtual std::string GetURL() const = 0;
    virtual std::string GetRepoId() const = 0;
    virtual std::string GetTalvorId() const = 0;
};

/// Captures log lines. What collects them is the concrete writer's.
class LogWriterBase : public Engine::Object
{
public:
    void SetAddress(Engine::Ref<IAddressData> data) { address = std::move(data); }
    bool IsInitialized() const { return IsValid(); }
    bool IsLogging() const { return isLogging; }

    void Write();
    void Stop(); // what was captured becomes a file

protected:
    virtual void StartToWrite() = 0;
    virtual void StopWriting() = 0;
    virtual std::vector<std::string> GetTargetLogData() = 0; // the lines in the order of the file, and forgets them
    virtual bool IsValid() const = 0; // whether capture is allowed now

private:
    void WriteFile();
    std::string MakeFileName() const;

    Engine::Ref<IAddressData> address;
    bool isLogging = false;
};

/// The folder of the dumps.
class LogStorageBase : public Engine::Object
{
public:
    static constexpr const char* LOG_DIR = "LogDumps"; // below the player's data

    void SetMaxFileCount(int maxCount) { maxFileCount = maxCount; }
    std::vector<std::filesystem::path> GetLogPaths() { return SelectLogFiles(GetLogFileInfos()); }
    std::vector<std::filesystem::path> GetLogFileInfos() const; // the oldest first; their names have the hours of twelve, and the account
    void ClearAllLogFiles();
    void ControlQuantity(); // the oldest go

    static std::filesystem::path Folder(); // made when it is missing

protected:
    /// Which of them to upload. They come with the oldest first.
    virtual std::vector<std::filesystem::path> SelectLogFiles(std::vector<std::filesystem::path> logFilePaths) = 0;

private:
    int maxFileCount = 30;
};

/// How a request to the server ended.
NAMED_ENUM(UploadResult, InProgress, Success, ConnectionError, ProtocolError, DataProcessingError)

struct FileDispatcher
{
    using Completion = std::function<void(UploadResult, const std::filesystem::path& file, const std::optional<std::string>& error)>;

    /// Sends each file in a request of its own, all at once; each tells its end. A file that cannot be read is not sent.
    static void Dispatch(const std::string& url, const std::vector<std::filesystem::path>& filePaths, const Completion& endCall);
};

class LogFileUploadHelper final : public Engine::Object
{
public:
    LogFileUploadHelper(Engine::Ref<IAddressData> data, Engine::Ref<LogStorageBase> logStorage, Engine::Ref<LogWriterBase> logWriter);

    void StartLogging() { CoStartLogging().Start(); } // as soon as the writer may
    void StopLogging();
    void ClearAllLogFiles();
    void SetMaxFileCount(int maxCount) { storage->SetMaxFileCount(maxCount); }
    bool IsLogging() const { return writer && writer->IsInitialized() && writer->IsLogging(); }
    std::vector<std::filesystem::path> GetAllLogFilePaths() const { return storage->GetLogFileInfos(); }

    /// Uploads what was captured until now and the older files that the storage selects. Both are called for each file; neither
    /// when there is nothing to send.
    void DispatchLog(std::function<void(UploadResult, const std::filesystem::path&)> onResult,
                     std::function<void(const std::string&)> onError);

private:
    Engine::Task<> CoStartLogging();
    void Stop();

    Engine::Ref<IAddressData> address;
    Engine::Ref<LogStorageBase> storage;
    Engine::Ref<LogWriterBase> writer;
    Engine::Cancellation start;
    bool isStartPending = false;
};

}
