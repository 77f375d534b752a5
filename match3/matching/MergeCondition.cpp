/*
 * Combines the pieces of two tiles into one effect according to the game's list of rules. Generate
 * looks up the rule, clones it and fills the copy with the tiles, so that the listed rule stays
 * unchanged and can serve further moves. Execute then removes the pieces if the rule says so,
 * carries spread across the two tiles and starts the ability on the prepared targets.
 */
#include "match3/matching/MergeCondition.h"

#include "match3/abilities/Ability.h"
#include "match3/abilities/IRainbowByMergeAbility.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

MergeCondition::MergeCondition(EntityIndex entityIndex1, EntityIndex entityIndex2, Ref<Ability> mergeAbility, bool removePiece,
                               bool swapOnMerge, int hintPriority)
    : entityIndex1(entityIndex1), entityIndex2(entityIndex2), mergeAbility(std::move(mergeAbility)), removePiece(removePiece),
      swapOnMerge(swapOnMerge), hintPriority(hintPriority)
{}

MergeCondition* MergeCondition::FindRule(IPlayGameController& controller, const Tile& a, const Tile& b)
{
    if (!a.Piece() || !b.Piece()) return nullptr;
    const EntityIndex first = a.Piece()->Index(), second = b.Piece()->Index();
    // The first rule that fits is taken, so the order of the list matters when two rules name the
    // same pair.
    for (const Ref<MergeCondition>& rule : controller.Initializer().MergeConditions())
        if (MergeCondition* found = rule.Get(); found->CanMerge(first, second)) return found;
    return nullptr;
}

Ref<MergeCondition> MergeCondition::Clone() const
{
    Ref<MergeCondition> copy = New<MergeCondition>(*this);
    // The copied Ref still points at the rule's own ability. Without this line, setting a colour
    // for one move would change the rule.
    copy->mergeAbility = mergeAbility->Clone();
    return copy;
}

Ref<MergeCondition> MergeCondition::Generate(IPlayGameController& controller, Tile* a, Tile* b, Tile* newTarget)
{
    const MergeCondition* rule = a && b ? FindRule(controller, *a, *b) : nullptr;
    if (!rule) return {};

    const Ref<MergeCondition> merge = rule->Clone();
    Tile* const first = a->HasEntity(merge->entityIndex1) ? a : b;
    Tile* const second = a->HasEntity(merge->entityIndex2) ? a : b;
    Tile* const target = newTarget ? newTarget : b;
    // With two equal kinds, both lookups above would settle on a, so the tiles are listed
    // directly. Otherwise they follow the rule's order: if a holds the second kind and b the
    // first, the result without newTarget is {b, b, a}.
    if (merge->entityIndex1 == merge->entityIndex2) merge->mergeParameter = {target, a, b};
    else merge->mergeParameter = {target, first, second};
    merge->mergeTiles = merge->inputTiles = {a, b};

    // The tiles are filled in before this call because the ability receives the whole merge.
    merge->mergeAbility->OnMerge(controller, *merge);
    if (auto* rainbow = CachedCast<IRainbowByMergeAbility>(merge->mergeAbility.Get())) rainbow->SetColor(first->GetColor());
    return merge;
}

void MergeCondition::Execute(IPlayGameController& controller, int combo)
{
    if (removePiece)
        for (Tile* tile : mergeTiles) tile->DestroyEntity(Layer::PIECE);
    InfectSpread(controller);
    mergeAbility->Run(controller, mergeParameter).Start();
}

void MergeCondition::InfectSpread(IPlayGameController& controller)
{
    // One tile that can infect is enough to give spread to both, except where a tile already has
    // it or prevents it.
    if (std::ranges::none_of(mergeTiles, [](const Tile* tile) { return tile->CanInfectSpread(); })) return;
    for (Tile* tile : mergeTiles)
        if (!tile->HasSpread() && !tile->PreventSpread()) InteractionHelper::MakeSpread(controller, *tile);
}

std::string MergeCondition::ToString() const
{
    std::vector<std::string> tiles;
    for (const Tile* tile : mergeTiles) tiles.push_back(tile->ToString());
    return fmt::format("[MergeCondition: {}, {}]", *mergeAbility, fmt::join(tiles, ","));
}

}
