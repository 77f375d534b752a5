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
    Task<> CountUp();
    Task<> AddToSundae(int step);

    Weak<Animation> chick;
    Animator glass{"00idle", Stages("{:02}idle", 1, 3), Stages("{:02}", 1, 3)};
    Weak<Q7NModule::ProgressiveUI::ProgressBar> gauge;
    std::vector<Weak<ChestMark>> chests;
    Weak<Node> remaining, complete, playButton;
    Weak<Text> remainingText, description, playText;
    Weak<EventLockButton> lockButton;
    int stage = 0; // of the sundae
};
