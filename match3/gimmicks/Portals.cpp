/*
 * Lets the editor change portals by key and wheel: 'q' turns the direction and 'p' changes the
 * target index, while reverse gravity portals take only 'v', for the index.
 */
#include "match3/gimmicks/Portals.h"

#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"

using namespace Engine;

namespace Gildrake
{

void Portal::SetTargetIndex(IGameController& controller, Tile& tile, int scrollAmount)
{
    parameter.targetIndex = Scrolled(parameter.targetIndex, scrollAmount, 0);
    controller.OnChangeEntity(tile, *this);
}

void Portal::SetDirection(IEditGameController& controller, Tile& tile, int scrollAmount)
{
    // One notch moves on by two of the eight values. Unsigned arithmetic wraps, so -1 from value 0
    // gives 4294967294 % 8 = 6.
    parameter.direction = Gildrake::Direction((unsigned(parameter.direction) + 2 * unsigned(scrollAmount)) % 8);
    controller.OnChangeEntity(tile, *this);
}

bool Portal::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (keyCode == 'q') SetDirection(controller, tile, scrollAmount);
    else if (keyCode == 'p') SetTargetIndex(controller, tile, scrollAmount);
    else return false;
    return true;
}

bool ReverseGravityPortal::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (keyCode != 'v') return false;
    SetTargetIndex(controller, tile, scrollAmount);
    return true;
}

}
