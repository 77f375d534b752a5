/*
 * Chooses the colour of each piece that a creator releases, in one of four ways. The simple way
 * draws by the level's weights alone. The cascading way predicts where the piece will rest, scales
 * each weight by whether the colour would match there, and lets a subclass adjust the result; the
 * repeating way is such a subclass and remembers the last colour for each creator tile. The last
 * way steps in when no move is left and tries colours on a cloned board until one gives a move.
 */
#include "match3/matching/CreatorColorStrategy.h"

#include "match3/abilities/NormalPiece.h"
#include "match3/matching/ColorCalculator.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/Shuffle.h"

using namespace Engine;

namespace Gildrake
{

ColorIndex SimpleCreatorColorStrategy::CalculateRandomColor(IPlayGameController& controller, Tile*, Tile&)
{
    return ColorCalculator::CalculateRandomColor(controller);
}

// ---- cascading

static ColorIndex PieceColor(const Tile& tile)
{
    const Entity* piece = tile.Piece();
    if (piece && piece->Index() == EntityIndex::NORMAL_PIECE) return NormalPiece::ColorOf(*piece); // as most are
    const IColor* carrier = piece ? piece->As<IColor>() : nullptr;
    return carrier ? carrier->Color() : ColorIndex::NONE;
}

bool CascadingCreatorColorStrategy::IsSameColor(ColorIndex colorIndex, const Tile& tile)
{
    return colorIndex != ColorIndex::NONE && PieceColor(tile) == colorIndex;
}

CascadingCreatorColorStrategy::DropPath CascadingCreatorColorStrategy::GetDropDirectionTiles(Tile& dropToTile)
{
    DropPath path;
    // While each step leads to a smaller Y no tile can come twice, so the path is searched for
    // repeats only after a step that did not descend. Without that search a portal loop would fill
    // the path up to its capacity.
    bool hasRisen = false; // as a piece must, through a portal or by turned gravity, to come back to where it was
    Tile* tile = &dropToTile;
    // Tiles with a movable piece belong to the path, since that piece may fall further; a piece
    // that can neither move nor be passed ends it.
    while (tile && path.size() < path.capacity() && !(hasRisen && std::ranges::find(path, tile) != path.end()) &&
           (!tile->Piece() || tile->CanMove() || tile->CanPassThrough()))
    {
        path.push_back(tile);
        tile = tile->GravityDirectionTiles().First();
        hasRisen = hasRisen || (tile && tile->Y() >= path.back()->Y());
    }
    return path;
}

namespace
{

/// The colours that a new piece will find around it where it comes to rest.
class Surroundings
{
public:
    Surroundings(const Tile& arrival, const CascadingCreatorColorStrategy::DropPath& path)
    {
        using enum Direction;
        // On a path within one column a tile of another column cannot be part of it, which spares
        // the search for the side neighbours.
        const bool isStraight = std::ranges::all_of(path, [&](const Tile* tile) { return tile->X() == arrival.X(); });
        const auto isOnPath = [&](const Tile* tile)
        { return !(isStraight && tile->X() != arrival.X()) && std::ranges::find(path, tile) != path.end(); };
        // The first occupied tile of the path holds the piece that will lie directly under the new
        // one.
        const auto landed = std::ranges::find_if(path, [](const Tile* tile) { return tile->Piece() != nullptr; });

        ColorIndex last;
        int equal = 0; // neighbours in a row
        for (Direction direction : {UP, UP_LEFT, LEFT, DOWN_LEFT, DOWN, DOWN_RIGHT, RIGHT, UP_RIGHT})
        {
            const Tile* next = arrival.Neighbour(direction);
            const bool comesFirst = next && isOnPath(next);
            if (comesFirst)
            {
                // A neighbour on the path will have changed by the time the piece rests. One in a
                // drop direction then holds the first landed piece; any other counts as
                // colourless.
                const bool isBelow = std::ranges::find(arrival.DropDirections(), direction) != arrival.DropDirections().end();
                next = isBelow && landed != path.end() ? *landed : nullptr;
            }
            const ColorIndex color = next ? PieceColor(*next) : ColorIndex::NONE;
            equal = color == last ? equal + 1 : 1;
            last = color;
            if (color == ColorIndex::NONE) continue;
            if (equal == 3) runs.push_back({color, Enough}); // a square
            // Only straight directions can extend a line. A neighbour on the path is left out as
            // well, because the run added after the loop counts the pieces there, and they would
            // otherwise count twice.
            if (comesFirst || !IsStraight(direction)) continue;
            int length = 1;
            while ((next = next->Neighbour(direction)) && !isOnPath(next) && PieceColor(*next) == color) ++length;
            runs.push_back({color, length});
        }
        if (landed == path.end()) return;

        // The pieces on the way end up right below, whatever gaps there are now.
        Run& run = runs.emplace_back(Run{PieceColor(**landed), 0});
        // Empty tiles are stepped over and the first other colour ends the count: red, gap, red,
        // blue gives a run of 2 reds.
        for (auto tile = landed; tile != path.end() && (!(*tile)->Piece() || PieceColor(**tile) == run.color); ++tile)
            if ((*tile)->Piece()) ++run.length;
    }

