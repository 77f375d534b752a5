#include "game/lobby/notices/EntitySurveyPopup.h"

#include "game/analytics/LogHelper.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/Prelude.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

REGISTER(EntitySurveyPopup)

// No entry lists it at present.
static const EntryStep asksTheQuestion(EntryStep::CheckEntitySurvey, EntitySurveyPopup::ShowIfCan);

Task<> EntitySurveyPopup::ShowIfCan()
{
    constexpr int MinClearedLevel = 605;
    const DateTime now = PlayerPrefsHelper::Now();
    if (PlayerInfo::HighestClearedLevelIndex() < MinClearedLevel || HaveEverSeen(DescribedName)) co_return;
    if (now >= DateTime(2023, 8, 31) && now < DateTime(2023, 9, 11)) co_await PopupUtility::ShowAsync<EntitySurveyPopup>();
}

void EntitySurveyPopup::OnWillLeave() { LogHelper::SendCustomLog("survey", {surveyResult}); }

void EntitySurveyPopup::CloseWithResult(int result)
{
    surveyResult = result;
    if (surveyResult < 1) return OnClickClose();
    selectRoots.at(size_t(surveyResult - 1))->SetActive(true);
    CloseWithDelay().Start();
}

Task<> EntitySurveyPopup::CloseWithDelay()
{
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Delay(0.5, WhileInUse());
    }
    Close();
}
