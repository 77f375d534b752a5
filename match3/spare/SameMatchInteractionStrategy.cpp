/*
 * Turns a tap on one tile into at most one move: a merge first, then a colour group, then the
 * tile's own activation. Interact screens the tap and MergeOrMatch picks the move, while the two
 * subclasses differ only in how GetMergeCondition finds the pair to combine.
 * CreateInteractionInfos goes over the board to list what could be done there.
 */
#include "match3/spare/SameMatchInteractionStrategy.h"

#include "match3/abilities/Ability.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/matching/MergeCondition.h"
#include "match3/matching/SingleTouchInteraction.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Task<std::optional<Interactions>> SameMatchInteractionStrategy::Interact(IPlayGameController& controller, std::vector<Tile*> tiles)
{
    // The size is tested first, so an empty list never reaches tiles[0]. The nullopt tells an
    // ignored tap from a tap that was handled and led to nothing, which gives an empty list.
    if (tiles.size() != 1 || tiles[0]->IsLocked() || tiles[0]->IsLockedDrop() ||
        std::ranges::any_of(tiles[0]->Entities(), [](const Entity* entity) { return entity->IsMoving(); }))
        co_return std::nullopt;
    co_return co_await MergeOrMatch(controller, *tiles[0]).OrThrow();
}

Task<Interactions> SameMatchInteractionStrategy::MergeOrMatch(IPlayGameController& controller, Tile& tile)
{
    if (const Ref<MergeCondition> merge = co_await Merge(controller, tile)) co_return Interactions{merge};

    Interactions moves;
    // The match data is made in any case; only a matchCondition in it says that something matched.
    if (const Ref<MatchInteraction> match = InteractionHelper::CreateMatchData(controller, tile, true); match->matchCondition)
        moves.push_back(match);
    else if (tile.CanSingleTouchActivation()) moves.push_back(SingleTouchInteraction::Get(controller, tile));

    // A tap that leads to nothing costs no move; the view, if there is one, is told instead.
    if (!moves.empty()) controller.DecreaseAllowedMove(true);
    else if (const Ptr<IPlayGameView> view = controller.View()) Guard([&] { view->OnMatchFailed(tile); });
    co_return moves;
}

Task<Ref<MergeCondition>> SameMatchInteractionStrategy::Merge(IPlayGameController& controller, Tile& tile)
{
    const Combination found = GetMergeCondition(controller, tile);
    if (!found.merge) co_return nullptr;
    // The hits are started but not awaited, so the merge does not wait for them to end.
    for (Tile* member : found.merge->mergeTiles) member->Hit(controller, HitType::CHAIN_MERGE, {}).Start();
    co_await InteractionHelper::Merge(controller, tile, *found.a, *found.b, *found.merge);
    co_return found.merge;
}

Ref<MatchInteraction> SameMatchInteractionStrategy::CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput)
{
    Ref<MatchInteraction> data = MatchInteraction::CreateDefault(byInput, {&tile});
    // The group must be found before the condition is applied, because SameMatchCondition reads it
    // from the tile's cache.
    tile.FindColorConnectedTiles(true);
    data->ApplyMatchCondition(controller);
    return data;
}

Generator<Ref<IInteraction>> SameMatchInteractionStrategy::CreateInteractionInfos(IPlayGameController& controller,
                                                                                  std::optional<BoardArea> boardArea)
{
    for (Tile* tile : controller.Tiles())
    {
        if ((boardArea && !boardArea->IsInside(*tile)) || !tile->CanMatch()) continue;
        // One tile can yield three infos: its activation, its group and its merge. Without a
        // cached group it yields no more than the first.
        if (tile->CanSingleTouchActivation()) co_yield SingleTouchInteraction::Get(controller, *tile);

        const Ref<MatchInteraction> match = InteractionHelper::CreateMatchData(controller, *tile, false);
        if (!tile->CachedColorConnectedTiles()) continue;
        if (tile->CachedColorConnectedTiles()->size() > 1) co_yield match;
        if (const Ref<MergeCondition> merge = GetMergeCondition(controller, *tile).merge) co_yield merge;
    }
}

void SameMatchInteractionStrategy::Combination::Improve(Ref<MergeCondition> other, Tile* otherA, Tile* otherB)
{
    // Only a strictly higher priority replaces the current merge, so the first found wins a tie:
    // of priorities 3, 5 and 5 the second stays.
    if (other && (!merge || other->GetHintPriority() > merge->GetHintPriority())) *this = {std::move(other), otherA, otherB};
}

SameMatchInteractionStrategy::Combination AdjacentMergeInteractionStrategy::GetMergeCondition(IPlayGameController& controller, Tile& tile)
{
    Combination best;
    for (Tile* next : tile.AdjacentTiles()) best.Improve(MergeCondition::Generate(controller, next, &tile), &tile, next);
    return best;
}

static void SelectMergeableTiles(Tile* tile, const std::vector<Ref<MergeCondition>>& rules, std::vector<Tile*>& chain)
{
    // The chain doubles as the list of visited tiles, which is what ends the recursion. The null
    // test covers neighbours that do not exist.
    if (!tile || !tile->Piece() || tile->HasPreventMatchOrMoveEntity() || std::ranges::find(chain, tile) != chain.end()) return;
    const EntityIndex index = tile->Piece()->Index();
    // A piece that no merge rule names stops the search here, so chains do not run through it.
    if (std::ranges::none_of(rules,
                             [&](const Ref<MergeCondition>& rule) { return rule->entityIndex1 == index || rule->entityIndex2 == index; }))
        return;
    chain.push_back(tile);
    for (Tile* next : {tile->Up(), tile->Down(), tile->Left(), tile->Right()}) SelectMergeableTiles(next, rules, chain);
}

SameMatchInteractionStrategy::Combination ChainMergeInteractionStrategy::GetMergeCondition(IPlayGameController& controller, Tile& tile)
{
    std::vector<Tile*> chain;
    SelectMergeableTiles(&tile, controller.Initializer().MergeConditions(), chain);

    Combination best;
    // Each pair is tried once, and its tiles need not touch: a chain of 4 gives 6 pairs, a chain
    // of 1 none.
    for (size_t i = 0; i < chain.size(); ++i)
        for (size_t j = i + 1; j < chain.size(); ++j)
            best.Improve(MergeCondition::Generate(controller, chain[i], chain[j], &tile), chain[i], chain[j]);
    if (!best.merge) return best;
    best.merge->SetInputTiles({&tile});
    // The whole chain goes along, not just the winning pair, so Merge hits every tile in it.
    best.merge->mergeTiles = chain;
    return best;
}

}
