/*
 * Turns the runs of equal colours around a selected tile into a match that can be locked, scored
 * and carried out. CreateDefault takes an object from a pool, ApplyMatchCondition picks its shape,
 * and MatchedTiles asks that shape for the tiles and keeps the answer. Locking, scoring and
 * priority share this kept list, so a shape chosen after the list is filled does not change the
 * tiles. OnAbandoned empties the object for its next use.
 */
#include "match3/matching/MatchInteraction.h"

#include "match3/matching/InteractionHelper.h"
#include "match3/matching/MatchAbility.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

#include <boost/core/demangle.hpp>

using namespace Engine;

namespace Gildrake
{

Ref<MatchInteraction> MatchInteraction::CreateDefault(bool byInput, std::initializer_list<Tile*> tiles)
{
    static PoolOf<MatchInteraction>& pool = PoolHelper::GetPool<MatchInteraction>();
    Ref<MatchInteraction> interaction = pool.Get();
    // OnAbandoned leaves this flag as it was, so it has to be set on each use.
    interaction->byInput = byInput;
    interaction->SetTiles(tiles);
    return interaction;
}

void MatchInteraction::OnAbandoned()
{
    IInteraction::OnAbandoned();
    matchCondition = nullptr;
    temporary = AddSpread = false;
    runs = {};
    matchedTiles.clear();
    selectedTile = nullptr;
    selectedPiece = nullptr;
    pieceTile = nullptr;
    inputTiles.clear();
}

void MatchInteraction::SetTiles(std::initializer_list<Tile*> tiles)
{
    if (tiles.size() == 0) return;
    selectedTile = *tiles.begin();
    selectedPiece = Ref<Entity>(selectedTile->Piece());
    inputTiles = tiles;
}

void MatchInteraction::SetSwap(Tile& to, Tile& from)
{
    SetTiles({&to, &from});
    // SetTiles has just taken the piece that stands on `to`, so the moving piece has to be set
    // after it.
    selectedPiece = Ref<Entity>(from.Piece());
    pieceTile = &from;
}

boost::container::static_vector<Entity*, LayerCount> MatchInteraction::SelectedEntitiesAttachedToPiece() const
{
    boost::container::static_vector<Entity*, LayerCount> attached;
    if (!pieceTile) return attached;
    for (Entity* entity : pieceTile->Entities())
        if (entity->GetLayer() != Layer::PIECE && entity->CanMove() && !entity->PreventSwap() &&
            entity->GetMatchState() == MatchState::READY)
            attached.push_back(entity);
    return attached;
}

void MatchInteraction::ApplyMatchCondition(IPlayGameController& controller)
{
    const auto& conditions = controller.MatchConditions();
    // The first condition that fits wins, so the order of the controller's list decides between
    // shapes that fit the same runs.
    const auto found = std::ranges::find_if(conditions, [&](const Ref<MatchCondition>& condition) { return condition->CanMatch(*this); });
    matchCondition = found == conditions.end() ? Ref<MatchCondition>() : *found;
}

const MatchInteraction::TileList& MatchInteraction::MatchedTiles() const
{
    // An empty answer is not kept and is asked for again at the next call. A filled one stays
    // until OnAbandoned, so UnlockTiles meets the same tiles that LockTiles locked.
    if (matchedTiles.empty() && matchCondition) matchedTiles = matchCondition->GetMatchedTiles(*this);
    return matchedTiles;
}

MatchInteraction::TileList MatchInteraction::TilesOf(std::initializer_list<Direction> directions) const
{
    TileList tiles;
    for (Direction direction : directions)
    {
        Tile* tile = selectedTile;
        // A run of 3 to the right adds the first, second and third neighbour, in that order.
        // Neighbours are not checked for null, so a run must not reach past the tiles that exist.
        for (int i = Run(direction); i > 0; --i) tiles.push_back(tile = tile->Neighbour(direction));
    }
    return tiles;
}

MatchInteraction::TileList MatchInteraction::AllDirectionTiles() const
{
    using enum Direction;
    TileList tiles = TilesOf({UP, DOWN, LEFT, RIGHT, DOWN_LEFT, UP_LEFT, UP_RIGHT, DOWN_RIGHT});
    tiles.push_back(selectedTile);
    return tiles;
}

bool MatchInteraction::CanInfectSpread() const
{
    return AddSpread || (selectedTile && selectedTile->CanInfectSpread()) ||
           std::ranges::any_of(MatchedTiles(), [](const Tile* tile) { return tile->CanInfectSpread(); });
}

boost::container::static_vector<Ref<MatchInteraction>, 2> MatchInteraction::Generate(IPlayGameController& controller, Tile& a, Tile& b)
{
    boost::container::static_vector<Ref<MatchInteraction>, 2> matches;
    for (auto [tile, partner] : {std::pair(&a, &b), std::pair(&b, &a)})
    {
        Ref<MatchInteraction> match = InteractionHelper::CreateMatchData(controller, *tile, true);
        match->SetTiles({tile, partner});
        if (match->matchCondition) matches.push_back(std::move(match));
    }
    return matches;
}

// A shape of hint priority 30 with three matched tiles gives 33.
int MatchInteraction::Priority() const { return (matchCondition ? matchCondition->GetHintPriority() : 0) + int(MatchedTiles().size()); }

void MatchInteraction::LockTiles()
{
    selectedTile->Lock(LockType::Match);
    for (Tile* tile : MatchedTiles()) tile->Lock(LockType::Match);
}

void MatchInteraction::UnlockTiles()
{
    selectedTile->Unlock(LockType::Match);
    for (Tile* tile : MatchedTiles()) tile->Unlock(LockType::Match);
}

void MatchInteraction::Execute(IPlayGameController& controller, int combo) { Match(controller, combo).Start(); }

Task<> MatchInteraction::Match(IPlayGameController& controller, int combo)
{
    if (const Ptr<IPlayGameView> view = controller.View()) Guard([&] { view->OnMatch(*selectedTile, MatchedTiles()); });
    // The score reads the pieces that stand on the tiles, so it is worked out before the ability
    // runs.
    Guard([&] { CalculateScore(controller, combo); });
    co_await New<MatchAbility>(*this)->Run(controller, {});
}

void MatchInteraction::CalculateScore(IPlayGameController& controller, int combo)
{
    // A copy, because adding the selected tile to the kept list would make UnlockTiles unlock it
    // twice. Three matched tiles are thus scored as four.
    TileList tiles = MatchedTiles();
    tiles.push_back(selectedTile);

    int destroyed = 0;
    for (const Tile* tile : tiles)
        if (Entity* piece = tile->Piece())
        {
            destroyed += piece->DestroyScore();
            piece->SetDidCalculatedScore(true);
        }
    controller.AddMatchScore(int(tiles.size()), combo, destroyed, tiles, selectedPiece);
}

std::string MatchInteraction::ToString() const
{
    // typeid throws on a dereferenced null pointer, so a match without a shape prints an empty
    // name instead.
    const MatchCondition* condition = matchCondition.Get();
    return fmt::format("(MatchConditionData: {}, tile: {}, {})", condition ? boost::core::demangle(typeid(*condition).name()) : "",
                       selectedTile ? selectedTile->ToString() : "", fmt::ptr(this));
}

}
