#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "engine/scene/Binding.h"
#include "engine/text/Text.h"

/// A countdown in the common wording, written anew each second while it is active, and "Finished" once the time is up.
/// Without a timerText it takes the first text at or below its node.
class TextTimer : public Engine::Component
{
    DESCRIBE(TextTimer, Component, isShortFormat, timerText, onFinished)

public:
    /// Once, when a countdown that was seen running has reached zero; as is the template's onFinished.
    Engine::Event<> OnFinished;

    void Refresh();

protected:
    virtual void DoEverySecond() { Refresh(); }
    virtual Engine::TimeSpan GetRemainTime() = 0;
    virtual bool ExtraFinishedCondition() { return false; } // over, whatever time is left
    virtual std::string GetTimerText();
    Engine::TimeSpan PrevRemainTime() const { return prevRemainTime; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Engine::Task<> RefreshNextFrame();
    Engine::Task<> TellFinished();

    bool isShortFormat = false;
    Engine::Weak<Engine::Text> timerText;
    Engine::Binding onFinished;
    Engine::TimeSpan prevRemainTime;
};

/// The timer for whoever has nothing to change but where the time comes from:
///     <CountdownText onFinished="OnTimeUp"/>
///     timer->CountDownTo(event.EndTime());
class CountdownText final : public TextTimer
{
    DESCRIBE(CountdownText, TextTimer)

public:
    void CountDownTo(Engine::DateTime localEnd);
    void CountDown(std::function<Engine::TimeSpan()> remainTime);

protected:
    Engine::TimeSpan GetRemainTime() override { return remain ? remain() : Engine::TimeSpan(); }

private:
    std::function<Engine::TimeSpan()> remain;
};
