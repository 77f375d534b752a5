/*
 * Runs one boss turn in a fixed order: the bosses are collected from the board, those that are due
 * attack, one more may enter, moves are planned, and all planned jumps play together. The
 * strategies decide what happens and where, while this code keeps the turn counter, the ranks and
 * the turn's two lists. A newcomer and an old boss both go through Plan, and Move plays just what
 * Plan has stored. The counter stands still on a turn that is left early, so intervals are
 * measured in turns that really ran.
 */
#include "match3/spare/CheckBossStep.h"

#include "match3/model/GlobalSettings.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/RectExtension.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/play/FindMission.h"
#include "match3/spare/JumpMoveAbility.h"

using namespace Engine;

namespace Gildrake
{

// The counter and the last rank go along because the turns and ranks stored in the bosses are
// measured against them.
CheckBossStep::CheckBossStep(const CheckBossStep& other)
    : AfterMatchStep(other), moveStrategy(other.moveStrategy), attackStrategy(other.attackStrategy), jumpAbilityView(other.jumpAbilityView),
      currentTurn(other.currentTurn), lastRank(other.lastRank)
{}

Task<StepResult> CheckBossStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused || controller.Initializer().BossAttackEntities().empty() || controller.IsMissionCompleted())
        co_return StepResult::FINISHED;

    FindBosses(controller);
    moveDatas.clear();
    Guard([&] { attackStrategy->CalculateTotalThrowCount(controller, bosses); });
    if (!bosses.empty()) co_await Attack(controller);
    Guard([&] { Spawn(controller); });
    Guard([&] { CheckMove(controller); });
    if (!moveDatas.empty()) co_await Move(controller);
    ++currentTurn;
    co_return StepResult::FINISHED;
}

void CheckBossStep::FindBosses(const IGameController& controller)
{
    bosses.clear();
    for (const Tile* tile : controller.Tiles())
    {
        Entity* entity = tile->GetEntity(Layer::BOSS);
        auto* boss = entity ? entity->As<BossPiece>() : nullptr;
        // A boss can be met on several tiles; taking it at its root alone lists it once.
        if (!boss || !boss->IsRootTile(*tile)) continue;
        // Rank 0 means not numbered yet. Numbers are given once and kept, so the order stays the
        // same from turn to turn wherever the bosses jump.
        if (boss->rank == 0) boss->rank = ++lastRank;
        bosses.emplace_back(boss);
    }
    std::ranges::stable_sort(bosses, {}, [](const Ref<BossPiece>& boss) { return boss->rank; });
}

void CheckBossStep::OnDestroyEntity(Tile& tile, Entity& entity)
{
    std::erase_if(bosses, [&](const Ref<BossPiece>& boss) { return boss.Get() == &entity; });
}

Task<> CheckBossStep::Attack(IPlayGameController& controller)
{
    std::vector<Task<>> attacks;
    // Loops over a copy, because OnDestroyEntity erases from the list and would upset the loop if
    // an attack destroyed a boss.
    for (const Ref<BossPiece>& boss : std::vector(bosses))
    {
        // With an interval of 2 and the last attack on turn 3, turns 4 and 5 are skipped and turn
        // 6 attacks. The turn is noted even if the strategy then gives no ability.
        if (currentTurn - boss->lastAttackTurn <= BossPiece::SettingOf(controller).parameter.abilityInterval) continue;
        boss->lastAttackTurn = currentTurn;
        if (const Ref<Ability> attack = attackStrategy->CreateAbilityOnBeforeJump(controller, *boss))
            attacks.push_back(attack->Run(controller, {controller.GetTile(boss->X(), boss->Y())}));
    }
    co_await All(std::move(attacks));
}

void CheckBossStep::Spawn(IPlayGameController& controller)
{
    const bool isBossMission = FindMission(controller, [](const Entity& wanted) { return wanted.As<BossPiece>(); });
    if (!isBossMission && !BossPiece::SettingOf(controller).parameter.spawnEvenIfNotInMission) return;

    const auto& templates = controller.Initializer().EntityTemplates();
    const auto prototype = templates.find(EntityIndex::BOSS_PIECE);
    SpawnPieceGlobalSetting* bossSpawnSetting =
        prototype == templates.end() ? nullptr : controller.GetSpawnPieceGlobalSetting(*prototype->second);
    if (!bossSpawnSetting || !bossSpawnSetting->CanSpawn(controller)) return;

    const Ref<BossPiece> boss = CloneOf(*Ptr(bossSpawnSetting->parameter.creatorEntity->As<BossPiece>()));
    boss->OnCreateInGame(controller);
    // A boss that finds no place is dropped before it is counted or ranked, so a failed try uses
    // up no spawn.
    if (!Plan(controller, *boss)) return;
    bossSpawnSetting->AddSpawnCount();
    boss->rank = ++lastRank;
    bosses.push_back(boss);
}

void CheckBossStep::CheckMove(IPlayGameController& controller)
{
    for (const Ref<BossPiece>& boss : bosses)
    {
        if (std::exchange(boss->justCreated, false)) continue;
        if (currentTurn - boss->lastMoveTurn <= BossPiece::SettingOf(controller).parameter.moveInterval) continue;

        // It must not stand in its own way.
        const std::vector<Tile*> tiles = RectExtension::GetTiles(*boss, controller);
        // The tiles were collected before planning because Plan moves the pivot. Without a plan
        // the boss goes back to exactly these tiles.
        for (Tile* tile : tiles) tile->RemoveEntity(*boss);
        if (Guard([&] { return Plan(controller, *boss); })) continue;
        for (Tile* tile : tiles) tile->AddOrUpdateEntity(boss);
    }
}

/// The boss has its new place and direction at once, so that those after it keep out of its new lane.
bool CheckBossStep::Plan(IPlayGameController& controller, BossPiece& boss)
{
    const std::optional<JumpMoveData> jump = moveStrategy->CreateMoveData(controller, boss, bosses);
    if (!jump) return false;
    boss.SetPivot(*jump->toTile);
    if (jump->IsOutAndIn()) boss.SetDirection(jump->newMoveDirection);
    moveDatas.push_back(*jump);
    return true;
}

Task<> CheckBossStep::Move(IPlayGameController& controller)
{
    std::vector<Task<>> jumps;
    for (const JumpMoveData& data : moveDatas)
    {
        // This covers a newcomer too, so its entry counts as its first move and the interval runs
        // from there.
        Ptr(data.targetEntity->As<BossPiece>())->lastMoveTurn = currentTurn;
        const Ref<Ability> abilityOnJump = attackStrategy->CreateAbilityOnJumpTiles(controller, data);
        const Ref<Ability> abilityOnLand = attackStrategy->CreateAbilityOnLandTiles(controller, data);
        jumps.push_back(New<JumpMoveAbility>(data, abilityOnJump, abilityOnLand, jumpAbilityView)->Run(controller, {}));
    }
    co_await All(std::move(jumps));
}

}
