/*
 * Throws pieces and other entities onto board tiles, in variants that differ in which tiles
 * qualify, which come first and how the throws are paced. The first class reserves all its tiles
 * before the first throw and gives each back when its throw lands or when the run ends early. The
 * "anyway" variants reserve nothing up front: they search again at each interval until pieceCount
 * is used up, the caller cancels or the time is over. Each run gathers its throws as tasks and
 * waits for them together at the end, so several can be on their way at once.
 */
#include "game/rules/abilities/SpreadAbilities.h"

#include "foundation/utility/CollectionExtension.h"
#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/rules/spreaders/CustomSpecialHitAdjacentPieceSpreader.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/Shuffle.h"
#include "match3/play/GameState.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

// ---- one after the other

Task<> CustomAbstractSpreadEntityAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    try
    {
        FireOnFirst(targets);
        // Taken before the reservation, so SpreadDelay counts towards the time limit too.
        const double startTime = controller.GetClock().RealTime;
        const std::vector<Tile*> tiles = CreateEntities(controller, targets);

        // Tiles to which nothing was thrown in the end are free again.
        struct Unthrown
        {
            CustomAbstractSpreadEntityAbility& ability;
            std::span<Tile* const> tiles;
            // Runs on every way out, be it the normal end, the time-out or an exception from a
            // wait.
            ~Unthrown()
            {
                for (Tile* tile : tiles) ability.Release(*tile);
            }
        } unthrown{*this, tiles};

        // It ends with the level: nothing may be thrown onto a board that is gone.
        if (SpreadDelay() > 0 && controller.View()) co_await controller.GetClock().Delay(SpreadDelay(), controller.CancellationToken());
        std::vector<Task<>> throws;
        for (Tile* tile : tiles)
        {
            // The tile leaves the guard before its throw begins, since from here on the landing
            // releases it. If time runs out after the first of tiles A, B and C, the guard frees B
            // and C, but not A.
            unthrown.tiles = unthrown.tiles.subspan(1);
            throws.push_back(SpreadEntities(controller, *tile, targets));
            if (IsTimeOut(controller, startTime, "SpreadPieceAbility")) co_return;
            // Without a view there is nothing to pace, so the throws follow each other at once.
            if (controller.View()) co_await controller.GetClock().Delay(Interval(), controller.CancellationToken());
        }
        co_await OrCancelled(All(std::move(throws)), controller.CancellationToken()).OrThrow();
    }
    catch (...)
    {
        // Unwinding has already destroyed the guard here, so the tiles that were still waiting are
        // free again.
        TellWhatEnded("SpreadPieceAbility");
    }
}

// Asks once for up to pieceCount tiles, locks each and puts the entity itself there as a
// placeholder, unless its layer is taken.
std::vector<Tile*> CustomAbstractSpreadEntityAbility::CreateEntities(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    std::vector<Tile*> tiles = SearchDestination(controller, pieceCount, targets);
    for (Tile* tile : tiles)
    {
        reservations.push_back({tile, tile->Hold(LockType::Ability)});
        if (!tile->HasLayer(createEntity->GetLayer())) tile->AddOrUpdateEntity(createEntity);
    }
    // If 5 were wanted and 3 found, 2 remain in pieceCount; Run does not search a second time.
    pieceCount -= int(tiles.size());
    return tiles;
}

// The targets come by value: the coroutine outlives the call, and its lambda refers to them while
// it is suspended.
Task<> CustomAbstractSpreadEntityAbility::SpreadEntities(IPlayGameController& controller, Tile& tile, std::vector<Tile*> targets)
{
    co_await Show(controller, [&](IPlayGameView& view) { return view.OnPrepareAbility(*this, targets, {&tile}, [](Tile&) {}); }).OrThrow();
    co_await SpreadAsync(controller, targets, {&tile});
}

// Takes back the placeholder and then the hold, which goes with the erased entry. A tile without a
// reservation is left alone, so a second call does no harm, nor does one on a copy of the ability,
// whose list starts empty.
void CustomAbstractSpreadEntityAbility::Release(Tile& tile)
{
    const auto reserved = std::ranges::find(reservations, &tile, &Reservation::tile);
    if (reserved == reservations.end()) return;
    tile.RemoveEntity(*createEntity);
    reservations.erase(reserved);
}

