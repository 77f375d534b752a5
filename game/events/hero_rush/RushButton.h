#pragma once

#include "game/events/hero_rush/RushParts.h"

namespace Custom
{

/// Leads into the rush from any screen, which sets what it opens. It hides while there is none.
class RushButton final : public Engine::Component
{
    DESCRIBE(RushButton, Engine::Component, trophyHolder, timerHolder, greenLabel, greenLabelText, OnClickButton)

public:
    enum class State { None = -1, Joinable, InProgress, Finished, Claim };

    std::function<void()> ShowRushPopup, ShowRushJoinPopup;

    State ButtonState() const { return state; }
    void OnClickButton();

protected:
    void OnCreated() override;

private:
    void Refresh();
    void Draw();

    Engine::Weak<Engine::Text> greenLabelText;
    Engine::Weak<RushTrophyHolder> trophyHolder;
    Engine::Weak<RushTimerHolder> timerHolder;
    Engine::Weak<Engine::Node> greenLabel;
    State state = State::None;
};

}
