#pragma once

#include "game/data/SavedValue.h"
#include "game/Prelude.h"

/// A game in which tokens walk round a closed ring of tiles, and the tile on which one comes to rest acts. A move is booked at once:
///
///     board.Move(7);
///     co_await view.PlayBoardGame(); // shows it, now or after the next start
namespace Custom::BoardGame
{

class BoardGameTile : public Object
{
public:
    virtual void OnArrive() {}
    virtual void Reset() {}
};

class BoardGameToken : public Object
{
public:
    explicit BoardGameToken(const std::string& key = "BoardGameTokenRecorder")
        : CurrentTileIndex(key + "_CurrentTileIndex", InCloud, 0, Within<0, INT_MAX>),
          TileCountToGo(key + "_TileCountToGo", InCloud, 0, Within<0, INT_MAX>)
    {}
    void Reset();

    SavedValue<int> CurrentTileIndex;
    SavedValue<int> TileCountToGo; // of its last move, while that is still to be seen
};

class BoardGameController : public Object
{
public:
    BoardGameController(std::vector<Ref<BoardGameToken>> tokens, std::vector<Ref<BoardGameTile>> tiles, int defaultTokenIndex = 0);

    const std::vector<Ref<BoardGameTile>>& Tiles() const { return tiles; }
    int TotalTileCount() const { return int(tiles.size()); }
    int TotalTokenCount() const { return int(tokens.size()); }
    int DefaultTokenIndex() const { return defaultTokenIndex; }
    BoardGameToken& Token(int tokenIndex) const; // throws when there is none

    bool HasToken(int tokenIndex) const; // developers hear of it when not
    int GetCurrentTileIndex(int tokenIndex) const; // 0 without it
    int GetCurrentTileIndex() const { return GetCurrentTileIndex(defaultTokenIndex); }
    /// How far its last move is still to be seen, and where that began. Nobody is kept waiting for more than once around.
    int GetTileCountToShow(int tokenIndex) const { return std::min(Token(tokenIndex).TileCountToGo(), TotalTileCount()); }
    int GetShownTileIndex(int tokenIndex) const { return Around(GetCurrentTileIndex(tokenIndex) - GetTileCountToShow(tokenIndex)); }

    /// The token is there, and its tile has acted, when this returns.
    void Move(int tileCountToGo, int tokenIndex);
    void Move(int tileCountToGo) { Move(tileCountToGo, defaultTokenIndex); }

    void Reset(); // tokens at the start, and tiles as they were

private:
    int Around(int tile) const { return (tile % TotalTileCount() + TotalTileCount()) % TotalTileCount(); }

    const std::vector<Ref<BoardGameToken>> tokens;
    const std::vector<Ref<BoardGameTile>> tiles;
    const int defaultTokenIndex;
};

// ---- what is seen of it

/// How a token enters a tile.
enum class BoardGameDirectionType : int { East, West, North, South, NorthEast, NorthWest, SouthEast, SouthWest };
BoardGameDirectionType DirectionOf(Vector2 way); // East for none

class BoardGameTileView : public Component
{
public:
    virtual Vector3 TokenPos() const { return GetNode().Position(); }
    virtual void SetView(BoardGameTile& tile, bool isTokenOn) = 0;
    virtual void OnLiftedFromTile() = 0;
    virtual void OnSteppedOnTile() = 0;
    virtual Task<> OnArrive() = 0; // shows what the tile has done
};

class BoardGameTokenView : public Component
{
public:
    virtual void Init(Vector3 place, BoardGameDirectionType direction) = 0;
    virtual Task<> AnimMove(Vector3 place, BoardGameDirectionType direction, bool isArrive) = 0;
};

class BoardGameView : public Component
{
public:
    /// With a view for each tile and each token, in their order.
    void Init(BoardGameController& controller, std::vector<Weak<BoardGameTileView>> tiles, std::vector<Weak<BoardGameTokenView>> tokens);

    /// Walks the token's last move, tile by tile. It ends when its goal has shown what it did.
    Task<> PlayBoardGame(int tokenIndex);

protected:
    virtual void OnArrive() {} // before the tile shows what it did
    Vector3 GetTokenPos(int tileIndex) const { return tileViews.at(size_t(tileIndex))->TokenPos(); }
    BoardGameDirectionType GetTokenDirection(int tileIndex) const;

    Weak<BoardGameController> board;
    std::vector<Weak<BoardGameTileView>> tileViews;
    std::vector<Weak<BoardGameTokenView>> tokenViews;
};

}
