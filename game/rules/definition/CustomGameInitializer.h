/*
 * Answers the framework's questions about this game: fixed numbers directly, and everything else
 * from members that the constructor fills. The object owns its lists and strategies and hands out
 * references or plain pointers, so it must outlive whoever holds them. Nothing replaces the lists
 * after construction, except that two of them are filled on first request. The static hooks belong
 * to all initializers together, while the lists belong to each one.
 */
#pragma once

#include "engine/core/Describe.h"
#include "game/Prelude.h"
#include "match3/model/IGameInitializer.h"

namespace Custom
{

/// This game, as the framework asks for it. Each play page, editor and tool has one of its own: the after-play steps belong to the level.
class CustomGameInitializer : public IGameInitializer
{
    DESCRIBE(CustomGameInitializer, void)

public:
    /// For code that needs the rules without a level.
    static CustomGameInitializer& Initializer();

    // Reads OwnStates while it runs: a hook that is installed later changes nothing in an
    // initializer that already exists.
    CustomGameInitializer();
    ~CustomGameInitializer() override;

    static constexpr int MASK_BORDER = 1; // texels by which a board's mask is wider than its cells
    float TileWidth() const override { return 76; }
    float TileHeight() const override { return 76; }
    // Both overloads make a CustomTile, so a copied tile keeps the abilities of this game's tiles
    // just like a new one.
    Ref<Tile> CreateTile(IGameController& controller, int x, int y) override;
    Ref<Tile> CreateTile(IGameController& controller, const Tile& tile) override;

    const std::map<EntityIndex, Ref<Entity>>& EntityTemplates() const override { return entityTemplates; }
    const std::map<MissionIndex, Ref<Mission>>& MissionTemplates() const override { return missionTemplates; }
    const std::vector<Ref<GlobalSetting>>& GlobalSettings() const override { return globalSettings; }
    const GameStates& States() const override { return states; }

    bool EnableEmptySwap() const override { return true; }
    bool UseDelayedCascade() const override { return true; }
    bool EnableMergeWithSwap() const override { return true; }
    bool SuppressMultiHit() const override { return false; }
    int FlyCount() const override { return 1; }
    const std::vector<Ref<MatchCondition>>& MatchConditions() const override { return matchConditions; }
    const std::vector<Ref<MergeCondition>>& MergeConditions() const override { return mergeConditions; }
    // The initializer is const here but the strategy is not: callers share one object, and what
    // one of them changes in it, the others see.
    IInteractionStrategy& InteractionStrategy() const override { return *interactionStrategy; }
    IFlyAwayPieceAttackStrategy& FlyAwayPieceAttackStrategy() const override { return *flyAwayStrategy; }
    // The interface allows null for this one and for ShuffleRule(), hence the pointers. In this
    // game both are set by the constructor and never cleared.
    ICreatorColorStrategy* CreatorColorStrategy() const override { return creatorColorStrategy.Get(); }
    IRainbowConvertStrategy& RainbowConvertStrategy() const override { return *rainbowConvertStrategy; }
    IRandomColorCalculator& RandomColorCalculator() const override { return *randomColorCalculator; }
    IShuffleRule* ShuffleRule() const override { return shuffleRule.Get(); }
    const std::vector<Ref<INarrownessCalculationStrategy>>& NarrownessCalculationStrategies() const override;

    int MissionCount() const override { return 4; }
    int ScoreCount() const override { return 3; }
    const std::vector<std::string>& ColorNames() const override { return colorNames; }
    const Named<Mission>& Missions() const override { return missions; }
    const Named<Entity>& MysteryEntities() const override { return mysteryEntities; }
    const std::vector<CreatorDetail>& CreatorEntities() const override { return creatorEntities; }
    const std::vector<CreatorDetail>& SpreaderEntities() const override { return spreaderEntities; }
    const std::vector<CreatorDetail>& SpecialPieceEntities() const override { return specialPieceEntities; }
    const std::vector<CreatorDetail>& BossAttackEntities() const override { return bossAttackEntities; }

    int ShowComboCount() const override { return 9999; }
    int MinimumViewMatchEventCount() const override { return 3; }
    Ref<IEntityMoveStrategy> CreateEntityMoveStrategy() const override;

    const std::vector<Ref<Entity>>& ForPlacementEntities() const override;
    // A place in the order that Catalogue::Palette() gives, so an entry put in ahead of it makes
    // this number point to another piece.
    int FirstSelectedEntityForPlacement() const override { return 7; } // the normal piece of a random colour
    const std::vector<Ref<ILevelVerify>>& Verifiers() const override;

    /// The states of a level where this game has its own. game/play installs them.
    static inline std::vector<Ref<GameState>> (*OwnStates)() = nullptr;

    /// Makes what moves a view on the board. The views install it.
    static Ref<IEntityMoveStrategy> (*MoveStrategies)();

private:
    void AddMatches();
    void AddMerges();
    // Keeps one state per index; the last one stored under an index wins.
    void AddStates();
    // Needs entityTemplates and creatorEntities filled, since the settings for spawning and for
    // the rainbow booster are made from them.
    void AddGlobalSettings();

    Ref<IInteractionStrategy> interactionStrategy;
    Ref<IRandomColorCalculator> randomColorCalculator;
    Ref<IShuffleRule> shuffleRule;
    Ref<IFlyAwayPieceAttackStrategy> flyAwayStrategy;
    Ref<ICreatorColorStrategy> creatorColorStrategy;
    Ref<IRainbowConvertStrategy> rainbowConvertStrategy;
    // The position is the colour index, as in CustomColorIndex: "Green" is at 2 because GREEN is
    // 2. Keep names, order and number in step with the table there.
    std::vector<std::string> colorNames{"Red", "Yellow", "Green", "Blue", "Purple", "Orange"};

    Named<Entity> mysteryEntities;
    // Must stay ahead of entityTemplates. The templates are made from creatorEntities, and
    // creators among them hold on to that list; as members are destroyed in reverse order, it also
    // outlives them.
    std::vector<CreatorDetail> creatorEntities, spreaderEntities, specialPieceEntities, bossAttackEntities;
    std::map<EntityIndex, Ref<Entity>> entityTemplates;
    std::map<MissionIndex, Ref<Mission>> missionTemplates;
    Named<Mission> missions;
    std::vector<Ref<MatchCondition>> matchConditions;
    std::vector<Ref<MergeCondition>> mergeConditions;
    std::vector<Ref<GlobalSetting>> globalSettings;
    GameStates states;
    // Mutable because const getters fill them; an empty list means not made yet.
    mutable std::vector<Ref<Entity>> forPlacementEntities; // these two are made when they are first asked for
    mutable std::vector<Ref<ILevelVerify>> verifiers;
};

}
