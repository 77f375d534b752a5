/*
 * Mixes the movable pieces of a board until the result suits the rule in force, and reports
 * GAME_OVER when no attempt does. The search runs on a clone: ShufflePosition moves the pieces in
 * a ring, IsGood judges the board, and CopyEntitiesFromCloned replays the accepted ring on the
 * level. The histories link these steps: they name the tiles in ring order and hold the very
 * entities that moved, so paint put on these shows on the clone and reaches the level in the
 * replay.
 */
#include "match3/matching/ShuffleRule.h"

#include "match3/matching/ColorCalculator.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/matching/MatchCondition.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/Shuffle.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

// A ring needs just one set of pieces held aside. With the random order A, B, C, A takes from B, B
// from C, and C takes what was lifted off A before the loop. A single movable tile gets its own
// pieces back.
ShuffleHistories BaseShuffleRule::ShufflePosition(const std::vector<Tile*>& playingTiles, GildrakeRandom& random,
                                                  const std::function<ColorIndex()>& randomColorPickFunc, bool changeColor)
{
    std::vector<Tile*> tiles;
    std::ranges::copy_if(playingTiles, std::back_inserter(tiles), [](const Tile* tile) { return tile->CanShuffle(); });
    if (tiles.empty()) return {};
    tiles = Gildrake::Shuffle(tiles, random);

    // Each tile takes what stands on the next one, and the last what stood on the first.
    ShuffleHistories histories;
    std::vector<Ref<Entity>> ofFirst = tiles.front()->DetachShuffleEntities();
    for (size_t i = 0; i < tiles.size(); ++i)
    {
        const bool isLast = i + 1 == tiles.size();
        Tile* const from = tiles[isLast ? 0 : i + 1];
        std::vector<Ref<Entity>> moving = isLast ? std::exchange(ofFirst, {}) : from->DetachShuffleEntities();
        if (changeColor)
            for (const Ref<Entity>& entity : moving)
                if (IColor* carrier = entity->As<IColor>()) carrier->SetColor(randomColorPickFunc());
        tiles[i]->AddOrUpdateEntities(moving);
        histories.push_back({Ref<Tile>(from), Ref<Tile>(tiles[i]), std::move(moving), changeColor});
    }
    return histories;
}

static void CopyColors(const std::vector<Ref<Entity>>& from, const std::vector<Ref<Entity>>& to)
{
    // Partners are found by layer, not by position in the list. Where a piece has no colour or no
    // counterpart on its layer, nothing is painted.
    for (const Ref<Entity>& entity : from)
    {
        const IColor* source = entity->As<IColor>();
        const auto found = std::ranges::find_if(to, [&](const Ref<Entity>& other) { return other->GetLayer() == entity->GetLayer(); });
        IColor* target = source && found != to.end() ? (*found)->As<IColor>() : nullptr;
        if (target) target->SetColor(source->Color());
    }
}

// Needs the histories in ring order: the target of the first entry is emptied up front, and its
// pieces go to the target of the last. Tiles are matched by index, so both boards must have the
// same layout. The result refers to the level's own tiles and entities, not to the clone's.
ShuffleHistories BaseShuffleRule::CopyEntitiesFromCloned(const ShuffleHistories& clonedHistory, IPlayGameController& controller)
{
    ShuffleHistories histories;
    if (clonedHistory.empty()) return histories;
    auto liveTile = [&](const Ref<Tile>& cloned) { return Ref<Tile>(controller.GetTile(cloned->Index())); };

    std::vector<Ref<Entity>> ofFirst = liveTile(clonedHistory.front().to)->DetachShuffleEntities();
    for (const ShuffleHistory& cloned : clonedHistory)
    {
        const Ref<Tile> from = liveTile(cloned.from), to = liveTile(cloned.to);
        std::vector<Ref<Entity>> moving = &cloned == &clonedHistory.back() ? std::exchange(ofFirst, {}) : from->DetachShuffleEntities();
        if (cloned.colorChanged) CopyColors(cloned.shuffleEntities, moving);
        to->AddOrUpdateEntities(moving);
        histories.push_back({from, to, std::move(moving), cloned.colorChanged});
    }
    return histories;
}

