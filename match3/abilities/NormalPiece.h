#pragma once

#include "match3/model/EntityWithParameter.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// The plain coloured piece. Tiles know what it answers to their questions (Tile::IsPlain), so a game's own class answers the same.
class NormalPiece : public Piece<ColorParameter>, public IColor
{
    ENTITY(NormalPiece)

public:
    explicit NormalPiece(ColorIndex color = ColorIndex::RANDOM) : Piece(EntityIndex::NORMAL_PIECE) { parameter.Color = color; }

    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }
    ColorIndex GetColor() const final { return parameter.Color; }

    /// Any piece's GetColor, without a virtual call for those that most are.
    static ColorIndex ColorOf(const Entity& piece)
    {
        return piece.Index() == EntityIndex::NORMAL_PIECE ? static_cast<const NormalPiece&>(piece).GetColor() : piece.GetColor();
    }

    std::string ToString() const override;
    int CompareTo(const Entity* other) const override;
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override;
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;

    bool CanMatch() const override { return true; }
    bool PreventSendSplashHit() const override { return false; }
    bool CanShuffle() const override { return true; }
    bool CanGrow() const override { return true; }
    bool CanPropagate() const override { return true; }
};

}
