/*
 * Moves a blocker through a fixed ring of colours, one step a turn, and gives it an ability for
 * its current colour when it breaks. A random start colour is settled by whichever creation hook
 * comes first; later calls keep it.
 */
#include "game/rules/blockers/CustomChangeColorBlockerPiece.h"

#include "engine/core/Random.h"
#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

/// Before it is drawn.
void CustomChangeColorBlockerPiece::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    // With a controller that isn't for play, the colour stays RANDOM for now.
    if (auto* played = dynamic_cast<IPlayGameController*>(&controller)) InitColor(*played);
}

/// Its own colour first: any other of the level's would never change.
void CustomChangeColorBlockerPiece::OnCreateInGame(IPlayGameController& controller)
{
    InitColor(controller);
    ChangeColorBlockerPiece::OnCreateInGame(controller);
}

void CustomChangeColorBlockerPiece::InitColor(IPlayGameController& controller)
{
    if (Color() == ColorIndex::RANDOM) SetColor(ColorIndices[size_t(Random::Range(0, ColorCount))]);
}

bool CustomChangeColorBlockerPiece::OnChangeTurn(IPlayGameController& controller)
{
    if (Durability() < 1) return false;
    const auto now = std::ranges::find(ColorIndices, Color());
    // A colour outside the ring, such as RANDOM, has no successor and stays.
    if (now == ColorIndices.end())
    {
        Q7NLogger::LogWarning("CustomChangeColorBlockerPiece.OnChangeTurn: 포함된 아이템이 아닙니다.");
        return false;
    }
    // The remainder closes the ring: RED at 0 goes to 1, BLUE, and GREEN at 3 goes to 4 % 4 = 0,
    // RED.
    SetColor(ColorIndices[size_t(now - ColorIndices.begin() + 1) % ColorCount]);
    return true;
}

HitResult CustomChangeColorBlockerPiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = ChangeColorBlockerPiece::CheckHit(hit);
    // The colour is read at the breaking hit, because it may differ from turn to turn.
    if (result.Destroyed) SetAbility(New<CustomHitSameColorByColorChangerAbility>(Color()));
    return result;
}

static const ListEntry sticks(BlockerKind::All, EntityIndex::CHANGE_COLOR_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"sticks"}},
                       .prototype = New<CustomChangeColorBlockerPiece>(ColorIndex::RANDOM),
                       .worthToRockets = FlyawayPriorityGroup::ColorBlocker};
});

}
