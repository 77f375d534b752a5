#pragma once

#include "engine/scene/Component.h"
#include "match3/model/Tile.h"
#include "match3/play/IGameView.h"

namespace Gildrake::View
{

/// What the views of a played and of an edited board have in common. Seam is what their controller calls.
template <std::derived_from<IGameView> Seam> class GameView : public Engine::Component, public Seam
{
public:
    /// Has the neighbours' entities on this layer drawn again.
    void SendUpdateToAdjacentEntityView(const Tile& tile, Layer layer)
    {
        using enum Direction;
        for (const Direction direction : {UP, DOWN, LEFT, RIGHT, UP_LEFT, UP_RIGHT, DOWN_LEFT, DOWN_RIGHT})
            SendUpdateEntityByLayer(tile.Neighbour(direction), layer);
    }

protected:
    void SendUpdateEntityByLayer(Ptr<Tile> tile, Layer layer)
    {
        if (!tile) return;
        if (Entity* entity = tile->GetEntity(layer)) this->OnUpdateEntity(*tile, *entity);
    }
};

}
