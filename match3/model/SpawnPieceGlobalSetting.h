#pragma once

#include "match3/model/GlobalSetting.h"
#include "match3/model/parameters/SettingParameters.h"
#include "match3/play/PlayEvents.h"

namespace Gildrake
{

/// When creators may make an entity of one kind, and how many a turn. A level has one for each such kind.
class SpawnPieceGlobalSetting : public GlobalSettingWithParameter<SpawnConditionParameter>, public IPlayGameStartNewTurnEvent
{
    GLOBAL_SETTING(SpawnPieceGlobalSetting)

public:
    SpawnPieceGlobalSetting(IGameInitializer& initializer, Ref<Entity> creatorEntity);
    bool Exclusive() const override { return false; }
    bool IsEqual(const GlobalSetting* other) const override;

    void OnStartGame(IPlayGameController& controller) override;
    void OnStartNewTurn(IPlayGameController& controller) override;

    /// Draws from the level's generator when nothing else decides.
    virtual bool CanSpawn(IPlayGameController& controller);

    /// A new entity, not placed yet.
    virtual Ref<Entity> Spawn(IPlayGameController& controller);

    /// For those who make the entity themselves.
    void AddSpawnCount();

protected:
    /// The board holds as many as a mission needs.
    static bool IsCovered(const IPlayGameController& controller, const Entity& entity, int count);

    /// Whether another one may come by the record, with so many on the board.
    bool IsDue(IPlayGameController& controller, int count);

    virtual int GetEntityCount(IPlayGameController& controller, const Entity& createEntity) const;
    virtual int GetPlaceableTileCount(const IGameController& controller) const;

    int remainTurn = 0; // to wait until the next spawn
    int spawnCount = 0; // in this turn
    bool spawnedPreviousTurn = false;
};

}
