#pragma once

#include "engine/core/Log.h"
#include "foundation/logging/LogFileUploadHelper.h"

#include <deque>
#include <mutex>

namespace Q7NModule::LogFileUploader::Extension
{

/// Keeps the latest lines of the console, from any thread, while the profile allows remote logs; warnings and errors also when the console
/// is off, as it is for players. A dump begins with the newest.
class LogWriter final : public Q7NPlatform::LogFileUploader::LogWriterBase
{
public:
    static constexpr size_t MostLines = 100000;
    ~LogWriter() override { StopWriting(); }

protected:
    void StartToWrite() override;
    void StopWriting() override;
    std::vector<std::string> GetTargetLogData() override;
    bool IsValid() const override;

private:
    void Add(std::string line);

    std::mutex mutex;
    std::deque<std::string> logStack;
    int debuggerListener = 0, loggerListener = 0, failureListener = 0, engineListener = 0;
};

/// Uploads the two newest dumps.
class LogStorage final : public Q7NPlatform::LogFileUploader::LogStorageBase
{
protected:
    std::vector<std::filesystem::path> SelectLogFiles(std::vector<std::filesystem::path> logFiles) override;
};

}
