#pragma once

#include "match3/model/parameters/GoalParameters.h"
#include "match3/play/Mission.h"

namespace Gildrake
{

/// Destroy so many.
class DestroyEntityMission : public MissionWithGoal<GoalParameter>
{
public:
    explicit DestroyEntityMission(Ref<Entity> missionEntity = {}) : MissionWithGoal(MissionIndex::DESTROY_ENTITY, std::move(missionEntity))
    {}

    Ref<Mission> Clone() const override { return New<DestroyEntityMission>(*this); }
    bool IsValid(const Tile* tile, const Entity& entity) const override { return entity.IsValidMission(tile, Target()); }
};

/// Hit so often. What lasts several hits counts as often in an automatic goal.
class HitEntityMission : public MissionWithGoal<GoalParameter>
{
public:
    explicit HitEntityMission(Ref<Entity> missionEntity = {}) : MissionWithGoal(MissionIndex::HIT_ENTITY, std::move(missionEntity)) {}

    Ref<Mission> Clone() const override { return New<HitEntityMission>(*this); }
    bool IsValid(const Tile* tile, const Entity& entity) const override { return entity.IsValidMission(tile, Target()); }
    MissionResult OnDestroyEntity(Tile& tile, Entity& entity) override { return MissionResult::NONE; }
    MissionResult OnHitEntity(Tile& tile, Entity& entity) override { return Count(IsValid(&tile, entity)); }
    int GetTotalScore() const override;

protected:
    int GetMissionCountByEntity(const Entity& entity) const override;
};

/// Bring so many on the board; an automatic goal is every tile that can take one.
class FillEntityMission : public MissionWithGoal<GoalParameter>
{
public:
    explicit FillEntityMission(Ref<Entity> missionEntity = {}) : MissionWithGoal(MissionIndex::FILL_ENTITY, std::move(missionEntity)) {}

    Ref<Mission> Clone() const override { return New<FillEntityMission>(*this); }
    bool IsValid(const Tile* tile, const Entity& entity) const override { return entity.IsValidMission(tile, Target()); }
    MissionResult OnCreateEntity(Tile& tile, Entity& entity) override { return Count(IsValid(&tile, entity)); }
    MissionResult OnDestroyEntity(Tile& tile, Entity& entity) override { return MissionResult::NONE; }
    int GetAutoCalculatedGoalCount(IGameController& controller) const override;
};

/// Merge two special pieces of these kinds, so often.
class MergeSpecialPieceMission : public MissionWithGoal<EntityAndGoalParameter>
{
public:
    explicit MergeSpecialPieceMission(Ref<Entity> piece1 = {}, Ref<Entity> piece2 = {})
        : MissionWithGoal(MissionIndex::MERGE_SPECIAL_PIECE, std::move(piece1))
    {
        parameter.Entity = std::move(piece2);
    }

    Ref<Mission> Clone() const override { return New<MergeSpecialPieceMission>(*this); }
    bool IsValid(const Tile* tile, const Entity& entity) const override { return false; }
    MissionResult OnDestroyEntity(Tile& tile, Entity& entity) override { return MissionResult::NONE; }
    int CompareTo(const Mission* other) const override;
    int GetAutoCalculatedGoalCount(IGameController& controller) const override { return 0; }

    /// In whichever order the two are given; one of them may be absent.
    virtual MissionResult OnMergeSpecialPiece(const Entity* piece1, const Entity* piece2);

protected:
    int GetMissionCountByEntity(const Entity& entity) const override { return 0; }
};

/// Reach the score of the first star.
class ReachScoreMission : public MissionWithGoal<GoalParameter>
{
public:
    ReachScoreMission();

    Ref<Mission> Clone() const override { return New<ReachScoreMission>(*this); }
    bool IsValid(const Tile* tile, const Entity& entity) const override { return false; }
    int GetAutoCalculatedGoalCount(IGameController& controller) const override;

    virtual MissionResult OnScore(int addedScore);
};

/// Leave none on the board. It is counted anew each time: what comes back has to go again.
class EliminateEntityMission : public MissionWithParameter<ZeroParameter>
{
public:
    explicit EliminateEntityMission(Ref<Entity> entity = {}) : EliminateEntityMission(MissionIndex::ELIMINATE_ENTITY, std::move(entity)) {}

    Ref<Mission> Clone() const override { return New<EliminateEntityMission>(*this); }
    bool IsValid(const Tile* tile, const Entity& entity) const override { return entity.IsValidMission(tile, Target()); }
    MissionResult OnCreateEntity(Tile& tile, Entity& entity) override;
    MissionResult OnDestroyEntity(Tile& tile, Entity& entity) override;
    int GetRemainCount(const IGameController& controller) const override { return GetGoalCount(controller); }

    /// The tiles that still hold one, seen or hidden.
    virtual int GetGoalCount(const IGameController& controller) const;

protected:
    EliminateEntityMission(MissionIndex index, Ref<Entity> entity) : MissionWithParameter(index, std::move(entity)) {}
};

/// The same, with every hit counted that it takes.
class EliminateDurabilityEntityMission : public EliminateEntityMission
{
public:
    explicit EliminateDurabilityEntityMission(Ref<Entity> missionEntity = {})
        : EliminateEntityMission(MissionIndex::ELIMINATE_DURABILITY_ENTITY, std::move(missionEntity))
    {}

    Ref<Mission> Clone() const override { return New<EliminateDurabilityEntityMission>(*this); }
    MissionResult OnDestroyEntity(Tile& tile, Entity& entity) override { return MissionResult::NONE; }
    MissionResult OnHitEntity(Tile& tile, Entity& entity) override;
    int GetTotalScore() const override;
    int GetGoalCount(const IGameController& controller) const override;

protected:
    /// The hits that an entity with a durability counts for.
    virtual int GetHitCount(const Entity& entity) const { return entity.As<IDurability>()->Durability(); }
};

}
