#pragma once

#include "engine/core/Cancellation.h"
#include "engine/device/Service.h"

#include <filesystem>
#include <functional>

namespace Engine
{

/// Firebase's file storage and database, and the sign-in that writing asks for.
class FirebaseDataSdk
{
public:
    static FirebaseDataSdk& Get() { return Service<FirebaseDataSdk>::Get(); }
    virtual ~FirebaseDataSdk() = default;

    struct StorageException : std::runtime_error
    {
        explicit StorageException(int errorCode) : std::runtime_error("storage error " + std::to_string(errorCode)), errorCode(errorCode) {}
        int errorCode;
    };
    using Progress = std::function<void(int64_t bytesTransferred, int64_t totalByteCount)>;

    virtual bool HasDefaultInstances() = 0; // of the app, the storage, the database and the sign-in
    virtual Task<std::string> CheckAndFixDependencies() = 0; // "Available", or what is wrong
    virtual std::string StorageBucket() = 0;

    // These fail with a StorageException, or are cancelled. A download that does may leave a part of the file.
    virtual Task<> GetFile(std::string path, std::string localTarget, Progress progress, Cancellation::Token token) = 0;
    virtual Task<> PutFile(std::string path, std::filesystem::path localFile) = 0;
    virtual Task<> UpdateContentType(std::string path, std::string contentType) = 0;

    virtual Task<std::optional<std::string>> GetRawJsonValue(std::string path) = 0; // nothing where no value is
    virtual Task<> SetRawJsonValue(std::string path, std::string json) = 0;

    virtual bool HasCurrentUser() = 0;
    virtual Task<> SignInAnonymously() = 0;
};

}
