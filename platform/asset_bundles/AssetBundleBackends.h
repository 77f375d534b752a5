#pragma once

#include "engine/core/Cancellation.h"
#include "foundation/serialization/SerializeHelper.h"

#include <filesystem>

namespace Q7NModule::AssetBundleManager
{

struct DownloadInfo
{
    int64_t BytesTransferred = 0, TotalByteCount = 0;
};
using DownloadProgress = std::function<void(const DownloadInfo&)>; // may be empty

/// Where the files of published bundles lie.
class IStorage : public Engine::Object
{
public:
    virtual bool Initialized() const = 0;
    virtual Engine::Task<bool> InitializeAsync(Engine::Cancellation::Token token) = 0;
    /// It is given up after `timeout` seconds without new bytes.
    virtual Engine::Task<bool> DownloadFileAsync(std::string path, std::filesystem::path savePath, float timeout,
                                                 DownloadProgress progressHandler) = 0;
    virtual Engine::Task<> UploadFile(std::string remoteFilePath, std::filesystem::path localFilePath, std::string contentType) = 0;
    virtual std::string GetStorageBucketName() const = 0;
};

/// Where their versions are listed.
class IDatabase : public Engine::Object
{
public:
    /// Nothing where there is no value, or none of this type.
    template <class T> Engine::Task<std::optional<T>> GetValueAsync(std::string key, Engine::Cancellation::Token token = {})
    {
        const std::optional<std::string> json = co_await GetJsonAsync(key, token).OrThrow();
        co_return json ? ::Utility::SerializeHelper::Deserialize<std::optional<T>>(*json) : std::nullopt;
    }
    /// For those who publish.
    template <class T> Engine::Task<bool> SetValueAsyncEditorOnly(std::string key, T data)
    {
        const std::optional<std::string> json = ::Utility::SerializeHelper::Serialize(data);
        return json ? SetJsonAsync(key, *json) : Engine::Task<bool>::Done(false);
    }

protected:
    virtual Engine::Task<std::optional<std::string>> GetJsonAsync(std::string key, Engine::Cancellation::Token token) = 0;
    virtual Engine::Task<bool> SetJsonAsync(std::string key, std::string json) = 0;
};

// These two stand until the start installs the real ones: they have nothing and take nothing.

class DummyStorage final : public IStorage
{
public:
    bool Initialized() const override { return false; }
    Engine::Task<bool> InitializeAsync(Engine::Cancellation::Token) override { co_return false; }
    Engine::Task<bool> DownloadFileAsync(std::string, std::filesystem::path, float, DownloadProgress) override { co_return false; }
    Engine::Task<> UploadFile(std::string, std::filesystem::path, std::string) override { co_return; }
    std::string GetStorageBucketName() const override { return ""; }
};

class DummyDatabase final : public IDatabase
{
protected:
    Engine::Task<std::optional<std::string>> GetJsonAsync(std::string, Engine::Cancellation::Token) override { co_return std::nullopt; }
    Engine::Task<bool> SetJsonAsync(std::string, std::string) override { co_return false; }
};

}
