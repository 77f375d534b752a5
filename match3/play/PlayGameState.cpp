/*
 * Plays out what follows a move: interactions are executed, pieces fall, the matches that come
 * about are executed, and the state pops once the board is stable. A frame goes through
 * ValidateEntities, FindDroppableTiles and FindMatch, in that order, and the test at the top of
 * Update judges what earlier frames left. Falling and matching communicate through the tiles: a
 * drop pass leaves locks, checked marks and drop counts, and the search reads them and takes the
 * marks off. The match-3 state adds sideways falls by overriding steps of the pass, and the drop
 * state leaves out the search.
 */
#include "match3/play/PlayGameState.h"

#include "engine/core/GuardEach.h"
#include "foundation/logging/Debugger.h"
#include "match3/matching/AbilityInteraction.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/MergeCondition.h"
#include "match3/matching/SingleTouchInteraction.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectChecker.h"
#include "match3/model/RectExtension.h"
#include "match3/model/WallChecker.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

void PlayGameState::Initialize()
{
    combo = 0;
    comboFrame = 0;
    stateChanged = falling = false;
    quietTime = 0;
}

void PlayGameState::OnEnterState(IPlayGameController& controller, const StateEntry& entry)
{
    if (EditorLogger::EnableLog()) EditorLogger::Log("DropAndMatch.OnEnterState");
    Initialize();
    for (Tile* tile : controller.PlayingTiles()) tile->ResetMatchStates();

    // With a PlayParam the interactions run at once and the falling is left to Update. Without one
    // a first pass is made right here, and a board that turns out stable pops before a frame goes
    // by.
    if (const auto* begun = entry.Given<PlayParam>())
    {
        if (!begun->interactions.empty()) ExecuteInteractionInfos(controller, begun->interactions);
        return;
    }
    ValidateEntities(controller);
    DropAndMatch(controller);
    if (IsBoardStable(controller)) controller.PopState(Result());
}

void PlayGameState::Update(IPlayGameController& controller)
{
    // IsStuck is asked just while the board is not stable, so its quiet time adds up over unstable
    // frames alone.
    if (IsBoardStable(controller) || IsStuck(controller)) controller.PopState(Result());
    ValidateEntities(controller);
    DropAndMatch(controller);
}

void PlayGameState::ValidateEntities(IPlayGameController& controller)
{
    Guard([&]
    {
        for (Tile* tile : controller.GetBoard().With<IValidateEntity>()) tile->ValidateEntities(controller);
    });
}

// One held tile is enough to keep the whole board from resting. Something flying towards an entity
// counts as well, even if the tile itself has no lock.
static bool IsHeld(const Tile* tile)
{
    return tile->IsLocked() || tile->IsLockedDrop() || tile->IsLockedFlyAway() ||
           std::ranges::any_of(tile->Entities(), [](const Entity* entity) { return !entity->ComingFlyAways().empty(); });
}

bool PlayGameState::IsAtRest(IPlayGameController& controller) const { return !falling && std::ranges::none_of(controller.Tiles(), IsHeld); }

/// Where nobody looks on, and outside the window, a piece that has fallen one tile leaves no mark and no lock, and may fall further.
bool PlayGameState::IsBoardStable(IPlayGameController& controller)
{
    // Marks outside the camera are not waited for, because FindMatch skips those tiles and leaves
    // their marks on.
    const auto isPlayed = [&](const Tile* tile) { return controller.IsInsideCurrentCamera(*tile); };
    return !falling && std::ranges::none_of(controller.GetBoard().Checked(), isPlayed) && IsAtRest(controller);
}

/// Frees a board on which nothing has moved for a minute and that still does not count as stable, so that the level goes on.
bool PlayGameState::IsStuck(IPlayGameController& controller)
{
    quietTime += controller.GetClock().Delta;
    // A fall or an interaction puts quietTime back to 0 through SetStateChanged, so more than 60
    // seconds have to pass without either.
    if (quietTime <= MaximumQuietTime) return false;
    quietTime = 0;
    for (Tile* tile : controller.Tiles())
    {
        if (tile->Checked() || IsHeld(tile)) Log::Error(fmt::format("The board did not settle: {}", *tile));
        // Locks, expected arrivals and marks are all taken off by force, since one left behind
        // could make the board count as unstable again. Drop and fly-away locks are undone until
        // none remains.
        for (LockType lock : tile->GetLockList()) tile->Unlock(lock);
        while (tile->IsLockedDrop()) tile->UnlockDrop();
        while (tile->IsLockedFlyAway()) tile->UnlockFlyAway();
        for (Entity* entity : tile->Entities()) entity->ComingFlyAways().clear();
        tile->SetChecked(false);
    }
    return true;
}

