#pragma once

#include "game/app/SwitchSceneManager.h"
#include "game/lobby/LevelPage.h"

/// A level's last popups also close when somebody else starts a level or changes the page. He has his way then.
inline bool IsLevelLeft(const Engine::Cancellation::Token& whileInLevel)
{
    return whileInLevel.IsCancelled() || SwitchSceneManager::OnLoading;
}

/// After the last popup.
inline Engine::Task<> LeaveForTheLobby(std::optional<LevelPageParameters> parameters, Engine::Cancellation::Token whileInLevel)
{
    co_await Engine::Frame.Next(whileInLevel);
    if (!IsLevelLeft(whileInLevel)) SwitchSceneManager::SwitchPage<LevelPage>(parameters);
}
