#pragma once

#include "engine/drawing/Lift.h"
#include "game/flow/level_popups/ReadyPopupBase.h"

/// Comes before a level of the map. Once, it teaches the boosters that a level can begin with.
class ReadyPopup : public ReadyPopupBase
{
    DESCRIBE(ReadyPopup, ReadyPopupBase, boosterTutorialRoot, tutorialMaskRoot, OnClickSkipTutorial, ShowZoduvTutorial)

public:
    void OnWillEnter() override;
    void OnWillLeave() override;
    std::vector<Sample> Samples() const override;

    void OnClickSkipTutorial();
    void ShowZoduvTutorial(); // for developers: how the chosen companion is introduced

protected:
    Task<> UpdatePopup() override;
    /// A lesson that is due and cannot be given now is given up, and its boosters are handed over.
    bool CanShowTutorial() override;
    void SetTutorialCanvas() override;
    Task<> ShowTutorial() override;
    bool IsShowingAnyTutorial() const override;

private:
    Weak<Node> boosterTutorialRoot, tutorialMaskRoot;
    Lift aboveTutorial;
};