void PlayGameState::DropAndMatch(IPlayGameController& controller)
{
    if (EditorLogger::EnableLog())
        EditorLogger::Log(
            fmt::format("DropAndMatch: {}", std::ranges::count_if(controller.Tiles(), [](const Tile* tile) { return tile->IsLocked(); })));
    // Falling comes first, so that the search works with the marks and drop counts of this very
    // pass.
    FindDroppableTiles(controller);
    FindMatch(controller);
}

// ---- input and interactions

void PlayGameState::HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles)
{
    if (canHandleInput) Interact(controller, tiles).Start();
}

// The tiles are taken by value, because the coroutine may go on after HandleUserInput has returned
// and its reference is no longer valid. Without interactions in the answer, the state stays as it
// is.
Task<> PlayGameState::Interact(IPlayGameController& controller, std::vector<Tile*> tiles)
{
    const std::optional<Interactions> interactions = co_await controller.Interact(tiles);
    if (!interactions) co_return;
    std::string names;
    for (const Ref<IInteraction>& interaction : *interactions) names += (names.empty() ? "" : ",") + interaction->ToString();
    Q7NPlatform::Diagnostics::Debugger::Verbose("Interact: {}, {}", *tiles.at(0), names);
    ExecuteInteractionInfos(controller, *interactions);
}

void PlayGameState::ExecuteInteractionInfos(IPlayGameController& controller, const Interactions& interactions)
{
    // Each move starts with the full allowance of cascades. FindMatch calls ExecuteInteractionInfo
    // directly and so never refills it. Every interaction has its own Guard, so that one that
    // throws does not hold up the next.
    cascades = 0;
    for (const Ref<IInteraction>& interaction : interactions) Guard([&] { ExecuteInteractionInfo(controller, *interaction); });
}

void PlayGameState::ExecuteInteractionInfo(IPlayGameController& controller, IInteraction& interaction)
{
    dropFrame = 0;
    // This makes match data found earlier out of date; FindMatch compares the number before it
    // uses a match.
    ++executed;
    SetStateChanged();
    // The combo grows at most once a frame: three matches in frame 120 raise it by 1 together, and
    // another in frame 131 raises it by 1 more.
    if (comboFrame != controller.FrameCount())
    {
        comboFrame = controller.FrameCount();
        ++combo;
    }
    interaction.PreExecute(controller);
    interaction.Execute(controller, combo);
    interaction.PostExecute(controller);
}

// ---- matches

Ref<MatchInteraction> PlayGameState::FindMatchAt(IPlayGameController& controller, Tile& tile)
{
    IInteractionStrategy& strategy = controller.Initializer().InteractionStrategy();
    return strategy.MayMatch(controller, tile) ? strategy.CreateMatchData(controller, tile, false) : nullptr;
}

// Leaves what it found in checkedMatch, which FindMatch takes over right after the call. A tile
// without a match gives true as well, so that its mark can come off; a temporary match gives
// false, which keeps the mark for a later frame.
bool PlayGameState::IsChecked(IPlayGameController& controller, Tile& tile)
{
    if (!tile.Checked() || tile.IsLocked()) return false;
    // What still falls matches where it lands. Only a lock beside it could keep its mark.
    const bool passesBy = tile.DropCount() != 0 && controller.GetBoard().Locks() == 0;
    checkedMatch = passesBy ? nullptr : FindMatchAt(controller, tile);
    return !checkedMatch || !checkedMatch->temporary;
}

bool PlayGameState::CanCascadeNow(IPlayGameController& controller, MatchInteraction& matchInteraction)
{
    if (!controller.Initializer().UseDelayedCascade()) return true;
    // One tile that is not ready holds back the whole match.
    return std::ranges::all_of(matchInteraction.AllDirectionTiles(), [&](const Tile* tile) { return tile->CanCascadeNow(controller, 10); });
}

