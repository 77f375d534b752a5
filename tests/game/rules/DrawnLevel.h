/*
 * Builds small playable boards for tests from rows of letters. Draw loads the scores, turns the
 * goal into a line of text and joins it with a sketch of the rows, for which PieceOf supplies a
 * new entity per letter. LevelSketch then fills the level from that text, so a level has no drawn
 * board until Draw has been called.
 */
#pragma once

#include "game/rules/blockers/CustomDirectionClearBlockerPiece.h"
#include "game/rules/blockers/CustomFixedBlockerPiece.h"
#include "game/rules/blockers/CustomFixedSpecialBlockerPiece.h"
#include "game/rules/blockers/CustomMovableBlockerPiece.h"
#include "game/rules/blockers/CustomTurnOnPiece.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "tests/match3/abilities/SpecialLevel.h"
#include "tests/match3/InstantView.h"

namespace Custom
{

/// A level of this game, drawn with a letter for each piece: small ones are colours.
class DrawnLevel : public SpecialLevel
{
public:
    DrawnLevel(CustomGameInitializer& game, Ptr<IPlayGameView> view = {}, int seed = 1) : SpecialLevel(game, view, seed) {}
    // Copies as a DrawnLevel, so that the copy keeps the type of this class.
    Ref<PlayGameController> Copy() const override { return New<DrawnLevel>(*this); }

    static Ref<Entity> PieceOf(char letter)
    {
        switch (letter)
        {
        case 'H': return New<CustomLinePiece>(LineDirection::HORIZONTAL);
        case 'V': return New<CustomLinePiece>(LineDirection::VERTICAL);
        case 'B': return New<CustomBombPiece>();
        case 'F': return New<CustomFlyAwayPiece>();
        case 'R': return New<CustomRainbowPiece>(0);
        case 'C': return New<CustomMovableBlockerPiece>(1, CustomMovableBlockerPiece::TYPE::Cookie);
        case 'O': return New<CustomFixedBlockerPiece>(1);
        case 'S': return New<CustomFixedSpecialBlockerPiece>(1);
        case 'D': return New<CustomDirectionClearBlockerPiece>(1, CustomColorIndex::RED, Direction::UP_LEFT); // one tile
        case 'T': return New<CustomTreasurePiece>(CustomTreasurePiece::TYPE::R1X1);
        case 'L': return New<CustomTurnOnPiece>(CustomTurnOnPiece::Type::Normal, 1);
        case 'l': return New<CustomTurnOnPiece>(CustomTurnOnPiece::Type::Normal, 0);
        case 'E': return New<CustomSquareExplosionPiece>(CustomSquareExplosionPiece::Type::Fixed, 1);
        // What no case above claims counts from 'a': 'a' is colour 0 and 'c' is colour 2. A letter
        // with a case, such as 'l', cannot be a colour.
        default: return New<CustomNormalPiece>(ColorIndex(letter - 'a'));
        }
    }

    /// Without a goal, any number of all pieces is to be destroyed.
    void Draw(const std::vector<std::string>& rows, Ref<Entity> goal = New<CustomNormalPiece>(ColorIndex::ALL))
    {
        EntityScoreManager::Load();
        // The goal line has to precede the rows. It asks for 99, more than a board of 7 by 6 has
        // tiles.
        LevelSketch::Load(*this, GoalLine(*goal, 99) + Sketch(rows, PieceOf, 20));
    }
};

}
