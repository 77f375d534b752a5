/*
 * Answers what a tile allows, from its lock, its visibility and the entities stacked on it. The
 * usual pattern is that one entity can forbid something for the whole stack, while at least one
 * has to be able to do it. The longer queries look beyond the tile: IsStable follows gravity down,
 * CanCascadeNow climbs against it, and the colour search gathers a region that its tiles then
 * share as a cache.
 */
#include "engine/core/Underway.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectChecker.h"
#include "match3/model/WallChecker.h"

using namespace Engine;

namespace Gildrake
{

// An empty tile counts as one that prevents moving.
bool Tile::PreventMove() const
{
    return entities.empty() || Any([](const Entity* e) { return e->PreventMove(); });
}

bool Tile::StackCanMove() const
{
    bool canMove = false;
    for (const Entity* entity : entities)
    {
        // One refusal outweighs any number of entities that can move, wherever it is in the stack.
        // An empty stack ends with false.
        if (entity->PreventMove()) return false;
        canMove = canMove || entity->CanMove();
    }
    return canMove;
}

bool Tile::CanMoveOnConveyor() const
{
    return visible && !entities.empty() && !Any([](const Entity* e) { return e->PreventMoveOnConveyor(); });
}
bool Tile::CanSendSplashHit() const
{
    return visible && !entities.empty() && (IsPlain() || !Any([](const Entity* e) { return e->PreventSendSplashHit(); }));
}

bool Tile::StackHasSingleTouch() const
{
    return Any([](const Entity* e) { return e->HasSingleTouchActivation(); }) &&
           !Any([](const Entity* e) { return e->PreventSingleTouch(); });
}

bool Tile::PreventMatch() const
{
    return IsLocked() || !visible || entities.empty() || Any([](const Entity* e) { return e->PreventMatch(); });
}

bool Tile::StackCanMatch() const
{
    bool canMatch = false;
    for (const Entity* entity : entities)
    {
        if (entity->PreventMatch()) return false;
        canMatch = canMatch || entity->CanMatch();
    }
    return canMatch;
}

bool Tile::CanShuffle() const
{
    return !IsLocked() && CanMove() && !Any([](const Entity* e) { return e->PreventShuffle(); }) &&
           Any([](const Entity* e) { return e->CanShuffle(); });
}

bool Tile::CanGrow() const
{
    return visible && !IsLocked() && !HasCreator() && !Any([](const Entity* e) { return e->PreventGrow(); }) &&
           Any([](const Entity* e) { return e->CanGrow(); });
}

bool Tile::CanPropagate() const
{
    return !IsLocked() && !Any([](const Entity* e) { return e->PreventPropagate(); }) &&
           Any([](const Entity* e) { return e->CanPropagate(); });
}

bool Tile::PreventSpread() const
{
    // A hidden tile always prevents spreading; a visible plain one never does, and its entities
    // are not asked.
    return !visible || (!IsPlain() && (HasCreator() || Any([](const Entity* e) { return e->PreventSpread(); })));
}
bool Tile::PreventMerge() const
{
    return Any([](const Entity* e) { return e->PreventMerge(); });
}
bool Tile::PreventBossMove() const
{
    return Any([](const Entity* e) { return e->PreventBossMove(); });
}
bool Tile::PreventClimberChange() const
{
    return Any([](const Entity* e) { return e->PreventClimberChange(); });
}
bool Tile::IsExcludePiece() const
{
    return Any([](const Entity* e) { return e->IsExcludePiece(); });
}
bool Tile::HasPreventMatchOrMoveEntity() const
{
    return Any([](const Entity* e) { return e->PreventMatch() || e->PreventMove(); });
}
bool Tile::CanShow(DrawMode mode) const
{
    return visible && !Any([&](const Entity* e) { return !e->CanShowTile(mode); });
}

int Tile::GetTotalScore() const
{
    int score = 0;
    for (const Entity* entity : entities) score += entity->GetScore();
    return score;
}

// Empty means that nothing forbids the swap but nothing here can move either. Anything still
// flying towards an entity of the tile makes the swap impossible.
Tile::SwapState Tile::GetSwapState() const
{
    if (!visible) return SwapState::Impossible;
    if (IsPlain()) return Piece()->ComingFlyAways().empty() ? SwapState::Possible : SwapState::Impossible;
    if (Any([](const Entity* e) { return e->PreventSwap() || e->PreventMove() || !e->ComingFlyAways().empty(); }))
        return SwapState::Impossible;
    return CanMove() ? SwapState::Possible : SwapState::Empty;
}

bool Tile::CanMakeEntity() const
{
    // Without a piece, or with a normal one, the rest of the stack decides.
    if (Piece() && Piece()->Index() != EntityIndex::NORMAL_PIECE) return false;
    return !Any([](const Entity* e) { return e->PreventSwap(); });
}

Tile::HitState Tile::GetHitState(Ability* hitAbility, HitType hitType) const
{
    // The order of the tests decides: a locked tile with a creator gives Lock for an ordinary hit,
    // but HasCreator for an infinite one.
    if (hitType != HitType::INFINITE && IsLocked()) return HitState::Lock;
    if (HasCreator()) return HitState::HasCreator;
    return !resistanceFromAbility.empty() && HasResistanceFrom(hitAbility) ? HitState::HasResist : HitState::CanHit;
}

// Whether nothing on the tile can fall any more. Each tile in the direction of gravity must be
// walled off, offer no space, or be stable itself; a tile with none below it is stable.
bool Tile::IsStable(IPlayGameController& controller) const
{
    if (IsLocked() || CanPlacePiece()) return false;
    if (!CanMove() || isAsked) return true; // tiles that fall into each other in a ring hold each other up
    // Marks this tile while those below are asked, so that a ring that leads back here ends at the
    // test above.
    const Underway question(isAsked);
    return std::ranges::all_of(GravityDirectionTiles(), [&](const Tile* next)
    { return WallChecker::HasWall(*this, *next) || !RectChecker::HasSpace(controller, *this, *next) || next->IsStable(controller); });
}

// Climbs through the tiles that feed this one and gives false only on meeting a locked drop. It
// goes on while a tile is still dropping, has the same colour or can take a piece; the first other
// one ends the climb with true.
bool Tile::CanCascadeNow(IPlayGameController& controller, int maxCheckCount) const
{
    auto above = [](const Tile& tile) -> const Tile*
    {
        // Where several tiles feed one, only the first is followed.
        const NeighbourTiles feeders = tile.GravityRiseDirectionTilesExceptPortal();
        return feeders.empty() ? nullptr : feeders[0];
    };
    const ColorIndex color = GetColor();
    if (color == ColorIndex::NONE || color == ColorIndex::NO_COLOR) return true;

    const Tile* next = above(*this);
    for (int count = 1; next && next->Visible(); ++count)
    {
        const Tile& tile = *next;
        // With a maxCheckCount of 2, the two nearest tiles are examined, and the third ends the
        // climb with true.
        if (!controller.IsInsideCurrentCamera(tile) || count > maxCheckCount) return true;
        if (tile.IsLockedDrop()) return false;
        const bool stillComing = tile.DropCount() >= 1 || tile.GetColor() == color || tile.CanPlacePiece();
        if (!stillComing) return true;
        next = above(tile);
    }
    return true;
}

void Tile::FindColorConnectedTiles(bool isForceToUpdate)
{
    if (cachedColorConnectedTiles && !isForceToUpdate) return;
    std::vector<Tile*> connected;
    TraverseColorConnectedTiles(connected);
    const Region region = std::make_shared<const std::vector<Tile*>>(std::move(connected));
    // All tiles of the region point to one list, so after a search from one of five the other four
    // find theirs ready.
    for (Tile* tile : *region) tile->cachedColorConnectedTiles = region;
}

// The list is also the record of tiles visited, which ends the recursion, so a search has to start
// with an empty one.
void Tile::TraverseColorConnectedTiles(std::vector<Tile*>& connected)
{
    const Entity* piece = Piece();
    if (!visible || !piece || piece->IsMoving() || !piece->CanMatch() || Any([](const Entity* e) { return e->PreventMatch(); })) return;
    const ColorIndex color = piece->GetColor();
    if (color == ColorIndex::NONE || color == ColorIndex::NO_COLOR || std::ranges::find(connected, this) != connected.end()) return;
    connected.push_back(this);
    for (Tile* next : AdjacentTiles())
        if (next->Piece() && next->Piece()->GetColor() == color) next->TraverseColorConnectedTiles(connected);
}

}