// Attempts 0 to 49 only move pieces; new colours are drawn from attempt 50 on, when moving alone
// has failed fifty times.
ShuffleHistories BaseShuffleRule::Try(IPlayGameController& controller, const Accept& accept)
{
    // One copy for all attempts: its source of chance goes on, so that each attempt is another one.
    const Ref<IPlayGameController> clone = controller.Clone();
    for (int attempt = 0; attempt < AttemptCount; ++attempt)
    {
        ShuffleHistories histories = ShufflePosition(clone->PlayingTiles(), clone->Random(), [&] { return clone->CalculateRandomColor(); },
                                                     attempt >= FirstAttemptWithNewColors);
        if (histories.empty()) break;
        if (accept(*clone, histories)) return CopyEntitiesFromCloned(histories, controller);
        // A refused attempt has moved and perhaps painted pieces, so the next one must start from
        // the level's tiles again.
        clone->CloneTilesFrom(controller);
    }
    return {};
}

bool BaseShuffleRule::IsPlayable(IPlayGameController& controller, const std::optional<BoardArea>& boardArea, bool isUnstable)
{
    return controller.Initializer().InteractionStrategy().IsUnstable(controller, boardArea) == isUnstable &&
           InteractionHelper::IsInteractable(controller, boardArea);
}

ShuffleHistories BaseShuffleRule::FindShuffle(IPlayGameController& controller, bool isUnstable)
{
    return Try(controller, [&](IPlayGameController& clone, ShuffleHistories& tried) { return IsGood(clone, tried, isUnstable); });
}

Task<StepResult> BaseShuffleRule::Shuffle(IPlayGameController& controller, ShuffleReason shuffleReason, bool isUnstable)
{
    // Asked first so that the log can tell a board with nothing to move from one where the search
    // failed; both end in GAME_OVER.
    const bool canShuffle = std::ranges::any_of(controller.PlayingTiles(), &Tile::CanShuffle);
    ShuffleHistories histories;
    if (canShuffle) histories = FindShuffle(controller, isUnstable);
    if (histories.empty())
    {
        if (EditorLogger::EnableLogError())
            EditorLogger::LogError(canShuffle ? "Cannot Found Proper Shuffle Combination" : "Cannot Shuffle: CanShuffle Count is ZERO.");
        co_return StepResult::GAME_OVER;
    }

    if (const Ptr<IPlayGameView> view = controller.View())
    {
        // The pieces already stand on their new tiles here. The holds live across the wait and go
        // when this block ends, so the tiles stay locked while the view shows the move. Without a
        // view there is neither wait nor lock.
        std::vector<TileHold> holds;
        for (const ShuffleHistory& history : histories)
        {
            holds.push_back(history.from->Hold(LockType::Shuffle));
            holds.push_back(history.to->Hold(LockType::Shuffle));
        }
        co_await view->OnShuffle(histories, shuffleReason);
    }
    co_return StepResult::FINISHED;
}

bool ShuffleRuleBasic::IsGood(IPlayGameController& clone, ShuffleHistories& histories, bool isUnstable)
{
    return IsPlayable(clone, clone.CreateCurrentCameraBoardArea(), isUnstable);
}

// ---- planting a move

bool ShuffleRuleMatch3InjectCondition::IsGood(IPlayGameController& clone, ShuffleHistories& histories, bool isUnstable)
{
    const BoardArea area = clone.CreateCurrentCameraBoardArea().value_or(BoardArea(0, clone.Width() - 1, 0, clone.Height() - 1));
    return IsPlayable(clone, area, isUnstable) || InjectCondition(clone, area, histories, clone.MatchConditions());
}

