/*
 * Moves a node over the board in straight legs. OnUpdate first waits for the board, then walks the
 * queued legs and once a second asks NextWalk for more. FindPath searches depth first from the
 * last goal and leaves its result in path and goalPos, which NextWalk turns into stops.
 */
#include "game/modes/minigame/spare/MiniGamePathFinder.h"

#include "game/analytics/NamedFailure.h"
#include "game/levels/CurrentGameData.h"
#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGameView.h"

REGISTER(MiniGamePathFinder)

using namespace Gildrake;

static bool IsFree(const Tile& tile) { return tile.Visible() && !tile.Piece(); }

void MiniGamePathFinder::OnCreated() { GetNode().SetScale(0); }

/// It is not seen before the first game's board is there.
void MiniGamePathFinder::Initialize()
{
    // Tried in each update until view is set. That happens after the last check, so a failed try
    // changes nothing.
    const auto game = Custom::CurrentGameData::Controller<MiniGameController>();
    if (!game || !game->Initializer().PlaysPartByPart()) return;
    auto* const shown = dynamic_cast<MiniGameView*>(game->View().Get());
    const auto first = shown ? shown->GetTileView(0) : nullptr;
    if (!first) return;
    constexpr float distance = 120;
    view = shown;
    GetNode().SetPosition(first->GetNode().Position() - Vector3(distance, 0, 0));
    GetNode().SetScale(1);
}

void MiniGamePathFinder::OnUpdate()
{
    if (!IsInitialized()) return Initialize();
    if (!legs.empty() && !leg.IsRunning())
    {
        leg = MoveTo(GetNode(), legs.front(), 0.5f);
        legs.pop_front();
    }
    timer += Frame.Delta;
    if (timer < 1 || !view->Controller()) return;
    timer = 0;
    // Added behind the legs still to walk, which fits because the search began where those end.
    for (const Tile* stop : NextWalk(*view->Controller())) legs.push_back(view->GetTileView(*stop)->GetNode().Position());
}

std::vector<Tile*> MiniGamePathFinder::NextWalk(const IPlayGameController& board)
{
    if (!FindPath(board)) return {};
    Q7NLogger::Log("[PathFinder] {0},{1} 로 이동합니다.", goalPos->X(), goalPos->Y());
    std::vector<Tile*> stops;
    Direction last = Direction::NONE;
    for (size_t i = 0; i < path.size(); ++i)
    {
        Q7NLogger::Log("[PathFinder] 경로 | {0},{1}", path[i]->X(), path[i]->Y());
        if (i == 0) continue;
        // Only turns become stops. For the cells (0,0), (1,0), (2,0), (2,1) they are (0,0), (2,0)
        // and (2,1): the start counts, since last begins as NONE.
        const Direction direction = path[i - 1]->GetDirection(*path[i]);
        if (std::exchange(last, direction) != direction) stops.push_back(path[i - 1]);
    }
    stops.push_back(goalPos);
    current = goalPos;
    return stops;
}

bool MiniGamePathFinder::FindPath(const IPlayGameController& board)
{
    cachedPath.clear();
    path.clear();
    candidates.clear();
    // There is no current cell before the first walk, or when its tile is gone. Then the way
    // begins anew at the left edge.
    goalPos = current.IfAlive();
    if (!goalPos) return TrySetFirstPos(board);
    for (const Tile* tile : board.PlayingTiles())
        if (IsFree(*tile)) candidates.insert(tile);
    NameFailure("MinigamePathFiner.FindRecursive : ", [&] { FindRecursive(*goalPos); });
    return !path.empty();
}

bool MiniGamePathFinder::TrySetFirstPos(const IPlayGameController& board)
{
    for (int y = 0; y < board.Height(); ++y)
    {
        Tile* const tile = board.GetTile(0, y);
        if (!tile || !IsFree(*tile)) continue;
        goalPos = tile;
        path.push_back(tile);
        return true;
    }
    return false;
}

/// The first that it meets of those farthest to the right.
void MiniGamePathFinder::FindRecursive(Tile& currentTile)
{
    // Erasing marks the cell as visited. It also turns away cells that are not free, and ends the
    // recursion.
    if (candidates.erase(&currentTile) == 0) return;
    cachedPath.push_back(&currentTile);
    // Strictly farther, so the first cell found in a column stays the goal. The path is copied
    // because cachedPath shrinks again on the way back.
    if (currentTile.X() > goalPos->X())
    {
        goalPos = &currentTile;
        path = cachedPath;
    }
    for (Tile* next : currentTile.AdjacentTiles()) FindRecursive(*next);
    cachedPath.pop_back();
}
