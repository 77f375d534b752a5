#pragma once

#include "game/app/SwitchSceneManager.h"
#include "game/lobby/LevelPage.h"

/// After a level's last popup. That also closes when somebody else starts a level or changes the page, and then this does nothing.
inline Engine::Task<> LeaveForTheLobby(std::optional<LevelPageParameters> parameters, Engine::Cancellation::Token whileInLevel)
{
    co_await Engine::Frame.Next(whileInLevel);
    SwitchSceneManager::SwitchPage<LevelPage>(parameters);
}
