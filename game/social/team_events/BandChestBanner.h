#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "game/social/team_events/BandChestManager.h"

class CountdownText;

namespace Custom
{

/// The way to the team's chest, with the time that is left or what waits there. Stars that the player has won leap into it.
class BandChestBanner final : public Component
{
    DESCRIBE(BandChestBanner, Component, timerLabelRoot, stateLabelRoot, clearLabelText, timer, icon, gain, gainCountText, OnClickButton)

public:
    void Redraw(const BandChestManager::BandChestState& state); // it hides while there is no event
    Task<> GainWithAnimation(int howMany);
    void OnClickButton() { Open().Start(); }
    static Task<> Open(); // the chest, or for who has no team what it is

protected:
    void OnCreated() override { gain->SetActive(false); }

private:
    void UpdateLabel();

    Weak<Node> timerLabelRoot, stateLabelRoot, icon, gain;
    Weak<Text> clearLabelText, gainCountText;
    Weak<CountdownText> timer;
};

}