void PlayGameState::FindMatch(IPlayGameController& controller)
{
    // A copy, since marks are taken off and put back while the tiles are gone through.
    const TileSet checked = controller.GetBoard().Checked();
    if (checked.empty()) return;
    struct Candidate
    {
        Tile* tile;
        Ref<MatchInteraction> match;
        int executed;
    };
    std::vector<Candidate> candidates;
    candidates.reserve(size_t(checked.size()));
    bool found = false;
    for (Tile* tile : checked)
    {
        if (!controller.IsInsideCurrentCamera(*tile) || !IsChecked(controller, *tile)) continue;
        found = found || (checkedMatch && checkedMatch->matchCondition);
        candidates.push_back({tile, std::move(checkedMatch), executed});
    }
    checkedMatch = nullptr;
    // The marks come off before anything is executed, so that those set by the interactions
    // themselves stay for the next search.
    for (const Candidate& candidate : candidates) candidate.tile->SetChecked(false);
    if (EditorLogger::EnableLog()) EditorLogger::Log(fmt::format("FindMatch: {}", candidates.size()));
    if (!found) return;

    int cascadeCount = 0;
    // The conditions form the outer loop, so their order outranks that of the tiles: a match for
    // the first condition at the last tile is executed before a match for the second condition at
    // the first tile.
    for (const Ref<MatchCondition>& condition : controller.MatchConditions())
        for (auto& [tile, match, seen] : candidates)
        {
            // There is still room below, so the piece here has not landed yet.
            if (tile->DropCount() != 0) continue;
            // An interaction executed in the meantime may have changed the tiles of this match. If
            // two candidates share a match of three, executing it for the first raises the count,
            // and the second then searches again instead of using data from before.
            if (seen != executed)
            {
                match = FindMatchAt(controller, *tile);
                seen = executed;
            }
            if (!match || !match->matchCondition || !condition->CanMatch(*match)) continue;
            match->matchCondition = condition;
            if (!CanCascadeNow(controller, *match))
            {
                // Putting the mark back makes a later frame try again, and keeps the board from
                // counting as stable until then.
                tile->SetChecked(true);
                continue;
            }
            // Matches 1 to 1000 since the last move are executed. Number 1001 is logged once, and
            // from there on matches are passed over.
            if (++cascades > MaximumCascades)
            {
                if (cascades == MaximumCascades + 1) Log::Error(fmt::format("The board never stops matching. Last match at {}", *tile));
                continue;
            }
            // Each match adds its tiles and one more: matches of 3 and 4 tiles in the same search
            // give 4 + 5 = 9.
            cascadeCount += int(match->MatchedTiles().size()) + 1;
            Guard([&] { ExecuteInteractionInfo(controller, *Ref(match)); });
        }
    if (cascadeCount >= 1) controller.OnCascade(cascadeCount);
}

// ---- falling

void PlayGameState::InitializeAfterLoad(IPlayGameController& controller)
{
    // Builds the order of the first checks in a pass. It begins with the tiles that feed nothing
    // and appends those above them, level by level: for two columns of three, both bottoms, then
    // both middles, then both tops. With the lower tile checked first, a tile that has just given
    // its piece away can be refilled later in the same pass.
    std::vector<int> found;
    for (const Tile* tile : controller.Tiles())
    {
        const TileRange below = tile->GravityDirectionTiles();
        // Having a tile below is not enough to feed it; that tile must also list this one among
        // those above it.
        const bool feeds = std::ranges::any_of(below, [&](const Tile* other) { return other->GravityRiseDirectionTiles().Contains(tile); });
        if (!feeds && tile->CanDropped()) found.push_back(tile->Index());
    }
    for (size_t next = 0; next < found.size() && found.size() <= MaximumDropChecks; ++next) // rings have no end
        for (const Tile* above : controller.GetTile(found[next])->GravityRiseDirectionTiles()) found.push_back(above->Index());
    std::vector<int> sorted = found;
    std::ranges::sort(sorted);
    // A tile above two others is appended twice, and sorting puts its two entries side by side.
    // The board then gets an empty fall order, and passes go through the whole list instead.
    asksTwice = std::ranges::adjacent_find(sorted) != sorted.end();
    controller.GetBoard().SetFallOrder(asksTwice ? std::span<const int>() : found);
    // The move empties the list, so the board has to be given its order first.
    straightOrder = std::make_shared<const std::vector<int>>(std::move(found));
    controller.UpdateDropEndTiles();
}

bool PlayGameState::IsKnownToRest(const IPlayGameController& controller) const
{
    const Board& board = controller.GetBoard();
    return restingSince == board.Changes() && board.Checked().empty() && !controller.View();
}

