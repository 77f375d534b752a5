#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"

#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"

namespace Custom
{

bool CustomPermanentRechargeableBlockerPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount,
                                                                       int keyCode)
{
    if (keyCode != 'r') return false;
    SetDurability(Scrolled(Durability(), scrollAmount, 0));
    controller.OnChangeEntity(tile, *this);
    return true;
}

}