    bool WouldMatch(ColorIndex color) const
    {
        // Runs of one colour add up, so a single red on the left and a single red on the right
        // make 2, and a red piece between them completes three.
        int length = 0;
        for (const Run& run : runs)
            if (run.color == color) length += run.length;
        return length >= Enough;
    }

private:
    static constexpr int Enough = 2; // to match with a third

    struct Run
    {
        ColorIndex color;
        int length;
    };
    // Eight places are enough: at most four straight runs, two groups of three equal neighbours
    // among the eight, and the run of landed pieces.
    boost::container::static_vector<Run, 8> runs;
};

}

ColorIndex CascadingCreatorColorStrategy::CalculateRandomColor(IPlayGameController& controller, Tile* parentTile, Tile& dropToTile)
{
    if (!parentTile && EditorLogger::EnableLogError()) EditorLogger::LogError("CalculateRandomColor: StartTile Must Exist!!");
    Tile& parent = *Ptr<Tile>(parentTile);

    const int rate = controller.GetCascadingRate();
    std::optional<Surroundings> surroundings;
    // With a rate outside 0 to 100 there are no surroundings, and the level's weights go on
    // unscaled.
    if (rate >= 0 && rate <= 100)
    {
        const DropPath path = GetDropDirectionTiles(dropToTile);
        // The pieces on the path will sink to its end, so the new one rests on the last of the
        // free places. With five tiles and pieces at indices 2 and 4, three are free and it rests
        // at index 2.
        const auto free = std::ranges::count_if(path, [](const Tile* tile) { return !tile->Piece(); });
        if (free > 0) // or a piece on its way through would get no colour at all
            surroundings.emplace(*path[size_t(free) - 1], path);
    }

    ProbabilityCounter<ColorIndex> counter(controller.Random());
    ColorCalculator::CalculateProbabilityCounter(ColorCalculator::Probabilities(controller), [&](int probability, ColorIndex color)
    {
        // With rate 20 a weight of 30 becomes 600 for a colour that would match and 2400 for one
        // that would not. Rate 50 favours neither, rate 0 rules out matching colours and rate 100
        // all others.
        if (surroundings) probability *= surroundings->WouldMatch(color) ? rate : 100 - rate;
        return ModifyCalculatedProbability(controller, probability, color, parent);
    }, counter);
    // Scaling can bring every weight to 0, as at rate 100 when no colour would match. The plain
    // draw below knows neither path nor creator, so it still has the level's own weights.
    if (counter.IsValid()) return counter.Get();

    if (EditorLogger::EnableLogWarning()) EditorLogger::LogWarning("All Color is Excluded");
    return ColorCalculator::CalculateRandomColor(controller);
}

// ---- repeating

SameCreatorColorStrategy::SameCreatorColorStrategy(IPlayGameController& controller, int maxRepeatCount, float multiplier,
                                                   float decreaseRate)
    : maxRepeatCount(maxRepeatCount), maxMultiplier(multiplier), decreaseRate(decreaseRate)
{
    // The multiplier changes only in the two event handlers, which are reached through this
    // subscription.
    controller.GetSubjectManager().SubscribeSubjects(*this);
}

int SameCreatorColorStrategy::ModifyCalculatedProbability(IPlayGameController& controller, int calculatedProbability, ColorIndex colorIndex,
                                                          Tile& parentTile)
{
    // Only the colour that this creator gave last is weighted anew, and not while cascades are
    // locked. A multiplier of 1.5 turns 2400 into 3600; fractions are cut off.
    const auto previous = previousColorInfos.find(parentTile.Index());
    if (controller.IsLockCascade() || previous == previousColorInfos.end() || previous->second.previousColor != colorIndex)
        return calculatedProbability;
    return int(multiplier * float(calculatedProbability));
}

ColorIndex SameCreatorColorStrategy::CalculateRandomColor(IPlayGameController& controller, Tile* parentTile, Tile& dropToTile)
{
    // The draw comes before the bookkeeping because it reads the previous colour through
    // ModifyCalculatedProbability.
    const ColorIndex color = CascadingCreatorColorStrategy::CalculateRandomColor(controller, parentTile, dropToTile);
    if (controller.IsCloned()) return color; // what is tried out leaves no trace in the level

    const auto [previous, isNew] = previousColorInfos.try_emplace(parentTile->Index(), PreviousColorInfo{color, 1});
    if (isNew) return color;
    // The first piece counts as 1. With maxRepeatCount 3, the third red in a row erases the entry,
    // and the fourth piece is drawn without a preference.
    if (previous->second.previousColor != color) previous->second = {color, 1};
    else if (++previous->second.repeatCount >= maxRepeatCount) previousColorInfos.erase(previous);
    return color;
}

void SameCreatorColorStrategy::OnStartNewTurn(IPlayGameController& controller) { multiplier = std::max(maxMultiplier, 1.0f); }
// From 2.0 with a decrease of 0.3 the values are 1.7, 1.4, 1.1 and then 1.0. The floor keeps a
// long cascade from turning the preference into an aversion.
void SameCreatorColorStrategy::OnCascade(int count) { multiplier = std::max(multiplier - decreaseRate, 1.0f); }

// ---- avoiding shuffles

/// The deepest cell that a piece can fall to, its first choice of ways first; null when it can fall nowhere.
static Tile* GetDropEndTile(Tile& start, std::vector<const Tile*>& visited)
{
    // One list serves the whole search: a tile seen before either lies on the current way, which
    // would be a loop, or has already led nowhere.
    if (std::ranges::find(visited, &start) != visited.end()) return nullptr;
    visited.push_back(&start);
    // Only a visible tile blocks here. An invisible one that takes no piece is passed through, as
    // the creator's own tile must be for the search to get anywhere.
    if (start.Visible() && !start.CanPlacePiece()) return nullptr;
    for (Tile* next : start.DropDirectionTiles())
        if (Tile* end = GetDropEndTile(*next, visited)) return end;
    return start.CanPlacePiece() ? &start : nullptr;
}

ColorIndex MinimizeShuffleCreatorColorStrategy::CalculateRandomColor(IPlayGameController& controller, Tile* parentTile, Tile& dropToTile)
{
    std::vector<const Tile*> visited;
    Tile* end = nullptr;
    if (parentTile && !InteractionHelper::IsInteractable(controller, controller.CreateCurrentCameraBoardArea()))
        end = GetDropEndTile(*parentTile, visited);
    if (!end) return ColorCalculator::CalculateRandomColor(controller);

    // The end tile goes over by index because the clone has tiles of its own. The clone is dropped
    // after the call, so it may come back in any state.
    const ColorIndex color = CalculateMakeActionColor(*controller.Clone(), end->Index());
    if (color != ColorIndex::NONE) return color;
    // No colour gives a move, so the piece at least pairs up with a normal piece beside it.
    for (const Tile* next : end->AdjacentTiles())
        if (const auto* piece = dynamic_cast<const NormalPiece*>(next->Piece())) return piece->Color();
    return ColorCalculator::CalculateRandomColor(controller);
}

ColorIndex MinimizeShuffleCreatorColorStrategy::CalculateMakeActionColor(IPlayGameController& clonedManager, int dropEndTileIndex)
{
    Tile& tile = *Ptr<Tile>(clonedManager.GetTile(dropEndTileIndex));
    const Ref<NormalPiece> piece = clonedManager.CreateEntity<NormalPiece>(EntityIndex::NORMAL_PIECE);
    tile.SetEntitySilently(piece, true, true, false);

    std::vector<ColorIndex> candidates;
    const std::vector<int>& probabilities = ColorCalculator::Probabilities(clonedManager);
    for (int i = 0; i < int(probabilities.size()); ++i)
        if (probabilities[size_t(i)] > 0) candidates.emplace_back(i);

    auto hasMatch = [&](Tile& at) { return InteractionHelper::HasMatch(clonedManager, at); };
    // The order is random, or the lowest colour that works would be chosen each time.
    for (ColorIndex color : Shuffle(candidates, clonedManager.Random()))
    {
        piece->SetColor(color);
        if (hasMatch(tile)) return color;
        for (Tile* next : tile.AdjacentTiles())
        {
            InteractionHelper::SwapMovableEntity(tile, *next);
            if (hasMatch(tile) || hasMatch(*next)) return color;
            // Swapped back so that the piece is on its tile again for the next neighbour and the
            // next colour.
            InteractionHelper::SwapMovableEntity(tile, *next);
        }
    }
    return ColorIndex::NONE;
}

}
