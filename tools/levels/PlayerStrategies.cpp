/*
 * Rates the moves a solver offers and picks one of the best. For each board frame a Look first
 * gathers what the missions and locks ask for, then turns that into worths for each cell, and the
 * scores of that frame's moves are sums over these cells. Gathering has to come before rating,
 * since a cell's worth depends on the finished lists of goals and colours. Picking is separate and
 * sees only the scores.
 */
#include "tools/levels/PlayerStrategies.h"

#include "engine/core/Random.h"
#include "game/Prelude.h"
#include "match3/abilities/SpecialPiece.h"
#include "match3/gimmicks/RectLocks.h"
#include "match3/matching/MatchCondition.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/matching/MergeCondition.h"
#include "match3/play/MissionKinds.h"

using namespace Custom;

class CarefulScoreStrategy::Look
{
public:
    // The three passes must keep this order: Rate reads goals and colors, which the first two
    // fill. Cells are addressed by Tile::Index(), so there is one for each of the level's tiles,
    // not just for the playing ones.
    explicit Look(IPlayGameController& level) : level(&level), frame(level.FrameCount()), cells(level.Tiles().size())
    {
        for (const Ref<Mission>& mission : level.Missions())
            if (mission && mission->MissionEntity() && !mission->IsFulfilled(level)) AddGoal(*mission);
        for (const Tile* tile : level.PlayingTiles())
            if (tile->HasRect()) AddGoalsOfLocks(*tile);
        for (const Tile* tile : level.PlayingTiles())
            for (const Entity* entity : tile->Entities()) Rate(*tile, *entity);
    }

    // Both the level and its frame must match. The goals are plain pointers to entities of that
    // board, so a Look must not be used for a later one.
    bool IsAt(const IPlayGameController& other) const { return level.IfAlive() == &other && frame == other.FrameCount(); }

    int Worth(IInteraction& move) const
    {
        const std::vector<Tile*>& inputs = move.InputTiles();
        // A match interaction without matched tiles is rated below, by the pieces it sets off.
        if (const auto* match = CachedCast<MatchInteraction>(&move); match && !match->MatchedTiles().empty())
            return move.Priority() + WorthOfMatch(*match);

        int worth = move.Priority();
        for (const Tile* tile : inputs) worth += WorthOfSettingOff(*tile, *inputs[0]);
        const auto* merge = CachedCast<MergeCondition>(&move);
        // A wanted merge outweighs what the blasts reach in most cases, and still adds it:
        // priority 5, blasts worth 20 and 200 for the merge make 225.
        if (merge && std::ranges::any_of(merges, [&](const auto& pair) { return merge->CanMerge(pair.first, pair.second); }))
            return worth + NeededMerge;
        // Setting off one half of a wanted merge alone scores -200, whatever it would hit, so that
        // the piece is kept for its partner. Merges of another pair keep their ordinary worth.
        const bool spendsHalfAMerge = std::ranges::any_of(inputs, [&](const Tile* tile) { return IsToMerge(tile->Piece()); });
        return spendsHalfAMerge && !merge ? -NeededMerge : worth;
    }

private:
    static constexpr int Obstacle = 3, Needed = 10, NeededSpecial = 50, NeededMerge = 200;

    struct Cell
    {
        int piece = 0; // of a plain piece, which takes its worth along when it is swapped
        int place = 0; // of a hit on all else here
        int splash = 0; // of a match beside it
    };

    // ---- what is wanted

    void AddGoal(const Mission& mission)
    {
        const Entity& goal = *mission.MissionEntity();
        // The cast relies on the mission's index naming its class. Merges and the spread are kept
        // apart from goals, because no single entity on a cell can be compared with them.
        if (mission.Index() == MissionIndex::MERGE_SPECIAL_PIECE)
            merges.emplace_back(goal.Index(), static_cast<const MergeSpecialPieceMission&>(mission).parameter.Entity->Index());
        else if (goal.Index() == EntityIndex::SPREAD) wantsSpread = true;
        else AddGoal(goal);
    }

    void AddGoal(const Entity& goal)
    {
        goals.push_back(&goal);
        // Remembered so that WorthOfMatch asks what a match would make only when that can matter.
        wantsSpecials |= goal.HasSingleTouchActivation();
        if (goal.Index() == EntityIndex::NORMAL_PIECE) colors.push_back(goal.GetColor());
    }

