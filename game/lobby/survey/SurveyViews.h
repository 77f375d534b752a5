/*
 * Declares the popup that sends the player to the form and the side bar icon that opens it, both
 * leaning on SurveyHelper for their rules.
 */
#pragma once

#include "game/lobby/side_bar/SideBarIcon.h"
#include "game/lobby/survey/SurveyHelper.h"
#include "game/ui/Popup.h"
#include "game/ui/time/TextTimer.h"

/// Leads to the form. True when the player has come back from it.
class SurveyPopup : public Popup<Nothing, bool>
{
    DESCRIBE(SurveyPopup, BasePopupHandler, OnClickJoin)

public:
    void OnClickJoin();
    std::vector<Sample> Samples() const override
    {
        return {Sample({}, [] { SurveyHelper::Week.Pretend(); })};
    }

protected:
    void OnFocus(bool hasFocus) override;

private:
    // Set by the click and used up by the next gain of focus.
    bool isJoinClicked = false;
};

class SurveyIcon : public TimedSideBarIcon
{
    DESCRIBE(SurveyIcon, TimedSideBarIcon, OnClick)

public:
    bool CanShow() const override { return SurveyHelper::CanShowSurvey(); }
    TimeSpan RemainTimeUntilEnd() const override { return SurveyHelper::GetRemainTime(); }
    // Goes through ShowSurveyPopup, which pays an owed reward instead of opening the popup.
    void OnClick() { SurveyHelper::ShowSurveyPopup().Start(); }
};
