#pragma once

#include "engine/drawing/Image.h"
#include "game/Prelude.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// The frame around the tiles that are seen. Its pieces hang below the views of the tiles beside which they lie: corners at a tile's
/// middle, straight ones between two neighbours.
class BoardBounds : public Component
{
    DESCRIBE(BoardBounds, Component)

public:
    void Redraw(const IPlayGameController& controller, const View::PlayGameView& view);
    void Abandon(); // back to the pool
    int Count() const { return int(pieces.size()); }

private:
    void AddEdge(const View::TileView& tileView, std::string_view sprite, Vector2 place = {});

    std::vector<Weak<Image>> pieces;
};

}
