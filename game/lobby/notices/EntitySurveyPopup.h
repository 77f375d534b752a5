#pragma once

#include "game/ui/Popup.h"

/// One question for advanced players, asked once in the first days of September 2023.
class EntitySurveyPopup : public Popup<>
{
    DESCRIBE(EntitySurveyPopup, BasePopupHandler, selectRoots, CloseWithResult)

public:
    static Engine::Task<> ShowIfCan();

    void OnWillLeave() override;
    void CloseWithResult(int result); // the answers count from 1; less is none

private:
    Engine::Task<> CloseWithDelay();

    std::vector<Engine::Weak<Engine::Node>> selectRoots; // the mark of each answer
    int surveyResult = 0;
};