    void AddGoalsOfLocks(const Tile& tile)
    {
        for (const Entity* entity : tile.Entities())
        {
            const bool isLock = entity->Index() == EntityIndex::COLLECT_COLOR_LOCK || entity->Index() == EntityIndex::COLLECT_ENTITY_LOCK;
            // A lock lies on several tiles, but counts once, at its root tile.
            if (!isLock || !entity->As<IRect>()->IsRootTile(tile)) continue;
            if (const auto* lock = entity->As<CollectColorLock>()) colors.push_back(lock->parameter.Color);
            else if (const Entity* target = entity->As<CollectEntityLock>()->TargetEntity()) AddGoal(*target);
        }
    }

    bool IsNeeded(const Tile& tile, const Entity& entity) const
    {
        // IsAchievableMission gets the root tile of a rectangle, whichever of its tiles is being
        // rated.
        const IRect* rect = entity.As<IRect>();
        const Tile* root = rect ? level->GetTile(rect->X(), rect->Y()) : &tile;
        return std::ranges::any_of(goals, [&](const Entity* goal)
        {
            const bool isFridge = entity.Index() == EntityIndex::DESTROY_WITH_SPREAD_TREASURE_PIECE;
            return (entity.Index() == goal->Index() && entity.DisplayType() == goal->DisplayType()) ||
                   (isFridge && goal->Index() == EntityIndex::TREASURE_PIECE) || entity.IsAchievableMission(root, *goal);
        });
    }

    bool IsToMerge(const Entity* piece) const
    {
        return piece &&
               std::ranges::any_of(merges, [&](const auto& pair) { return pair.first == piece->Index() || pair.second == piece->Index(); });
    }

    // ---- what the cells are worth

    Cell& At(const Tile& tile) { return cells[size_t(tile.Index())]; }
    const Cell& At(const Tile& tile) const { return cells[size_t(tile.Index())]; }

    void Rate(const Tile& tile, const Entity& entity)
    {
        if (entity.Index() == EntityIndex::NORMAL_PIECE)
        {
            // A goal of ColorIndex::ALL makes pieces of each colour needed.
            const auto isItsColor = [color = entity.GetColor()](ColorIndex wanted) { return wanted == color || wanted == ColorIndex::ALL; };
            // Set rather than added: a colour that both a mission and a lock want is still worth
            // 10.
            if (std::ranges::any_of(colors, isItsColor)) At(tile).piece = Needed;
            return;
        }
        if (entity.IsCreator()) return;
        const bool isNeeded = IsNeeded(tile, entity), isSplashed = entity.CanSplashHitByHitType(HitType::MATCH);
        if (entity.Index() == EntityIndex::CLIMBING_TREASURE_PIECE) return RateBelow(tile, -Needed); // it would fall back
        if (entity.Index() == EntityIndex::TREASURE_PIECE && entity.CanMove()) return RateBelow(tile, isNeeded ? Needed : Obstacle);
        // Entities on one cell add up: a needed one under an obstacle gives 10 + 3 = 13. What is
        // neither needed, splashed nor durable gives nothing.
        const int worth = isNeeded ? Needed : isSplashed || entity.As<IDurability>() ? Obstacle : 0;
        At(tile).place += worth;
        if (isSplashed) At(tile).splash += worth;
    }

    // Gives the worth to the cells the treasure has yet to pass, not to its own. A negative worth
    // turns moves away from them.
    void RateBelow(const Tile& treasure, int worth)
    {
        const auto next = [](const Tile& tile) { return tile.GravityDirectionTiles().First(); };
        // Bounds the walk in case the gravity leads in a circle; a board of 9 by 9 allows 18
        // steps.
        int steps = level->Width() + level->Height();
        for (const Tile* tile = next(treasure); tile && steps-- > 0; tile = next(*tile))
        {
            At(*tile).place += worth;
            if (tile->Piece() && tile->Piece()->CanSplashHitByHitType(HitType::MATCH)) At(*tile).splash += worth;
        }
    }

    // ---- what moves are worth

    int WorthOfSpreading(const Tile& tile) const { return tile.HasSpread() || tile.PreventSpread() ? 0 : Needed; }

