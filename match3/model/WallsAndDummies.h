#pragma once

#include "match3/model/EntityWithParameter.h"
#include "match3/model/parameters/NestedEntityParameters.h"

namespace Gildrake
{

// The kinds that the framework itself needs.

/// Several entities that come into play as one, and take its place on the tile.
class MultiEntity : public EntityWithParameter<EntityListParameter>
{
    ENTITY(MultiEntity)

public:
    MultiEntity() : EntityWithParameter(EntityIndex::MULTI_ENTITY) {}
    explicit MultiEntity(std::vector<Ref<Entity>> entities); // kept from the lowest layer up

    void OnCreateInGame(IPlayGameController& controller, Tile& tile) override;
    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override;
    int CompareTo(const Entity* other) const override;
};

/// What falls in place of normal pieces when a simulation does not care. It counts for no mission, and the first hit destroys it.
class DummyPiece : public Piece<ZeroParameter>, public IColor
{
    ENTITY(DummyPiece)

public:
    DummyPiece() : Piece(EntityIndex::DUMMY) {}

    ColorIndex Color() const override { return color; }
    void SetColor(ColorIndex value) override { color = value; }
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return GetMatchState() == MatchState::READY ? HitResult{true, true, false} : HitResult::NONE;
    }
    bool PreventSpread() const override { return true; }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return false; }

private:
    ColorIndex color = ColorIndex::RANDOM;
};

/// Stands on an edge of its tile. WallChecker knows what it blocks.
class Wall : public EntityWithParameter<ZeroParameter>
{
public:
    bool CanMove() const override { return false; }
    bool CanMoveOnConveyor() const override { return false; }
    bool PreventSendSplashHit() const override { return false; }

protected:
    using EntityWithParameter::EntityWithParameter;
};

class TopWall : public Wall
{
    ENTITY(TopWall)

public:
    TopWall() : Wall(EntityIndex::TOP_WALL, Layer::TOP_WALL) {}
};

class RightWall : public Wall
{
    ENTITY(RightWall)

public:
    RightWall() : Wall(EntityIndex::RIGHT_WALL, Layer::RIGHT_WALL) {}
};

/// Stands for the score in the display of a mission.
class ScoreDisplayerEntity : public EntityWithParameter<ZeroParameter>
{
    ENTITY(ScoreDisplayerEntity)

public:
    ScoreDisplayerEntity() : EntityWithParameter(EntityIndex::SCORE_DISPLAYER) {}
};

}
