#pragma once

#include "game/Prelude.h"
#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/RainbowConvertAbility.h"

namespace Custom
{

/// Flyers that follow their goal, but keep to the cell at which they aimed when that goal covers several.
class CustomDynamicFlyAwayAbility : public DynamicFlyAwayAbility
{
    ABILITY(CustomDynamicFlyAwayAbility)

public:
    enum class FlyMode { Normal, ByMerge, WithSpecial, TurnOnRocket }; // how a flyer looks

    CustomDynamicFlyAwayAbility(int flyCount, Ref<Ability> departureAbility, Ref<Ability> landAbility)
        : CustomDynamicFlyAwayAbility(FlyMode::Normal, flyCount, std::move(departureAbility), std::move(landAbility))
    {}
    CustomDynamicFlyAwayAbility(FlyMode flyMode, int flyCount, Ref<Ability> departureAbility, Ref<Ability> landAbility)
        : DynamicFlyAwayAbility(flyCount, std::move(departureAbility), std::move(landAbility)), flyMode(flyMode)
    {}

    FlyMode FlyAwayMode() const { return flyMode; }
    Task<> OnLandTarget(IPlayGameController& controller, FlyAwayAttackData& attackData) override;
    Tile* GetCurrentTargetTileExceptRect(IPlayGameController& controller, const FlyAwayAttackData& attackData) const;

private:
    FlyMode flyMode;
};

/// Two fly-away pieces.
class CustomDynamicFlyAwayByMergeAbility : public DynamicFlyAwayByMergeAbility
{
    ABILITY(CustomDynamicFlyAwayByMergeAbility)

public:
    using DynamicFlyAwayByMergeAbility::DynamicFlyAwayByMergeAbility;
    Ref<DynamicFlyAwayAbility> CreateAbility() override;
};

/// A fly-away piece and a line or a bomb, which its flyer carries.
class CustomDynamicFlyAwayWithEntityAbility : public DynamicFlyAwayWithEntityAbility
{
    ABILITY(CustomDynamicFlyAwayWithEntityAbility)

public:
    using DynamicFlyAwayWithEntityAbility::DynamicFlyAwayWithEntityAbility;
    Ref<DynamicFlyAwayAbility> CreateAbility(Ref<Ability> landAbility) override;
};

/// Runs an ability while the player cannot touch the board. A copy of the level, which nobody touches, leaves the screen alone.
struct WithScreenLock
{
    static Task<> Run(IPlayGameController& controller, Ability& ability, std::function<Task<>()> run);
};

/// A rainbow merged with something: the player waits until its beams are done.
template <std::derived_from<Ability> Base> class ScreenLockedRainbow : public Base
{
public:
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override
    {
        return WithScreenLock::Run(controller, *this, [this, &controller, targets] { return Base::Run(controller, targets); });
    }

protected:
    using Base::Base;
};

class CustomDynamicRainbowByMergeAbility : public ScreenLockedRainbow<DynamicRainbowByMergeAbility>
{
    ABILITY(CustomDynamicRainbowByMergeAbility)

public:
    CustomDynamicRainbowByMergeAbility() : ScreenLockedRainbow(true) {}
};

class CustomDynamicRainbowLineAbility : public ScreenLockedRainbow<DynamicRainbowLineAbility>
{
    ABILITY(CustomDynamicRainbowLineAbility)
};

/// The bombs that it makes have no colour.
class CustomDynamicRainbowBombAbility : public ScreenLockedRainbow<DynamicRainbowBombAbility>
{
    ABILITY(CustomDynamicRainbowBombAbility)

public:
    Ref<Entity> CreateEntity(IPlayGameController& controller, ColorIndex color) override;
};

/// The fly-away pieces that it makes choose their goals together, and leave without a blast.
class CustomDynamicRainbowFlyAwayAbility : public ScreenLockedRainbow<DynamicRainbowConvertAbility>
{
    ABILITY(CustomDynamicRainbowFlyAwayAbility)

public:
    Ref<Entity> CreateEntity(IPlayGameController& controller, ColorIndex color) override;

protected:
    void HitConvertedPieces(BeamedTiles& affectedTiles, IPlayGameController& controller, ColorIndex convertTargetColor) override;
};

}
