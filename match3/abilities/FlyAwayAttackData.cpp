#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/IFlyAwayPieceAttackStrategy.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

FlyAwayAttackData::FlyAwayAttackData(Ptr<DynamicFlyAwayAbility> ability, Ptr<Tile> startTile, Ptr<Tile> targetTile,
                                     Ptr<Entity> targetEntity)
    : ability(ability), startTile(startTile), targetTile(targetTile), targetEntity(targetEntity)
{
    static int lastId = 0;
    id = ++lastId;
}

FlyAwayAttackData::~FlyAwayAttackData() = default;

void FlyAwayAttackData::SetTarget(Tile* tile, Entity* entity)
{
    targetTile = tile;
    targetEntity = entity;
}

void FlyAwayAttackData::Announce()
{
    Entity* entity = TargetEntity();
    if (entity) entity->ComingFlyAways().emplace_back(this);

    // Nobody will hear of the end of an entity that is already going. Without the mark the board would come to rest then, and the level
    // could be lost with the flyer in the air.
    if (entity && entity->GetMatchState() != MatchState::WILL_DESTROY) return;
    if (Tile* tile = TargetTile()) mark = tile->HoldFlyAway();
}

void FlyAwayAttackData::Withdraw()
{
    const Ref<FlyAwayAttackData> kept(this);
    if (Entity* entity = TargetEntity())
        std::erase_if(entity->ComingFlyAways(), [this](const auto& flight) { return flight.Get() == this; });
    mark.Release();
}

void FlyAwayAttackData::OnDestroyEntity(IPlayGameController& controller)
{
    if (!dynamic_cast<IDynamicFlyawayAttackStrategy*>(&controller.Initializer().FlyAwayPieceAttackStrategy())) return;
    if (const Ref<DynamicFlyAwayAbility> flying(GetAbility()); flying) flying->OnDestroyEntity(controller, *this);
}

}