void CustomAbstractSpreadEntityAbility::OnTileComplete(IPlayGameController& controller, Tile& tile)
{
    // The placeholder and the hold must be gone before the base class handles the landing.
    Release(tile);
    AbstractSpreadEntityAbility::OnTileComplete(controller, tile);
}

// ---- where pieces can go

/// Whether nothing lies over the tile that keeps pieces away.
static bool IsOpen(const Tile& tile, const IPlayGameController& controller)
{
    // Hidden tiles and those outside the current camera fail as well.
    return tile.Visible() && controller.IsInsideCurrentCamera(tile) && !tile.HasLayer(Layer::LOCK) && !tile.HasLayer(Layer::PASS_THROUGH) &&
           !tile.HasLayer(Layer::PASS_THROUGH_FRONT);
}

/// The tiles of a row in any order.
static std::vector<Tile*> HighestRowsFirst(const std::vector<Tile*>& candidates, IPlayGameController& controller)
{
    std::vector<Tile*> ordered = Shuffle(candidates, controller.Random());
    // The sort has to be stable to keep the shuffled order within a row: rows 3, 5, 3, 5 become 5,
    // 5, 3, 3, with chance deciding between equals.
    std::ranges::stable_sort(ordered, std::greater(), &Tile::Y);
    return ordered;
}

bool CustomSpreadPieceAnywayAbility::CanThrowTile(Tile& destTile, IPlayGameController& controller)
{
    return !destTile.IsLocked() && IsOpen(destTile, controller);
}

bool CustomSpreadPieceAnywayAbility::CanThrow(Tile& destTile, const Entity& throwEntity)
{
    // A normal piece may be replaced; a tile with any other piece passes only if CanPlacePiece
    // allows it.
    return destTile.CanPlacePiece() || (destTile.Piece() && destTile.Piece()->As<NormalPiece>());
}

std::vector<Tile*> CustomSpreadPieceAnywayAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    std::vector<Tile*> ordered = Shuffle(candidates, controller.Random());

    // A tile that shows the same piece already would be a waste.
    if (createEntity->As<NormalPiece>())
        std::ranges::stable_partition(ordered, [this](const Tile* tile)
        { return !tile->Piece() || tile->Piece()->CompareTo(createEntity.Get()) != 0; });
    // Equal pieces went to the back but were not dropped, so they still serve when nothing better
    // is left. For a red piece, the order red, blue, empty becomes blue, empty, red.
    return ordered;
}

// Starts one search per interval and relies on CreateSpreadEntities to lower pieceCount. A
// time-out or an exception is logged and skips the final drop and match.
Task<> CustomSpreadPieceAnywayAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    FireOnFirst(targets);
    const double startTime = controller.GetClock().RealTime;
    std::vector<Task<>> tries;
    try
    {
        while (pieceCount > 0 && !(cancelIf && cancelIf()))
        {
            tries.push_back(CreateSpreadEntities(controller, targets));
            const double elapsed = controller.GetClock().RealTime - startTime;
            // Checked after the try, so at least one search takes place even with a limit of 0.
            // With a limit of 10 and 10.1 seconds gone, 2 pieces left over mean a time-out, while
            // none left means success.
            if (pieceCount > 0 && elapsed > double(timeOut))
            {
                LogHelper::SendAssertLog(fmt::format("{}.Run", ClassName()),
                                         fmt::format("SpreadPieceAbility.Run: Time Out: {}, {}", elapsed, pieceCount), true);
                co_return;
            }
            if (controller.IsCloned()) break; // nobody waits on a copy, and without that nothing changes
            co_await controller.GetClock().Delay(Interval(), controller.CancellationToken());
        }
        co_await OrCancelled(All(std::move(tries)), controller.CancellationToken()).OrThrow();
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendAssertLog("CustomSpreadPieceAnywayAbility.Run", "SpreadPiece Exception : " + FullName(typeid(failure)), true);
        co_return;
    }
    // Entities that a single touch activates don't force a drop, and neither does a run that ends
    // in the PLAY state.
    if (!createEntity->HasSingleTouchActivation() && controller.GetCurrentStateIndex() != GameStateIndex::PLAY)
        CustomTileExtension::CheckDropAndMatchForce(controller);
}