std::span<const int> PlayGameState::FirstChecks() const
{
    // Before InitializeAfterLoad there is no list and so nothing to check. A list that a ring has
    // made too long is cut to what one pass may check.
    return straightOrder ? std::span(*straightOrder).first(std::min(straightOrder->size(), size_t(MaximumDropChecks)))
                         : std::span<const int>();
}

/// Its check would change nothing, as with most tiles: it has no room, lets nothing pass, and no rectangle on it is about to leave.
static bool IsIdle(const Tile& tile)
{
    // The terms mirror the steps of DropFromAbove: with a count of 0 and no room there is nothing
    // to take in or pass on, while a pass-through tile with a movable piece would lower its count.
    // A new effect there needs a term here.
    return tile.DropCount() == 0 && !tile.CanPlacePiece() && !(tile.CanPassThrough() && tile.CanMove()) && !tile.GetMovableRect();
}

void PlayGameState::FindDroppableTiles(IPlayGameController& controller)
{
    ++dropFrame;
    falling = false;
    const Board& board = controller.GetBoard();
#ifndef NDEBUG
    board.Verify();
#endif
    // Leaves falling false, just like a pass that moved nothing.
    if (IsKnownToRest(controller)) return;
    for (Tile* tile : board.Restless()) tile->SetDropCount(0);
    fed.clear();
    dropCheck = -1;
    const int firstChecks = int(FirstChecks().size());
    if (asksTwice) // who feeds several takes the count of the last
        GuardEach(FirstChecks(), [&](int cell)
        {
            ++dropCheck;
            DropFromAbove(controller, *board.GetTile(cell));
        });
    else
        for (Tile* tile : board.Restless())
        {
            // The check gets the tile's number in the fall order, as if the idle tiles before it
            // had been checked too, so that FedChecks agrees with FirstChecks. Stopping at the
            // first number too high relies on the tiles coming by rising FallPlace.
            dropCheck = tile->FallPlace();
            if (dropCheck >= firstChecks) break;
            if (!IsIdle(*tile)) Guard([&] { DropFromAbove(controller, *tile); });
        }
    // Queued checks are numbered on from the first ones, however many of those were skipped. After
    // 81 first checks, numbered 0 to 80, the queue begins at 81, and 10000 is the last number
    // allowed.
    dropCheck = firstChecks - 1;
    while (HasDroppable() && dropCheck + 1 < MaximumDropChecks)
    {
        ++dropCheck;
        Guard([&] { CheckDrop(controller); });
    }
    if (dropCheck + 1 >= MaximumDropChecks && EditorLogger::EnableLogError()) EditorLogger::LogError("Infinite loop!");
    straightDropList.clear();
    dropped = 0;
    // Read after the pass, so that changes made during the pass itself do not count as news.
    if (!falling) restingSince = board.Changes();
}

void PlayGameState::CheckDrop(IPlayGameController& controller)
{
    // The qualified call asks about the queue alone. The virtual one may also count waiting tiles,
    // for which CheckStraightDrop would read past the end of the queue.
    if (PlayGameState::HasDroppable()) CheckStraightDrop(controller);
}

void PlayGameState::CheckStraightDrop(IPlayGameController& controller)
{
    Tile& tile = *straightDropList[dropped++];
    // The tiles above get their turn after this one has drawn from them, so a gap travels up the
    // chain.
    for (Tile* next : tile.GravityRiseDirectionTiles()) AddDroppable(*next);
    DropFromAbove(controller, tile);
}

// Fills the tile from above and hands its count of free places upwards. With the two lowest tiles
// of a column empty and a piece on the third, the lowest finds nothing and counts 1; the second is
// given that 1, takes the piece and stays at 1, which tells FindMatch that the piece is still
// falling. A wall or a lack of space stops the count.
void PlayGameState::DropFromAbove(IPlayGameController& controller, Tile& tile)
{
    FindDroppableTile(controller, tile);
    if (DropFrom(tile, controller))
    {
        SetStateChanged();
        // These numbers must rise, because LetAllWait goes through them side by side with the
        // first checks.
        fed.push_back(dropCheck);
    }
    else OnNotFoundStraightDrop(tile);
    DecreaseDropCount(tile);
    for (Tile* next : tile.GravityRiseDirectionTiles())
        if (next->DropCount() != tile.DropCount() && !WallChecker::HasWall(*next, tile) && RectChecker::HasSpace(controller, *next, tile))
            next->SetDropCount(tile.DropCount());
}

