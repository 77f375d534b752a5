#pragma once

#include "match3/abilities/Ability.h"
#include "match3/abilities/IRainbowByMergeAbility.h"

namespace Gildrake
{

/// Clears the colour of the piece on which it fires.
class RainbowHitAbility : public Ability
{
    ABILITY(RainbowHitAbility)

public:
    /// Empty when the piece cannot match, or has no real colour.
    std::vector<Tile*> GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets) const;
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
};

/// Destroys the piece on which it fires and clears a colour: any on the board, the frequent ones more often.
class RainbowRandomAbility : public Ability
{
    ABILITY(RainbowRandomAbility)

public:
    explicit RainbowRandomAbility(bool splashOnActivatedTile) : splashOnActivatedTile(splashOnActivatedTile) {}

    /// The tile on which it fires is not hit; its neighbours are splashed.
    bool SplashOnActivatedTile() const { return splashOnActivatedTile; }

    /// Nothing when no tile at all can be matched. It picks the colour, and may draw random numbers for it.
    virtual std::optional<std::vector<Tile*>> GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets);
    virtual ColorIndex PickColor(const std::vector<Tile*>& matchableTiles, IPlayGameController& controller);
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    bool splashOnActivatedTile;
};

/// The same with a colour that is given to it.
class RainbowTargetColorAbility : public RainbowRandomAbility
{
    ABILITY(RainbowTargetColorAbility)

public:
    RainbowTargetColorAbility(Gildrake::ColorIndex colorIndex, bool splashOnActivatedTile)
        : RainbowRandomAbility(splashOnActivatedTile), colorIndex(colorIndex)
    {}

    Gildrake::ColorIndex ColorIndex() const { return colorIndex; }
    Gildrake::ColorIndex PickColor(const std::vector<Tile*>& matchableTiles, IPlayGameController& controller) override
    {
        return colorIndex;
    }

private:
    Gildrake::ColorIndex colorIndex;
};

/// A rainbow merged with a coloured piece: clears all that has the colour at that moment.
class RainbowByMergeAbility : public Ability, public IRainbowByMergeAbility
{
    ABILITY(RainbowByMergeAbility)

public:
    ColorIndex Color() const override { return color; }
    void SetColor(ColorIndex value) override { color = value; }

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    ColorIndex color;
};

}
