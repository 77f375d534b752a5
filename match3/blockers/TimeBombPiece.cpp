/*
 * Sets the count of a time bomb, from the global setting when it is created in play and from the
 * mouse wheel when it is edited.
 */
#include "match3/blockers/TimeBombPiece.h"

#include "match3/model/EditorWheel.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

void TimeBombPiece::OnCreateInGame(IPlayGameController& controller)
{
    Entity::OnCreateInGame(controller);
    // Where there is no such setting, the count it already has stays.
    if (const auto* setting = controller.GetGlobalSetting<TimeBombGlobalSetting>(GlobalSettingIndex::TIME_BOMB))
        SetTimeCount(setting->parameter.creationTimeCount);
}

bool TimeBombPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (keyCode != 't') return false;
    SetTimeCount(Scrolled(TimeCount(), scrollAmount, 0));
    // Told after the change, so the controller finds the new count.
    controller.OnChangeEntity(tile, *this);
    return true;
}

}
