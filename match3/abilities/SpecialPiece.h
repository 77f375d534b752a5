#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/EntityWithParameter.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// A piece that goes off when it is destroyed. What it fires is its ability: given to it when it is made, or built by
/// OnBeforeDestroy from what it is by then.
template <std::derived_from<Parameter> T> class SpecialPiece : public Piece<T>
{
public:
    bool CanMatch() const override { return true; }
    bool PreventSendSplashHit() const override { return false; }
    bool CanGrow() const override { return true; }
    bool CanPropagate() const override { return true; }

    /// Replaces what the piece fires.
    using Entity::SetAbility;

protected:
    explicit SpecialPiece(EntityIndex index) : Piece<T>(index) {}
};

/// What the coloured special pieces share: one hit sets them off, they count as pieces of their colour, and one without a colour
/// goes off by a tap.
template <std::derived_from<Parameter> T> class ColoredSpecialPiece : public SpecialPiece<T>, public IColor
{
public:
    ColorIndex Color() const override { return this->parameter.Color; }
    void SetColor(ColorIndex color) override { this->parameter.Color = color; }
    ColorIndex GetColor() const override { return Color(); }
    bool HasSingleTouchActivation() const override { return Color() == ColorIndex::NO_COLOR; }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        if (this->GetMatchState() != MatchState::READY) return HitResult::NONE;
        return {.Changed = true, .Destroyed = true};
    }

    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        if (missionEntity.Index() != EntityIndex::NORMAL_PIECE && missionEntity.Index() != this->Index()) return false;
        const IColor* mission = missionEntity.As<IColor>();
        return mission && (mission->Color() == ColorIndex::ALL || mission->Color() == Color());
    }

protected:
    ColoredSpecialPiece(EntityIndex index, ColorIndex color) : SpecialPiece<T>(index) { this->parameter.Color = color; }
};

/// Clears its row or its column.
class LinePiece : public ColoredSpecialPiece<ColorAndLineDirectionParameter>
{
    ENTITY(LinePiece)

public:
    explicit LinePiece(ColorIndex color = ColorIndex::RANDOM, LineDirection lineDirection = LineDirection::HORIZONTAL);

    Gildrake::LineDirection LineDirection() const { return parameter.LineDirection; }
    void SetLineDirection(Gildrake::LineDirection value) { parameter.LineDirection = value; }

    /// Settles RANDOM, from the level's own source when it is played.
    static Gildrake::LineDirection CalculateRandomLineDirection(IGameController& controller, Gildrake::LineDirection lineDirection);

    std::string ToString() const override;
    int CompareTo(const Entity* other) const override; // after kind and display type by direction
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;
    void OnCreateInGame(IPlayGameController& controller) override;
    void OnBeforeDestroy(IPlayGameController& controller) override;
};

/// Clears the thirteen tiles up to two steps away.
class BombPiece : public ColoredSpecialPiece<ColorParameter>
{
    ENTITY(BombPiece)

public:
    explicit BombPiece(ColorIndex color = ColorIndex::RANDOM);
};

/// Clears both diagonals.
class CrossPiece : public ColoredSpecialPiece<ColorParameter>
{
    ENTITY(CrossPiece)

public:
    explicit CrossPiece(ColorIndex color = ColorIndex::RANDOM) : ColoredSpecialPiece(EntityIndex::CROSS_PIECE, color) {}

    void OnBeforeDestroy(IPlayGameController& controller) override;
};

/// Clears its four neighbours.
class ShortCrossPiece : public ColoredSpecialPiece<ColorParameter>
{
    ENTITY(ShortCrossPiece)

public:
    explicit ShortCrossPiece(ColorIndex color = ColorIndex::RANDOM);

    bool CanMatch() const override { return Color() != ColorIndex::NO_COLOR; }
    bool HasSingleTouchActivation() const override { return false; }
};

}
