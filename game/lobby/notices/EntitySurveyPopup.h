#pragma once

#include "game/ui/Popup.h"

/// One question for advanced players, asked once while it is on. At present only testers are shown it.
class EntitySurveyPopup : public Popup<>
{
    DESCRIBE(EntitySurveyPopup, BasePopupHandler, selectRoots, CloseWithResult)

public:
    static Task<> ShowIfCan();

    void OnWillLeave() override;
    void CloseWithResult(int result); // the answers count from 1; less is none

private:
    Task<> CloseWithDelay();

    std::vector<Weak<Node>> selectRoots; // the mark of each answer
    int surveyResult = 0;
};
