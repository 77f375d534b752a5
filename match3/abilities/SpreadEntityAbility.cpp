/*
 * Throws copies of an entity onto tiles of the board until pieceCount is used up or time runs out.
 * A try picks its tiles through SearchDestination, prepares them in OnBeforeSpread, lets the view
 * show the throw and finishes each in OnTileComplete. Tries may overlap, so whatever the next one
 * must know is changed before the first wait: pieceCount is lowered, and pieces take hold of their
 * tiles. The kinds at the end differ mainly in which tiles they accept and in what order.
 */
#include "match3/abilities/SpreadEntityAbility.h"

#include "foundation/logging/Debugger.h"
#include "foundation/utility/CollectionExtension.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/Shuffle.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

using Q7NPlatform::Diagnostics::Debugger;

// ---- any entity

Task<> AbstractSpreadEntityAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    try
    {
        FireOnFirst(targets);
        const double startTime = controller.GetClock().RealTime;
        std::vector<Task<>> tries;
        while (pieceCount > 0)
        {
            // The try is not awaited here, so the next round can begin while earlier pieces are
            // still in flight. With five pieces and three free tiles, the first round places three
            // and a later one looks for room for the other two.
            tries.push_back(CreateSpreadEntities(controller, targets));
            // Running out of time ends the ability at once, without the wait for tries that are
            // under way.
            if (IsTimeOut(controller, startTime, "SpreadPieceAbility")) co_return;
            if (controller.IsCloned()) break; // nobody waits on a copy, and without that nothing changes
            co_await controller.GetClock().Delay(Interval(), controller.CancellationToken());
        }
        // The throws have been handed out by now; the ability is over when they have landed as
        // well.
        co_await OrCancelled(All(std::move(tries)), controller.CancellationToken()).OrThrow();
    }
    catch (...)
    {
        TellWhatEnded("SpreadPieceAbility");
    }
}

// Must be called from a catch block, because the bare throw needs an exception that is being
// handled. Cancellation is logged and passed on to the caller, a standard exception is logged and
// ends here, and one of another type leaves without a message.
void AbstractSpreadEntityAbility::TellWhatEnded(const char* name)
{
    const auto tell = [name](const char* reason) { Debugger::Verbose("{}.Run: Exception : {}", name, reason); };
    try
    {
        throw;
    }
    catch (const Cancelled&)
    {
        tell("cancelled");
        throw;
    }
    catch (const std::exception& failure)
    {
        tell(failure.what());
    }
}

// Time counts only while pieces remain. With a limit of 3 and 3.2 elapsed, two pieces left over
// give a warning and true, whereas none left give false.
bool AbstractSpreadEntityAbility::IsTimeOut(IPlayGameController& controller, double startTime, const char* name) const
{
    const double elapsed = controller.GetClock().RealTime - startTime;
    if (pieceCount < 1 || elapsed < double(timeOut)) return false; // the clock stands still during a frame: a time of 0 is over at once
    Debugger::Warning(fmt::format("{}.Run: Time Out: {}, {}", name, elapsed, pieceCount));
    return true;
}

Task<> AbstractSpreadEntityAbility::CreateSpreadEntities(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const std::vector<Tile*> tiles = SearchDestination(controller, pieceCount, targets);
    // Nothing is free at the moment; the count stays as it is, so a later round can try again.
    if (tiles.empty()) co_return;
    // Lowered before the first co_await, otherwise an overlapping try would hand out the same
    // pieces again.
    pieceCount -= int(tiles.size());
    Debugger::Verbose("CreateSpreadEntities: {}: remain: {}", tiles.size(), pieceCount);

    // All tiles are prepared before the view is asked for anything, so the next search already
    // meets them in their new state.
    for (Tile* tile : tiles) OnBeforeSpread(*tile);
    co_await Show(controller, [&](IPlayGameView& view) { return view.OnPrepareAbility(*this, targets, tiles, [](Tile&) {}); }).OrThrow();
    co_await SpreadAsync(controller, targets, tiles);
}

std::vector<Tile*> AbstractSpreadEntityAbility::SearchDestination(IPlayGameController& controller, int searchCount,
                                                                  const std::vector<Tile*>& ignoreTiles)
{
    std::vector<Tile*> tiles = GetCandidateTiles(controller, ignoreTiles);
    // The candidates arrive in order of preference, so cutting the end keeps the best: of eight
    // with a count of 3, the first three. A negative count gives none.
    if (int(tiles.size()) > searchCount) tiles.resize(size_t(std::max(0, searchCount)));
    return tiles;
}

