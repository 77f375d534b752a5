#pragma once

#include "match3/abilities/Ability.h"
#include "match3/abilities/IRainbowByMergeAbility.h"
#include "match3/abilities/RainbowConvertStrategy.h"
#include "match3/model/Tile.h"

namespace Gildrake
{

class IDynamicRainbowAbilityHandler;

/// A rainbow that sends one beam after the other while the board goes on, so that it also gets the pieces that fall in meanwhile.
/// After the last beam all its tiles are hit together.
class DynamicRainbowAbility : public Ability
{
public:
    /// It ends with a splash on the tiles around it.
    bool SplashOnActivatedTile() const { return splashOnActivatedTile; }

protected:
    explicit DynamicRainbowAbility(bool splashOnActivatedTile) : splashOnActivatedTile(splashOnActivatedTile) {}

    /// A tile that a beam has reached. Nothing else claims it while it is held.
    struct BeamedTile
    {
        Tile& tile;
        TileHold claim;
    };
    using BeamedTiles = std::vector<BeamedTile>;

    Task<> SendBeams(IPlayGameController& controller, ColorIndex searchColor);

    /// The tiles to which beams go, as they are found.
    virtual Engine::Generator<RainbowTarget> FindTargets(IPlayGameController& controller, ColorIndex searchColor) = 0;
    virtual void OnBeamLanded(IPlayGameController& controller, const RainbowTarget& target) {}
    virtual void OnBeamsEnded(IPlayGameController& controller, BeamedTiles& affectedTiles, ColorIndex searchColor) = 0;

private:
    bool splashOnActivatedTile;
};

/// One beam, for the view.
struct RainbowBeamData
{
    Tile* StartTile;
    Tile* TargetTile;
    Ptr<Entity> TargetEntity; // what stands there as it sets out
    int Order; // within its run, from 0
};

/// The part of a view that shows these rainbows. Without it their beams take no time.
class IDynamicRainbowAbilityHandler
{
public:
    virtual Task<> OnAppearDynamicRainbow(DynamicRainbowAbility& rainbowAbility) = 0;
    virtual Task<> OnRainbowBeam(RainbowBeamData beamData) = 0;
    virtual Task<> OnDisappearDynamicRainbow(DynamicRainbowAbility& rainbowAbility) = 0;

protected:
    ~IDynamicRainbowAbilityHandler() = default;
};

/// Clears the normal pieces and chameleons of the colour with which the rainbow was merged.
class DynamicRainbowByMergeAbility : public DynamicRainbowAbility, public IRainbowByMergeAbility
{
    ABILITY(DynamicRainbowByMergeAbility)

public:
    explicit DynamicRainbowByMergeAbility(bool splashOnActivatedTile) : DynamicRainbowAbility(splashOnActivatedTile) {}

    ColorIndex Color() const override { return color; }
    void SetColor(ColorIndex value) override { color = value; }

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return targets.size() == 3; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

    virtual bool HasConvertTargetEntity(const Tile& tile) const;
    virtual bool CanAffectTile(const Tile& tile, ColorIndex searchColor) const;
    virtual Engine::Generator<RainbowTarget> EnumerateAffectedTiles(IPlayGameController& controller, ColorIndex searchColor);

protected:
    Engine::Generator<RainbowTarget> FindTargets(IPlayGameController& controller, ColorIndex searchColor) override
    {
        return EnumerateAffectedTiles(controller, searchColor);
    }
    void OnBeamsEnded(IPlayGameController& controller, BeamedTiles& affectedTiles, ColorIndex searchColor) override;

private:
    ColorIndex color;
};

}
