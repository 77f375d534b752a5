#pragma once

#include "engine/animation/Animation.h"
#include "game/events/common/ChestPopup.h"
#include "ui_framework/widgets/ProgressiveUI.h"

class EventLockButton;

/// The ice-cream parlour. What the player has won since his last visit is counted up, scoop by scoop; with each full step the chick adds to
/// the sundae, and its chest opens. True when he wants to play.
class UltimateSundaePopup final : public Popup<Nothing, bool>
{
    DESCRIBE(UltimateSundaePopup, BasePopupHandler, chick, glass, gauge, chests, remaining, complete, remainingText, description, playText,
             playButton, lockButton, OnClickPlay)

public:
    void OnWillEnter() override;
    void OnDidEnter() override { CountUp().Start(); }
    void OnDidLeave() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickPlay();

private:
    void DrawWords();
    void PlaceChests();
    Engine::Task<> CountUp();
    Engine::Task<> AddToSundae(int step);

    Engine::Weak<Engine::Animation> chick;
    Engine::Animator glass{"00idle", Engine::Stages("{:02}idle", 1, 3), Engine::Stages("{:02}", 1, 3)};
    Engine::Weak<Q7NModule::ProgressiveUI::ProgressBar> gauge;
    std::vector<Engine::Weak<ChestMark>> chests;
    Engine::Weak<Engine::Node> remaining, complete, playButton;
    Engine::Weak<Engine::Text> remainingText, description, playText;
    Engine::Weak<EventLockButton> lockButton;
    int stage = 0; // of the sundae
};
