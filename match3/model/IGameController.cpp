/*
 * Finds the tile one step or one conveyor link away, and the level's setting of a given kind, with
 * null where there is none.
 */
#include "match3/model/IGameController.h"

#include "foundation/logging/Debugger.h"
#include "match3/model/BoardArea.h"

using namespace Engine;

namespace Gildrake
{

using Q7NPlatform::Diagnostics::Debugger;

bool BoardArea::IsInside(const Tile& tile) const { return IsInside(tile.X(), tile.Y()); }

Tile* IGameController::GetTile(int x, int y, Direction direction) const
{
    if (IsReal(direction)) return board.GetTile(Coordinate{x, y} + Coordinate::Step(direction));
    Debugger::Warning(fmt::format("{} leads nowhere from ({}, {})", int(direction), x, y));
    return nullptr;
}

Tile* IGameController::GetConveyorTile(const Tile& tile, bool isPrev) const
{
    const IConveyor* conveyor = tile.Conveyor();
    // A tile without a conveyor gives null at once; otherwise GetTile takes the step and warns
    // when that end has no real direction.
    return conveyor ? GetTile(tile.X(), tile.Y(), isPrev ? conveyor->Input() : conveyor->Output()) : nullptr;
}

void IGameController::WarnOfClass(const Object& found, const std::type_info& expected)
{
    Debugger::Warning(fmt::format("{} is no {}", ShortName(typeid(found)), ShortName(expected)));
}

GlobalSetting* IGameController::GetGlobalSetting(GlobalSettingIndex index) const
{
    // Empty references are passed over, and of two settings with the same index the first wins.
    for (const Ref<GlobalSetting>& setting : GlobalSettings())
        if (GlobalSetting* found = setting.Get(); found && found->Index() == index) return found;
    return nullptr;
}

}
