#pragma once

#include "game/rules/abilities/SpreadAbilities.h"
#include "match3/play/AfterMatchStep.h"

namespace Custom
{

/// The boosters that the player's character throws onto the board, three at a time. Each character has his own idea of good tiles.
class CustomCharacterBoosterAbility : public CustomSpreadPieceAnywayAbility
{
    ABILITY(CustomCharacterBoosterAbility)

public:
    explicit CustomCharacterBoosterAbility(std::vector<Ref<Entity>> createEntities);

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;

protected:
    Task<> CreateSpreadEntities(IPlayGameController& controller, std::vector<Tile*> targets) override;
    bool CanThrow(Tile& destTile, const Entity& throwEntity) override;
    bool CanThrowTile(Tile& destTile, IPlayGameController& controller) override;
    std::vector<Tile*> SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller) override;
    std::vector<Tile*> GetCandidateTiles(IPlayGameController& controller, const std::vector<Tile*>& ignoreTiles) override;
    void OnBeforeSpread(Tile& destTile) override;
    void OnTileComplete(IPlayGameController& controller, Tile& tile) override;

private:
    static constexpr size_t BatchSize = 3;

    Task<> SpreadFromCreatePoint(IPlayGameController& controller, Tile& target);

    std::vector<Ref<Entity>> boosters; // still to be placed, the next one last
};

/// Lets the character throw what he has handed over, when there is room for all of it.
class CustomCheckCharacterBoosterStep : public AfterMatchStep
{
public:
    void AddBooster(const std::vector<Ref<Entity>>& boosterList);
    const std::vector<Ref<Entity>>& Boosters() const { return boosters; }

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;

private:
    /// The master's piece goes off at once, as a move. False when another one comes first: then all of them stay.
    bool FireMaster(IPlayGameController& controller);
    Task<> Throw(IPlayGameController& controller);

    std::vector<Ref<Entity>> boosters;
};

/// The turn is over: blockers that grow again forget that they were hit.
class CustomResetAfterCharacterBoosterStep : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
};

}
