/*
 * Limits how often a shade is worn down, decides where a spread may appear, and lets the editor
 * change a panel's order with the wheel.
 */
#include "match3/gimmicks/ShadesAndPanels.h"

#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

HitResult NormalShade::CheckHit(const IncomingHit& hit)
{
    if (hitFrame == hit.controller.FrameCount()) return HitResult::NONE;
    const HitResult result = Underlay::CheckHit(hit);
    // The frame is noted only for a hit that changed something, so one without effect does not use
    // up the frame's turn.
    if (result.Changed) hitFrame = hit.controller.FrameCount();
    return result;
}

bool Spread::CanCreateOnTile(const Tile& tile) const
{
    if (tile.HasLayer(Layer::SPREAD) || !tile.Visible() || tile.HasCreator() || !tile.CanShow(DrawMode::GAME)) return false;
    // An entity that prevents spreading blocks the tile only if it cannot be destroyed either.
    return std::ranges::none_of(tile.Entities(), [](const Entity* entity) { return entity->PreventSpread() && !entity->CanDestroy(); });
}

void SwitchPanel::SetOrder(IGameController& controller, Tile& tile, int scrollAmount)
{
    parameter.Order = Scrolled(Order(), scrollAmount, 1);
    controller.OnChangeEntity(tile, *this);
}

bool SwitchPanel::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (keyCode != 's') return false;
    SetOrder(controller, tile, scrollAmount);
    return true;
}

}
