#pragma once

#include "engine/core/Vector.h"
#include "game/Prelude.h"

namespace Custom
{

/// A blast that reaches this piece stops there and spares the tiles behind it.
class IResistancePiece
{
public:
    virtual bool HasResistance() const { return true; }

protected:
    ~IResistancePiece() = default;
};

struct ResistanceUtility
{
    /// What hits one tile only is never resisted.
    static bool CanResist(const Ability* ability);

    /// Whether a resistance piece stands there with nothing over it.
    static bool CanResistOn(const Tile& tile);

    /// What the piece fires when this ability hits it; null for abilities that it does not stop.
    static Ref<Ability> GetResistanceAbility(Ability* ability, Tile& parentTile);

    /// Takes out the tiles that the piece on resistanceTile shields from a hit with its centre on hitTile. Gives their number.
    static int RemoveResistTilesFromList(std::vector<Tile*>& targetTiles, const IGameController& controller, const Ability* hitAbility,
                                         const Tile& hitTile, const Tile& resistanceTile);

    /// Shows that a hit was stopped. The effects install it.
    [[clang::no_destroy]] static inline std::function<void(Vector3 position)> CreateBlockerEffect = [](Vector3) {};
};

}
