#pragma once

#include "match3/model/EntityIndex.h"
#include "match3/play/IInteraction.h"

namespace Gildrake
{

/// Two kinds of pieces that combine into one effect. The game lists the rules; a move is a copy of its rule, with the tiles
/// filled in and an ability of its own.
class MergeCondition : public IInteraction
{
public:
    const EntityIndex entityIndex1, entityIndex2;
    Ref<Ability> mergeAbility;
    const bool removePiece; // both pieces go before the ability runs
    const bool swapOnMerge; // the pieces change places as they merge

    std::vector<Tile*> mergeParameter; // the ability's targets: where it happens, then both pieces' tiles
    std::vector<Tile*> mergeTiles; // whose pieces take part

    MergeCondition(EntityIndex entityIndex1, EntityIndex entityIndex2, Ref<Ability> mergeAbility, bool removePiece, bool swapOnMerge,
                   int hintPriority);

    /// The move that merges the pieces of two tiles, or null when no rule fits them. It happens on newTarget, or else on b.
    static Ref<MergeCondition> Generate(IPlayGameController& controller, Tile* a, Tile* b, Tile* newTarget = nullptr);

    /// The rule for the pieces of two tiles, or null.
    static MergeCondition* FindRule(IPlayGameController& controller, const Tile& a, const Tile& b);

    /// In either order.
    bool CanMerge(EntityIndex a, EntityIndex b) const
    {
        return (a == entityIndex1 && b == entityIndex2) || (a == entityIndex2 && b == entityIndex1);
    }
    bool Takes(EntityIndex piece) const { return piece == entityIndex1 || piece == entityIndex2; }
    int GetHintPriority() const { return hintPriority; }
    Ref<MergeCondition> Clone() const;

    int Priority() const override { return hintPriority + 100; }
    const std::vector<Tile*>& InputTiles() const override { return inputTiles; }
    void SetInputTiles(std::vector<Tile*> tiles) override { inputTiles = std::move(tiles); }
    const std::vector<Tile*>& TargetTiles() override { return mergeTiles; }
    void Execute(IPlayGameController& controller, int combo) override;
    std::string ToString() const override;

protected:
    const int hintPriority;

private:
    void InfectSpread(IPlayGameController& controller);

    std::vector<Tile*> inputTiles;
};

}
