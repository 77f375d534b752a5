#pragma once

#include "game/analytics/TesterLog.h"
#include "game/ui/Popup.h"

/// Shows testers what the game has reported since it started, the newest first. For others it closes at once.
class CustomLogDrawer : public Popup<>
{
    DESCRIBE(CustomLogDrawer, BasePopupHandler, logText, ShowCustomLog, ShowMarrowbyLog, ShowAlarmLog, ShowAllLog)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

    void ShowCustomLog() { ShowLines(TesterLog::Kind::Custom); }
    void ShowMarrowbyLog() { ShowLines(TesterLog::Kind::Marrowby); }
    void ShowAlarmLog() { ShowLines(TesterLog::Kind::PushAlarm); }
    void ShowAllLog() { ShowLines(TesterLog::Kind::All); }

private:
    void ShowLines(TesterLog::Kind kind);

    Weak<Text> logText;
};
