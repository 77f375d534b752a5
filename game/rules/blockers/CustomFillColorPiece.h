#pragma once

#include "game/Prelude.h"
#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/RectParameters.h"

namespace Custom
{

/// A jam jar. Matches of its colour and abilities fill it; when it is full, all pieces of one other colour take on its own.
class CustomFillColorPiece : public Durable<EntityWithRect<ColorAndRectAndDurabilityParameter>, HitRules{.shields = false}>, public IColor
{
    ENTITY(CustomFillColorPiece)

public:
    enum class RectType { R3X3, R2X2 };
    enum class ColorFindType { MostColor, LeastColor };

    CustomFillColorPiece(ColorIndex color, RectType rectType, ColorFindType colorFindType);

    ColorFindType PieceColorFindType() const { return ColorFindType(DisplayType()); }
    int MaxDurability() const { return Width() * Height(); }
    ColorIndex Color() const override { return parameter.color; }
    void SetColor(ColorIndex color) override { parameter.color = color; }

    bool CanPlacePiece() const override { return false; }
    bool PreventShuffle() const override { return true; }
    bool PreventGrow() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return missionEntity.Index() == Index(); }

    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;

    /// A full jar spreads once: when its view shows it open, or at the latest when it goes.
    Task<> SpreadEntities(IPlayGameController& controller);
    void OnBeforeDestroy(IPlayGameController& controller) override { SpreadEntities(controller).Start(); }

    static ColorIndex GetTargetColor(ColorFindType colorFindType, ColorIndex thisColor, const IPlayGameController& controller);
    static bool IsValidTile(const Tile& tile, ColorIndex targetColor);

protected:
    bool PreventMultiHitByAbility(Ability* hitAbility) const override { return true; }
    bool AcceptsSplash(const IncomingHit& splash) const override;
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    bool hasSpread = false;
};

}
