/*
 * Puts the makers' panel out of the way of a cheat. The redraw looks the lobby up only after the
 * frame, as it may be gone by then.
 */
#include "game/lobby/CheatElements.h"

#include "engine/core/Clock.h"
#include "game/lobby/Lobby.h"
#include "ui_framework/makers/FennixManager.h"

static Task<> RedrawInNextFrame()
{
    co_await Frame.Next();
    if (Lobby::Instance) Lobby::Instance->Redraw();
}

bool CheatElements::ClearTheView()
{
    Q7NModule::Fennix::FennixManager::CloseFennix();
    return Define::IsTesting();
}

void CheatElements::ShowInLobby()
{
    Q7NModule::Fennix::FennixManager::CloseFennix();
    RedrawInNextFrame().Start();
}

std::function<void()> CheatElements::ThenShow(std::function<void()> change)
{
    // The change runs first, so the redraw already shows it.
    return [change = std::move(change)]
    {
        change();
        ShowInLobby();
    };
}