void PlayGameState::FindDroppableTile(IPlayGameController& controller, Tile& dropToTile)
{
    dropToTile.ClearDropFromTiles();
    if (dropToTile.IsLocked() || dropToTile.IsLockedDrop()) return;
    // A pass-through tile takes a piece just when there is room below and nothing movable on it;
    // other tiles must have a place of their own.
    if (dropToTile.CanPassThrough() ? dropToTile.DropCount() < 1 || dropToTile.CanMove() : !dropToTile.CanPlacePiece()) return;

    for (Tile* from : dropToTile.GravityRiseDirectionTiles())
    {
        if (from->IsLocked() || from->IsLockedDrop() || (!from->CanMove() && !from->HasCreator())) continue;
        // Two tiles that each lie above the other could hand a piece to and fro without end.
        if (dropToTile.GravityDirectionTiles().Contains(from) || (dropFrame > LastPortalDropFrame && from->EntrancePortal())) continue;
        if (!WallChecker::HasWall(*from, dropToTile) && RectChecker::HasSpace(controller, *from, dropToTile))
            dropToTile.AddDropFromTile(*from);
    }
}

Tile* PlayGameState::DropFrom(Tile& dropToTile, IPlayGameController& controller, bool canSpawnByGlobalSetting)
{
    Tile* const from = dropToTile.SelectDropFromTile();
    if (!from) return nullptr;

    falling = true;
    Tile* source = from;
    Tile* target = &dropToTile;
    for (const Ref<Entity>& entity : from->GetOrCreateCanMoveEntities(controller, dropToTile, canSpawnByGlobalSetting))
    {
        if (IRect* rect = entity->As<IRect>())
        {
            // Relocate may give other tiles than the two passed in, and the entities that follow
            // then move between those.
            std::tie(source, target) = RectExtension::Relocate(*rect, controller, *from, dropToTile);
            continue;
        }
        source->RemoveEntity(*entity);
        target->DestroyEntityForce(entity->GetLayer()); // a cover that stays on its tile gives way, and counts
        target->AddOrUpdateEntity(entity);
    }
    target->SetLastDropFromTile(source);
    if (controller.View() || target->HasRect()) OnMoveAsync(*target, controller, *source).Start();
    else target->SetChecked(true); // it has arrived
    // This stays the tile that was selected, even where Relocate changed the source. CheckSideDrop
    // queues it to be refilled.
    return from;
}

Task<> PlayGameState::OnMoveAsync(Tile& tile, IPlayGameController& controller, Tile& dropFromTile)
{
    std::vector<TileHold> holds;
    if (const IRect* rect = tile.GetMovableRect())
        for (Tile* covered : RectExtension::GetTiles(*rect, controller)) holds.push_back(covered->Hold(LockType::Move));
    else holds.push_back(tile.Hold(LockType::Move));

    co_await controller.OnMove(dropFromTile, tile);
    // Nothing suspends between giving up the locks and setting the mark, so no frame can find the
    // tile neither locked nor marked and take the board for stable too early.
    holds.clear();
    tile.SetChecked(true);
}

void PlayGameState::IncreaseDropCount(Tile& dropToTile)
{
    if (dropToTile.CanPassThrough() || dropToTile.IsLocked()) return;
    // A free tile adds itself to the count handed up from below. One with neither room nor a
    // movable piece sets it to 0, as nothing above can fall through it.
    if (dropToTile.CanPlacePiece()) dropToTile.SetDropCount(dropToTile.DropCount() + 1);
    else if (dropToTile.DropCount() != 0 && !dropToTile.CanMove()) dropToTile.SetDropCount(0);
}

void PlayGameState::DecreaseDropCount(Tile& dropToTile)
{
    // The piece in a pass-through tile will itself use one of the free places below, so the tiles
    // above are told one fewer: 2 becomes 1.
    if (dropToTile.CanPassThrough() && dropToTile.CanMove()) dropToTile.SetDropCount(dropToTile.DropCount() - 1);
}

// ---- falling from the side

void Match3PlayGameState::FindDroppableTiles(IPlayGameController& controller)
{
    // Has to be reset before the base pass, which calls back into the overrides here.
    allWait = false;
    PlayGameState::FindDroppableTiles(controller);
    waiting.clear();
    served = 0;
}

