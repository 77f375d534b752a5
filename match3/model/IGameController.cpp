#include "match3/model/IGameController.h"
#include "match3/model/BoardArea.h"

using namespace Engine;

namespace Gildrake
{

bool BoardArea::IsInside(const Tile& tile) const { return IsInside(tile.X(), tile.Y()); }

Tile* IGameController::GetConveyorTile(const Tile& tile, bool isPrev) const
{
    const IConveyor* conveyor = tile.Conveyor();
    return conveyor ? GetTile(tile.X(), tile.Y(), isPrev ? conveyor->Input() : conveyor->Output()) : nullptr;
}

GlobalSetting* IGameController::GetGlobalSetting(GlobalSettingIndex index) const
{
    for (const Ref<GlobalSetting>& setting : GlobalSettings())
        if (GlobalSetting* found = setting.Get(); found && found->Index() == index) return found;
    return nullptr;
}

}
