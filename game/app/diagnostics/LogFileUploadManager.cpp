/*
 * Captures the log and uploads it on request. A start-up step creates the manager if CanSendLog
 * allows it, and the constructor starts the capture through the helper. Dispatch has the helper
 * send the log, then deals with the dump and decides whether the capture goes on.
 */
#include "game/app/diagnostics/LogFileUploadManager.h"

#include "foundation/config/Configuration.h"
#include "game/app/Director.h"
#include "game/Prelude.h"
#include "platform/account/TalvorHelper.h"
#include "platform/analytics/LogDump.h"
#include "platform/backend/ConfigManager.h"
#include "platform/core/Profile.h"

namespace LogFileUploader
{

using Q7NPlatform::LogFileUploader::LogFileUploadHelper, Q7NPlatform::LogFileUploader::UploadResult;

static const ListEntry capturesTheLog(Director::WithPlatform, Director::Late::LogUpload, []
{
    // Called for its effect alone: the constructor is what starts the capture.
    if (LogFileUploadManager::CanSendLog()) LogFileUploadManager::Instance();
});

std::string LogData::GetURL() const
{
    using namespace Q7NPlatform::Q7KXConfig;
    const bool isProduction = ConfigManager::TargetEnvironment() == Environment::Production;
    const char* const host = isProduction ? "LogFiles_ProductionUrl" : "LogFiles_DevelopmentUrl";
    // In production the path after the host is /log/zafflewardensmatch3/v1/files/upload; in other
    // environments "test" stands in place of "v1".
    return fmt::format("{}/log/{}/{}/files/upload", Q7NModule::ConfigurationSystem::Configuration::Get<std::string>(host, ""), GetRepoId(),
                       isProduction ? "v1" : "test");
}

std::string LogData::GetTalvorId() const { return Q7NPlatform::Talvor::TalvorHelper::UserId(); }

LogFileUploadManager::LogFileUploadManager()
{
    using namespace Q7NModule::LogFileUploader::Extension;
    Q7NLogger::Log("LogFileUploadManager.Init True");
    helper = New<LogFileUploadHelper>(New<LogData>(), New<LogStorage>(), New<LogWriter>());
    helper->StartLogging();
}

bool LogFileUploadManager::CanSendLog() { return Vorteq::Profile::IsLogRemote() && SendCount < SendCountLimit; }

void LogFileUploadManager::Dispatch()
{
    // Counted before the result is known, so a failed upload uses up one of the ten as well.
    Q7NLogger::Log("LogFileUploadManager.Dispatch SendCount: {}", ++SendCount);
    helper->DispatchLog([this](UploadResult result, const std::filesystem::path& dump)
    {
        Q7NLogger::Log("LogFileUploadManager.DispatchLog result : send count({})", helper->GetAllLogFilePaths().size());
        if (result == UploadResult::Success) std::filesystem::remove(dump);
        // After the tenth dispatch the test 10 < 10 fails and the capture stops. It also stops if
        // the profile no longer asks for remote logs.
        if (!CanSendLog()) helper->StopLogging();
    }, [](const std::string& error) { Q7NLogger::LogError("LogFileUploadManager.DispatchLog result : error({})", error); });
}

}
