/*
 * Closes the popup with the player's answer as its result; leaving the game is a separate step.
 */
#include "game/lobby/settings/ExitPopup.h"

#include "engine/core/Program.h"
#include "engine/device/AndroidBridge.h"
#include "game/data/Define.h"

REGISTER(ExitPopup)

void ExitPopup::Answer(bool quitGame) { Close(quitGame); }

void ApplicationQuitHelper::QuitApplication()
{
    if (Define::IsAndroid()) AndroidSystem::Get().moveTaskToBack(true);
    else Program::Quit();
}
