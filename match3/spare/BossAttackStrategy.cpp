/*
 * Decides how many obstacles the bosses may throw in a turn and builds the abilities that throw
 * them. CalculateTotalThrowCount sets a shared budget from the settings, the board and the
 * missions, and has to run before the bosses act. CreateThrowAbility then takes its share from
 * that budget for one boss after another, until nothing is left.
 */
#include "match3/spare/BossAttackStrategy.h"

#include "match3/abilities/SpecialPiece.h"
#include "match3/abilities/SpreadEntityAbility.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/MissionKinds.h"

using namespace Engine;

namespace Gildrake
{

void BossAttackStrategy::ValidateData(const IGameController& controller)
{
    const std::vector<CreatorDetail>& obstacles = controller.Initializer().BossAttackEntities();
    if (obstacles.empty()) throw NullReference("Initializer.BossAttackEntities == null");
    const int index = BossPiece::SettingOf(controller).parameter.attackEntityIndex;
    // The cast turns a negative index into a huge one, so this single comparison rejects both
    // ends.
    if (size_t(index) >= obstacles.size())
        throw std::out_of_range(fmt::format("attackEntityIndex={}, Initializer.BossAttackEntities.Count={}", index, obstacles.size()));
}

const Entity& BossAttackStrategy::Obstacle(const IGameController& controller)
{
    ValidateData(controller);
    return *controller.Initializer().BossAttackEntities()[size_t(BossPiece::SettingOf(controller).parameter.attackEntityIndex)].entity;
}

void BossAttackStrategy::CalculateTotalThrowCount(IPlayGameController& controller, const std::vector<Ref<BossPiece>>& bosses)
{
    // Cleared before Obstacle can throw, so a level with bad data leaves a budget of zero and not
    // last turn's rest.
    remainThrowCountInThisTurn = 0;
    const BossGlobalSettingParameter& setting = BossPiece::SettingOf(controller).parameter;
    const Entity& pattern = Obstacle(controller);
    // Counts tiles, not entities: a tile with the obstacle both in sight and hidden adds one.
    const int64_t onBoard = std::ranges::count_if(controller.Tiles(), [&](const Tile* tile)
    {
        return tile->HasEntity(pattern.Index()) ||
               std::ranges::count(tile->HiddenEntities(), pattern.Index(), [](const Ref<Entity>& hidden) { return hidden->Index(); });
    });

    // With 2 tiles per boss, 3 bosses, a limit of 10 and 7 on the board, this is min(6, 3) = 3. It
    // may fall below zero here and is raised to zero at the end.
    int64_t budget = std::min(setting.abilityTargetTileCount * std::ssize(bosses), setting.maxAttackEntityOnScreen - onBoard);
    for (const Ref<Mission>& mission : controller.Missions())
    {
        const bool countsThem = dynamic_cast<DestroyEntityMission*>(mission.Get()) || dynamic_cast<HitEntityMission*>(mission.Get());
        if (!countsThem || pattern.CompareTo(mission->MissionEntity()) != 0) continue;
        // Obstacles already on the board count towards the mission: 5 still to do with 4 present
        // allows 1 more. The first matching mission decides.
        budget = std::min(budget, mission->GetRemainCount(controller) - onBoard);
        break;
    }
    remainThrowCountInThisTurn = int(std::max<int64_t>(0, budget));
}

Ref<Ability> BossAttackStrategy::CreateThrowAbility(IPlayGameController& controller, BossPiece& bossPiece)
{
    // A clone, because the random colour and direction are settled for this throw, while the
    // level's own entity must stay random for the next.
    const Ref<Entity> thrown = Obstacle(controller).Clone();
    if (IColor* colored = thrown->As<IColor>(); colored && colored->Color() == ColorIndex::RANDOM)
        colored->SetColor(controller.CalculateRandomColor());
    if (auto* line = thrown->As<LinePiece>(); line && line->LineDirection() == LineDirection::RANDOM)
        line->SetLineDirection(controller.Random().Next(0, 2) != 0 ? LineDirection::VERTICAL : LineDirection::HORIZONTAL);
    if (remainThrowCountInThisTurn < 1) return nullptr;

    // A budget of 3 with 2 per boss gives the first boss 2, the second 1 and the third no ability.
    const int count = std::min(remainThrowCountInThisTurn, BossPiece::SettingOf(controller).parameter.abilityTargetTileCount);
    remainThrowCountInThisTurn -= count;
    return New<SpreadPieceNearbyAbility>(count, thrown, std::vector<Tile*>(), 0.f);
}

}
