/*
 * Moves tokens round a ring of tiles and shows those moves afterwards. The controller books a move
 * at once: it stores the goal and the length, and lets the tile act. The view works backwards from
 * these two numbers to where the move began, walks the token from there tile by tile, and clears
 * the length when the goal has shown its part. Init must come before PlayBoardGame, which uses the
 * board and views it was given.
 */
#include "game/events/daily_dice_quest/BoardGame.h"

namespace Custom::BoardGame
{

void BoardGameToken::Reset()
{
    CurrentTileIndex = 0;
    TileCountToGo = 0;
}

static int SoundTokenIndex(int index, size_t count)
{
    const bool isSound = index >= 0 && size_t(index) < count;
    // A wrong index is reported and replaced by 0, so the constructor goes on.
    return Assertion::Check(isSound, fmt::format("Constructor : defaultTokenIndex({0}) is out of range.", index)) ? index : 0;
}

// The check reads the member tokens, because the parameter of that name has been moved from by
// then. This needs tokens to be declared before defaultTokenIndex.
BoardGameController::BoardGameController(std::vector<Ref<BoardGameToken>> tokens, std::vector<Ref<BoardGameTile>> tiles,
                                         int defaultTokenIndex)
    : tokens(std::move(tokens)), tiles(std::move(tiles)), defaultTokenIndex(SoundTokenIndex(defaultTokenIndex, this->tokens.size()))
{}

BoardGameToken& BoardGameController::Token(int tokenIndex) const { return *tokens.at(size_t(tokenIndex)); }

bool BoardGameController::HasToken(int tokenIndex) const
{
    const bool isThere = tokenIndex >= 0 && tokenIndex < TotalTokenCount();
    return Assertion::Check(isThere, fmt::format("tokenIndex({0}) is out of range.", tokenIndex));
}

int BoardGameController::GetCurrentTileIndex(int tokenIndex) const
{
    return HasToken(tokenIndex) ? Around(Token(tokenIndex).CurrentTileIndex()) : 0;
}

void BoardGameController::Move(int tileCountToGo, int tokenIndex)
{
    if (!HasToken(tokenIndex)) return;
    // On a ring of 28 tiles, 7 steps from tile 25 lead to tile 4.
    const int goal = Around(GetCurrentTileIndex(tokenIndex) + tileCountToGo);
    Q7NLogger::Log("PlayBoardGame_tileCountToGo : {}_destTileIndex : {}", tileCountToGo, goal);
    Token(tokenIndex).CurrentTileIndex = goal;
    Token(tokenIndex).TileCountToGo = tileCountToGo;
    tiles[size_t(goal)]->OnArrive();
}

void BoardGameController::Reset()
{
    for (const Ref<BoardGameToken>& token : tokens) token->Reset();
    for (const Ref<BoardGameTile>& tile : tiles) tile->Reset();
}

// ---- what is seen of it

BoardGameDirectionType DirectionOf(Vector2 way)
{
    using enum BoardGameDirectionType;
    constexpr std::array sectors{East, NorthEast, North, NorthWest, West, SouthWest, South, SouthEast};
    if (way.Length() <= 0.00001f) return East;
    // atan2 gives -180 to 180 degrees; adding 360 and taking the remainder brings this to 0 up to
    // 360.
    const float degrees = std::fmod(std::atan2(way.y, way.x) * 180 / Pi + 360, 360.f);
    // Half a sector is added so that each direction lies in the middle of its 45 degrees. 350
    // degrees becomes 372.5, which gives sector 8 and, by the remainder, 0: East.
    return sectors[size_t((degrees + 22.5f) / 45) % sectors.size()];
}

void BoardGameView::Init(BoardGameController& controller, std::vector<Weak<BoardGameTileView>> tiles,
                         std::vector<Weak<BoardGameTokenView>> tokens)
{
    board = &controller;
    tileViews = std::move(tiles);
    tokenViews = std::move(tokens);
    const bool fits = int(tileViews.size()) == controller.TotalTileCount() && int(tokenViews.size()) == controller.TotalTokenCount();
    if (!Assertion::Check(fits, "tileViews.Count 와 TotalTileCount 길이가 같아야 합니다")) return;

    std::set<int> taken;
    for (int token = 0; token < controller.TotalTokenCount(); ++token)
    {
        // Where an unseen move began, not where the token is booked: with goal 4 and 7 steps to go
        // on 28 tiles, it stands on 25.
        const int tile = controller.GetShownTileIndex(token);
        taken.insert(tile);
        tokenViews[size_t(token)]->Init(GetTokenPos(tile), GetTokenDirection(tile));
    }
    for (int tile = 0; tile < controller.TotalTileCount(); ++tile)
        tileViews[size_t(tile)]->SetView(*controller.Tiles()[size_t(tile)], taken.contains(tile));
}

BoardGameDirectionType BoardGameView::GetTokenDirection(int tileIndex) const
{
    // Tile 0 is entered from the last tile, as the ring is closed.
    const int previous = tileIndex > 0 ? tileIndex - 1 : int(tileViews.size()) - 1;
    return DirectionOf(GetTokenPos(tileIndex) - GetTokenPos(previous));
}

Task<> BoardGameView::PlayBoardGame(int tokenIndex)
{
    const Ref<BoardGameController> played(board.IfAlive());
    if (!played->HasToken(tokenIndex)) co_return;
    const int count = played->GetTileCountToShow(tokenIndex), total = played->TotalTileCount();
    const Ref<BoardGameTokenView> token(tokenViews.at(size_t(tokenIndex)).IfAlive());
    int tile = played->GetShownTileIndex(tokenIndex);
    for (int step = 1; step <= count; ++step)
    {
        tileViews.at(size_t(tile))->OnLiftedFromTile();
        // The start was reckoned back from the goal by the same count, so the last step ends on
        // the goal, even when a long move is cut to one round.
        tile = (tile + 1) % total;
        co_await token->AnimMove(GetTokenPos(tile), GetTokenDirection(tile), step == count).OrThrow();
        tileViews.at(size_t(tile))->OnSteppedOnTile();
    }
    OnArrive();
    co_await tileViews.at(size_t(tile))->OnArrive().OrThrow();
    // Cleared last, so a walk broken off by an exception keeps its length and can be shown again.
    played->Token(tokenIndex).TileCountToGo = 0;
}

}
