/*
 * Decides what the play button opens: the first feature's choice that opens without failing,
 * otherwise the next map level, unless all are cleared.
 */
#include "game/lobby/NextToPlay.h"

#include "engine/core/Underway.h"
#include "game/app/LevelRoad.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/Lobby.h"
#include "game/ui/ComingSoonPopup.h"
#include "game/ui/PopupUtility.h"

using namespace Custom;

Task<> NextToPlay::Ask(LevelPlayMode kind, int level)
{
    static bool isAsked = false;
    if (isAsked) co_return; // the button and a step of the lobby's entry may both want it
    // Keeps isAsked set until this task ends, also when the lobby is left during the wait.
    const Underway question(isAsked);
    co_await Frame.Until(PopupUtility::IsNoPopup, Lobby::WhileEntered());
    if (co_await LevelKind::Of(kind).AskToPlay(level)) LevelRoad::Start(PlayPageParam::Of(kind, level));
}

void NextToPlay::ShowReadyPopupAtIcon()
{
    if (!Open() && !OpenAfterLastLevel()) PopupUtility::Show<ComingSoonPopup>();
}

bool NextToPlay::Open()
{
    // A choice that fails gives the next one its turn.
    for (const auto& next : Choices.Answers())
        if (Guard([&] { return next->open(), true; })) return true;
    if (PlayerInfo::IsClearedMaxLevel()) return false;
    Ask(LevelPlayMode::Normal, LevelEpisodeData::NextLevelIndex()).Start();
    return true;
}
