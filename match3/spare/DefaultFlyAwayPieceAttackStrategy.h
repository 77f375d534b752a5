#pragma once

#include "match3/abilities/IFlyAwayPieceAttackStrategy.h"
#include "match3/model/EntityIndex.h"
#include "match3/play/Mission.h"

namespace Gildrake
{

/// Classes of targets. A higher one always comes first.
struct FlyAwayPriorityGroup
{
    static constexpr int NOT_TARGET_GROUP = 0, NORMAL_GROUP = 1, MISSION_GROUP = 2, PREVENT_GAMEOVER_GROUP = 3, LAST_FOR_CLEAR_GROUP = 4;
};

struct FlyAwayPriority
{
    static constexpr int NEVER_TARGET = -100000, DEFAULT_PRIORITY = 10000, RANDOM_RANGE = 1000;
};

/// How much a tile is worth to a flyer: first by its group, then by its priority in it.
class TilePriority
{
public:
    TilePriority(Tile& tile, int priorityGroup, int priority) : tile(&tile), priorityGroup(priorityGroup), priority(priority) {}

    Gildrake::Tile& Tile() const { return *tile; }
    int PriorityGroup() const { return priorityGroup; }
    int Priority() const { return priority; }

    void SetPriorityGroup(int value) { priorityGroup = std::max(priorityGroup, value); } // never lowers it
    void SetPriorityGroupForce(int value) { priorityGroup = value; }
    void AddPriority(int value) { priority += value; }
    void SetPriority(int value) { priority = value; }

    /// Below 0 when this one comes first.
    int CompareTo(const TilePriority& other) const
    {
        return priorityGroup != other.priorityGroup ? other.priorityGroup - priorityGroup : other.priority - priority;
    }

private:
    Gildrake::Tile* tile;
    int priorityGroup, priority;
};

/// Ranks tiles by what stands on them and which missions are open. A game adds rules for its own kinds and missions.
class DefaultFlyAwayPieceAttackStrategy : public IFlyAwayPieceAttackStrategy
{
public:
    /// What a rule is told. It changes the tile's priority.
    struct CalculationParam
    {
        TilePriority& tilePriority;
        Entity* entity; // null for a mission's rule
        Mission* mission; // the open one that the entity counts for, or whose rule it is; may be null
        IPlayGameController& controller;
        Ability* ability; // that wants to fly; may be null
    };
    using Calculation = std::function<void(CalculationParam&)>;

    DefaultFlyAwayPieceAttackStrategy();

    std::vector<Tile*> GetTargetTilesOrderByPriority(IPlayGameController& controller, int searchCount,
                                                     const std::vector<Tile*>& ignoreTiles, Ability* ability) override;

protected:
    using Missions = std::vector<Mission*>;

    /// The missions of the level that are not fulfilled yet.
    static Missions OpenMissions(const IGameController& controller);

    /// The first of the open missions for which the entity counts, or null.
    static Mission* GetRelatedMission(const Tile& tile, const Entity& entity, const Missions& openMissions);

    static TilePriority GetInitializedPriority(IPlayGameController& controller, Tile& tile);
    void GetCalculatedPriority(TilePriority& tilePriority, IPlayGameController& controller, const Missions& openMissions,
                               Ability* ability) const;

    /// The last word on the ranking.
    virtual void CustomCalculatePriority(std::vector<TilePriority>& tilePriorities, IPlayGameController& controller, Ability* ability) {}

    virtual bool CanFlyAway(const Tile& tile) const;
    virtual bool HasPreventFlyAwayEntity(const Tile& tile) const;

    /// Opens the way for falling treasures.
    virtual void CalculateTreasurePiecePriority(std::vector<TilePriority>& tilePriorities, IPlayGameController& controller,
                                                Ability* ability);
    static bool HasTreasureMission(const IGameController& controller);
    static bool HasTreasure(const Tile& tile);
    static TilePriority* FindPriority(std::vector<TilePriority>& tilePriorities, const Tile& tile);
    static void SetMissionPriorityGroupUnderTreasure(TilePriority* tilePriority);

