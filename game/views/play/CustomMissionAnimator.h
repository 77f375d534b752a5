#pragma once

#include "game/Prelude.h"
#include "match3/view/MissionView.h"

namespace Custom
{

/// Flies what was achieved to its mission: a piece of the mission's colour as the mission shows it, all else in the look that it
/// had on the board.
class CustomMissionAnimator : public View::MissionAnimator
{
public:
    /// Whatever comes of the flight, it ends.
    Task<> Animate(View::PlayGameView& view, Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity, Vector3 startPosition,
                   Vector3 goalPosition) override;

protected:
    void CreateMissionEntityView(IPlayGameController& controller, Mission& mission, Ptr<Entity> removedEntity) override;
};

/// Sparks and a chime where such a flight lands. Of many that land together one is enough.
struct MissionGetEffectHandler
{
    enum class CacheId { Common, CharacterBooster }; // those that land elsewhere count for themselves
    static void Create(Vector3 position, CacheId cacheId);
};

}