void Match3PlayGameState::CheckDrop(IPlayGameController& controller)
{
    // Sideways falls wait until the straight queue is empty. A successful one puts a tile into
    // that queue, so the column above it moves up for its turn before the next slide.
    if (PlayGameState::HasDroppable()) CheckStraightDrop(controller);
    else if (HasWaiting()) CheckSideDrop(controller);
}

void Match3PlayGameState::OnNotFoundStraightDrop(Tile& dropToTile)
{
    PlayGameState::OnNotFoundStraightDrop(dropToTile);
    if (!allWait && !dropToTile.CanPlacePiece() && !dropToTile.HasRect()) return; // a rectangle leaves several tiles at once
    Wait({dropToTile.SideDropFrame(), DropCheck(), &dropToTile});
}

void Match3PlayGameState::Wait(const Waiting& place)
{
    // Just the part from served on has to stay sorted. A place with frame 3 and check 40 goes
    // before one with frame 5 and check 2, since the frame is compared first.
    if (!HasWaiting() || waiting.back() < place) waiting.push_back(place); // as most do
    else waiting.insert(std::upper_bound(waiting.begin() + served, waiting.end(), place), place);
}

void Match3PlayGameState::LetAllWait(IPlayGameController& controller, const Waiting& last)
{
    allWait = true;
    waiting.clear();
    served = 0;
    auto nextFed = FedChecks().begin();
    for (int check = 0; const int index : FirstChecks())
    {
        Tile& tile = *controller.GetTile(index);
        const Waiting place{tile.SideDropFrame(), check, &tile};
        // Both lists rise, so one walk through them finds the tiles that got a piece straight
        // down, and these do not wait.
        if (nextFed != FedChecks().end() && *nextFed == check) ++nextFed;
        else if (last < place) Wait(place);
        ++check;
    }
}

static bool CanTakePiece(const Tile& tile) { return tile.CanPlacePiece() && !tile.IsLocked() && !tile.IsLockedDrop(); }

void Match3PlayGameState::CheckSideDrop(IPlayGameController& controller)
{
    if (AsksTwice() && !allWait) LetAllWait(controller, {});
    while (HasWaiting() && !CanTakePiece(*waiting[size_t(served)].tile)) ++served;
    if (!HasWaiting()) return;
    const Waiting place = waiting[size_t(served++)];
    Tile& tile = *place.tile;

    FindDroppableTileFromSide(controller, tile);
    Tile* const from = DropFrom(tile, controller);
    if (!from) return;
    // Must come before SetSideDropFrame. With frame 3 and check 12 in place, the tile's own entry
    // is the same again, does not come after it and is left out; with the new frame it could enter
    // a second time.
    if (!allWait) LetAllWait(controller, place);
    SetStateChanged();
    tile.SetSideDropFrame(DropFrame());
    AddDroppable(*from);
}

void Match3PlayGameState::FindDroppableTileFromSide(IPlayGameController& controller, Tile& dropToTile)
{
    dropToTile.ClearDropFromTiles();
    // While a piece can still come from above, no side tile is offered, and DropFrom then gives
    // null.
    if (!dropToTile.CanDropFromGravityRiseDirection(controller)) AddDropFromSideTiles(controller, dropToTile);
}

void Match3PlayGameState::AddDropFromSideTiles(IPlayGameController& controller, Tile& dropToTile)
{
    for (const Tile* above : dropToTile.GravityRiseDirectionTilesExceptPortal())
        for (Tile* side : above->DropFromSideDirectionTiles())
        {
            if (!side || side->IsLocked() || side->IsLockedDrop() || side->HasCreator() || !side->CanMove() || !side->IsStable(controller))
                continue;
            if (!WallChecker::HasWall(*side, dropToTile) && RectChecker::HasSpace(controller, *side, dropToTile))
                dropToTile.AddDropFromTile(*side);
        }
}

// ---- falling without matches

void DropGameState::OnEnterState(IPlayGameController& controller, const StateEntry& entry)
{
    Initialize();
    // Before the first pass falling is false and says nothing yet, so the first Update asks
    // IsBoardStable, which also looks at the marks. From the second on the marks are ignored and
    // IsAtRest decides.
    hasDropped = false;
}

void DropGameState::Update(IPlayGameController& controller)
{
    // Only the search for matches takes the marks off the tiles, so they cannot be waited for here.
    if (std::exchange(hasDropped, true) ? IsAtRest(controller) : IsBoardStable(controller)) controller.PopState();
    FindDroppableTiles(controller);
}

}
