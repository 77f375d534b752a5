#pragma once

#include "match3/play/PlayEvents.h"
#include "match3/solver/ISolver.h"

namespace Gildrake
{

/// Listens to a copy of a level and weighs what happens there. The copy ends with it.
class SimulationResult : public Object,
                         public IPlayGameHitEvent,
                         public IPlayGameSplashHitEvent,
                         public IPlayGameCreateEntityEvent,
                         public IPlayGameControllerMergeEvent,
                         public ISimulationEvent
{
public:
    SimulationResult(IPlayGameController& controller, Ptr<IWeightStrategy> weightStrategy); // without one, by the default weights
    ~SimulationResult() override { Dispose(); }

    int Score() const { return score; }
    bool IsCleared() const { return controller->IsMissionCompleted(); }
    IPlayGameController& Controller() const { return *controller; }
    const std::string& Histories() const { return histories; } // a line for all that counted, while SolverUtility::EnableLog is set

    /// What a hit on the entity is worth.
    int GetScore(const IPlayGameController& controller, const Tile& tile, const Entity& entity);

    static bool IsUnderTreasurePiece(const IPlayGameController& controller, const Tile& tile);

    /// Only under one that makes nothing which the player wants.
    static bool IsUnderCreatorPiece(const IPlayGameController& controller, const Tile& tile);

    void OnHit(IPlayGameController& controller, Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility) override;
    void OnSplashHit(IPlayGameController& controller, Tile& tile, Tile& caller, HitType hitType, Entity* hitEntity, Entity& entity,
                     Ability* hitAbility) override;
    void OnCreateEntity(IPlayGameController& controller, EntityIndex index) override;
    void OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition) override;
    void AddScore(int added, const std::string& commentForLog) override;
    void Dispose();

private:
    template <class... Arguments> void Note(fmt::format_string<Arguments...> format, Arguments&&... arguments);
    bool Add(int added); // true when that is worth a line

    Ref<IPlayGameController> controller;
    Ref<IWeightStrategy> weightStrategy;
    int score = 0;
    std::string histories;
};

struct SimulationUtility
{
    /// Plays a move of a level on a copy of it. The level itself stays as it is.
    static Ref<SimulationResult> Simulate(const IPlayGameController& controller, const IInteraction& interaction,
                                          Ptr<IWeightStrategy> weightStrategy = nullptr);

    /// Takes luck out of a copy: it does not shuffle or make special pieces on panels, and on demand what falls in matches nothing.
    static void Initialize(IPlayGameController& controller, bool spawnDummyPiece);

    static Ref<SimulationResult> GenerateResult(IPlayGameController& controller, Ptr<IWeightStrategy> weightStrategy);

    /// The move may be one of another board of the same size.
    static void ProgressOneStep(IPlayGameController& controller, const IInteraction& interaction);
};

}
