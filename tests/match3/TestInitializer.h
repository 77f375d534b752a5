/*
 * Answers what a level asks of its game from public fields that a test fills in. Rules that a game
 * cannot do without are pointers, and their getters pass through Given, which throws when the test
 * has set nothing; a forgotten rule is thus reported at its first use. Other settings have simple
 * defaults or fixed small numbers. Templates are owned here, but what the pointers refer to is not
 * and must live as long as the games that use it.
 */
#pragma once

#include "match3/model/IGameInitializer.h"
#include "match3/model/Tile.h"
#include "match3/play/GameState.h"
#include "match3/play/INarrownessCalculator.h"
#include "match3/play/Mission.h"

namespace Gildrake
{

/// A game made of what a test gives it. Asking for anything else fails the operation that asks.
class TestInitializer : public IGameInitializer
{
public:
    std::map<EntityIndex, Ref<Entity>> entityTemplates;
    std::map<MissionIndex, Ref<Mission>> missionTemplates;
    std::vector<Ref<GlobalSetting>> globalSettings;
    GameStates states;
    // Four colours, with the indices 0 to 3. The length of the list matters as well as the names,
    // since SampleGame changes it to set its number of colours.
    std::vector<std::string> colorNames{"Red", "Yellow", "Green", "Blue"};
    Named<Entity> mysteryEntities;
    std::vector<CreatorDetail> creatorEntities;
    // The getters read these at each call, so a test may still turn them on after the game is
    // made.
    bool enableEmptySwap = false, useDelayedCascade = false, enableMergeWithSwap = false, suppressMultiHit = false;

    // Null means that the test gave nothing, and asking is an error. A game that has no merges
    // points to an empty vector instead.
    const std::vector<Ref<MatchCondition>>* matchConditions = nullptr;
    const std::vector<Ref<MergeCondition>>* mergeConditions = nullptr;
    IInteractionStrategy* interactionStrategy = nullptr;
    IFlyAwayPieceAttackStrategy* flyAwayPieceAttackStrategy = nullptr;
    IRainbowConvertStrategy* rainbowConvertStrategy = nullptr;
    IRandomColorCalculator* randomColorCalculator = nullptr;
    std::vector<Ref<INarrownessCalculationStrategy>> narrownessCalculationStrategies;

    /// Makes this the prototype of its kind.
    void Add(Ref<Entity> prototype) { entityTemplates[prototype->Index()] = prototype; }

    float TileWidth() const override { return 1; }
    float TileHeight() const override { return 1; }
    Ref<Tile> CreateTile(IGameController& controller, int x, int y) override { return New<Tile>(controller, x, y); }
    // Makes a tile for the given controller out of an existing one, which may belong to another.
    Ref<Tile> CreateTile(IGameController& controller, const Tile& tile) override { return New<Tile>(controller, tile); }

    const std::map<EntityIndex, Ref<Entity>>& EntityTemplates() const override { return entityTemplates; }
    const std::map<MissionIndex, Ref<Mission>>& MissionTemplates() const override { return missionTemplates; }
    const std::vector<Ref<GlobalSetting>>& GlobalSettings() const override { return globalSettings; }
    const GameStates& States() const override { return states; }

    bool EnableEmptySwap() const override { return enableEmptySwap; }
    bool UseDelayedCascade() const override { return useDelayedCascade; }
    bool EnableMergeWithSwap() const override { return enableMergeWithSwap; }
    bool SuppressMultiHit() const override { return suppressMultiHit; }
    int FlyCount() const override { return 1; }
    // Dereferences on each call, so a list that was changed after it was given is seen with its
    // new contents.
    const std::vector<Ref<MatchCondition>>& MatchConditions() const override { return Given(matchConditions); }
    const std::vector<Ref<MergeCondition>>& MergeConditions() const override { return Given(mergeConditions); }
    IInteractionStrategy& InteractionStrategy() const override { return Given(interactionStrategy); }
    IFlyAwayPieceAttackStrategy& FlyAwayPieceAttackStrategy() const override { return Given(flyAwayPieceAttackStrategy); }
    IRainbowConvertStrategy& RainbowConvertStrategy() const override { return Given(rainbowConvertStrategy); }
    IRandomColorCalculator& RandomColorCalculator() const override { return Given(randomColorCalculator); }
    const std::vector<Ref<INarrownessCalculationStrategy>>& NarrownessCalculationStrategies() const override
    {
        return narrownessCalculationStrategies;
    }

    int MissionCount() const override { return 4; }
    int ScoreCount() const override { return 3; }
    const std::vector<std::string>& ColorNames() const override { return colorNames; }
    const Named<Mission>& Missions() const override { return missions; }
    const Named<Entity>& MysteryEntities() const override { return mysteryEntities; }
    const std::vector<CreatorDetail>& CreatorEntities() const override { return creatorEntities; }
    // Spreaders, special pieces and boss attacks share the list of the creators. Filling
    // creatorEntities for one of them changes what the other three offer.
    const std::vector<CreatorDetail>& SpreaderEntities() const override { return creatorEntities; }
    const std::vector<CreatorDetail>& SpecialPieceEntities() const override { return creatorEntities; }
    const std::vector<CreatorDetail>& BossAttackEntities() const override { return creatorEntities; }

    int ShowComboCount() const override { return 3; }
    int MinimumViewMatchEventCount() const override { return 3; }
    // Throws instead of giving an empty Ref, so that a test which strays into the drawing of
    // entities stops here and not at a later null.
    Ref<IEntityMoveStrategy> CreateEntityMoveStrategy() const override { throw std::logic_error("a test has no entity views"); }

    const std::vector<Ref<Entity>>& ForPlacementEntities() const override { return forPlacement; }
    const std::vector<Ref<ILevelVerify>>& Verifiers() const override { throw std::logic_error("a test has no verifiers"); }

private:
    // T also takes in the const of the lists: for matchConditions it is a const vector, and the
    // getter returns a const reference.
    template <class T> static T& Given(T* value)
    {
        if (!value) throw std::logic_error("the test did not give this");
        return *value;
    }

    // Nothing fills these two. They exist because Missions() and ForPlacementEntities() return
    // references and need an object to refer to. The missions of a level are handed over when it
    // is loaded.
    Named<Mission> missions;
    std::vector<Ref<Entity>> forPlacement;
};

}
