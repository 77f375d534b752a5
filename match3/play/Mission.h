#pragma once

#include "match3/model/parameters/GoalParameters.h"

namespace Gildrake
{

NAMED_ENUM(MissionIndex, NONE = 0, DESTROY_ENTITY = 1, ELIMINATE_ENTITY = 3, HIT_ENTITY, FILL_ENTITY, ELIMINATE_DURABILITY_ENTITY,
           MERGE_SPECIAL_PIECE, REACH_TO_SCORE)

enum class MissionResult {
    NONE,
    CHANGED, // there is another number to show
    ACHIEVED // the entity counted
};

/// Something to be done in a level, with one kind of entity. What happens to entities is told to every mission, and the
/// level is won when nothing remains of any. Prototypes of all kinds come from the initializer.
class Mission : public Object
{
public:
    ~Mission() override;

    MissionIndex Index() const { return index; }

    /// What the mission is about: a prototype, compared by kind and display type.
    Entity* MissionEntity() const { return missionEntity.Get(); }
    void SetMissionEntity(Ref<Entity> entity) { missionEntity = std::move(entity); }

    /// What remained when the level began.
    int GetInitialGoalCount() const { return initialGoalCount; }
    void SetInitialGoalCount(int goalCount) { initialGoalCount = goalCount; }

    /// A mission that counts for itself, for a level or for a copy of one.
    virtual Ref<Mission> Clone() const = 0;

    /// Whether this entity counts; the tile may be absent.
    virtual bool IsValid(const Tile* tile, const Entity& entity) const = 0;

    /// What the mission's display shows.
    virtual Ref<Entity> CreateMissionEntity(IGameController& controller) const;

    virtual MissionResult OnCreateEntity(Tile& tile, Entity& entity) { return MissionResult::NONE; }
    virtual MissionResult OnDestroyEntity(Tile& tile, Entity& entity) = 0;
    virtual MissionResult OnHitEntity(Tile& tile, Entity& entity) { return MissionResult::NONE; }

    /// 0 for a mission of the same kind about the same entity, whatever their goals.
    virtual int CompareTo(const Mission* other) const;

    /// How much is left to do on the controller's board: below 1 the mission is fulfilled. It throws when it cannot tell.
    virtual int GetRemainCount(const IGameController& controller) const = 0;

    /// Nothing remains. False as long as that cannot be told.
    bool IsFulfilled(const IGameController& controller) const;

    /// The board is there: the mission watches these tiles and sets its goal.
    virtual void AfterInitialize(IGameController& controller, const std::vector<Tile*>& missionTiles);

    /// The mission's level record.
    virtual Parameter& GetParameter() = 0;
    const Parameter& GetParameter() const { return const_cast<Mission*>(this)->GetParameter(); }

    /// Takes over a record of the mission's own class; a record of another class gives it back its first values.
    virtual void SetParameter(const Parameter& parameter) = 0;

    /// Whether the creators stop making what the board already holds enough of.
    virtual bool IsSuppressSpawn() const { return true; }
    virtual int GetTotalScore() const;
    std::string ToString() const;

protected:
    explicit Mission(MissionIndex index, Ref<Entity> missionEntity = {});
    Mission(const Mission& other);

    const Entity& Target() const { return *missionEntity; }

    /// The tiles that the mission watches, on whichever board it is asked about.
    template <class Controller, class Visit> void ForEachTile(const Controller& controller, Visit&& visit) const
    {
        if (!tiles)
            for (const Tile* tile : controller.Tiles()) visit(*tile);
        else
            for (int index : *tiles)
                if (const Tile* tile = controller.GetTile(index)) visit(*tile);
    }

private:
    MissionIndex index;
    Ref<Entity> missionEntity;
    int initialGoalCount = 0;
    std::shared_ptr<const std::vector<int>> tiles; // their numbers; none for the whole board
};

template <std::derived_from<Parameter> T> class MissionWithParameter : public WithParameter<T, Mission>
{
public:
    T& GetParameter() override { return this->parameter; }

protected:
    using WithParameter<T, Mission>::WithParameter;
};

/// A mission that counts a goal down. The goal is the level's, or counted on the board at load.
template <std::derived_from<Parameter> T> requires std::derived_from<T, IGoal> class MissionWithGoal : public MissionWithParameter<T>
{
public:
    MissionResult OnDestroyEntity(Tile& tile, Entity& entity) override { return Count(this->IsValid(&tile, entity)); }
    int GetRemainCount(const IGameController& controller) const override { return Goal(); }
    void AfterInitialize(IGameController& controller, const std::vector<Tile*>& missionTiles) override;

    virtual void SetGoal(int value) { this->parameter.GoalCount() = value; }

    /// One for each entity by which the mission can be achieved, hidden ones too.
    virtual int GetAutoCalculatedGoalCount(IGameController& controller) const;

protected:
    using MissionWithParameter<T>::MissionWithParameter;

    virtual int GetMissionCountByEntity(const Entity& entity) const { return 1; }

    int Goal() const { return const_cast<T&>(this->parameter).GoalCount(); }
    bool HasGoal() const { return Goal() != Engine::Neutral<int>::Value(); } // false when it could not be counted

    /// One less to do, if this counts and anything is left.
    MissionResult Count(bool isValid)
    {
        if (Goal() < 1 || !isValid) return MissionResult::NONE;
        SetGoal(Goal() - 1);
        return MissionResult::ACHIEVED;
    }
};

extern template class MissionWithGoal<GoalParameter>;
extern template class MissionWithGoal<EntityAndGoalParameter>;

}
