/*
 * Builds a complete small game from normal pieces and a level that is written as rows of letters.
 * SampleGame fills the fields of TestInitializer with rules, prototypes and game states.
 * SampleLevel turns rows into a level sketch, loads it, and steps the game until it rests or ends.
 * A test makes the game first, then a level on it, calls Load or LoadField, and only then plays.
 * The game must outlive its levels, which refer to it.
 */
#pragma once

#include "match3/abilities/NormalPiece.h"
#include "match3/matching/CheckShuffleStep.h"
#include "match3/matching/Creator.h"
#include "match3/matching/CreatorColorStrategy.h"
#include "match3/matching/Match3InteractionStrategyToJob.h"
#include "match3/matching/MatchConditions.h"
#include "match3/matching/MergeCondition.h"
#include "match3/matching/RandomColorCalculator.h"
#include "match3/matching/ShuffleRule.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/play/AfterPlayGameState.h"
#include "match3/play/EndGameStates.h"
#include "match3/play/MissionKinds.h"
#include "match3/play/PlayGameController.h"
#include "match3/play/PlayGameState.h"
#include "match3/play/ReadyGameState.h"
#include "match3/play/ScoreTables.h"
#include "tests/match3/TestInitializer.h"
#include "tools/levels/LevelSketch.h"
#include "tools/levels/SketchWords.h"

#include <random>

namespace Gildrake
{

/// A shape that leaves no special piece behind.
template <class Shape> class Plain : public Shape
{
public:
    using Shape::Shape;
    // Only the making of the piece is replaced. The shape is still found and matched as Shape does
    // it, but the empty Ref says that nothing is to be put in its place.
    Ref<Entity> MakeEntity(IPlayGameController&, const MatchInteraction&) const override { return {}; }
};

/// A game of normal pieces with all rules of a real one. Tests add to it what they need.
class SampleGame : public TestInitializer
{
public:
    // The four shapes that would leave a special piece are wrapped in Plain; the plain three and
    // the match without colour are used as they are.
    std::vector<Ref<MatchCondition>> conditions{New<Plain<FiveStraightMatchCondition>>(false), New<Plain<ThreeDoubleMatchCondition>>(false),
                                                New<Plain<FourStraightMatchCondition>>(false), New<Plain<SquareMatchCondition>>(false),
                                                New<ThreeStraightMatchCondition>(false),       New<NoColorMatchCondition>(30)};
    // Stays empty here, yet its address is given to the base, because MergeConditions() throws on
    // a missing list and not on an empty one.
    std::vector<Ref<MergeCondition>> merges;
    Ref<Match3InteractionStrategy> strategy = New<Match3InteractionStrategyToJob>();
    Ref<ICreatorColorStrategy> creatorColors = New<CascadingCreatorColorStrategy>();
    Ref<IRandomColorCalculator> randomColors = New<Match3NoCloneRandomColorCalculator>();
    Ref<IShuffleRule> shuffle = New<ShuffleRuleMatch3InjectCondition>();

    explicit SampleGame(int colors = 5)
    {
        EntityScoreManager::Load();
        // Replaces the four names of the base, so that there are as many entries as colours: five
        // by default, which makes a to e the letters for a board.
        colorNames.assign(size_t(colors), "");
        // The base keeps only the address. The vector is a member of this object, so a test may
        // change its contents later and the game sees the change.
        matchConditions = &conditions;
        mergeConditions = &merges;
        Add(New<NormalPiece>());
        Add(New<DefaultCreator>(creatorEntities));
        globalSettings.push_back(New<NormalPieceGlobalSetting>(*this));
        states[GameStateIndex::READY] = New<ReadyGameState>();
        states[GameStateIndex::PLAY] = New<Match3PlayGameState>(false);
        // The shuffle check is the one step that follows a match here. A test that is about
        // another step has to add it or run it by itself.
        states[GameStateIndex::AFTER_PLAY] = New<AfterPlayGameState>(std::vector<Ref<AfterMatchStep>>{New<CheckShuffleStep>()});
        states[GameStateIndex::SUCCESS] = New<SuccessGameState>();
        states[GameStateIndex::FAIL] = New<FailGameState>();
        states[GameStateIndex::SHOW_COMBO] = New<ShowComboGameState>();
    }

    // These getters read the Refs above, so a test changes a rule by assigning the Ref. The
    // interactionStrategy and randomColorCalculator pointers of the base are not read in this
    // game.
    IInteractionStrategy& InteractionStrategy() const override { return *strategy; }
    ICreatorColorStrategy* CreatorColorStrategy() const override { return creatorColors.Get(); }
    IRandomColorCalculator& RandomColorCalculator() const override { return *randomColors; }
    IShuffleRule* ShuffleRule() const override { return shuffle.Get(); }
};

// A level whose board a test can write, read back as text and play. Input goes in through
// HandleUserInput, and Settle has to run afterwards before the board is judged.
class SampleLevel : public PlayGameController
{
public:
    SampleLevel(IGameInitializer& game, Ptr<IPlayGameView> view, int seed) : PlayGameController(game, view, seed) {}
    // Copies the whole object, so the copy keeps the helpers of this class. A class derived from
    // this one must override it too, or its copies are bare SampleLevels.
    Ref<PlayGameController> Copy() const override { return New<SampleLevel>(*this); }