void CustomSpreadPieceBalloonAbility::OnTileComplete(IPlayGameController& controller, Tile& tile)
{
    if (controller.View()) SimpleSound::Play("airballoon_cookie_throw");
    CustomSpreadPieceAnywayAbility::OnTileComplete(controller, tile);
}

// ---- from above

std::vector<Tile*> CustomSpreadPieceTopAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    return HighestRowsFirst(candidates, controller);
}

// Takes the first candidate of each column, then fills up from the rest. The first is the column's
// top only if the candidates come with the highest rows first.
std::vector<Tile*> CustomSpreadPieceTopAbility::SearchDestination(IPlayGameController& controller, int searchCount,
                                                                  const std::vector<Tile*>& ignoreTiles)
{
    const std::vector<Tile*> candidates = GetCandidateTiles(controller, ignoreTiles);
    // A negative count would turn into a huge one in the cast.
    const size_t count = size_t(std::max(0, searchCount));
    std::vector<Tile*> chosen;
    for (int column = 0; column < controller.Width(); ++column)
    {
        const auto top = std::ranges::find(candidates, column, &Tile::X);
        if (top != candidates.end()) chosen.push_back(*top);
    }
    // Matters only when there are fewer columns than pieces: for 5 pieces and 3 usable columns, it
    // adds the next 2 candidates.
    for (Tile* tile : candidates)
    {
        if (chosen.size() >= count) break;
        if (!std::ranges::count(chosen, tile)) chosen.push_back(tile);
    }
    // Returning here also keeps the resize below from growing the list with null tiles.
    if (chosen.size() < count) return chosen;
    // Shuffled before the cut, or 3 pieces on 9 columns would always go to the leftmost three.
    chosen = Q7NModule::Utility::Shuffle(chosen);
    chosen.resize(count);
    return chosen;
}

bool CustomSpreadTreasurePieceAbility::CanThrowTile(Tile& destTile, IPlayGameController& controller)
{
    // Asks for a stable tile where the other variants ask for an unlocked one.
    return IsOpen(destTile, controller) && destTile.IsStable(controller);
}

std::vector<Tile*> CustomSpreadTreasurePieceAbility::SetCandidateOrder(std::vector<Tile*> candidates, IPlayGameController& controller)
{
    return HighestRowsFirst(candidates, controller);
}

std::vector<Tile*> CustomSpreadTreasurePieceAbility::SearchDestination(IPlayGameController& controller, int searchCount,
                                                                       const std::vector<Tile*>& ignoreTiles)
{
    // Names the base search explicitly, so no override in between takes part.
    return AbstractSpreadEntityAbility::SearchDestination(controller, searchCount, ignoreTiles);
}

// ---- beside a spreader

CustomSpreadPieceAdjacentAbility::CustomSpreadPieceAdjacentAbility(CustomSpecialHitAdjacentPieceSpreader& spreader, int pieceCount,
                                                                   Ref<Entity> createEntity, std::vector<Tile*> ignoreTiles, float timeOut)
    : SpreadPieceAdjacentAbility(pieceCount, std::move(createEntity), std::move(ignoreTiles), timeOut), spreader(&spreader)
{}

Task<> CustomSpreadPieceAdjacentAbility::SpreadAsync(IPlayGameController& controller, std::vector<Tile*> targets,
                                                     std::vector<Tile*> affectedTiles)
{
    IAbilityView* view = View();
    if (view) co_await Show(controller, [&](IPlayGameView& board) { return view->OnRun(board, *this, targets, affectedTiles); }).OrThrow();
    // Landings are completed with or without a view, so the board changes the same way in both
    // cases.
    for (Tile* tile : affectedTiles) OnTileComplete(controller, *tile);

    // Looked up only after the landings, as the spreader may be gone by then. A dead one counts as
    // no longer active, so the closing view is shown for it too.
    const auto* source = dynamic_cast<const CustomSpecialHitAdjacentPieceSpreader*>(spreader.IfAlive());
    if (view && !(source && source->IsActive(controller)))
        co_await Show(controller, [&](IPlayGameView& board) { return view->OnAfterRun(board, *this, targets, affectedTiles); }).OrThrow();
}

}
