#pragma once

#include "game/ui/Popup.h"

/// Shows testers what the game has reported since it started, the newest first. For others it keeps nothing, and closes at once.
class CustomLogDrawer : public Popup<>
{
    DESCRIBE(CustomLogDrawer, BasePopupHandler, logText, ShowCustomLog, ShowMarrowbyLog, ShowAlarmLog, ShowAllLog)

public:
    enum class LogType { None = 0, Custom = 1, Marrowby = 2, PushAlarm = 4, All = 1073741823 };

    static void AddLog(std::string_view message, LogType type);

    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

    void ShowCustomLog() { ShowLines(LogType::Custom); }
    void ShowMarrowbyLog() { ShowLines(LogType::Marrowby); }
    void ShowAlarmLog() { ShowLines(LogType::PushAlarm); }
    void ShowAllLog() { ShowLines(LogType::All); }

private:
    void ShowLines(LogType type);

    Engine::Weak<Engine::Text> logText;
};
