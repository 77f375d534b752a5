/*
 * Declares the Firebase side of the bundle storage and database interfaces. Storage moves files
 * and refuses to until it is initialized; the database reads and writes JSON texts below one root
 * key.
 */
#pragma once

#include "platform/asset_bundles/AssetBundleBackends.h"

namespace Q7NModule::AssetBundleManager
{

class FirebaseStorage final : public IStorage
{
public:
    bool Initialized() const override;
    Engine::Task<bool> InitializeAsync(Engine::Cancellation::Token token) override;
    Engine::Task<bool> DownloadFileAsync(std::string path, std::filesystem::path savePath, float timeout,
                                         DownloadProgress progressHandler) override;
    Engine::Task<> UploadFile(std::string remoteFilePath, std::filesystem::path localFilePath, std::string contentType) override;
    std::string GetStorageBucketName() const override;

private:
    void ThrowUnlessInitialized() const;

    // Set by InitializeAsync once the SDK has its default instances, and not reset. Initialized()
    // is true without it too when the game's own Firebase check is finished.
    bool isInitialized = false;
};

class FirebaseDatabase final : public IDatabase
{
public:
    static constexpr std::string_view dbRootKey = "storage_metadata";

protected:
    Engine::Task<std::optional<std::string>> GetJsonAsync(std::string key, Engine::Cancellation::Token token) override;
    Engine::Task<bool> SetJsonAsync(std::string key, std::string json) override;

private:
    static Engine::Task<bool> InitializeIfNotInitialized(); // and signs in
};

}