    /// The rows of a sketch, in which a to z are the colours by number.
    void Load(const std::vector<std::string>& rows, int moves = 20, std::vector<Ref<Mission>> missions = {})
    {
        // The colour is the distance from a: a gives 0, e gives 4. It captures nothing, because
        // Sketch takes a plain function pointer.
        const auto ofColor = [](char letter) -> Ref<Entity> { return New<NormalPiece>(ColorIndex(letter - 'a')); };
        LevelSketch::Load(*this, Sketch(rows, ofColor, moves), std::move(missions));
    }

    /// A field of drawn colours under a row of creators, and a goal of destroyed pieces.
    void LoadField(int width, int height, int moves, int goal)
    {
        std::vector<std::string> rows(size_t(height) + 1, std::string(size_t(width), '?'));
        rows[0].assign(size_t(width), '+');
        auto mission = New<DestroyEntityMission>(New<NormalPiece>(ColorIndex::ALL));
        mission->parameter.Goal = goal;
        Load(rows, moves, {mission});
    }

    /// The board as Load takes it.
    std::string Picture() const
    {
        // Rows go from the highest y down, so the first line is the top of the board, as in Load.
        // Tile (0, 0) is the first letter of the last line.
        std::string picture;
        for (int y = Height() - 1; y >= 0; --y)
        {
            for (int x = 0; x < Width(); ++x) picture += Letter(*GetTile(x, y));
            picture += '\n';
        }
        return picture;
    }

    // Every other state, such as AFTER_PLAY or SHOW_COMBO, counts as still running.
    bool IsOver() const { return GetCurrentStateIndex() == GameStateIndex::SUCCESS || GetCurrentStateIndex() == GameStateIndex::FAIL; }

    /// Lets the board come to rest. False when it does not.
    bool Settle(int maxFrames = 2000)
    {
        for (int frame = 0; frame < maxFrames; ++frame)
        {
            // Looked at before each Update, so a level that already waits for input costs no
            // frame.
            if (IsOver() || GetCurrentStateIndex() == GameStateIndex::READY) return true;
            Update();
        }
        return false;
    }

    /// What the player's input becomes; the view must answer at once.
    std::optional<Interactions> InteractNow(std::vector<Tile*> tiles)
    {
        std::optional<Interactions> moves;
        // The coroutine gets all it needs as parameters, which live in its own frame; captures
        // would die with the lambda at the end of this statement. It writes to the local variable
        // through a pointer, so it must be finished when Start returns. If it is not, the result
        // is empty.
        [](SampleLevel& level, std::vector<Tile*> tiles, std::optional<Interactions>* result) -> Task<>
        { *result = co_await level.Interact(tiles); }(*this, std::move(tiles), &moves).Start();
        return moves;
    }

    Interactions Moves()
    {
        Interactions moves;
        for (Ref<IInteraction>& move : Initializer().InteractionStrategy().CreateInteractionInfos(*this, {})) moves.push_back(move);
        return moves;
    }

    /// Any possible move, until the level is over. False when it hangs.
    bool PlayAtRandom(unsigned playerSeed)
    {
        // The numbers of mt19937 are fixed by the standard, so the same seeds for player and level
        // replay the same game.
        std::mt19937 player(playerSeed);
        StartGame();
        while (Settle())
        {
            if (IsOver()) return true;
            const Interactions moves = Moves();
            // The test for an empty list must come first, as the remainder by a size of zero is
            // undefined. A level without moves and an input that is refused both end the run with
            // false.
            if (moves.empty() || !HandleUserInput(moves[player() % moves.size()]->InputTiles())) return false;
        }
        return false;
    }

protected:
    /// Rows in which every letter of the alphabet stands for what pieceOf makes of it.
    std::string Sketch(const std::vector<std::string>& rows, Ref<Entity> (*pieceOf)(char), int moves) const
    {
        const SketchWords words(Initializer());
        const std::string picture = fmt::format("{}\n", fmt::join(rows, "\n"));
        std::string sketch = moves > 0 ? fmt::format("moves {}\n", moves) : "";
        // The set names each letter once, however often it occurs. For the row aab and 20 moves
        // the sketch is: moves 20, a line for a, a line for b, then the row itself. Signs such as
        // + and ? are no letters and get no line.
        for (const char letter : std::set(picture.begin(), picture.end()))
            if (std::isalpha(letter)) sketch += fmt::format("{} = {}\n", letter, words.Write(*pieceOf(letter)));
        return sketch + picture;
    }

    /// The line of a sketch that asks for so many of an entity.
    std::string GoalLine(const Entity& wanted, int count) const
    {
        return fmt::format("goal destroy {} {}\n", SketchWords(Initializer()).Write(wanted, SketchWords::Use::Goal), count);
    }

private:
    static char Letter(const Tile& tile)
    {
        // The order decides: a creator is shown as + even when a piece lies on its tile.
        if (tile.HasCreator()) return '+';
        if (!tile.Visible()) return '#';
        if (!tile.Piece()) return '.';
        // Only the colour is shown, not the kind, so a bomb of colour 4 is an e like any ordinary
        // piece. A piece without a colour of its own is a question mark.
        return tile.GetColor().Value() >= 0 ? char('a' + tile.GetColor().Value()) : '?';
    }
};

}
