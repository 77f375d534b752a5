/*
 * Holds what missions share: their order, the test for being done, the choice of watched tiles and
 * the goal they start with. AfterInitialize has to run once the board is filled, since both the
 * initial count and an automatic goal are read from it; a mission restored into a running level
 * keeps its old start instead. After that, events lower the goal or the board is counted again,
 * and IsFulfilled asks GetRemainCount for the outcome.
 */
#include "match3/play/Mission.h"

#include "match3/model/IPlayGameController.h"
#include "match3/play/ScoreTables.h"

using namespace Engine;

namespace Gildrake
{

Mission::Mission(MissionIndex index, Ref<Entity> missionEntity) : index(index), missionEntity(std::move(missionEntity)) {}
Mission::Mission(const Mission& other) = default;
Mission::~Mission() = default;

Ref<Entity> Mission::CreateMissionEntity(IGameController& controller) const { return Target().Clone(); }

int Mission::CompareTo(const Mission* other) const
{
    if (!other) return -1;
    if (index != other->index) return int(index) - int(other->index);
    return Target().CompareTo(other->MissionEntity());
}

bool Mission::IsFulfilled(const IGameController& controller) const
{
    const int remaining = Guard([&] { return GetRemainCount(controller); });
    // A count that failed comes back as the neutral value and must not pass for done, while a real
    // count may well be below 0.
    return remaining < 1 && remaining != Neutral<int>::Value();
}

/// A mission from a snapshot knows where it began, and what it has still to do is no longer what the board holds.
static bool IsUnderWay(const Mission& mission, const IGameController& controller)
{
    return mission.GetInitialGoalCount() > 0 && dynamic_cast<const IPlayGameController*>(&controller);
}

void Mission::AfterInitialize(IGameController& controller, const std::vector<Tile*>& missionTiles)
{
    tiles = nullptr;
    // The address is compared, not the content: only the controller's own list means the whole
    // board. Otherwise tile numbers are kept, not pointers, so that a copied mission finds the
    // tiles of the copied board.
    if (&missionTiles != &controller.Tiles())
    {
        std::vector<int> numbers;
        for (const Tile* tile : missionTiles) numbers.push_back(tile->Index());
        tiles = std::make_shared<const std::vector<int>>(std::move(numbers));
    }
    if (!IsUnderWay(*this, controller)) initialGoalCount = GetRemainCount(controller);
}

int Mission::GetTotalScore() const { return missionEntity.Get() ? ToScore(double(missionEntity->GetScore()) * initialGoalCount) : 0; }

std::string Mission::ToString() const
{
    return fmt::format("(Mission: {}, {})", NameOf(index), missionEntity.Get() ? missionEntity->ToString() : "");
}

template <std::derived_from<Parameter> T> requires std::derived_from<T, IGoal>
void MissionWithGoal<T>::AfterInitialize(IGameController& controller, const std::vector<Tile*>& missionTiles)
{
    // Asked before the base call, which sets the initial count and would make a fresh mission look
    // under way.
    const bool isUnderWay = IsUnderWay(*this, controller);
    Mission::AfterInitialize(controller, missionTiles);
    if (isUnderWay || !this->parameter.AutoCalculatedGoal()) return;
    SetGoal(Guard([&] { return GetAutoCalculatedGoalCount(controller); }));
    this->SetInitialGoalCount(Goal());
}

template <std::derived_from<Parameter> T> requires std::derived_from<T, IGoal>
int MissionWithGoal<T>::GetAutoCalculatedGoalCount(IGameController& controller) const
{
    int count = 0;
    this->ForEachTile(controller, [&](const Tile& tile)
    {
        auto add = [&](const Entity& entity)
        {
            if (entity.IsAchievableMission(&tile, this->Target())) count += GetMissionCountByEntity(entity);
        };
        for (const Entity* entity : tile.Entities()) add(*entity);
        for (const Ref<Entity>& entity : tile.HiddenEntities()) add(*entity);
    });
    return count;
}

// The bodies above are instantiated here alone, so another parameter type needs its own line here.
template class MissionWithGoal<GoalParameter>;
template class MissionWithGoal<EntityAndGoalParameter>;

}
