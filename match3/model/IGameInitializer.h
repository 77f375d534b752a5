#pragma once

#include "match3/model/CreatorDetail.h"
#include "match3/model/EntityIndex.h"
#include "match3/model/GameStates.h"

namespace Gildrake
{

class ICreatorColorStrategy;
class IEntityMoveStrategy;
class IFlyAwayPieceAttackStrategy;
class IInteractionStrategy;
class ILevelVerify;
class INarrownessCalculationStrategy;
class IRainbowConvertStrategy;
class IRandomColorCalculator;
class IShuffleRule;
class MatchCondition;
class MergeCondition;
enum class MissionIndex;

enum class GameType { Match3, SameMatch, LinkedMatch };

/// What a game tells the framework about itself. One object serves all controllers and outlives them; it answers the same all
/// the time. The entities, missions and settings that it gives are prototypes: they are copied before they are used.
class IGameInitializer : public Object
{
public:
    template <class T> using Named = std::vector<std::pair<std::string, Ref<T>>>;

    // ---- the board
    virtual float TileWidth() const = 0; // in the units of the scene
    virtual float TileHeight() const = 0;
    virtual Ref<Tile> CreateTile(IGameController& controller, int x, int y) = 0;
    virtual Ref<Tile> CreateTile(IGameController& controller, const Tile& tile) = 0; // a copy for another board
    virtual void DestroyTile(Tile& tile) {}
    virtual GameType GetGameType() const { return GameType::Match3; }
    virtual bool PlaysPartByPart() const { return false; } // each camera's part has its own goal, and all parts are seen

    // ---- prototypes
    virtual const std::map<EntityIndex, Ref<Entity>>& EntityTemplates() const = 0;
    virtual const std::map<MissionIndex, Ref<Mission>>& MissionTemplates() const = 0;
    virtual const std::vector<Ref<GlobalSetting>>& GlobalSettings() const = 0;
    virtual const GameStates& States() const = 0;

    // ---- rules
    virtual bool EnableEmptySwap() const = 0; // a piece may be swapped with an empty tile
    virtual bool UseDelayedCascade() const = 0; // a match waits for pieces that could still join it
    virtual bool EnableMergeWithSwap() const = 0;
    virtual bool SuppressMultiHit() const = 0; // an ability hits a tile once at most
    virtual int FlyCount() const = 0; // the targets of a fly-away piece
    virtual const std::vector<Ref<MatchCondition>>& MatchConditions() const = 0; // tried in this order
    virtual const std::vector<Ref<MergeCondition>>& MergeConditions() const = 0;
    virtual IInteractionStrategy& InteractionStrategy() const = 0;
    virtual IFlyAwayPieceAttackStrategy& FlyAwayPieceAttackStrategy() const = 0;
    virtual ICreatorColorStrategy* CreatorColorStrategy() const { return nullptr; } // null: CascadingCreatorColorStrategy
    virtual IRainbowConvertStrategy& RainbowConvertStrategy() const = 0;
    virtual IRandomColorCalculator& RandomColorCalculator() const = 0;
    virtual IShuffleRule* ShuffleRule() const { return nullptr; } // null: ShuffleRuleBasic
    virtual const std::vector<Ref<INarrownessCalculationStrategy>>& NarrownessCalculationStrategies() const = 0;

    // ---- choices
    virtual int MissionCount() const = 0; // a level's further missions are left out
    virtual int ScoreCount() const = 0; // stars
    virtual const std::vector<std::string>& ColorNames() const = 0;
    virtual const Named<Mission>& Missions() const = 0;
    virtual const Named<Entity>& MysteryEntities() const = 0;
    virtual const std::vector<CreatorDetail>& CreatorEntities() const = 0;
    virtual const std::vector<CreatorDetail>& SpreaderEntities() const = 0;
    virtual const std::vector<CreatorDetail>& SpecialPieceEntities() const = 0;
    virtual const std::vector<CreatorDetail>& BossAttackEntities() const = 0;

    // ---- the view
    virtual int ShowComboCount() const = 0; // smaller combos are not shown
    virtual int MinimumViewMatchEventCount() const = 0;
    virtual Ref<IEntityMoveStrategy> CreateEntityMoveStrategy() const = 0; // one for each entity's view

    // ---- the level editor
    virtual const std::vector<Ref<Entity>>& ForPlacementEntities() const = 0;
    virtual int FirstSelectedEntityForPlacement() const { return 0; }
    virtual const std::vector<Ref<ILevelVerify>>& Verifiers() const = 0;
};

}
