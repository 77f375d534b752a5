#pragma once

#include "match3/model/Entity.h"

namespace Gildrake
{

/// An entry of the level editor's palette that changes a tile instead of standing on it.
class BaseModifier : public Entity
{
protected:
    explicit BaseModifier(EntityIndex index) : Entity(index) {}
};

/// Makes a playing cell or a hole. Undone, the tile is an ordinary one again.
class TileModifier : public BaseModifier
{
    ENTITY(TileModifier)

public:
    TileModifier(bool visible, bool canPassPiece) : BaseModifier(EntityIndex::TILE_MODIFIER), visible(visible), canPassPiece(canPassPiece)
    {}

    bool Visible() const { return visible; }
    bool CanPassPiece() const { return canPassPiece; }
    void Apply(IEditGameController& controller, Tile* tile) override;
    void UndoApply(IEditGameController& controller, Tile& tile) override;

private:
    void ChangeStatus(IEditGameController& controller, Tile& tile, bool newVisible, bool newCanPassPiece) const;

    bool visible, canPassPiece;
};

/// Lets pieces leave the tile in one more direction. The last one stays.
class DropDirectionModifier : public BaseModifier
{
    ENTITY(DropDirectionModifier)

public:
    explicit DropDirectionModifier(Direction dropDirection)
        : BaseModifier(EntityIndex::DROP_DIRECTION_MODIFIER), dropDirection(dropDirection)
    {}

    Direction DropDirection() const { return dropDirection; }
    void Apply(IEditGameController& controller, Tile* tile) override;
    void UndoApply(IEditGameController& controller, Tile& tile) override;

private:
    Direction dropDirection;
};

/// An empty place in the palette.
class BlankModifier : public BaseModifier
{
    ENTITY(BlankModifier)

public:
    BlankModifier() : BaseModifier(EntityIndex::BLANK_MODIFIER) {}
    void Apply(IEditGameController& controller, Tile* tile) override {}
};

class ErasePieceModifier : public BaseModifier
{
    ENTITY(ErasePieceModifier)

public:
    ErasePieceModifier() : BaseModifier(EntityIndex::ERASE_PIECE_MODIFIER) {}
    void Apply(IEditGameController& controller, Tile* tile) override;
    void UndoApply(IEditGameController& controller, Tile& tile) override;
};

/// A note that the editor shows on a tile.
class CommentModifier : public Entity
{
    ENTITY(CommentModifier)

public:
    explicit CommentModifier(std::string comment) : Entity(EntityIndex::NONE), comment(std::move(comment)) {}
    const std::string& Comment() const { return comment; }

private:
    std::string comment;
};

}
