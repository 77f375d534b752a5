#pragma once

#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "match3/matching/Creator.h"
#include "tests/match3/SampleGame.h"

namespace Custom
{

/// A level of this game's own pieces, drawn as rows from the top down: small letters are colours, capitals the other kinds, + is a
/// creator, # a hole and " a further tile of the piece at its lower left.
class ShownLevel : public SampleLevel
{
public:
    using SampleLevel::SampleLevel;
    Ref<PlayGameController> Copy() const override { return New<ShownLevel>(*this); }

    static Ref<Entity> PieceOf(char letter)
    {
        switch (letter)
        {
        case 'H': return New<CustomLinePiece>(LineDirection::HORIZONTAL);
        case 'V': return New<CustomLinePiece>(LineDirection::VERTICAL);
        case 'B': return New<CustomBombPiece>();
        case 'F': return New<CustomFlyAwayPiece>();
        case 'R': return New<CustomRainbowPiece>(0);
        case 'X': return New<CustomSquareExplosionPiece>(CustomSquareExplosionPiece::Type::Fixed, 4);
        case 'C': return New<CustomHitAllPiece>(2, 2, CustomHitAllPiece::TYPE::Normal);
        case 'S': return New<CustomSpinHitPiece>();
        default: return New<CustomNormalPiece>(ColorIndex(letter - 'a'));
        }
    }

    void Draw(const std::vector<std::string>& rows, Ref<Entity> goal = New<CustomNormalPiece>(ColorIndex::ALL))
    {
        LevelSketch::Load(*this, GoalLine(*goal, 999) + Sketch(rows, PieceOf, 30));
    }
};

}
