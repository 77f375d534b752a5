/*
 * Puts together the rules that the framework asks for. The constructor first fills the strategies
 * and the Catalogue lists, then adds matches, merges, states and settings, which build on those
 * members. The verifiers and the editor's palette wait until somebody asks for them. Two static
 * function pointers let other code plug in its own states and view movement without these rules
 * depending on it.
 */
#include "game/rules/definition/CustomGameInitializer.h"

#include "game/data/Define.h"
#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/abilities/SpecialMerges.h"
#include "game/rules/board/CustomShuffleRule.h"
#include "game/rules/board/CustomTile.h"
#include "game/rules/board/TargetEntityFlyawayStrategy.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/rules/definition/Catalogue.h"
#include "game/rules/definition/CustomGlobalSettings.h"
#include "game/rules/definition/CustomMissions.h"
#include "game/rules/definition/CustomNoColorMatchCondition.h"
#include "game/rules/tactics/CustomInteractionStrategy.h"
#include "game/rules/verification/CustomVerifiers.h"
#include "match3/abilities/RainbowConvertStrategy.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/matching/CreatorColorStrategy.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/MergeCondition.h"
#include "match3/matching/RandomColorCalculator.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/TileModifiers.h"
#include "match3/play/AfterMatchStep.h"
#include "match3/play/AfterPlayGameState.h"
#include "match3/play/EndGameStates.h"
#include "match3/play/INarrownessCalculator.h"
#include "match3/play/PlayGameState.h"
#include "match3/play/ReadyGameState.h"
#include "match3/play/TurnChangeSteps.h"
#include "match3/verification/PathVerifiers.h"
#include "match3/view/IEntityMoveStrategy.h"