// Tries the conditions from the last to the first, at each tile that received pieces.
// CanInjectPattern must come first because it fills the indices that are painted next; the move is
// looked for last, on the painted board.
bool ShuffleRuleMatch3InjectCondition::InjectCondition(IPlayGameController& controller, const BoardArea& boardArea,
                                                       ShuffleHistories& shuffleHistories,
                                                       const std::vector<Ref<MatchCondition>>& conditions)
{
    MatchCondition::PatternIndices indices;
    for (auto condition = conditions.rbegin(); condition != conditions.rend(); ++condition)
        for (const ShuffleHistory& history : shuffleHistories)
            if ((*condition)->CanInjectPattern(controller, boardArea, history.to->Index(), shuffleHistories, indices) &&
                ValidateEntitiesColor(controller, boardArea, shuffleHistories, indices) &&
                InteractionHelper::IsInteractable(controller, boardArea))
                return true; // a wall may stand in the way
    return false;
}

/// What came to the tile by the shuffle, or null.
static ShuffleHistory* ArrivalAt(const Tile& tile, ShuffleHistories& histories)
{
    const auto found = std::ranges::find(histories, &tile, [](const ShuffleHistory& history) { return history.to.Get(); });
    return found == histories.end() ? nullptr : &*found;
}

static void Paint(ShuffleHistory& arrival, ColorIndex color)
{
    // These entities already stand on the board, so the next HasMatch sees the colour. The flag
    // makes the replay carry it to the level, even after an attempt that only moved pieces.
    for (const Ref<Entity>& entity : arrival.shuffleEntities)
        if (IColor* carrier = entity->As<IColor>()) carrier->SetColor(color);
    arrival.colorChanged = true;
}

// Tiles outside the pattern are repaired one by one in board order, each judged with the earlier
// repaints in place. Paint is not taken back when the answer is false.
bool ShuffleRuleMatch3InjectCondition::ValidateEntitiesColor(IPlayGameController& controller, const BoardArea& boardArea,
                                                             ShuffleHistories& shuffleHistories, std::span<const int> injectIndices)
{
    const std::vector<int>& probabilities = ColorCalculator::Probabilities(controller);
    ProbabilityCounter<ColorIndex> counter(controller.Random());
    const ColorIndex patternColor = controller.CalculateRandomColor();
    for (int index : injectIndices)
        if (ShuffleHistory* arrival = ArrivalAt(*controller.GetTile(index), shuffleHistories)) Paint(*arrival, patternColor);

    std::vector<ColorIndex> colors;
    for (Tile* tile : controller.Tiles())
    {
        if (!boardArea.IsInside(*tile) || std::ranges::find(injectIndices, tile->Index()) != injectIndices.end() ||
            !InteractionHelper::HasMatch(controller, *tile))
            continue;
        ShuffleHistory* const arrival = ArrivalAt(*tile, shuffleHistories);
        if (!arrival) continue; // the level would not repeat it: those beside it give way
        ColorCalculator::CalculateProbabilityCounter(probabilities, counter);
        counter.GetAllProbabilities(colors);
        // Paints as it tests: any_of stops at the first colour that leaves no match, and that
        // colour stays on the tile. If two of four colours match and the third does not, the
        // fourth is not tried.
        const bool isFree = std::ranges::any_of(colors, [&](ColorIndex color)
        {
            Paint(*arrival, color);
            return !InteractionHelper::HasMatch(controller, *tile);
        });
        if (!isFree) return false;
    }
    // The pattern itself may match with what stayed in place.
    return !controller.Initializer().InteractionStrategy().IsUnstable(controller, boardArea);
}

Task<StepResult> ShuffleImplementation::Shuffle(IPlayGameController& controller, ShuffleReason shuffleReason, bool isUnstable)
{
    // This local Ref keeps the rule alive across the wait, also the basic one made here when the
    // game names none.
    Ref<IShuffleRule> rule(controller.Initializer().ShuffleRule());
    if (!rule) rule = New<ShuffleRuleBasic>();
    const StepResult result = co_await rule->Shuffle(controller, shuffleReason, isUnstable);
    if (result == StepResult::GAME_OVER) controller.GetSubjectManager().Send(&IShuffleEvent::OnShuffleFailed);
    co_return result;
}

}
