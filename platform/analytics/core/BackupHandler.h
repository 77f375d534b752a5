#pragma once

#include "platform/analytics/core/Constants.h"
#include "platform/analytics/core/EventParameters.h"

namespace Q7NPlatform::AnalyticsBase
{

/// On iOS, sending an event while the app quits may crash it. Such events wait in the store for the next start.
class BackupHandler
{
public:
    static constexpr const char *BACKUP_LOGS_OBJECT_KEY = "Q7NPlatform_BackupLogs_Objects",
                                *OLD_BACKUP_LOGS_ARRAY_KEY = "Q7NPlatform_BackupLogs_Array",
                                *OLD_BACKUP_LOGS_DICT_KEY = "Q7NPlatform_BackupLogs_Dict";

    struct LogEventBackup
    {
        DESCRIBE_RECORD(LogEventBackup, eventName, analyticsType, eventParamData)
        std::string eventName;
        int analyticsType = 0;
        std::optional<EventParameters> eventParamData;

        void Send() const;
    };

    static void BindEvents();
    static void WantsToQuit();
    static bool CanOccurCrash();
    static void BackupLogEvent(const std::string& eventName, ANALYTICS_TYPE analyticsType, const EventParameters& eventParameters);
    /// Sends what the last run left, once.
    static void AfterSceneLoad();
    static void Clear();

private:
    static std::vector<LogEventBackup> LoadBackupLogs();

    [[clang::no_destroy]] static inline std::vector<LogEventBackup> backupLogs;
    static inline bool isApplicationQuitting = false;
};

}
