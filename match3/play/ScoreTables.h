#pragma once

#include "match3/model/EntityIndex.h"
#include "match3/play/Mission.h"

namespace Gildrake
{

/// The nearest score that there is: a damaged level can ask for any number.
inline int ToScore(double value)
{
    return int(std::clamp<double>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

NAMED_ENUM(ScoreVariableKey, BonusScore = 1, StarCriteria2, StarCriteria3)

/// What an entity is worth when it is destroyed, hit or created. Kinds without a row of their own are worth what a normal piece is.
class EntityScoreManager
{
public:
    NAMED_MEMBER_ENUM(ScoreType, None, DestroyScore, HitScore, CreateScore)

    static void Load();
    static bool IsLoaded();

    static int GetScore(EntityIndex key, ScoreType scoreType);
    static int GetDestroyScore(EntityIndex index) { return GetScore(index, ScoreType::DestroyScore); }
    static int GetHitScore(EntityIndex index) { return GetScore(index, ScoreType::HitScore); }
    static int GetCreateScore(EntityIndex index) { return GetScore(index, ScoreType::CreateScore); }

    /// How difficult these tiles are: each kind on them counts once.
    static float GetEntityScore(const std::vector<Tile*>& tiles);
};

class MissionScoreManager
{
public:
    static void Load();
    static bool IsLoaded();

    /// How difficult a level's missions are, for each of its moves.
    static float GetMissionScore(IGameController& controller);
};

/// The numbers behind the scores of the stars.
class ScoreVariableManager
{
public:
    static void Load();
    static bool IsLoaded();
    static float GetValue(ScoreVariableKey key);
};

/// All of them. The game's start does it; tools that play levels without one call it.
void LoadScoreTables();

}
