/*
 * Tells a solver what a hit or a newly made piece is worth, from fixed numbers or from a JSON
 * record. The tunable strategy reads its record through ScoreWeightInstance and looks kinds up by
 * name. A query for an unknown kind therefore changes the record in memory, and Save writes that
 * growth to disk.
 */
#include "match3/solver/WeightStrategies.h"

#include "foundation/utility/JsonTextAssetLoader.h"

using namespace Engine;

namespace Gildrake
{

int DefaultWeightStrategy::GetEntityHitWeight(const Entity& entity)
{
    if (entity.Index() == EntityIndex::NORMAL_PIECE) return 10;
    // The && binds tighter than the ?:, so grow pieces and whatever cannot move get ExtraWeight,
    // and other movable kinds get 100.
    return entity.Index() != EntityIndex::GROW_PIECE && entity.CanMove() ? 100 : ExtraWeight();
}

int DefaultWeightStrategy::GetEntityCreateWeight(EntityIndex index)
{
    using enum EntityIndex;
    const bool isSpecial =
        index == LINE_PIECE || index == BOMB_PIECE || index == RAINBOW_PIECE || index == CROSS_PIECE || index == FLY_AWAY_PIECE;
    return isSpecial ? ExtraWeight() : 0;
}

using ScoreWeightLoader = Q7NModule::Utility::JsonTextAssetLoader<FileWeightStrategy::ScoreWeight>;

FileWeightStrategy::ScoreWeight& FileWeightStrategy::ScoreWeightInstance()
{
    if (weights) return *weights;
    const ScoreWeightLoader loader(Path, {});
    weights = ScoreWeight();
    if (!loader.TryLoad(*weights)) loader.Save(*weights);
    ScoreWeight defaults;
    // merge moves in just the keys that are absent, so a NORMAL_PIECE of 7 from the file stays 7,
    // and a file without one gets 1.
    weights->entityWeight.merge(defaults.entityWeight);
    weights->missionEntityWeight.merge(defaults.missionEntityWeight);
    return *weights;
}

void FileWeightStrategy::Save() { ScoreWeightLoader(Path, {}).Save(ScoreWeightInstance()); }

int FileWeightStrategy::GetEntityHitWeight(const Entity& entity)
{
    return ScoreWeightInstance().entityWeight.try_emplace(std::string(NameOf(entity.Index())), 1).first->second;
}

float FileWeightStrategy::GetMissionEntityWeight(const Entity& entity)
{
    return ScoreWeightInstance().missionEntityWeight.try_emplace(std::string(NameOf(entity.Index())), 1).first->second;
}

}
