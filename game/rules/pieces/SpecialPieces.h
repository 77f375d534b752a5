#pragma once

#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/pieces/ICustomThrowTarget.h"
#include "match3/abilities/FlyAwayAbility.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/abilities/RainbowPiece.h"

namespace Custom
{

class CustomNormalPiece : public NormalPiece, public ICustomThrowTarget
{
    ENTITY(CustomNormalPiece)

public:
    using NormalPiece::NormalPiece;
    std::array<float, 4> GetScoreColor() const override { return ScoreColorMatcher::GetScoreColorByColorIndex(Color()); }
};

/// The special pieces that a match leaves. They have no colour, so a tap sets them off, and a mission for rainbows takes them too.
template <std::derived_from<Entity> Base> class TappedPiece : public Base
{
public:
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return missionEntity.Index() == EntityIndex::RAINBOW_PIECE || Base::IsValidMission(tile, missionEntity);
    }
    std::array<float, 4> GetScoreColor() const override { return ScoreColorMatcher::GetScoreColorByColorIndex(this->Color()); }

protected:
    using Base::Base;
};

/// Clears its row or its column.
class CustomLinePiece : public TappedPiece<LinePiece>
{
    ENTITY(CustomLinePiece)

public:
    explicit CustomLinePiece(Gildrake::LineDirection lineDirection) : TappedPiece(ColorIndex::NO_COLOR, lineDirection) {}
    bool SeparateSpawnSettingByDisplayType() const override { return true; }
    void OnBeforeDestroy(IPlayGameController& controller) override;
};

/// Clears the square of five by five around it, without its corners.
class CustomBombPiece : public TappedPiece<BombPiece>
{
    ENTITY(CustomBombPiece)

public:
    CustomBombPiece();
};

/// Clears the colour that most pieces have. The variant 1 does not go off by a tap.
class CustomRainbowPiece : public RainbowPiece
{
    ENTITY(CustomRainbowPiece)

public:
    explicit CustomRainbowPiece(int type) { SetDisplayType(type); }

    /// Counts one hit a frame, whatever comes at it together.
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    void OnBeforeDestroy(IPlayGameController& controller) override;
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return missionEntity.Index() == Index(); }
    bool HasSingleTouchActivation() const override { return DisplayType() == 0; }

private:
    int64_t frameCount = 0; // of the last hit
};

/// Hits what is around it, and sends a flyer to what the player needs.
class CustomFlyAwayPiece : public TappedPiece<FlyAwayPiece>
{
    ENTITY(CustomFlyAwayPiece)

public:
    CustomFlyAwayPiece();

    /// One that spares its neighbours when it leaves, since many do at once.
    static Ref<CustomFlyAwayPiece> CreateByRainbow();
    bool MadeByRainbow() const { return madeByRainbow; }

    /// What it is seen to carry. No rule asks for it.
    Ability* OnReceiveAbility() const { return onReceiveAbility.Get(); }
    void SetOnReceiveAbility(Ref<Ability> value) { onReceiveAbility = std::move(value); }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    void OnBeforeDestroy(IPlayGameController& controller) override;

private:
    bool madeByRainbow = false;
    Ref<Ability> onReceiveAbility;
};

}
