#pragma once

#include "match3/abilities/FlyAwayAbility.h"
#include "match3/abilities/FlyAwayAttackData.h"

namespace Gildrake
{

/// Sends flyers to entities. Each follows its entity wherever that moves, and looks for another when it goes.
class DynamicFlyAwayAbility : public FlyAwayDeparture
{
    ABILITY(DynamicFlyAwayAbility)

public:
    using Flights = std::vector<Ref<FlyAwayAttackData>>;

    DynamicFlyAwayAbility(int flyCount, Ref<Ability> departureAbility, Ref<Ability> landAbility);

    /// The flights are fixed beforehand.
    DynamicFlyAwayAbility(Flights targets, Ref<Ability> departureAbility, Ref<Ability> landAbility);

    /// A copy has a landing ability of its own, and searches its board for its own goals.
    DynamicFlyAwayAbility(const DynamicFlyAwayAbility& other);

    int FlyCount() const { return flyCount; }

    /// What every flyer brings. The first run that finds none makes a single hit of it.
    Ability* LandAbility() const { return landAbility.Get(); }

    /// The flights of the next runs, if they are not to be searched for.
    const std::optional<Flights>& PreTargets() const { return preTargets; }
    void SetPreTarget(Ref<FlyAwayAttackData> target) { preTargets = Flights{std::move(target)}; }
    void SetPreTargets(Flights targets) { preTargets = std::move(targets); }

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

    /// Throws when the game's strategy plans no flights.
    virtual Flights SearchFlyReceiver(IPlayGameController& controller, int searchCount, const std::vector<Tile*>& ignoreTiles,
                                      Tile* startTile);

    /// One flight, from its start until what it brings has happened.
    virtual Task<> FlyAwayAsync(IPlayGameController& controller, FlyAwayAttackData& attackData, int order);
    virtual Task<> OnLandTarget(IPlayGameController& controller, FlyAwayAttackData& attackData);

    /// The flight's entity is about to be destroyed.
    virtual void OnDestroyEntity(IPlayGameController& controller, FlyAwayAttackData& attackData);

    /// Where the flight would land now.
    static Tile* GetCurrentTargetTile(IPlayGameController& controller, const FlyAwayAttackData& attackData);

private:
    int flyCount;
    Ref<Ability> landAbility;
    std::optional<Flights> preTargets;
};

/// Of two fly-away pieces that are merged.
class DynamicFlyAwayByMergeAbility : public FlyAwayDeparture
{
    ABILITY(DynamicFlyAwayByMergeAbility)

public:
    explicit DynamicFlyAwayByMergeAbility(int flyCount, Ref<Ability> departureAbility = {}, Ref<Ability> landAbility = {})
        : FlyAwayDeparture(std::move(departureAbility)), flyCount(flyCount), landAbility(std::move(landAbility))
    {}
    int FlyCount() const { return flyCount; }
    Ability* LandAbility() const { return landAbility.Get(); }

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

    /// What sends the flyers.
    virtual Ref<DynamicFlyAwayAbility> CreateAbility();

private:
    int flyCount;
    Ref<Ability> landAbility;
};

/// Of a fly-away piece that is merged with another special piece: its one flyer carries the other's ability.
class DynamicFlyAwayWithEntityAbility : public FlyAwayDeparture
{
    ABILITY(DynamicFlyAwayWithEntityAbility)

public:
    explicit DynamicFlyAwayWithEntityAbility(Ref<Ability> departureAbility = {}) : FlyAwayDeparture(std::move(departureAbility)) {}

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    virtual Ref<DynamicFlyAwayAbility> CreateAbility(Ref<Ability> landAbility);
};

/// A board view that can steer flyers to entities.
class IDynamicFlyAwayAbilityHandler
{
public:
    /// Ends when the flyer has arrived.
    virtual Task<> OnDynamicFlyAway(FlyAwayAttackData& attackData, int order) = 0;

    /// The flight has another goal while its flyer is in the air.
    virtual void OnDynamicFlyAwayChangeTarget(FlyAwayAttackData& attackData) = 0;

protected:
    ~IDynamicFlyAwayAbilityHandler() = default;
};

}
