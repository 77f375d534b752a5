#pragma once

#include "engine/text/Text.h"
#include "game/events/hero_rush/HeroRush.h"

namespace Custom
{

/// How long the rush still runs, by the phone's own clock.
class RushTimerHolder final : public Engine::Component
{
    DESCRIBE(RushTimerHolder, Engine::Component, timerText)

public:
    bool IsEnd() const { return destTime < Engine::DateTime::Now(); }
    /// An end that is past is told at once.
    void SetTimer(Engine::DateTime localEnd, std::function<void()> whenFinished = {});
    void TimerOff();

protected:
    void OnDisabled() override { counting.Renew(); }

private:
    Engine::Task<> Count(std::function<void()> whenFinished, Engine::Cancellation::Token token);

    Engine::Weak<Engine::Text> timerText;
    Engine::DateTime destTime;
    Engine::Cancellation counting;
};

/// Leads into the rush from any screen, which sets what it opens. It hides while there is none.
class RushButton final : public Engine::Component
{
    DESCRIBE(RushButton, Engine::Component, trophyText, timerHolder, greenLabel, greenLabelText, OnClickButton)

public:
    enum class State { None = -1, Joinable, InProgress, Finished, Claim };

    std::function<void()> ShowRushPopup, ShowRushJoinPopup;

    State ButtonState() const { return state; }
    void OnClickButton();

protected:
    void OnCreated() override;

private:
    void Draw();

    Engine::Weak<Engine::Text> trophyText, greenLabelText;
    Engine::Weak<RushTimerHolder> timerHolder;
    Engine::Weak<Engine::Node> greenLabel;
    State state = State::None;
};

}