namespace Custom
{

REGISTER(CustomGameInitializer)

// The steps that are the framework's.
static const ListEntry changesTurn(AfterMoveSteps, AfterMove::TurnChange, New<CheckTurnChangeStep>);
// The same kind of step stands at two places of the sequence: here after the play, and below once
// more after a character booster, which can change the board again.
static const ListEntry checksEvery(AfterMoveSteps, AfterMove::EveryAfterPlay, New<CheckEveryAfterPlayStateStep>);
static const ListEntry checksEveryAgain(AfterMoveSteps, AfterMove::EveryAfterCharacterBooster, New<CheckEveryAfterPlayStateStep>);

CustomGameInitializer& CustomGameInitializer::Initializer()
{
    // Made on the first call. The attribute leaves out the destructor at program exit, so that
    // code which runs during static destruction can still use the rules.
    [[clang::no_destroy]] static const Ref<CustomGameInitializer> initializer = New<CustomGameInitializer>();
    return *initializer;
}

// Members are set in the order of their declaration in the class, whatever the order here.
// Templates() reads creatorEntities, so that list must stay declared before entityTemplates.
CustomGameInitializer::CustomGameInitializer()
    : interactionStrategy(New<CustomInteractionStrategy>()), randomColorCalculator(New<Match3NoCloneRandomColorCalculator>()),
      shuffleRule(New<CustomShuffleRule>()), flyAwayStrategy(New<TargetEntityFlyawayStrategy>()),
      creatorColorStrategy(New<CascadingCreatorColorStrategy>()), rainbowConvertStrategy(New<PickMostColorRainbowConvertStrategy>()),
      mysteryEntities(Catalogue::Mysteries()), creatorEntities(Catalogue::Creators()), spreaderEntities(Catalogue::Spreaders()),
      specialPieceEntities(Catalogue::SpecialPieces()), entityTemplates(Catalogue::Templates(creatorEntities)),
      missionTemplates(Catalogue::MissionTemplates()), missions(Catalogue::Missions())
{
    AddMatches();
    AddMerges();
    AddStates();
    // Hands out *this before the constructor is done. That works because the templates are filled
    // by now, and because virtual calls already reach the overrides of this class; those of a
    // class derived from it would not be used yet.
    AddGlobalSettings();
}

CustomGameInitializer::~CustomGameInitializer() = default;

Ref<Tile> CustomGameInitializer::CreateTile(IGameController& controller, int x, int y) { return New<CustomTile>(controller, x, y); }
Ref<Tile> CustomGameInitializer::CreateTile(IGameController& controller, const Tile& tile) { return New<CustomTile>(controller, tile); }

const std::vector<Ref<INarrownessCalculationStrategy>>& CustomGameInitializer::NarrownessCalculationStrategies() const
{
    // Shared and empty, so that a reference can be returned without a member for it.
    static const std::vector<Ref<INarrownessCalculationStrategy>> none;
    return none;
}

// The default lets a program without views use all other rules; only asking for a move strategy
// throws. The pointer is read at each call, so the views may install theirs after an initializer
// was made.
Ref<IEntityMoveStrategy> (*CustomGameInitializer::MoveStrategies)() = []() -> Ref<IEntityMoveStrategy>
{ throw std::logic_error("this program has no views"); };
Ref<IEntityMoveStrategy> CustomGameInitializer::CreateEntityMoveStrategy() const { return MoveStrategies(); }

const std::vector<Ref<ILevelVerify>>& CustomGameInitializer::Verifiers() const
{
    // Made once and then kept, so later calls return the same objects.
    if (verifiers.empty())
        verifiers = {New<CheckEmptyUnderCreatorVerify>(),
                     New<CustomCreatorVerify>(),
                     New<CustomInvisibleTileVerify>(),
                     New<CustomDestroyEntityMissionVerify>(),
                     New<HitEntityMissionVerify>(),
                     New<MoveCountVerify>(),
                     New<GoalCountVerify>(),
                     New<CameraMissionVerify>(),
                     New<ShownBoardVerify>(),
                     New<ColorVerify>(),
                     New<DurabilityVerify>(),
                     New<PuzzleVerify>(),
                     New<PathEntityVerify>(),
                     New<CustomColorCollectLockVerify>()};
    return verifiers;
}

const std::vector<Ref<Entity>>& CustomGameInitializer::ForPlacementEntities() const
{
    if (!forPlacementEntities.empty()) return forPlacementEntities;
    forPlacementEntities = Catalogue::Palette(creatorEntities);
    const int roomForTests = ::Define::IsTesting() ? 28 : 0;
    // The blanks go to the end, so the places of the real entries are the same with and without
    // testing. IsTesting() counts only at the first call, as the list is kept afterwards.
    for (int i = 0; i < roomForTests; ++i) forPlacementEntities.push_back(New<BlankModifier>());
    return forPlacementEntities;
}

void CustomGameInitializer::AddMatches()
{
    // Larger shapes stand ahead of the smaller ones that they contain: a row of five also holds a
    // row of four and a row of three.
    matchConditions = {New<FiveStraightMatchCondition>(false),  New<ThreeDoubleMatchCondition>(false),
                       New<FourStraightMatchCondition>(false),  New<SquareMatchCondition>(false),
                       New<ThreeStraightMatchCondition>(false), New<CustomNoColorMatchCondition>(30)};
}

void CustomGameInitializer::AddMerges()
{
    using enum EntityIndex;
    enum RemovePiece : bool { Keep, Remove };
    // Takes the hint priority before the swap flag, the other way round than MergeCondition does,
    // so that the rows below can leave out the flag that only one of them sets.
    const auto add = [&](EntityIndex a, EntityIndex b, Ref<Ability> ability, RemovePiece remove, int hintPriority, bool swapOnMerge = false)
    { mergeConditions.push_back(New<MergeCondition>(a, b, std::move(ability), remove == Remove, swapOnMerge, hintPriority)); };
    // Makes a new ability at each call, so that the three merges that use it do not share one
    // object.
    const auto departure = [] { return New<CustomRemoveShortCrossAbility>(true); };

    add(LINE_PIECE, LINE_PIECE, New<RemoveCrossWithSpreadAbility>(true, RemoveCrossWithSpreadAbility::DISPLAY_COMBINATION), Remove, 0);
    add(LINE_PIECE, BOMB_PIECE, New<RemoveWideCrossWithSpreadAbility>(), Remove, 0);
    add(BOMB_PIECE, BOMB_PIECE, New<RemoveAroundAbility>(3, TileSearchUtility::FindSquareOption::ExcludeVertices), Remove, 0);
    // The only merge that sets swapOnMerge.
    add(NORMAL_PIECE, RAINBOW_PIECE, New<CustomDynamicRainbowByMergeAbility>(), Keep, 0, true);
    add(LINE_PIECE, RAINBOW_PIECE, New<CustomDynamicRainbowLineAbility>(), Keep, 50);
    add(BOMB_PIECE, RAINBOW_PIECE, New<CustomDynamicRainbowBombAbility>(), Keep, 50);
    add(FLY_AWAY_PIECE, RAINBOW_PIECE, New<CustomDynamicRainbowFlyAwayAbility>(), Keep, 50);
    // The hint priorities have three steps: 100 for two rainbows, 50 for a rainbow with another
    // special piece, 0 for the rest.
    add(RAINBOW_PIECE, RAINBOW_PIECE, New<CustomHitAllAbility>(), Remove, 100);
    add(LINE_PIECE, FLY_AWAY_PIECE, New<CustomDynamicFlyAwayWithEntityAbility>(departure()), Keep, 0);
    add(BOMB_PIECE, FLY_AWAY_PIECE, New<CustomDynamicFlyAwayWithEntityAbility>(departure()), Keep, 0);
    add(FLY_AWAY_PIECE, FLY_AWAY_PIECE, New<CustomDynamicFlyAwayByMergeAbility>(3, departure(), nullptr), Keep, 0);
}

void CustomGameInitializer::AddStates()
{
    // Asked anew for each initializer, so that each one hands its own answers to its
    // AfterPlayGameState.
    const std::vector<Ref<AfterMatchStep>> afterPlay = AfterMoveSteps.Answers();
    for (const Ref<GameState>& state :
         std::vector<Ref<GameState>>{New<ReadyGameState>(), New<Match3PlayGameState>(false), New<AfterPlayGameState>(afterPlay),
                                     New<FailGameState>(), New<SuccessGameState>(), New<ShowComboGameState>()})
        states[state->Index()] = state;
    // Must come after the framework's states: a state is stored under its own index, so one of the
    // game's with the same index takes the place of the framework's. Without the hook the
    // framework's states stay.
    if (OwnStates)
        for (const Ref<GameState>& state : OwnStates()) states[state->Index()] = state;
}

void CustomGameInitializer::AddGlobalSettings()
{
    // The fold over the comma adds the settings from left to right, so the list has the order in
    // which they are written.
    const auto add = [this](auto... settings) { (globalSettings.push_back(settings), ...); };
    add(New<ScoreGlobalSetting>(*this), New<DifficultyGlobalSetting>(*this), New<CustomTreasureSpawnGlobalSetting>(*this));
    // Each creator entity gets a spawn setting of the general kind, but not the treasure:
    // CustomTreasureSpawnGlobalSetting above already covers it with rules of its own, and a second
    // setting would spawn treasures past them.
    for (const CreatorDetail& detail : creatorEntities)
        if (detail.entity->Index() != EntityIndex::TREASURE_PIECE) add(New<CustomSpawnPieceGlobalSetting>(*this, detail.entity));
    add(New<MysteryGlobalSetting>(*this), New<TimeBombGlobalSetting>(*this), New<SpreaderGlobalSetting>(*this));
    add(New<CustomNormalPieceGlobalSetting>(*this), New<CameraGlobalSetting>(*this), New<CascadingGlobalSetting>(*this));
    for (const auto& setting : CustomBoosterGlobalSetting::OfAll(*this)) add(setting);
}

}