std::vector<Tile*> AbstractSpreadEntityAbility::GetCandidateTiles(IPlayGameController& controller, const std::vector<Tile*>& ignoreTiles)
{
    std::vector<Tile*> candidates;
    for (Tile* tile : controller.PlayingTiles())
    {
        // Two lists are skipped: the one the ability was made with and the one of this call, which
        // is the targets.
        if (std::ranges::count(IgnoreTiles, tile) || std::ranges::count(ignoreTiles, tile)) continue;
        // The first question is about the state of the tile, the second about what stands on it.
        // Kinds override them separately.
        if (CanThrowTile(*tile, controller) && CanThrow(*tile, *createEntity)) candidates.push_back(tile);
    }
    return SetCandidateOrder(std::move(candidates), controller);
}

bool AbstractSpreadEntityAbility::CanThrowTile(Tile& destTile, IPlayGameController& controller)
{
    return destTile.Visible() && controller.IsInsideCurrentCamera(destTile) && destTile.IsStable(controller) && !destTile.IsLocked() &&
           !destTile.IsLockedDrop();
}

static bool HasNormalPiece(const Tile& tile) { return tile.Piece() && tile.Piece()->As<NormalPiece>(); }

bool AbstractSpreadEntityAbility::CanThrow(Tile& destTile, const Entity& throwEntity)
{
    // A tile that already has an equal entity, as CompareTo sees it, is passed over, and so is one
    // without a normal piece.
    return !destTile.HasEntityByCompareTo(throwEntity) && HasNormalPiece(destTile);
}

Task<> AbstractSpreadEntityAbility::SpreadAsync(IPlayGameController& controller, std::vector<Tile*> targets,
                                                std::vector<Tile*> affectedTiles)
{
    // The lambda for the view owns copies of both lists. It takes targets[0] as the origin of the
    // throw, so targets must not be empty.
    co_await AffectTiles(controller, *this, affectedTiles, nullptr, [this, &controller](Tile& tile) { OnTileComplete(controller, tile); },
                         [this, targets, affectedTiles](IPlayGameView& view, TileStep report)
    { return view.OnSpreadPiece(*targets[0], affectedTiles, *createEntity, std::move(report)); });
}

Ref<Entity> AbstractSpreadEntityAbility::CreateCopy() const
{
    Ref<Entity> copy = createEntity->Clone();
    copy->SetMatchState(MatchState::READY); // an earlier throw has marked the original as busy
    return copy;
}

void AbstractSpreadEntityAbility::OnTileComplete(IPlayGameController& controller, Tile& tile)
{
    // Each tile gets a copy of its own, and OnCreateInGame runs on it before it is placed. A
    // LinePiece with a random direction therefore draws one per tile.
    const Ref<Entity> copy = CreateCopy();
    copy->OnCreateInGame(controller);
    tile.SetEntity(copy, true, true);
}

// ---- pieces

AbstractSpreadPieceAbility::AbstractSpreadPieceAbility(int pieceCount, Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles,
                                                       float timeOut)
    : AbstractSpreadEntityAbility(pieceCount, std::move(createEntity), std::move(ignoreTiles), timeOut)
{
    // Reads the member through this, since the parameter of the same name has been moved from. A
    // null entity passes the check.
    Debugger::Assert(!this->createEntity || this->createEntity->GetLayer() == Layer::PIECE,
                     "Use AbstractSpreadEntityAbility for Entity with not PIECE Layer.");
}

void AbstractSpreadPieceAbility::OnBeforeSpread(Tile& destTile)
{
    const Ref<Entity> thrown = CreateCopy();
    // Remembers the old piece before the next statement replaces it; OnTileComplete needs it to
    // report its destruction. The hold keeps the tile locked, so other searches leave it alone
    // while the piece flies.
    claims.list.push_back({&destTile, Ref<Entity>(destTile.Piece()), thrown, destTile.Hold(LockType::Ability)});
    // The board has the new piece from now on, but it is announced only when the throw lands.
    destTile.SetEntitySilently(thrown, true, true, true);
}

void AbstractSpreadPieceAbility::OnTileComplete(IPlayGameController& controller, Tile& tile)
{
    const auto found = std::ranges::find(claims.list, &tile, &Claims::Claim::tile);
    // Without a claim there is nothing to finish. As the claim is erased below, a second report
    // for the same tile ends here too.
    if (found == claims.list.end()) return;
    Claims::Claim claim = std::move(*found);
    claims.list.erase(found);

    // The old piece left the board at the claim; this tells of its end now that the new one has
    // arrived.
    if (claim.removedEntity) controller.SendDestroyEntity(tile, *claim.removedEntity, false, false, HitType::NONE).Start();
    claim.hold.Release();
    if (tile.HasLayer(Layer::COVER)) tile.DestroyEntityForce(Layer::COVER);
    if (tile.Piece() != claim.thrownEntity.Get()) return; // a booster was made there meanwhile, and is seen already
    controller.SendCreateEntity(tile, *claim.thrownEntity, false, false);
    claim.thrownEntity->InitializeAfterCreateEntity(controller, tile);
}

