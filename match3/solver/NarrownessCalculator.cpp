/*
 * Measures the work left in a level's missions and sets it against the work at the start, or for a
 * win sets the moves left against the initial moves. The constructor puts the strategies in order
 * and then records the starting work. For each mission the strategies are asked in turn, and the
 * first number given settles it. Sums are kept in 64 bits and brought into the range of int when
 * they are returned.
 */
#include "match3/solver/NarrownessCalculator.h"

#include "match3/model/IGameInitializer.h"
#include "match3/play/MissionKinds.h"

using namespace Engine;

namespace Gildrake
{

/// A damaged level may ask for any number.
static int WorkWithinBounds(int64_t work)
{
    // Clamped before the cast, since a plain narrowing would turn a huge total into an unrelated
    // number.
    return int(std::clamp<int64_t>(work, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

NarrownessCalculator::NarrownessCalculator(IPlayGameController& controller, const std::vector<Ref<INarrownessCalculationStrategy>>& given)
    : controller(&controller)
{
    // A strategy given twice keeps its first place only.
    for (const Ref<INarrownessCalculationStrategy>& strategy : given)
        if (std::ranges::find(strategies, strategy) == strategies.end()) strategies.push_back(strategy);
    // The default strategy answers for treasure missions too, so this one has to be asked before
    // it.
    strategies.push_back(New<TreasurePieceNarrownessCalculationStrategy>());
    strategies.push_back(New<DefaultNarrownessCalculationStrategy>());
    // Needs the full list of strategies; with an empty one every mission would count as 0.
    initialMissionScore = CalculateMissionScore();
}

float NarrownessCalculator::CalculateNarrowness(bool isWin, int remainMove)
{
    return Guard([&]
    {
        const int left = isWin ? remainMove : CalculateMissionScore();
        const int whole = isWin ? controller->InitialAllowedMove() : initialMissionScore;
        // A win with 5 of 20 moves left gives 0.75, and a loss with 30 of 40 work left gives 0.25.
        // The test for 0 keeps the division defined.
        return whole == 0 ? 1 : 1 - float(left) / float(whole);
    });
}

int NarrownessCalculator::CalculateMissionScore() const
{
    int64_t score = 0;
    for (const Ref<Mission>& mission : controller->Missions())
        if (mission) score += CalculateMissionScore(*mission);
    return WorkWithinBounds(score);
}

int NarrownessCalculator::CalculateMissionScore(const Mission& mission) const
{
    for (const Ref<INarrownessCalculationStrategy>& strategy : strategies)
        if (const std::optional<int> score = Guard([&] { return strategy->TryCalculateMissionScore(mission, *controller); })) return *score;
    // A mission that no strategy answers for adds nothing to the sum.
    return 0;
}

std::optional<int> TreasurePieceNarrownessCalculationStrategy::TryCalculateMissionScore(const Mission& mission,
                                                                                        const IPlayGameController& controller) const
{
    // An empty answer passes the mission on to the next strategy.
    if (!mission.MissionEntity() || mission.MissionEntity()->Index() != EntityIndex::TREASURE_PIECE) return {};
    int64_t rows = 0, toCome = mission.GetRemainCount(controller);
    for (const Tile* tile : controller.Tiles())
    {
        if (!tile->HasEntity(EntityIndex::TREASURE_PIECE)) continue;
        // Y counts from 0, so a treasure at Y 0 still has one row to go.
        rows += tile->Y() + 1;
        --toCome;
    }
    // Each treasure not yet on the board counts as a full height. With 3 remaining, two at Y 2 and
    // 4, and a height of 9, that is 3 + 5 + 9 = 17. The max keeps surplus treasures on the board
    // from lowering the sum.
    return WorkWithinBounds(rows + std::max<int64_t>(toCome, 0) * controller.Height());
}

std::optional<int> DefaultNarrownessCalculationStrategy::TryCalculateMissionScore(const Mission& mission,
                                                                                  const IPlayGameController& controller) const
{
    const bool isDurable = mission.MissionEntity() && mission.MissionEntity()->As<IDurability>();
    // These missions skip the sum over durabilities below and use their remaining count as it is.
    const bool countsHits =
        dynamic_cast<const EliminateDurabilityEntityMission*>(&mission) || dynamic_cast<const HitEntityMission*>(&mission);
    return isDurable && !countsHits ? CalculateDestroyDurabilityEntityMissionScore(mission, controller)
                                    : mission.GetRemainCount(controller);
}

int DefaultNarrownessCalculationStrategy::CalculateDestroyDurabilityEntityMissionScore(const Mission& mission,
                                                                                       const IPlayGameController& controller)
{
    const Entity& goal = *mission.MissionEntity();
    int64_t hits = 0, toCome = mission.GetRemainCount(controller);
    for (const Tile* tile : controller.Tiles())
    {
        const Entity* entity = tile->GetEntity(goal.Index());
        // A rectangle is found on several tiles, so its durability is added at its root tile
        // alone.
        if (!entity || (entity->As<IRect>() && !entity->As<IRect>()->IsRootTile(*tile))) continue;
        hits += Ptr(entity->As<IDurability>())->Durability();
        --toCome;
    }
    if (toCome < 1) return WorkWithinBounds(hits);
    const std::vector<CreatorDetail>& creators = controller.Initializer().CreatorEntities();
    // The first creator that can make the goal sets the durability of all that are still to come.
    // With 5 remaining, two on the board with durabilities 2 and 1, and a creator's durability of
    // 2, the work is 3 + 3 * 2 = 9. Without such a creator only the hits on the board count.
    const auto made = std::ranges::find_if(creators, [&](const CreatorDetail& each) { return each.entity->IsValidCreation(goal); });
    return WorkWithinBounds(made == creators.end() ? hits : hits + toCome * Ptr(made->entity->As<IDurability>())->Durability());
}

}
