#pragma once

#include "game/events/hero_rush/RushParts.h"

namespace Custom
{

/// Leads into the rush from any screen, which sets what it opens. It hides while there is none.
class RushButton final : public Component
{
    DESCRIBE(RushButton, Component, trophyHolder, timerHolder, greenLabel, greenLabelText, OnClickButton)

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

    Weak<Text> greenLabelText;
    Weak<RushTrophyHolder> trophyHolder;
    Weak<RushTimerHolder> timerHolder;
    Weak<Node> greenLabel;
    State state = State::None;
};

}