    static void CalculateDefaultEntity(CalculationParam& param);
    static void CalculateNothing(CalculationParam& param) {}
    static void CalculateNormalPiece(CalculationParam& param) { CalculateDefaultEntity(param); }
    static void CalculateTimeBomb(CalculationParam& param);
    static void CalculateTreasure(CalculationParam& param);
    static void CalculateTurnOn(CalculationParam& param);
    static void CalculatePuzzle(CalculationParam& param);
    static void CalculatePermanentNormalPieceSpreader(CalculationParam& param);
    static void CalculateRollUp(CalculationParam& param);
    static void CalculateFillEntityMission(CalculationParam& param);
    virtual void CalculateTurnInvinciblePiece(CalculationParam& param);

    std::map<EntityIndex, Calculation> EntityCalculations; // every other kind gets CalculateDefaultEntity
    std::map<MissionIndex, Calculation> MissionCalculations;
};

/// Follows all the ways by which a treasure could fall, and clears them from the top.
class SmartFlyAwayPieceAttackStrategy : public DefaultFlyAwayPieceAttackStrategy
{
public:
    using TreasureCalculation = std::function<void(CalculationParam&, int priorityOffset, std::vector<TilePriority>&)>;

    SmartFlyAwayPieceAttackStrategy();

protected:
    void CalculateTreasurePiecePriority(std::vector<TilePriority>& tilePriorities, IPlayGameController& controller,
                                        Ability* ability) override;

    std::map<EntityIndex, TreasureCalculation> TreasureCalculations; // every other kind gets CalculateDefaultUnderTreasure

private:
    static void AddNextTile(IPlayGameController& controller, Tile& dropFromTile, std::vector<Tile*>& stack);
    static bool CanSideDropFrom(IPlayGameController& controller, Tile& dropToTile, Tile& dropFromTile);
    static void CalculateDefaultUnderTreasure(TilePriority* tilePriority, int priorityOffset);
    static void CalculateTurnOnUnderTreasure(CalculationParam& param, int priorityOffset, std::vector<TilePriority>& tilePriorities);
};

/// Plans whole flights. It ranks a board once and hands out its tiles one after another, until they no longer lead to a goal.
class DynamicFlyAwayAttackStrategy : public SmartFlyAwayPieceAttackStrategy, public IDynamicFlyawayAttackStrategy
{
public:
    /// Forgets all rankings: a level begins.
    static void ResetCachedData();

    std::vector<Ref<FlyAwayAttackData>> GetDynamicFlyAwayData(IPlayGameController& controller, int searchCount,
                                                              const std::vector<Tile*>& ignoreTiles, DynamicFlyAwayAbility* ability,
                                                              Tile* startTile) override;

protected:
    /// A tile counts for more where what the flyer brings reaches others of worth.
    void CustomCalculatePriority(std::vector<TilePriority>& tilePriorities, IPlayGameController& controller, Ability* ability) override;
    bool CanFlyAway(const Tile& tile) const override;

    /// Fills up with flights to any tiles.
    virtual void AddFlyAwayDataIfNeeded(IPlayGameController& controller, std::vector<Ref<FlyAwayAttackData>>& currentDataList,
                                        DynamicFlyAwayAbility* ability, Tile* startTile, int needCount);
    virtual bool CanFlyAwayNotStrictly(const Tile& tile) const;
    virtual int GetAdditionalScore(const TilePriority& tilePriority) const;
    virtual Ref<FlyAwayAttackData> CreateAttackData(IPlayGameController& controller, Tile& tile, Tile* startTile,
                                                    DynamicFlyAwayAbility* ability);
    virtual bool IsValidTarget(IPlayGameController& controller, const Mission& mission, Tile& targetTile, Entity& targetEntity);
    virtual std::vector<Tile*> GetAdditionalHitTiles(IPlayGameController& controller, Tile& hitTile, Ability* landAbility);

    /// How many flyers a ranked tile can take before the next one's turn comes.
    virtual int QueueCount(const IPlayGameController& controller, const Tile& tile) const { return 1; }
};

}
