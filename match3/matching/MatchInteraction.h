#pragma once

#include "match3/matching/MatchCondition.h"
#include "match3/model/Entity.h"
#include "match3/play/IInteraction.h"

namespace Gildrake
{

/// One match: a tile, the equal colours that run from it in the eight directions, and the shape that they form.
class MatchInteraction final : public IInteraction
{
public:
    using TileList = std::vector<Tile*>;

    /// The shape, or null while there is none.
    Ref<MatchCondition> matchCondition;

    bool byInput = false; // the player's move, not a match that the board found by itself
    bool temporary = false; // a run ends at a locked tile that could still join it
    bool AddSpread = false; // leaves a spread even when none of its tiles has one

    /// How many equal colours follow one another in a direction, without the tile itself. A diagonal run is one tile at most.
    int Run(Direction direction) const { return runs[size_t(direction)]; }
    void SetRun(Direction direction, int length) { runs[size_t(direction)] = uint8_t(length); }
    int Up() const { return Run(Direction::UP); }
    int Down() const { return Run(Direction::DOWN); }
    int Left() const { return Run(Direction::LEFT); }
    int Right() const { return Run(Direction::RIGHT); }

    /// No shape has fewer others in the row and the column together. The player's own moves also have shapes without any.
    static constexpr int FewestInLine = 2;
    bool CanHaveShape() const { return byInput || Up() + Down() + Left() + Right() >= FewestInLine; }

    /// The tiles of some runs, each run from the selected tile outwards.
    TileList TilesOf(std::initializer_list<Direction> directions) const;

    Tile* SelectedTile() const { return selectedTile; }

    /// The piece that makes the match; in a swap that is not played yet, the one that comes to the selected tile.
    Entity* SelectedPiece() const { return selectedPiece.Get(); }

    /// What would come to the selected tile together with the piece. Known for swaps that are not played yet.
    boost::container::static_vector<Entity*, LayerCount> SelectedEntitiesAttachedToPiece() const;

    /// What the match consumes beside the selected tile.
    const TileList& MatchedTiles() const;

    /// All runs and then the selected tile, each tile once.
    TileList AllDirectionTiles() const;

    bool CanInfectSpread() const;

    static Ref<MatchInteraction> CreateDefault(bool byInput, std::initializer_list<Tile*> tiles);

    /// The matches of two tiles after their swap, a's first.
    static boost::container::static_vector<Ref<MatchInteraction>, 2> Generate(IPlayGameController& controller, Tile& a, Tile& b);

    void SetTiles(std::initializer_list<Tile*> tiles); // the selected one first
    void SetSwap(Tile& to, Tile& from); // a swap that is not played yet: the piece comes to `to`
    void ApplyMatchCondition(IPlayGameController& controller);

    int Priority() const override;
    const TileList& InputTiles() const override { return inputTiles; }
    void SetInputTiles(TileList tiles) override { inputTiles = std::move(tiles); }
    const TileList& TargetTiles() override { return MatchedTiles(); }
    void PreExecute(IPlayGameController& controller) override { LockTiles(); }
    void Execute(IPlayGameController& controller, int combo) override;
    void PostExecute(IPlayGameController& controller) override { UnlockTiles(); }
    std::string ToString() const override;
    void OnAbandoned() override;

private:
    void LockTiles();
    void UnlockTiles();
    Task<> Match(IPlayGameController& controller, int combo);
    void CalculateScore(IPlayGameController& controller, int combo);

    std::array<uint8_t, 8> runs{}; // by direction
    mutable TileList matchedTiles;
    Tile* selectedTile = nullptr;
    Ref<Entity> selectedPiece;
    const Tile* pieceTile = nullptr;
    TileList inputTiles;
};

}
