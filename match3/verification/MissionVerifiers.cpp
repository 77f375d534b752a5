/*
 * Judges whether missions can be met by comparing their goals with what the board holds and what
 * can still come. The destroying and hitting checks go through VerifyEach, count what is there,
 * and ask LevelVerifyUtility::IsSpawnable before they report a shortage. The filling check counts
 * tiles with room instead, and the goal check reads only the missions' own settings. The camera
 * check looks for a goal's entities on the tiles that a camera shows.
 */
#include "match3/verification/MissionVerifiers.h"

#include "match3/abilities/FlyAwayAbility.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/abilities/RainbowPiece.h"
#include "match3/abilities/SpecialPiece.h"
#include "match3/blockers/DestroyWithBlockers.h"
#include "match3/blockers/GrowPieces.h"
#include "match3/blockers/PermanentBlockers.h"
#include "match3/gimmicks/Treasure.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/GlobalSettings.h"

using namespace Engine;

namespace Gildrake
{

template <class Kind, class Verify> static void VerifyEach(const IGameController& controller, Verify&& verify)
{
    // Each mission has its own guard, so one that throws does not keep the rest from being looked
    // at. A null mission fails the cast and is passed over.
    for (const Ref<Mission>& each : controller.Missions())
        if (const auto* mission = dynamic_cast<const Kind*>(each.Get())) Guard([&] { verify(*mission); });
}

// ---- destroying

void DestroyEntityMissionVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    VerifyEach<DestroyEntityMission>(controller, [&](const auto& mission) { VerifyMission(result, controller, mission); });
}

static bool AlwaysArises(const Entity& entity)
{
    // Destroying missions for these kinds are accepted whatever the board holds; their number is
    // not compared with the goal.
    return entity.As<NormalPiece>() || entity.As<LinePiece>() || entity.As<BombPiece>() || entity.As<RainbowPiece>() ||
           entity.As<CrossPiece>() || entity.As<FlyAwayPiece>() || entity.As<GrowPiece>();
}

static bool IsSpreadOrHidden(const IGameController& controller, EntityIndex index)
{
    if (controller.GetEntityCount(EntityIndex::PERMANENT_PIECE_SPREADER) >= 1 &&
        Ptr(controller.GetGlobalSetting<SpreaderGlobalSetting>(GlobalSettingIndex::PIECE_SPREADER))->parameter.entity->Index() == index)
        return true;
    if (controller.GetEntityCount(EntityIndex::MYSTERY_PIECE) < 1) return false;
    // The setting is read only once a mystery piece is on the board. A choice with probability 0
    // is no source.
    const Ptr mysteries = controller.GetGlobalSetting<MysteryGlobalSetting>(GlobalSettingIndex::MYSTERY);
    return std::ranges::any_of(mysteries->parameter.generatableEntities,
                               [&](const MysteryProbability& choice) { return choice.entity->Index() == index && choice.probability > 0; });
}

void DestroyEntityMissionVerify::VerifyMission(LevelVerifyResult& result, const IGameController& controller,
                                               const DestroyEntityMission& mission)
{
    const Entity& goal = *Ptr(mission.MissionEntity());
    if (AlwaysArises(goal) || IsSpreadOrHidden(controller, goal.Index())) return;
    int count = controller.GetEntityCountOfMission(goal);
    // Treasures still inside chests count too. Only the root tile of a chest adds to the sum: one
    // that lies on four tiles and spreads 5 adds 5, not 20.
    if (goal.As<TreasurePiece>())
        for (const Tile* tile : controller.Tiles())
            if (const auto* chest = tile->GetEntity<DestroyWithSpreadTreasurePiece>(); chest && chest->IsRootTile(*tile))
                count += chest->SpreadCount();
    VerifyCount(result, controller, mission, count);
}

void DestroyEntityMissionVerify::VerifyCount(LevelVerifyResult& result, const IGameController& controller, const Mission& mission,
                                             int count)
{
    const Entity& goal = *Ptr(mission.MissionEntity());
    // With a goal of 10 and 8 on the board, there is an error only if no more can come; how many
    // more is not asked. IsSpawnable also answers false when it fails, so a failure there leads to
    // a report.
    if (count < mission.GetInitialGoalCount() && !LevelVerifyUtility::IsSpawnable(controller, goal))
        result.AddError(
            fmt::format("초기 보드에 존재하는 장치 수보다 미션 목표가 더 많은데, 생성장치에서 생성되지 않음: {0}", NameOf(goal.Index())),
            fmt::format("The goal wants {} of them. {} are on the board, and no more come.", mission.GetInitialGoalCount(), count));
}

// ---- hitting

void HitEntityMissionVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    VerifyEach<HitEntityMission>(controller, [&](const auto& mission) { VerifyMission(result, controller, mission); });
}

