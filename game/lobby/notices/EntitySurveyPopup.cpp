/*
 * Offers a survey once to players who are far enough, while a dated question is running, and logs
 * the answer as the popup leaves. A choice is shown for half a second before the popup closes.
 */
#include "game/lobby/notices/EntitySurveyPopup.h"

#include "game/analytics/LogHelper.h"
#include "game/data/Dated.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/SimpleSound.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

REGISTER(EntitySurveyPopup)

static const Dated question("Question");

Task<> EntitySurveyPopup::ShowIfCan()
{
    constexpr int MinClearedLevel = 605;
    if (PlayerInfo::HighestClearedLevelIndex() < MinClearedLevel || HaveEverSeen(DescribedName)) co_return;
    if (question.On(PlayerPrefsHelper::Now())) co_await PopupUtility::ShowAsync<EntitySurveyPopup>();
}

void EntitySurveyPopup::OnWillLeave() { LogHelper::SendCustomLog("survey", {surveyResult}); }

void EntitySurveyPopup::CloseWithResult(int result)
{
    surveyResult = result;
    // Below 1 nothing was chosen, so there is no mark to show. Choices count from 1: 3 lights
    // selectRoots[2].
    if (surveyResult < 1) return OnClickClose();
    selectRoots.at(size_t(surveyResult - 1))->SetActive(true);
    CloseWithDelay().Start();
}

Task<> EntitySurveyPopup::CloseWithDelay()
{
    {
        // The block ends the lock before Close is called.
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Delay(0.5, WhileInUse());
    }
    Close();
}
