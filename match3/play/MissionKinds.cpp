/*
 * Gives the kinds of mission their own counting. Missions with a goal count down: an event is
 * checked against the target and, if it matches, takes one off, or the added points in the score
 * mission. The eliminate missions store no goal and walk the watched tiles at each question, so
 * their event methods only report whether the entity counted. The goal at load comes from the
 * level, from a walk over the board, or from the score settings.
 */
#include "match3/play/MissionKinds.h"

#include "match3/model/GlobalSettings.h"
#include "match3/model/IGameController.h"
#include "match3/model/WallsAndDummies.h"
#include "match3/play/ScoreTables.h"

using namespace Engine;

namespace Gildrake
{

static int HitScoreOf(const Mission& mission)
{
    return mission.MissionEntity() ? ToScore(double(mission.MissionEntity()->HitScore()) * mission.GetInitialGoalCount()) : 0;
}

/// The first entity of a tile that the test accepts, hidden ones last.
template <class Test> static const Entity* FindOn(const Tile& tile, Test&& test)
{
    for (const Entity* entity : tile.Entities())
        if (test(*entity)) return entity;
    for (const Ref<Entity>& entity : tile.HiddenEntities())
        if (test(*entity)) return entity.Get();
    return nullptr;
}

int HitEntityMission::GetTotalScore() const { return HitScoreOf(*this); }

int HitEntityMission::GetMissionCountByEntity(const Entity& entity) const
{
    // An entity with durability 3 adds 3 to the goal, one without any adds 1, so the goal equals
    // the hits needed.
    const IDurability* durable = entity.As<IDurability>();
    return durable ? durable->Durability() : 1;
}

int FillEntityMission::GetAutoCalculatedGoalCount(IGameController& controller) const
{
    int count = 0;
    ForEachTile(controller, [&](const Tile& tile) { count += Target().CanCreateOnTile(tile); });
    return count;
}

int MergeSpecialPieceMission::CompareTo(const Mission* other) const
{
    const auto* merge = dynamic_cast<const MergeSpecialPieceMission*>(other);
    if (!merge) return -1;
    const int order = Target().CompareTo(merge->MissionEntity());
    return order != 0 ? order : parameter.Entity->CompareTo(merge->parameter.Entity.Get());
}

MissionResult MergeSpecialPieceMission::OnMergeSpecialPiece(const Entity* piece1, const Entity* piece2)
{
    if (!piece1 || !piece2) return MissionResult::NONE;
    auto areBoth = [&](const Entity& first, const Entity& second)
    { return first.CompareTo(MissionEntity()) == 0 && second.CompareTo(parameter.Entity.Get()) == 0; };
    // Both orders are tried in a single Count, so a merge takes one off even when the two kinds
    // are the same.
    return Count(areBoth(*piece1, *piece2) || areBoth(*piece2, *piece1));
}

ReachScoreMission::ReachScoreMission() : MissionWithGoal(MissionIndex::REACH_TO_SCORE, New<ScoreDisplayerEntity>())
{
    parameter.AutoCalculated = true;
}

int ReachScoreMission::GetAutoCalculatedGoalCount(IGameController& controller) const
{
    return Ptr(controller.GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE))->parameter.scores.at(0);
}

MissionResult ReachScoreMission::OnScore(int addedScore)
{
    // Points go off the goal and may carry it below 0: 1000 less 1200 leaves -200, which is
    // fulfilled. A goal that could not be read stays as it is, since subtracting would turn it
    // into an ordinary number.
    if (HasGoal()) SetGoal(Goal() - addedScore);
    return MissionResult::NONE;
}

MissionResult EliminateEntityMission::OnCreateEntity(Tile& tile, Entity& entity)
{
    return IsValid(&tile, entity) ? MissionResult::CHANGED : MissionResult::NONE;
}

MissionResult EliminateEntityMission::OnDestroyEntity(Tile& tile, Entity& entity)
{
    return IsValid(&tile, entity) ? MissionResult::ACHIEVED : MissionResult::NONE;
}

int EliminateEntityMission::GetGoalCount(const IGameController& controller) const
{
    int count = 0;
    ForEachTile(controller, [&](const Tile& tile)
    {
        // Counts tiles, not entities: two matching ones on a tile add 1.
        if (FindOn(tile, [&](const Entity& entity) { return entity.IsAchievableMission(&tile, Target()); })) ++count;
    });
    return count;
}

MissionResult EliminateDurabilityEntityMission::OnHitEntity(Tile& tile, Entity& entity)
{
    return IsValid(&tile, entity) ? MissionResult::ACHIEVED : MissionResult::NONE;
}

int EliminateDurabilityEntityMission::GetTotalScore() const { return HitScoreOf(*this); }

int EliminateDurabilityEntityMission::GetGoalCount(const IGameController& controller) const
{
    int count = 0;
    ForEachTile(controller, [&](const Tile& tile)
    {
        if (!tile.Has<IDurability>() && tile.HiddenEntities().empty()) return;
        // The durability test comes first, and GetHitCount relies on it: it uses the IDurability
        // without looking. Only the first match on a tile adds its hits.
        auto counts = [&](const Entity& entity) { return entity.As<IDurability>() && entity.IsAchievableMission(&tile, Target()); };
        if (const Entity* found = FindOn(tile, counts)) count += GetHitCount(*found);
    });
    return count;
}

}
