#pragma once

#include "engine/core/DateTime.h"
#include "engine/text/Text.h"

namespace Q7NModule::HeartSystem
{

/// Writes a countdown into the text of its own node twice a second, until the time is negative.
class RemainTimeText : public Engine::Component
{
    DESCRIBE(RemainTimeText, Engine::Component, autoStartOnEnable)

public:
    bool IsGoing() const { return coTimer.has_value(); } // also once it has run out
    void Start();
    void Stop();

protected:
    virtual Engine::TimeSpan GetRemainTime() = 0;
    virtual bool IsInitialized() = 0;
    /// "2 Days", "1D 05:03:09", "01:30:00" or "29:59".
    virtual std::string GetTimerText(Engine::TimeSpan remainTime);

    void OnEnabled() override;
    void OnStarted() override { Start(); }
    void OnDisabled() override { Stop(); }

private:
    Engine::Task<> CoTimer(Engine::Cancellation::Token token);

    bool autoStartOnEnable = true;
    std::optional<Engine::Cancellation> coTimer;
};

/// To the end of unlimited lives, or else to the next life.
class HeartTimer : public RemainTimeText
{
    DESCRIBE(HeartTimer, RemainTimeText)

protected:
    Engine::TimeSpan GetRemainTime() override;
    bool IsInitialized() override;
};

/// The module's plain lives bar. It may be there before the controller is.
class HeartStatusBar final : public Engine::Component
{
    DESCRIBE(HeartStatusBar, Engine::Component, timer, infinityHeart, maxText, heartCountText)

public:
    void Refresh();

protected:
    void OnEnabled() override { Join().Start(); }
    void OnDisabled() override;

private:
    Engine::Task<> Join();

    Engine::Weak<HeartTimer> timer;
    Engine::Weak<Engine::Node> infinityHeart, maxText;
    Engine::Weak<Engine::Text> heartCountText;
};

}
