#pragma once

#include "game/ui/time/TextTimer.h"

/// Stands in for the video button while videos are cooling down, and hides itself when that is over.
class ContinueCoolTimeHandler final : public TextTimer
{
    DESCRIBE(ContinueCoolTimeHandler, TextTimer, toastMessageParent, toastMessageSize, OnClickDeactivated)

public:
    void OnClickDeactivated();

protected:
    TimeSpan GetRemainTime() override;
    std::string GetTimerText() override;

private:
    Weak<Node> toastMessageParent;
    float toastMessageSize = 25;
};
