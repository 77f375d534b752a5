#pragma once

#include "game/ui/EffectHandler.h"
#include "game/views/effects/AbilityHandler.h"
#include "game/views/pieces/SpecialPieceViews.h"
#include "match3/abilities/DynamicRainbowAbility.h"
#include "match3/view/ViewFactory.h"

namespace Custom
{

/// Light that grows from one place to another and stays there. Its picture is one unit long.
Ptr<EffectHandler> ShootBeam(std::string_view effectName, Vector3 from, Vector3 to, float seconds,
                             std::function<void()> onArrived = nullptr);

/// A rainbow that stands over its tile and sends beams from there.
class RainbowOverBoard : public Object
{
public:
    virtual void DestroySelf();

protected:
    ~RainbowOverBoard() override { DestroySelf(); }
    void CreateRainbow(PlayGameView& view, const Tile& tile);
    CustomRainbowPieceView& Rainbow() const { return dynamic_cast<CustomRainbowPieceView&>(**rainbow); }

    /// What stands at its end trembles when it arrives.
    void CreateBeam(PlayGameView& view, const Tile& from, const Tile& to, float shakeSeconds, bool isHeard);
    void HideBeams();
    void ClearBeams(); // and what they do

private:
    std::optional<View::PassingView> rainbow;
    std::vector<Weak<EffectHandler>> beams;
    std::vector<Weak<Tween>> shakes;
};

/// A rainbow whose beams go out one after the other, as the board asks for them.
class RainbowAnimator final : public RainbowOverBoard
{
public:
    Task<> OnAppearDynamicRainbow(PlayGameView& view, DynamicRainbowAbility& rainbowAbility);
    Task<> OnRainbowBeam(PlayGameView& view, RainbowBeamData beamData); // ends when the next one may follow
    Task<> AnimateDisappearAndDestroySelf(PlayGameView& view);

private:
    Task<> DestroyWithDelay(Cancellation::Token levelToken);
};

/// A rainbow that knows all its tiles beforehand: its beams go out row by row, from the top, and all tiles are reported together.
class RainbowHitAnimator final : public RainbowOverBoard
{
public:
    Task<> Animate(PlayGameView& view, Tile& startTile, std::vector<Tile*> affectedTiles, AbilityHandler::TileCallback onTileComplete);

private:
    Task<> AnimateBeams(PlayGameView& view, Tile& startTile, std::vector<Tile*> affectedTiles);
};

}