void HitEntityMissionVerify::VerifyMission(LevelVerifyResult& result, const IGameController& controller, const HitEntityMission& mission)
{
    const Entity& goal = *Ptr(mission.MissionEntity());
    // Sums the hits the board can take: two entities with durability 3 and one without durability
    // give 3 + 3 + 1 = 7, enough for a goal of 7 but not of 8.
    int64_t hits = 0;
    for (const Tile* tile : controller.Tiles())
    {
        // At most one entity counts for each tile, the first that compares equal to the goal.
        const auto found = std::ranges::find_if(tile->Entities(), [&](const Entity* entity) { return entity->CompareTo(&goal) == 0; });
        if (found == tile->Entities().end()) continue;
        const Entity& entity = **found;
        if (const IRect* rect = entity.As<IRect>(); rect && !rect->IsRootTile(*tile)) continue; // its other tiles bring no further hits
        // Durability is asked first. A permanent blocker without it ends the check with no report,
        // as its hits are taken to have no limit.
        if (const IDurability* durable = entity.As<IDurability>()) hits += durable->Durability();
        else if (entity.As<PermanentBlockerPiece>()) return;
        else ++hits;
    }
    if (hits < mission.GetInitialGoalCount() && !LevelVerifyUtility::IsSpawnable(controller, goal))
        result.AddError(fmt::format("미션 클리어 가능 여부 확인 필요: {0}", NameOf(goal.Index())),
                        fmt::format("The goal wants {} hits. The board has room for {}.", mission.GetInitialGoalCount(), hits));
}

// ---- filling

void FillEntityMissionVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    for (const Ref<Mission>& each : controller.Missions())
    {
        const auto* mission = dynamic_cast<const FillEntityMission*>(each.Get());
        if (!mission) continue;
        const Entity& filling = *Ptr(mission->MissionEntity());
        // A goal equal to the room passes: 10 tiles can take a goal of 10, not 11.
        const auto room = std::ranges::count_if(controller.Tiles(), [&](const Tile* tile) { return filling.CanCreateOnTile(*tile); });
        if (mission->parameter.Goal < 1 || room < mission->parameter.Goal)
            result.AddError(fmt::format("FillEntityMission error: {0}", NameOf(filling.Index())));
    }
}

// ---- in the parts of a large board

static bool CanBeDoneOn(const std::vector<const Tile*>& tiles, const IGameController& controller, const Mission& mission)
{
    const Entity& goal = *Ptr(mission.MissionEntity());
    // The first three questions look at the whole level, so a source outside the camera is enough.
    // Only the last one is bound to the given tiles.
    return AlwaysArises(goal) || IsSpreadOrHidden(controller, goal.Index()) || LevelVerifyUtility::IsSpawnable(controller, goal) ||
           std::ranges::any_of(tiles, [&](const Tile* tile)
    { return std::ranges::any_of(tile->Entities(), [&](const Entity* entity) { return entity->IsAchievableMission(tile, goal); }); });
}

void GoalCountVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    int number = 0;
    for (const Ref<Mission>& mission : controller.Missions())
    {
        // Null missions are counted too, so the number is the place in the list, starting at 1.
        ++number;
        if (mission && mission->Index() == MissionIndex::NONE)
            result.AddError(fmt::format("Goal {} has no kind. What is to be done?", number));
        // Parameters that are no IGoal give null here and have no count to check.
        auto* const goal = mission ? dynamic_cast<IGoal*>(&mission->GetParameter()) : nullptr;
        if (goal && goal->GoalCount() < 1) result.AddError(fmt::format("Goal {} wants nothing. How many are to be found?", number));
    }
}

void CameraMissionVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    const auto* setting = controller.GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    if (!setting) return;
    int number = 0;
    for (const CameraDetailParameter& camera : setting->parameter.cameraDetails)
    {
        ++number;
        std::vector<const Tile*> shown;
        for (const Tile* tile : controller.Tiles())
            if (tile->Visible() && (camera.cameraType == CameraType::CHASE_MISSION || camera.IsInsideCamera(*tile))) shown.push_back(tile);
        if (shown.empty())
        {
            result.AddError(fmt::format("Camera {} shows no cell of the board.", number));
            continue;
        }
        for (const Ref<Mission>& mission : camera.missions)
        {
            // Other kinds of mission are not looked at. A null mission fails both casts, so it is
            // not dereferenced below.
            const bool isThere =
                dynamic_cast<const DestroyEntityMission*>(mission.Get()) || dynamic_cast<const HitEntityMission*>(mission.Get());
            if (isThere && !CanBeDoneOn(shown, controller, *mission))
                result.AddError(fmt::format("Camera {} shows nothing of its goal: {}", number, NameOf(mission->MissionEntity()->Index())));
        }
    }
}

}
