#pragma once

#include "match3/model/EntityWithParameter.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// Whether a mission for one colour of a kind, or for all of them, counts an entity of this colour.
inline bool IsMissionOfColor(const Entity& missionEntity, ColorIndex color)
{
    const IColor* wanted = missionEntity.As<IColor>();
    return wanted && (wanted->Color() == ColorIndex::ALL || wanted->Color() == color);
}

/// A piece that matches in its colour, and goes with the first hit.
template <std::derived_from<Parameter> T = ColorParameter> class ColoredPiece : public Piece<T>, public IColor
{
public:
    ColorIndex Color() const override { return this->parameter.Color; }
    void SetColor(ColorIndex color) override { this->parameter.Color = color; }
    ColorIndex GetColor() const override { return Color(); }

    bool CanMatch() const override { return true; }
    bool PreventSendSplashHit() const override { return false; }
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return this->GetMatchState() == MatchState::READY ? HitResult{true, true} : HitResult::NONE;
    }

protected:
    ColoredPiece(EntityIndex index, ColorIndex color) : Piece<T>(index) { this->parameter.Color = color; }
};

}
