#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/gimmicks/Path.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/TileWalk.h"

namespace Gildrake
{

/// The rules of an obstacle that is one link of a chain.
inline constexpr HitRules ChainHits{.otherSplashes = HitResult::PREVENT};

/// In the editor a chain is drawn with one drag, and erased as a whole.
template <std::derived_from<Entity> Base> class ChainLink : public PathEntity<Obstacle<Base>>
{
public:
    bool PreventMatch() const override { return false; }
    bool PreventBossMove() const override { return true; }

    void DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles) override { SetDirection(controller, tiles); }

    void UndoApply(IEditGameController& controller, Tile& tile) override
    {
        if (LinkOn(&tile)) RemoveConnectedPieces(controller, tile);
        else if (tile.Piece()) Erase(tile);
    }

protected:
    ChainLink(EntityIndex index, const PathPlace& place) : ChainLink::PathEntity(index, Layer::PIECE) { this->SetPlace(place); }

    virtual void OnErased(IEditGameController& controller, Tile& tile) {}

private:
    static ChainLink* LinkOn(const Tile* tile) { return tile ? tile->GetEntity<ChainLink>() : nullptr; }

    static void SetDirection(IEditGameController& controller, const std::vector<Tile*>& tiles)
    {
        for (size_t i = 0; i < tiles.size(); ++i)
            if (ChainLink* link = LinkOn(tiles[i])) link->SetPlace(PathPlaceAlong(tiles, i));
        for (Tile* tile : tiles)
            if (ChainLink* link = LinkOn(tile)) controller.OnChangeEntity(*tile, *link);
    }

    /// All that the links lead to, whether they lead back or not.
    void RemoveConnectedPieces(IEditGameController& controller, Tile& start)
    {
        const Ref<Entity> kept(this); // it may be one of them
        const auto ends = [](const Tile& tile)
        { return std::array{tile.Neighbour(LinkOn(&tile)->Input()), tile.Neighbour(LinkOn(&tile)->Output())}; };
        for (Tile* tile : TileWalk::Flood(start, ends, [](const Tile& tile) { return LinkOn(&tile); }))
        {
            Erase(*tile);
            OnErased(controller, *tile);
        }
    }

    static void Erase(Tile& tile)
    {
        tile.DestroyEntityForce(Layer::PIECE);
        tile.ValidatePiece(Layer::PIECE);
    }
};

}