// ---- the kinds

Task<> SpreadPieceAdjacentAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    try
    {
        FireOnFirst(targets);
        // One try and no further round: pieces for which no neighbour is free stay unplaced.
        const Task<> landing = CreateSpreadEntities(controller, targets);
        if (IsTimeOut(controller, controller.GetClock().RealTime, "SpreadPieceAdjacentAbility")) co_return;
        co_await OrCancelled(landing, controller.CancellationToken()).OrThrow();
    }
    catch (...)
    {
        TellWhatEnded("SpreadPieceAdjacentAbility");
    }
}

bool SpreadPieceAdjacentAbility::CanThrowTile(Tile& destTile, IPlayGameController& controller)
{
    // Unlike the general rule this does not ask for a stable tile.
    return destTile.Visible() && controller.IsInsideCurrentCamera(destTile) && !destTile.IsLocked() && !destTile.IsLockedDrop();
}

// An equal entity on the tile is no obstacle here.
bool SpreadPieceAdjacentAbility::CanThrow(Tile& destTile, const Entity& throwEntity) { return HasNormalPiece(destTile); }

std::vector<Tile*> SpreadPieceAdjacentAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    // Besides ordering, this step may also drop candidates: those that do not touch the tile of
    // activation are removed.
    std::erase_if(candidates, [this](const Tile* tile) { return !Tile::IsAdjacent(*tile, *TileOnActivated()); });
    return candidates;
}

std::vector<Tile*> SpreadPieceNearbyAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    const Tile& start = *TileOnActivated();
    // Nearest first, by squared distance, which sorts like the distance itself. From (3,3) the
    // tile (5,3) scores 4 and comes before (4,5) with 5. Ties keep the order of the board.
    std::ranges::stable_sort(candidates, {}, [&](const Tile* tile)
    {
        const int dx = tile->X() - start.X(), dy = tile->Y() - start.Y();
        return dx * dx + dy * dy;
    });
    return candidates;
}

std::vector<Tile*> SpreadPieceRandomAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    // Draws from the controller's source, the same one that settles directions during play.
    return Shuffle(candidates, controller.Random());
}

Task<> SpreadTreasurePieceAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    co_await AbstractSpreadPieceAbility::Run(controller, std::move(targets));
    // Also reached after a time-out, so treasures without a place show up here.
    Debugger::Assert(pieceCount < 1, "SpreadTreasurePieceAbility spread less than pieceCount!");
}

std::vector<Tile*> SpreadTreasurePieceAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    std::vector<std::pair<int, Tile*>> ranked;
    // The row outweighs the random part: row 7 scores at least 7000, and row 6 stays well below
    // that. Chance decides only among tiles of one row, and the greatest score comes first.
    for (Tile* tile : candidates) ranked.emplace_back(tile->Y() * 1000 + controller.Random().Next(0, 100), tile);
    std::ranges::stable_sort(ranked, std::greater(), &std::pair<int, Tile*>::first);
    std::ranges::transform(ranked, candidates.begin(), &std::pair<int, Tile*>::second);
    return candidates;
}

std::vector<Tile*> SpreadTreasurePieceAbility::SearchDestination(IPlayGameController& controller, int searchCount,
                                                                 const std::vector<Tile*>& ignoreTiles)
{
    std::vector<Tile*> candidates = GetCandidateTiles(controller, ignoreTiles), tops;
    const auto hasGoal = [&](int column)
    {
        return std::ranges::any_of(controller.PlayingTiles(),
                                   [&](const Tile* tile) { return tile->X() == column && tile->HasEntity(EntityIndex::TREASURE_GOAL); });
    };
    for (int column = 0; column < controller.Width(); ++column)
    {
        // The candidates run from the top row down, so the first match in a column is its highest
        // free tile. The column counts only if a treasure goal stands somewhere in it.
        const auto top = std::ranges::find(candidates, column, &Tile::X);
        if (top != candidates.end() && hasGoal(column)) tops.push_back(*top);
    }

    // If the goal columns cannot take all pieces, they lose their privilege and the whole ranked
    // list is used. With three such columns, a count of 2 takes two of them by chance, while a
    // count of 4 takes the four highest ranked candidates of the board.
    std::vector<Tile*> chosen = int(tops.size()) < searchCount ? std::move(candidates) : Q7NModule::Utility::Shuffle(tops);
    if (int(chosen.size()) > searchCount) chosen.resize(size_t(std::max(0, searchCount)));
    return chosen;
}

}
