/*
 * Adjusts mission counts for pieces that are worth more or less than one. Each class picks out its
 * special pieces by cast; the others take the base mission's count or a plain 1. The count methods
 * only read the board or an entity, whereas OnHitEntity lowers the goal, and for an oven it also
 * clears the surplus charge that it has paid for.
 */
#include "game/rules/definition/CustomMissions.h"

#include "game/rules/blockers/CustomDestroyWithMovableBlockerPiece.h"
#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"
#include "game/rules/blockers/CustomTurnOnPiece.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/rules/treasures/CustomDestroyWithSpreadTreasurePiece.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/model/IGameController.h"

namespace Custom
{

int CustomDestroyEntityMission::GetMissionCountByEntity(const Entity& entity) const
{
    const auto* spawner = entity.As<CustomDestroyWithMovableBlockerPiece>();
    const Entity* spawned = spawner ? spawner->WillCreateEntity() : nullptr;
    // A spawner of the wanted piece counts by its spread: 3 if it lets out three. Any other entity
    // counts 1, also a spawner that creates nothing.
    return spawned && spawned->CompareTo(MissionEntity()) == 0 ? spawner->GetSpreadCount() : 1;
}

int CustomDestroyEntityMission::GetAutoCalculatedGoalCount(IGameController& controller) const
{
    return DestroyEntityMission::GetAutoCalculatedGoalCount(controller) + GetTreasureCountOnSpreader(controller);
}

int CustomDestroyEntityMission::GetTreasureCountOnSpreader(const IGameController& controller) const
{
    const auto* treasure = Target().As<CustomTreasurePiece>();
    if (!treasure || treasure->Type() != CustomTreasurePiece::TYPE::R1X1) return 0;
    int count = 0;
    for (const Tile* tile : controller.Tiles())
    {
        const auto* fridge = tile->GetEntity<CustomDestroyWithSpreadTreasurePiece>();
        // The smaller number limits what can come out: durability 2 with 5 inside adds 2. The root
        // check keeps one fridge from being added again on another tile.
        if (fridge && GildrakeCustomExtension::IsOnRoot(*fridge, *tile)) count += std::min(fridge->Durability(), fridge->SpreadCount());
    }
    return count;
}

int CustomEliminateDurabilityEntityMission::GetHitCount(const Entity& entity) const
{
    const auto* spawner = entity.As<CustomDestroyWithMovableBlockerPiece>();
    return spawner ? spawner->DurabilityMax() : EliminateDurabilityEntityMission::GetHitCount(entity);
}

int CustomEliminateEntityMission::GetGoalCount(const IGameController& controller) const
{
    return Target().As<CustomRollUp>() ? GetRollUpUnitCount(controller) : EliminateEntityMission::GetGoalCount(controller);
}

int CustomEliminateEntityMission::GetRollUpUnitCount(const IGameController& controller) const
{
    int count = 0;
    ForEachTile(controller, [&](const Tile& tile)
    {
        const auto* strip = tile.GetEntity<CustomRollUp>();
        // A strip over four tiles has one BEGIN and so adds 1; tiles without a strip add 0.
        count += strip && (strip->Type() == PathType::SINGLE || strip->Type() == PathType::BEGIN);
    });
    return count;
}

static bool IsRubberDuck(const Entity& entity)
{
    const auto* piece = entity.As<CustomTurnOnPiece>();
    return piece && piece->EntityType() == CustomTurnOnPiece::Type::Special;
}

MissionResult CustomHitEntityMission::OnHitEntity(Tile& tile, Entity& entity)
{
    if (Goal() < 1 || !IsValid(&tile, entity)) return MissionResult::NONE;
    if (auto* oven = entity.As<CustomPermanentRechargeableBlockerPiece>()) return IsValidRechargeableMission(*oven);
    // A duck pays only when its durability is 0; before that, Count gets a false.
    return Count(!IsRubberDuck(entity) || entity.As<IDurability>()->Durability() == 0);
}

MissionResult CustomHitEntityMission::IsValidRechargeableMission(CustomPermanentRechargeableBlockerPiece& piece)
{
    if (piece.DurabilityOverCount() < 1) return MissionResult::NONE;
    // With 3 to go and 5 for an oven, 3 - 5 is held at 0.
    SetGoal(std::max(Goal() - CustomPermanentRechargeableBlockerPiece::MissionGetCount, 0));
    // Without this the next hit would find the same surplus and pay again.
    piece.ResetDurabilityOverCount();
    return MissionResult::ACHIEVED;
}

int CustomHitEntityMission::GetMissionCountByEntity(const Entity& entity) const
{
    if (const auto* oven = entity.As<CustomPermanentRechargeableBlockerPiece>())
        return oven->IsExpired() ? 0 : CustomPermanentRechargeableBlockerPiece::MissionGetCount;
    const int count = HitEntityMission::GetMissionCountByEntity(entity);
    // Capped one below the maximum: with a maximum of 4, a count of 4 becomes 3.
    if (const auto* tin = entity.As<CustomSpinHitPiece>()) return std::min(count, tin->MAX_DURABILITY() - 1);
    // Fits OnHitEntity, where a duck pays only at durability 0, not for each hit.
    return IsRubberDuck(entity) ? std::min(count, 1) : count;
}

}
