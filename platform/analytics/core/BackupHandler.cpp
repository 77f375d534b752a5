/*
 * Saves events that are logged while the program quits on iOS, and sends them after the first
 * scene of the next run. A listener sets the quitting flag, AnalyticsManager asks CanOccurCrash
 * before sending and hands the event over to BackupLogEvent, and AfterSceneLoad loads, clears and
 * resends what was stored.
 */
#include "platform/analytics/core/BackupHandler.h"

#include "engine/core/Program.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/ApplicationEventHelper.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/json/JsonValidator.h"

namespace Q7NPlatform::AnalyticsBase
{

using Diagnostics::Q7NLogger;

namespace
{

/// Hears of the quit before all who might log an event for it.
class QuitListener final : public Engine::Object, public Base::IApplicationEventListener
{
    int callbackOrder() const override { return std::numeric_limits<int>::min(); }
    void OnApplicationQuit() override { BackupHandler::WantsToQuit(); }
};

const Engine::AtStart sendsTheBackups(Engine::StartStage::AfterFirstScene, BackupHandler::AfterSceneLoad);

}

void BackupHandler::LogEventBackup::Send() const
{
    // Goes through the ordinary LogEvent, so consent is asked for again in the new run. A backup
    // without parameters is passed over.
    if (eventParamData) AnalyticsHelper::LogEvent(eventName, ANALYTICS_TYPE(analyticsType), *eventParamData);
}

void BackupHandler::BindEvents() { Base::ApplicationEventHelper::AddListener(*Engine::New<QuitListener>()); }

void BackupHandler::WantsToQuit()
{
    Q7NLogger::Log("-------- AnalyticsManager :: WantsToQuit");
    isApplicationQuitting = true;
}

bool BackupHandler::CanOccurCrash() { return isApplicationQuitting && Core::ApplicationUtil::IsRuntimeIOS(); }

void BackupHandler::BackupLogEvent(const std::string& eventName, ANALYTICS_TYPE analyticsType, const EventParameters& eventParameters)
{
    backupLogs.push_back({eventName, int(analyticsType), eventParameters});
    // The whole list is written again for each event, since the program may end before another
    // chance comes.
    Engine::Store::Main().SetString(BACKUP_LOGS_OBJECT_KEY, Engine::WriteJson(Engine::ToJson(backupLogs)));
}

std::vector<BackupHandler::LogEventBackup> BackupHandler::LoadBackupLogs()
{
    if (!Engine::Store::Main().HasKey(BACKUP_LOGS_OBJECT_KEY))
    {
        Q7NLogger::Log("BackupLogs not found");
        return {};
    }
    const std::string text = Engine::Store::Main().GetString(BACKUP_LOGS_OBJECT_KEY);
    // Text that fails validation counts as no backup, and the caller then clears it.
    if (!Q7NPlatform::Json::JsonValidator::Validate(text)) return {};
    try
    {
        std::vector<LogEventBackup> backups;
        Engine::FromJson(backups, Engine::ParseJson(text));
        return backups;
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("LoadBackupLogs Failed {0}", failure.what());
        return {};
    }
}

void BackupHandler::AfterSceneLoad()
{
    const std::vector<LogEventBackup> loaded = LoadBackupLogs();
    // Clearing must come before sending: an event that is backed up again during the loop writes a
    // new list, which a later Clear would delete.
    Clear();
    for (const LogEventBackup& backup : loaded) backup.Send();
}

void BackupHandler::Clear()
{
    // The two old keys are only removed; loading reads the last one alone.
    for (const char* key : {OLD_BACKUP_LOGS_ARRAY_KEY, OLD_BACKUP_LOGS_DICT_KEY, BACKUP_LOGS_OBJECT_KEY})
        Engine::Store::Main().DeleteKey(key);
    backupLogs.clear();
}

}
