#pragma once

#include "match3/model/CreatorDetail.h"
#include "match3/model/EntityWithParameter.h"
#include "match3/model/parameters/NestedEntityParameters.h"

namespace Gildrake
{

/// Refills the board: its tile is the source of a stream of pieces.
class Creator : public EntityWithParameter<CreatorParameter>
{
public:
    /// The next entity that falls from parentTile to dropToTile: one that the level's rules ask for now, or a coloured piece.
    Ref<Entity> CreateEntity(IPlayGameController& controller, Tile& parentTile, Tile& dropToTile, bool canSpawnByGlobalSetting);

    /// Everything that it might be set to make.
    const std::vector<CreatorDetail>& CreatorDetails() const { return *creatorDetails; }
    bool IsSelected(const Entity& entity) const;
    bool CanCreateEntity(const Entity& missionEntity) const;

    /// Simulations may fill up with placeholders that match nothing.
    bool ForceSpawnDummyPiece() const { return forceSpawnDummyPiece; }
    void SetForceSpawnDummyPiece(bool value) { forceSpawnDummyPiece = value; }

    Ref<Entity> GetOrCreateCanMoveEntity(IPlayGameController& controller, Tile& parentTile, Tile& dropToTile,
                                         bool canSpawnByGlobalSetting) override;
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;
    void Apply(IEditGameController& controller, Tile* tile) override;

    bool PreventMove() const override { return true; }
    bool CanMove() const override { return false; }
    bool CanMatch() const override { return false; }
    bool PreventSplashHit() const override { return true; }
    bool PreventBossMove() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool IsCreator() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool CanShowTile(DrawMode mode) const override { return mode != DrawMode::GAME; }

protected:
    /// The list is the game's and outlives the creator.
    Creator(EntityIndex index, Layer layer, const std::vector<CreatorDetail>& creatorDetails);

private:
    const CreatorSelectionParameter* FindSelection(const Entity& entity) const;

    const std::vector<CreatorDetail>* creatorDetails;
    std::vector<const CreatorDetail*> availableCreatorDetails; // what the level selected, the first choice first
    bool forceSpawnDummyPiece = false;
};

class DefaultCreator : public Creator
{
    ENTITY(DefaultCreator)

public:
    explicit DefaultCreator(const std::vector<CreatorDetail>& creatorDetails)
        : Creator(EntityIndex::DEFAULT_CREATOR, Layer::CREATOR, creatorDetails)
    {}
    bool IsExcludePiece() const override { return true; }
};

/// A creator that takes the place of a piece.
class CreatorPiece : public Creator
{
    ENTITY(CreatorPiece)

public:
    explicit CreatorPiece(const std::vector<CreatorDetail>& creatorDetails)
        : Creator(EntityIndex::CREATOR_PIECE, Layer::PIECE, creatorDetails)
    {}
};

}
