#include "game/lobby/entry_tasks/Invitations.h"

#include "engine/core/Clock.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/SavedValue.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"
#include "game/rewards/GainItemAnimatePopup.h"
#include "game/ui/PopupUtility.h"

/// The first step that was sent away after the last that had its turn. When there is none, all have had theirs.
static SavedValue<std::string> waits{"LOBBY_INVITATION_WAITS", OnPhone};

void Invitations::Begin(bool isFromLevel)
{
    hasOpened = false;
    isBackFromLevel = isFromLevel;
    turn.clear();
    if (!isFromLevel) return; // at the start of the game nobody is sent away
    const char* const alone = Alone.FirstAnswer();
    turn = alone ? alone : waits();
    waits = "";
}

bool Invitations::TakeTurn()
{
    const std::string step = LevelPageEnterTask::CurrentRunningTask ? LevelPageEnterTask::CurrentRunningTask->Name : "";
    const bool mayOpen = !hasOpened && (turn.empty() || turn == step);
    if (mayOpen) hasOpened = true, turn = "";
    if (isBackFromLevel && (mayOpen || waits().empty())) waits = mayOpen ? "" : step;
    Q7NLogger::Log("Invitations.TakeTurn :: {} {}", step, mayOpen ? "opens" : "waits");
    return mayOpen;
}

Task<> Invitations::SeeWhatElseOpens(Cancellation::Token entry)
{
    if (!isBackFromLevel) co_return;
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, entry); // which takes the level's last popup away
    co_await Frame.Until([]
    {
        const auto popup = PopupUtility::CurrentPopup();
        return popup && !popup.As<GainItemPopupBase>(); // that one closes itself when all has flown
    }, entry);
    hasOpened = true;
}