    int WorthOfMatch(const MatchInteraction& match) const
    {
        const std::vector<Tile*>& inputs = match.InputTiles();
        // The spread can come with the match itself or from the cell the swapped piece leaves.
        const bool spreads = wantsSpread && (match.CanInfectSpread() || inputs.back()->CanInfectSpread());
        int worth = 0;
        const auto take = [&](const Tile& tile, const Tile& pieceFrom)
        {
            // The piece's worth is read where it stands now, the rest where it will be matched. A
            // neighbour's splash counts once for each taken cell beside it, so a needed blocker
            // next to two of them adds 20.
            worth += At(pieceFrom).piece + At(tile).place + (spreads ? WorthOfSpreading(tile) : 0);
            for (const Tile* next : tile.AdjacentTiles()) worth += At(*next).splash;
        };
        // The swapped piece is still on the last input tile and is matched on the first.
        take(*inputs.front(), *inputs.back());
        for (const Tile* tile : match.MatchedTiles()) take(*tile, *tile);
        if (!wantsSpecials && merges.empty()) return worth;
        const Ref<Entity> made = match.matchCondition->MakeEntity(*level, match);
        // MakeEntity may give nothing. Otherwise 50 is added once, even if the piece serves both a
        // goal and a merge.
        return made && (IsNeeded(*inputs.front(), *made) || IsToMerge(made.Get())) ? worth + NeededSpecial : worth;
    }

    /// Only half of what it reaches, since the piece will still be there later.
    int WorthOfSettingOff(const Tile& from, const Tile& at) const
    {
        // The piece is looked up on its present tile, but its reach is measured from where it goes
        // off.
        const Entity* piece = from.Piece();
        if (!piece || !piece->HasSingleTouchActivation()) return 0;
        const bool spreads = wantsSpread && at.CanInfectSpread();
        const auto reach = [&](int x, int y, int width, int height)
        {
            int worth = 0;
            // The area may stick out over the edge of the board, hence the test for missing tiles.
            for (const Tile* tile : level->GetRectAreaTiles(x, y, width, height))
                if (tile) worth += At(*tile).piece + At(*tile).place + (spreads ? WorthOfSpreading(*tile) : 0);
            // Whole numbers: two needed cells and an obstacle, 23, give 11.
            return worth / 2;
        };
        // Two cells to each side: at column 4 it covers columns 2 to 6.
        if (piece->Index() == EntityIndex::BOMB_PIECE) return reach(at.X() - 2, at.Y() - 2, 5, 5);
        // Special pieces other than bombs and lines have no fixed area here, so they get a flat 10
        // and half of their own cell.
        if (piece->Index() != EntityIndex::LINE_PIECE) return Needed + reach(at.X(), at.Y(), 1, 1);
        const bool isRow = static_cast<const LinePiece*>(piece)->parameter.LineDirection == LineDirection::HORIZONTAL;
        return isRow ? reach(0, at.Y(), level->Width(), 1) : reach(at.X(), 0, 1, level->Height());
    }

    Weak<IPlayGameController> level;
    int64_t frame;
    std::vector<const Entity*> goals;
    std::vector<ColorIndex> colors;
    std::vector<std::pair<EntityIndex, EntityIndex>> merges;
    bool wantsSpread = false, wantsSpecials = false;
    std::vector<Cell> cells;
};

CarefulScoreStrategy::CarefulScoreStrategy() = default;
CarefulScoreStrategy::~CarefulScoreStrategy() = default;

IScoreStrategy::Scored CarefulScoreStrategy::GetScore(IInteraction& move, IPlayGameController& level, Ptr<IWeightStrategy>)
{
    // The solver asks once for each move, but the board is rated again only when the level or its
    // frame has changed.
    if (!look || !look->IsAt(level)) look = std::make_unique<Look>(level);
    return {look->Worth(move), Ref(&level)};
}

std::vector<int> PickAnyBestStrategy::Pick(std::span<const SolverChoice> choices)
{
    // Without choices max_element would give the end, which must not be read.
    if (choices.empty()) throw std::invalid_argument("there is nothing to pick");
    // The highest score is found once, when the lambda is made. Of scores 5, 9 and 9 the two nines
    // remain, and chance takes one of them.
    const auto isBest = [best = std::ranges::max_element(choices, {}, &SolverChoice::score)->score](const SolverChoice& choice)
    { return choice.score == best; };
    auto best = choices | std::views::filter(isBest);
    return std::next(best.begin(), Random::Range(0, int(std::ranges::distance(best))))->inputs;
}
