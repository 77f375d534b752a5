#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"
#include "match3/abilities/Ability.h"

namespace Custom
{

/// A board view that can be shaken.
class IBoardShaker
{
public:
    virtual void ShakeBoard(float power) = 0; // 1 is a hard hit
    virtual void ShakeBoardAndUI() = 0;

protected:
    ~IBoardShaker() = default;
};

/// A board view that shows what this game's own pieces do. Without one they do it unseen.
class IPieceShow
{
public:
    virtual Ref<IAbilityView> JamThatFlows(const std::vector<Tile*>& tiles) = 0; // made before the ability runs
    virtual Ref<IAbilityView> PiecesThatSlideOut(Ref<Entity> created) = 0;
    virtual void ClosePuffs() = 0; // when none is left that can give anything
    virtual void CloseHats() = 0;

    /// Balls that have landed, in the order of their tiles, and then their splash.
    virtual Task<std::vector<Ref<Node>>> ThrowJam(Tile& from, std::vector<Tile*> to, ColorIndex color) = 0;
    virtual Task<> SplashJam(std::vector<Ref<Node>> balls, ColorIndex color) = 0;

protected:
    ~IPieceShow() = default;
};

/// Where effects of the board are put.
class IEffectRootProvider
{
public:
    virtual Node& EffectRoot() const = 0;

protected:
    ~IEffectRootProvider() = default;
};

}
