/*
 * Lets the zone of reverse gravity grow when a fill piece is destroyed. The hit gives the piece
 * its ability, whose run adds layers one after another, each worked out from the board the last
 * one left. A layer starts at the tiles bordering the zone, directly or through portals, and
 * spreads from there to neighbours.
 */
#include "match3/spare/ReverseGravity.h"

#include "match3/blockers/Blocker.h"
#include "match3/gimmicks/Portals.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GameState.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

bool ReverseGravityFillPiece::IsValidMission(const Tile* tile, const Entity& missionEntity) const
{
    return missionEntity.As<ReverseGravityFillPiece>() && IsMissionOfColor(missionEntity, Color());
}

HitResult ReverseGravityFillPiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    const HitResult result = ColoredPiece::Hit(controller, parentTile, hitType, hitAbility);
    // Set only on the hit that destroys the piece, so other hits leave the zone alone.
    if (result.Destroyed) SetAbility(New<FillReverseGravityAbility>());
    return result;
}

Task<> FillReverseGravityAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const auto* setting = controller.GetGlobalSetting<ReverseGravityGlobalSetting>(GlobalSettingIndex::REVERSE_GRAVITY);
    if (!setting) co_return;
    for (int layer = 0; layer < setting->parameter.fillLength; ++layer) FillReverseGravity(controller);
    // Done once after the last layer, so that the states are set up again from the finished zone.
    for (const auto& [index, state] : controller.States()) state->InitializeAfterLoad(controller);
}

void FillReverseGravityAbility::FillReverseGravity(IPlayGameController& controller)
{
    // The list is complete before any panel is placed; otherwise the new panels could make further
    // tiles count as bordering, and one layer would run on.
    const std::vector<Tile*> tiles = GetTilesToFill(controller);
    if (tiles.empty()) return;
    auto panelOn = [](const Tile* tile) { return tile->GetEntity<ReverseGravityPanel>(); };
    for (Tile* tile : controller.Tiles())
        if (auto* panel = panelOn(tile)) panel->State = ReverseGravityPanel::STATE::InSide;
    for (Tile* tile : tiles)
    {
        tile->SetEntity(New<ReverseGravityPanel>());
        SpreadPerpendicular(*tile, controller);
    }
    const Ptr<IPlayGameView> view = controller.View();
    // Without a view the panels are already in place, and only the notice is skipped.
    if (!view) return;
    for (Tile* tile : controller.Tiles())
        if (auto* panel = panelOn(tile)) view->OnUpdateEntity(*tile, *panel);
}

std::vector<Tile*> FillReverseGravityAbility::GetTilesToFill(IPlayGameController& controller)
{
    auto isReached = [&](const ReverseGravityExitPortal& exit)
    {
        return std::ranges::any_of(controller.Tiles(), [&](const Tile* tile)
        {
            const auto* entrance = dynamic_cast<const ReverseGravityEntrancePortal*>(tile->ReverseGravityEntrancePortal());
            // An exit carries the zone on only if an entrance that aims at it already lies within
            // the zone.
            return entrance && tile->IsReverseGravity() && entrance->CheckTarget(exit);
        });
    };
    std::vector<Tile*> tiles;
    for (Tile* tile : controller.Tiles())
    {
        if (tile->IsReverseGravity() || !tile->CanDropped()) continue;
        const auto* exit = dynamic_cast<const ReverseGravityExitPortal*>(tile->ReverseGravityExitPortal());
        if (tile->IsRightBeforeReverseGravity() || (exit && isReached(*exit))) tiles.push_back(tile);
    }
    return tiles;
}

/// To all neighbours that do not drop their pieces into the tile.
void FillReverseGravityAbility::SpreadPerpendicular(Tile& tile, IPlayGameController& controller)
{
    for (Tile* next : tile.AdjacentTiles())
    {
        if (next->IsReverseGravity() || !next->CanDropped()) continue;
        auto leadsBack = [&](Direction direction) { return next->Neighbour(direction) == &tile; };
        // With gravity straight down, the neighbours to the left and right are taken, but the tile
        // above is not, since it drops into this one.
        if (std::ranges::any_of(next->GravityDirections(), leadsBack)) continue;
        // The panel has to be placed before the recursion, so that two neighbours do not keep
        // calling each other.
        next->SetEntity(New<ReverseGravityPanel>());
        SpreadPerpendicular(*next, controller);
    }
}

}
