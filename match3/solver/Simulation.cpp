/*
 * Plays a move on a clone of a level and adds up what the events there are worth. Simulate clones
 * the level, quiets its random steps, subscribes a SimulationResult to it and only then makes the
 * move. While the copy updates, its events reach the result's handlers, which turn them into
 * weights and add them to one clamped score. The result also owns the copy, so the position can be
 * read only as long as the result lives.
 */
#include "match3/solver/Simulation.h"

#include "foundation/utility/ColoredDebug.h"
#include "match3/abilities/Ability.h"
#include "match3/blockers/TimeBombPiece.h"
#include "match3/gimmicks/CreateSpecialPiecePanel.h"
#include "match3/matching/CheckShuffleStep.h"
#include "match3/matching/Creator.h"
#include "match3/matching/MergeCondition.h"
#include "match3/play/AfterPlayGameState.h"
#include "match3/play/Mission.h"
#include "match3/solver/SolverExecutor.h"
#include "match3/solver/WeightStrategies.h"

using namespace Engine;

namespace Gildrake
{

using Q7NModule::Utility::ColoredDebug, Q7NModule::Utility::DebugColor;

// ---- playing a move

Ref<SimulationResult> SimulationUtility::Simulate(const IPlayGameController& controller, const IInteraction& interaction,
                                                  Ptr<IWeightStrategy> weightStrategy)
{
    const Ref<IPlayGameController> copy = controller.Clone();
    Initialize(*copy, true);
    // The listener has to be subscribed before the move is made, or the events of its first hits
    // would go uncounted.
    Ref<SimulationResult> result = GenerateResult(*copy, weightStrategy);
    ProgressOneStep(*copy, interaction);
    return result;
}

void SimulationUtility::Initialize(IPlayGameController& controller, bool spawnDummyPiece)
{
    // A level without this state, or with one of another type, keeps its steps; its creators are
    // still set below.
    const auto state = controller.States().find(GameStateIndex::AFTER_PLAY);
    if (auto* afterPlay = state == controller.States().end() ? nullptr : dynamic_cast<AfterPlayGameState*>(state->second.Get()))
    {
        afterPlay->RemoveStep<CheckShuffleStep>();
        afterPlay->RemoveStep<CheckSpecialPieceCreatorStep>();
    }
    for (const Tile* tile : controller.PlayingTiles())
        if (tile->HasCreator()) Ptr(tile->GetEntity<Creator>())->SetForceSpawnDummyPiece(spawnDummyPiece);
}

Ref<SimulationResult> SimulationUtility::GenerateResult(IPlayGameController& controller, Ptr<IWeightStrategy> weightStrategy)
{
    Ref<SimulationResult> result = New<SimulationResult>(controller, weightStrategy);
    controller.GetSubjectManager().SubscribeSubjects(*result);
    return result;
}

void SimulationUtility::ProgressOneStep(IPlayGameController& controller, const IInteraction& interaction)
{
    constexpr int MaximumUpdates = 20;
    std::vector<Tile*> tiles;
    // The move's tiles belong to the board it was listed on. Looking them up by coordinates gives
    // the copy's own tiles, so the other board is not touched.
    for (const Tile* tile : interaction.InputTiles()) tiles.push_back(&*Ptr(controller.GetTile(tile->X(), tile->Y())));
    controller.HandleUserInput(tiles);
    // One update runs before the first test, so a board that still counts as at rest just after
    // the input is not taken for finished.
    for (int update = 0; update < MaximumUpdates; ++update)
    {
        controller.Update();
        // That no moves are left ends nothing yet: the last one may still win by what falls.
        if (SolverUtility::IsAtRest(controller) || controller.IsMissionCompleted() || controller.DidTimeBombExploded()) return;
    }
    // Reached only when 20 updates brought no end. It is logged and nothing is thrown, so the
    // caller gets the score gathered so far.
    std::vector<std::string> states;
    for (const Ref<GameState>& state : controller.CurrentStates() | std::views::reverse) states.emplace_back(NameOf(state->Index()));
    ColoredDebug::Log(fmt::format("It's infinity Loop!! {}", fmt::join(states, ", ")), DebugColor::Red);
}

// ---- weighing it

SimulationResult::SimulationResult(IPlayGameController& controller, Ptr<IWeightStrategy> weightStrategy)
    : controller(&controller), weightStrategy(weightStrategy)
{
    // The parameter hides the field, hence this->. The handlers use the field without a null check
    // and rely on this default.
    if (!weightStrategy) this->weightStrategy = New<DefaultWeightStrategy>();
}

void SimulationResult::Dispose()
{
    // The exchange empties the field first, so a second call, such as the destructor's after an
    // explicit one, does nothing. Score and Histories can still be read afterwards, but IsCleared
    // and Controller cannot.
    if (const Ref<IPlayGameController> copy = std::exchange(controller, nullptr)) copy->DestroySelf();
}

template <class... Arguments> void SimulationResult::Note(fmt::format_string<Arguments...> format, Arguments&&... arguments)
{
    if (SolverUtility::EnableLog) histories += fmt::format(format, std::forward<Arguments>(arguments)...) + '\n';
}

// The result says only whether to write a log line. Zero and negative amounts return false, yet a
// negative one still lowers the score.
bool SimulationResult::Add(int added)
{
    // Adding in 64 bits keeps the sum from overflowing before it is clamped: 2,147,483,600 + 100
    // ends at 2,147,483,647.
    score = int(std::clamp<int64_t>(int64_t(score) + added, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
    return added >= 1 && SolverUtility::EnableLog;
}

static std::string ClassOfAbility(const Ability* ability) { return ability ? std::string(ShortName(typeid(*ability))) : ""; }

void SimulationResult::OnHit(IPlayGameController& level, Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility)
{
    // GetScore may write an indented line with its reason, so in the log the reason stands above
    // the hit that it explains.
    if (const int added = GetScore(level, tile, entity); Add(added))
        Note("[{0}] Hit {1} >> {2}({3},{4}), {5}, {6}", added, entity, tile.Index(), tile.X(), tile.Y(), NameOf(hitType),
             ClassOfAbility(hitAbility));
}

// Weighed just like a direct hit on the entity; the calling tile and the entity hit first do not
// change the amount.
void SimulationResult::OnSplashHit(IPlayGameController& level, Tile& tile, Tile& caller, HitType hitType, Entity* hitEntity, Entity& entity,
                                   Ability* hitAbility)
{
    if (const int added = GetScore(level, tile, entity); Add(added))
        Note("[{0}] Splash >> {1}({2},{3}), {4}, {5}", added, tile.Index(), tile.X(), tile.Y(), NameOf(hitType),
             ClassOfAbility(hitAbility));
}

void SimulationResult::OnCreateEntity(IPlayGameController&, EntityIndex index)
{
    if (const int added = weightStrategy->GetEntityCreateWeight(index); Add(added)) Note("[{0}] Create >> {1}", added, NameOf(index));
}

void SimulationResult::OnMerge(IPlayGameController&, MergeCondition& merge)
{
    if (const int added = weightStrategy->GetMergeWeight(merge.entityIndex1, merge.entityIndex2); Add(added))
        Note("[{0}] Merge >> {1}, {2}", added, NameOf(merge.entityIndex1), NameOf(merge.entityIndex2));
}

void SimulationResult::AddScore(int added, const std::string& commentForLog)
{
    if (Add(added)) Note("[{0}] AddScore >> {1}", added, commentForLog);
}

template <class Test> static bool AnyOpenMission(const IPlayGameController& controller, Test&& isAbout)
{
    // Empty missions and those without an entity are passed over, and one with nothing remaining
    // no longer counts. Hits on a goal therefore lose their mission weight once it is met.
    return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
    { return mission && mission->MissionEntity() && isAbout(*mission->MissionEntity()) && mission->GetRemainCount(controller) > 0; });
}

// The first rule that fits decides and nothing is added up: open mission, under a treasure, under
// a creator, time bomb, then the plain hit weight. A goal under a treasure thus gets the mission
// weight alone.
int SimulationResult::GetScore(const IPlayGameController& level, const Tile& tile, const Entity& entity)
{
    return Guard([&]
    {
        IWeightStrategy& weights = *weightStrategy;
        // A NORMAL_SHADE on a tile with a PUZZLE counts as a mission hit even when no mission asks
        // for it.
        if (AnyOpenMission(level, [&](const Entity& goal) { return entity.IsValidMission(&tile, goal); }) ||
            (entity.Index() == EntityIndex::NORMAL_SHADE && tile.HasEntity(EntityIndex::PUZZLE)))
        {
            const float weight = weights.GetMissionEntityWeight(entity);
            Note("\tW[{0}] Mission {1}", weight, entity);
            // The product is cut to a whole number only at the end: a weight of 1.5 with a
            // MissionWeight of 25 gives 37.
            return int(weight * float(weights.MissionWeight()));
        }
        if (IsUnderTreasurePiece(level, tile))
        {
            Note("\t[{0}] UnderTreasure {1}", weights.ExtraWeight(), entity);
            return weights.ExtraWeight();
        }
        if (IsUnderCreatorPiece(level, tile))
        {
            Note("\t[{0}] UnderCreator {1}", weights.ExtraWeight(), entity);
            return weights.ExtraWeight();
        }
        if (entity.Index() == EntityIndex::TIME_BOMB_PIECE)
        {
            Note("\t[{0}] TimeBomb {1}", weights.ExtraWeight(), entity);
            return int(weights.GetTimeBombScore(Ptr(entity.As<TimeBombPiece>())->TimeCount()));
        }
        const int weight = weights.GetEntityHitWeight(entity);
        if (weight >= 2) Note("\t[{0}] HitScore {1}", weight, entity);
        return weight;
    });
}

/// The nearest of this kind further up in the tile's column, or null.
static const Entity* FindInColumnAbove(const IPlayGameController& controller, const Tile& tile, EntityIndex index)
{
    // Up is towards greater y, and the tile itself is left out. From y = 3 on a board of height 9
    // it looks at 4 to 8.
    for (int y = tile.Y() + 1; y < controller.Height(); ++y)
        if (const Entity* found = controller.GetTile(tile.X(), y)->GetEntity(index)) return found;
    return nullptr;
}

bool SimulationResult::IsUnderTreasurePiece(const IPlayGameController& controller, const Tile& tile)
{
    // A tile with a conveyor never counts, whatever lies above it.
    return !tile.Conveyor() && FindInColumnAbove(controller, tile, EntityIndex::TREASURE_PIECE);
}

bool SimulationResult::IsUnderCreatorPiece(const IPlayGameController& controller, const Tile& tile)
{
    const Entity* creator = FindInColumnAbove(controller, tile, EntityIndex::CREATOR_PIECE);
    // Only the nearest creator is asked. A single special piece or open goal among its details
    // makes this false, while a creator with no details at all gives true.
    return creator && std::ranges::none_of(Ptr(creator->As<Creator>())->CreatorDetails(), [&](const CreatorDetail& detail)
    {
        using enum EntityIndex;
        const EntityIndex made = detail.entity->Index();
        return made == LINE_PIECE || made == BOMB_PIECE || made == RAINBOW_PIECE || made == CROSS_PIECE ||
               AnyOpenMission(controller, [&](const Entity& goal) { return goal.Index() == made; });
    });
}

}
