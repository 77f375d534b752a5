/*
 * Binds the piece to a mission of the level at creation, then turns hits on the piece into hits on
 * that mission's entity.
 */
#include "match3/spare/CollectMissionPiece.h"

#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

void CollectMissionPiece::InitializeAfterCreateEntity(IGameController& controller, Tile& tile)
{
    EntityWithRect::InitializeAfterCreateEntity(controller, tile);
    mission = nullptr;
    if (!missionPattern) return;
    for (const Ref<Gildrake::Mission>& candidate : controller.Missions())
    {
        const Entity* wanted = missionPattern->MissionEntity();
        const Entity* found = candidate ? candidate->MissionEntity() : nullptr;
        // The first mission that agrees in kind and in kind of entity wins; without one, mission
        // stays null and CheckHit answers PREVENT.
        if (!wanted || !found || candidate->Index() != missionPattern->Index() || wanted->Index() != found->Index()) continue;
        mission = candidate;
        return;
    }
}

HitResult CollectMissionPiece::CheckHit(IPlayGameController& controller, Tile& parentTile, Ability* hitAbility)
{
    if (GetMatchState() != MatchState::READY || !mission) return HitResult::PREVENT;
    if (hitAbility) AddResistanceFromAbility(controller, hitAbility);
    // The piece's own X and Y are used, so a hit on any part of the rectangle is reported at the
    // same tile.
    Tile& origin = *Ptr<Tile>(controller.GetTile(X(), Y()));
    controller.SendHitEntity(origin, *Ptr<Entity>(mission->MissionEntity()), HitType::NONE);
    return {true, false, true};
}

}
