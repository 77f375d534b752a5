#pragma once

#include "game/Prelude.h"
#include "match3/spare/DefaultFlyAwayPieceAttackStrategy.h"

namespace Custom
{

/// The framework's ranking of goals with rules for this game's pieces. Among equally wanted ones it finishes what is nearly done.
class CustomDynamicFlyAwayAttackStrategy : public DynamicFlyAwayAttackStrategy
{
public:
    CustomDynamicFlyAwayAttackStrategy();

    std::vector<Ref<FlyAwayAttackData>> GetDynamicFlyAwayData(IPlayGameController& controller, int searchCount,
                                                              const std::vector<Tile*>& ignoreTiles, DynamicFlyAwayAbility* ability,
                                                              Tile* startTile) override;

protected:
    static constexpr int PriorityLevel1 = 10000, PriorityLevel2 = 30000, PriorityLevel3 = 1000000, AvoidLevel2 = -30000;

    void CustomCalculatePriority(std::vector<TilePriority>& tilePriorities, IPlayGameController& controller, Ability* ability) override;
    void CalculateTurnInvinciblePiece(CalculationParam& param) override;
    int GetAdditionalScore(const TilePriority& tilePriority) const override;
    bool IsValidTarget(IPlayGameController& controller, const Mission& mission, Tile& targetTile, Entity& targetEntity) override;
    std::vector<Tile*> GetAdditionalHitTiles(IPlayGameController& controller, Tile& hitTile, Ability* landAbility) override;
    int QueueCount(const IPlayGameController& controller, const Tile& tile) const override;

private:
    /// How much sooner a tile of a mission should be hit than others of its kind.
    using Order = int (*)(const TilePriority& tilePriority, const IPlayGameController& controller);
    std::vector<std::pair<EntityIndex, Order>> missionEntityCalculations;

    static void ReorderPriorityOfMission(std::vector<TilePriority>& tilePriorities, const IPlayGameController& controller, EntityIndex kind,
                                         Order order);
    static void LateCheckCollectColorLock(std::vector<TilePriority>& tilePriorities, const IPlayGameController& controller);
};

}
