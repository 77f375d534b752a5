#pragma once

#include "game/views/pieces/CustomEntityView.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

/// The view of something that throws, when that does not begin in the middle of its tile.
class IHaveCustomThrowPosition
{
public:
    virtual Vector3 GetThrowStartPoint() const = 0; // in the world

protected:
    ~IHaveCustomThrowPosition() = default;
};

/// Throws things in an arc from one tile to several at once, and reports each tile as its own lands. The end of the level ends all throws,
/// and nothing is reported then.
struct GlobalSpreadAbilityHandler
{
    using TileCallback = IPlayGameView::TileCallback;
    using Flight = Tween& (*)(Node& node);

    /// Pictures of the entity, which go when they have landed.
    static Task<> HandleSpreadPiece(PlayGameView& view, Tile& start, std::vector<Tile*> end, Entity& createdEntity,
                                    TileCallback onTileComplete, Flight flight = CustomThrowSequence);

    /// Items of the pool, in the order of their tiles. They stay where they landed, and are the caller's to give back.
    static Task<std::vector<Ref<Node>>> HandleSpreadObjects(PlayGameView& view, Tile& startTile, std::vector<Tile*> endTiles,
                                                            std::string poolingName, TileCallback onTileComplete);

    /// From where the node is to its parent's origin.
    static Tween& CustomThrowSequence(Node& node);
};

}
