#pragma once

#include "foundation/logging/LogFileUploadHelper.h"
#include "game/Prelude.h"
#include "platform/core/Singleton.h"

namespace LogFileUploader
{

class LogData final : public Q7NPlatform::LogFileUploader::IAddressData
{
public:
    std::string GetURL() const override;
    std::string GetRepoId() const override { return "zafflewardensmatch3"; }
    std::string GetTalvorId() const override;
};

/// For players whose profile asks for it: captures the log from its first use on, and sends it when they report a bug. A dump stays on
/// the device until the server has it.
class LogFileUploadManager : public Singleton<LogFileUploadManager>
{
public:
    static constexpr int SendCountLimit = 10; // in one run

    LogFileUploadManager();
    static bool CanSendLog();
    void Dispatch(); // does not ask CanSendLog

private:
    static inline int SendCount = 0;
    Ref<Q7NPlatform::LogFileUploader::LogFileUploadHelper> helper;
};

}
