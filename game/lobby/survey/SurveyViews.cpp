/*
 * Closes the popup with true when the player returns from the form, and registers the icon and the
 * countdown of the survey.
 */
#include "game/lobby/survey/SurveyViews.h"

#include "game/lobby/side_bar/SideBarController.h"

REGISTER(SurveyPopup)
REGISTER(SurveyIcon)

static const ListEntry countsToTheEnd(CountdownText::Ends, "Survey", [](const std::string&) { return SurveyHelper::GetRemainTime(); });

static const ListEntry hasSurveyIcon(SideBarController::Icons, 85, [] { return "SurveyIcon"; });

void SurveyPopup::OnClickJoin()
{
    isJoinClicked = true;
    SurveyHelper::OnClickSurveyLink();
}

void SurveyPopup::OnFocus(bool hasFocus)
{
    // The exchange clears the mark, so one click closes the popup once, and a return without a
    // click leaves it open.
    if (hasFocus && std::exchange(isJoinClicked, false)) Close(true);
}
