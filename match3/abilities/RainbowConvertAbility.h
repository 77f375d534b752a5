#pragma once

#include "match3/abilities/DynamicRainbowAbility.h"

namespace Gildrake
{

/// A rainbow merged with a special piece: the pieces of one colour turn into pieces of that kind, which go off. The merge hands
/// over the tile where it happens, that of the special piece and that of the rainbow.
template <std::derived_from<Ability> Base> class RainbowConversion : public Base
{
public:
    /// Whether any colour that it could take has pieces to convert.
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override
    {
        return CanUseAbility(controller, targets, {});
    }
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets, std::vector<ColorIndex> excludeColors);

    /// A piece of the kind, not on any tile yet; null when it cannot be made.
    virtual Ref<Entity> CreateEntity(IPlayGameController& controller, ColorIndex color) = 0;

protected:
    using Base::Base;

    /// The special piece's own colour, or else one that the level's strategy picks.
    ColorIndex GetTargetColor(IPlayGameController& controller, const Tile& target, const std::vector<ColorIndex>& excludeColors = {}) const;

    struct Colors
    {
        ColorIndex target; // of the pieces that are converted
        ColorIndex created; // of what they become: none, after a piece that goes off by a tap
    };

    /// The rainbow goes, and the special piece moves to where the merge happens.
    Colors Merge(IPlayGameController& controller, const std::vector<Tile*>& targets);

    /// The piece that is replaced counts for missions only when the new one has no colour.
    virtual Task<> Convert(IPlayGameController& controller, Tile& tile, ColorIndex color);
};

extern template class RainbowConversion<Ability>;
extern template class RainbowConversion<DynamicRainbowAbility>;

/// Takes the pieces that are there at its start. The view reports a tile once to convert it and once more to set it off.
class RainbowConvertAbility : public RainbowConversion<Ability>
{
public:
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

    /// Whether the tile is still to be converted.
    bool IsConvertTile(const Tile& endTile) const { return std::ranges::count(affectedTilesForConvert, &endTile) > 0; }

private:
    void Activate(IPlayGameController& controller, Tile& tile, ColorIndex color);

    std::vector<Tile*> affectedTilesForConvert; // during its run
};

/// Converts one piece after the other, as the beams land, and those too that fall in meanwhile. Pieces of the kind that are there
/// already go off with the new ones.
class DynamicRainbowConvertAbility : public RainbowConversion<DynamicRainbowAbility>
{
public:
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    DynamicRainbowConvertAbility() : RainbowConversion(false) {}

    virtual void HitConvertedPieces(BeamedTiles& affectedTiles, IPlayGameController& controller, ColorIndex convertTargetColor);

    Engine::Generator<RainbowTarget> FindTargets(IPlayGameController& controller, ColorIndex searchColor) override;
    void OnBeamLanded(IPlayGameController& controller, const RainbowTarget& target) override;
    void OnBeamsEnded(IPlayGameController& controller, BeamedTiles& affectedTiles, ColorIndex searchColor) override
    {
        HitConvertedPieces(affectedTiles, controller, searchColor);
    }

private:
    ColorIndex convertColor; // of the pieces that its run makes
};

/// A piece of a kind in a colour; a line in a direction that is drawn for it. Null when the game has no coloured piece of this kind.
Ref<Entity> CreateConvertedPiece(IPlayGameController& controller, EntityIndex index, ColorIndex color);

/// Names the kind that a conversion makes.
template <std::derived_from<Ability> Base, EntityIndex Kind> class RainbowInto : public Base
{
public:
    Ref<Entity> CreateEntity(IPlayGameController& controller, ColorIndex color) override
    {
        return CreateConvertedPiece(controller, Kind, color);
    }
};

class RainbowCrossAbility : public RainbowInto<RainbowConvertAbility, EntityIndex::CROSS_PIECE>
{
    ABILITY(RainbowCrossAbility)
};
class RainbowFlyAwayAbility : public RainbowInto<RainbowConvertAbility, EntityIndex::FLY_AWAY_PIECE>
{
    ABILITY(RainbowFlyAwayAbility)
};
class RainbowLineAbility : public RainbowInto<RainbowConvertAbility, EntityIndex::LINE_PIECE>
{
    ABILITY(RainbowLineAbility)
};
class RainbowBombAbility : public RainbowInto<RainbowConvertAbility, EntityIndex::BOMB_PIECE>
{
    ABILITY(RainbowBombAbility)
};
class DynamicRainbowBombAbility : public RainbowInto<DynamicRainbowConvertAbility, EntityIndex::BOMB_PIECE>
{
    ABILITY(DynamicRainbowBombAbility)
};
class DynamicRainbowFlyAwayAbility : public RainbowInto<DynamicRainbowConvertAbility, EntityIndex::FLY_AWAY_PIECE>
{
    ABILITY(DynamicRainbowFlyAwayAbility)
};
class DynamicRainbowLineAbility : public RainbowInto<DynamicRainbowConvertAbility, EntityIndex::LINE_PIECE>
{
    ABILITY(DynamicRainbowLineAbility)
};
}
