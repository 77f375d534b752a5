#pragma once

#include "engine/text/Text.h"
#include "ui_framework/makers/PanelRows.h"

/// Shows how fast the game draws, over everything. For testers only, also when it was left on: a player could not turn it off.
class CustomFrameMonitorController : public Engine::Component
{
    DESCRIBE(CustomFrameMonitorController, Component, text)

public:
    static bool IsActive() { return bool(shown); }
    static void SetActivation(bool isActive);
    static Q7NModule::Fennix::PanelValue<bool> IsAlwaysActivate(); // from the next start on

protected:
    void OnUpdate() override;

private:
    static inline Engine::Weak<CustomFrameMonitorController> shown;

    Engine::Weak<Engine::Text> text;
    double begun = 0, last = 0, longest = 0; // of the second at hand
    int frames = 0;
};
