/*
 * Sets up the rules and numbers that a level carries beside its board. The constructors fill in
 * defaults from the initializer or from constants. InitializeAfterLoad then fits loaded data to
 * the game's kinds and to the tiles of each window. AfterInitialize needs the entities in place,
 * since it looks for a boss on the tiles. Star scores rest on the missions' totals and the allowed
 * moves, so both must be set before CalculateScore runs.
 */
#include "match3/model/GlobalSettings.h"

#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/IGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/ScoreTables.h"

using namespace Engine;

namespace Gildrake
{

SpreaderGlobalSetting::SpreaderGlobalSetting(IGameInitializer& initializer)
    : GlobalSettingWithParameter(GlobalSettingIndex::PIECE_SPREADER, initializer)
{
    // The first choice is the default; at throws when the game offers none.
    parameter.entity = initializer.SpreaderEntities().at(0).entity;
}

const std::vector<CreatorDetail>& SpreaderGlobalSetting::SpreaderEntities() const { return Initializer().SpreaderEntities(); }

// ---- mystery pieces

MysteryGlobalSetting::MysteryGlobalSetting(IGameInitializer& initializer)
    : GlobalSettingWithParameter(GlobalSettingIndex::MYSTERY, initializer)
{
    for (const auto& [name, entity] : initializer.MysteryEntities()) parameter.generatableEntities.emplace_back(entity, 0);
}

void MysteryGlobalSetting::InitializeAfterLoad(IGameController& controller)
{
    const std::vector<MysteryProbability> loaded = std::exchange(parameter.generatableEntities, {});
    for (const auto& [name, kind] : Initializer().MysteryEntities())
    {
        // One entry is added for each kind, so this is the kind's index. A kind without a loaded
        // match takes the probability at that index: with A 30 and B 70 loaded and kinds A and C,
        // A keeps 30 and C gets 70.
        const size_t position = parameter.generatableEntities.size();
        const auto same = std::ranges::find_if(loaded, [&](const MysteryProbability& entry)
        { return entry.entity.Get() && entry.entity->CompareTo(kind.Get()) == 0; });
        if (same != loaded.end()) parameter.generatableEntities.push_back(*same);
        else parameter.generatableEntities.emplace_back(kind, position < loaded.size() ? loaded[position].probability : 0);
    }
}

// ---- scores

ScoreGlobalSetting::ScoreGlobalSetting(IGameInitializer& initializer) : GlobalSettingWithParameter(GlobalSettingIndex::SCORE, initializer)
{
    parameter.scores.resize(size_t(initializer.ScoreCount()));
}

int ScoreGlobalSetting::GetScore(int star) const
{
    // Star 0 must be refused before the subtraction, which would wrap to a huge index.
    return star >= 1 && size_t(star) <= parameter.scores.size() ? parameter.scores[size_t(star) - 1] : 0;
}

int ScoreGlobalSetting::GetMissionScore(IGameController& controller)
{
    double score = 0;
    for (const Ref<Mission>& mission : controller.Missions())
        if (mission.Get()) score += mission->GetTotalScore();
    return ToScore(score);
}

void ScoreGlobalSetting::CalculateScore(IGameController& controller)
{
    const int moves = controller.GetAllowedMove();
    const double base = GetMissionScore(controller) + 3.0 * moves * EntityScoreManager::GetHitScore(EntityIndex::NORMAL_PIECE);
    const float bonus = ScoreVariableManager::GetValue(ScoreVariableKey::BonusScore) * float(moves);
    // Gives the points above star 1, rounded before they are added. If 20 moves and a bonus score
    // of 50 make 1000, a criteria of 0.5 adds 500.
    const auto extra = [&](ScoreVariableKey criteria) { return std::nearbyint(ScoreVariableManager::GetValue(criteria) * bonus); };
    Guard([&] // a level may list fewer stars
    {
        // For a missing star at throws, so with two stars both are stored before the third ends
        // the block.
        parameter.scores.at(0) = ToScore(base);
        parameter.scores.at(1) = ToScore(base + extra(ScoreVariableKey::StarCriteria2));
        parameter.scores.at(2) = ToScore(base + extra(ScoreVariableKey::StarCriteria3));
    });
}

// ---- the boss

BossGlobalSetting::BossGlobalSetting(IGameInitializer& initializer) : GlobalSettingWithParameter(GlobalSettingIndex::BOSS, initializer)
{
    parameter.health = 10;
    parameter.spawnDirection = Direction::LEFT;
    parameter.abilityInterval = 3;
    parameter.abilityTargetTileCount = 3;
    parameter.attackEntityIndex = 4;
    parameter.maxAttackEntityOnScreen = 10;
    parameter.moveTiles = 3;
    parameter.directionChangeProbability = 50;
}

void BossGlobalSetting::AfterInitialize(IGameController& controller)
{
    if (!IsStraight(parameter.spawnDirection)) parameter.spawnDirection = Direction::LEFT;
    // The loop goes on after a find, so the last boss tile decides the colour; without a boss it
    // stays as it was.
    for (const Tile* tile : controller.Tiles())
        if (const Entity* boss = tile->GetEntity(EntityIndex::BOSS_PIECE)) spawnColor = Ptr(boss->As<IColor>())->Color();
}

// ---- the camera

void CameraGlobalSetting::InitializeAfterLoad(IGameController& controller)
{
    for (CameraDetailParameter& window : parameter.cameraDetails)
    {
        window.initialX = window.x;
        window.initialY = window.y;
        // Starts empty for each window, so a tile inside two overlapping windows goes to the
        // missions of both.
        std::vector<Tile*> inside;
        for (Tile* tile : controller.Tiles())
            if (window.IsInsideCamera(*tile)) inside.push_back(tile);
        for (const Ref<Mission>& mission : window.missions)
            if (mission.Get()) mission->AfterInitialize(controller, inside);
    }
}

}
