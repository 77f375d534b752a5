// How the board refills and how hard a level plays: PlayGameController's cascades, drop ends, difficulty and time bombs.

#include "match3/matching/ColorCalculator.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/play/PlayGameController.h"

using namespace Engine;

namespace Gildrake
{

void PlayGameController::UnlockCascade()
{
    // The count stays at 0 on a surplus call. Were it to drop to -1, the next LockCascade would
    // bring it to 0 and lock nothing.
    if (lockCascade >= 1) --lockCascade;
    else if (EditorLogger::EnableLogError()) EditorLogger::LogError("lockCascade is already unlocked!!!");
}

int PlayGameController::GetCascadingRate()
{
    if (IsLockCascade()) return 0;
    const auto* config = Guard([&] { return currentConfiguration->GetCascadingConfig(currentDynamicDifficulty); });
    if (!config) return Neutral<int>::Value();
    // The first fitting option wins, so their order counts: with remainMove 5, 10, 20 and 7
    // allowed moves, the one with 10 is taken. With 25 moves none fits and the result is the
    // lowest int, which differs from the 0 of a lock.
    const auto option = std::ranges::find_if(config->options, [&](const auto& option) { return option.remainMove >= allowedMove; });
    return option == config->options.end() ? std::numeric_limits<int>::min() : option->rate;
}

ColorIndex PlayGameController::CalculateRandomColor(const std::vector<ColorIndex>& excludeColors)
{
    return ColorCalculator::CalculateRandomColor(*this, excludeColors);
}

// ---- where falling pieces come to rest

namespace
{

class DropEnds
{
public:
    explicit DropEnds(size_t tileCount) : visited(tileCount), ends(tileCount, -1) {}

    /// The number of the tile where a piece that leaves this one comes to rest, or -1.
    int Find(const Tile& tile)
    {
        int& end = ends[size_t(tile.Index())];
        // The tile is marked before its targets are searched, so a path that leads back to it
        // finds -1 and ends instead of recursing for ever. Later visits get the stored end.
        if (std::exchange(visited[size_t(tile.Index())], 1)) return end;

        const TileRange targets = tile.DropDirectionTiles();
        // Where a target can drop back onto this tile, no target is followed and the tile is
        // judged as an end itself. Otherwise the first target that leads to an end decides.
        if (std::ranges::none_of(targets, [&](const Tile* target) { return target->DropDirectionTiles().Contains(&tile); }))
            for (const Tile* target : targets)
                if (const int found = Find(*target); found != -1) return end = found;

        // Such a tile is no resting place, so the caller tries its next target or itself. In a
        // path 3, 4, 5 where 5 is such a tile, both 3 and 4 end at 4.
        const bool canHoldNothing = !tile.Visible() && tile.CanPassThroughPiece() && !tile.HasCreator();
        return canHoldNothing ? -1 : end = tile.Index();
    }

    std::vector<int> All() const
    {
        std::vector<int> all;
        // Many tiles share an end: 4, 4, -1 gives just 4.
        for (int end : ends)
            if (end != -1 && std::ranges::find(all, end) == all.end()) all.push_back(end);
        return all;
    }

private:
    std::vector<char> visited;
    std::vector<int> ends;
};

}

void PlayGameController::UpdateDropEndTiles()
{
    DropEnds ends(Tiles().size());
    for (const Tile* tile : Tiles())
        if (tile->CanDropped()) ends.Find(*tile);
    // The list is replaced, not altered, so whoever shares the old one keeps it unchanged.
    dropEndTiles = std::make_shared<const std::vector<int>>(ends.All());
}

// ---- difficulty

void PlayGameController::CalculateDynamicDifficulty(int failCount, int winStreakCount)
{
    this->failCount = failCount;
    this->winStreakCount = winStreakCount;
    // Without this flag, the initial failCount of 0 could count as a real one.
    needCalculateDynamicDifficulty = true;
}

void PlayGameController::CalculateDynamicDifficultyInternal()
{
    // Reaching the maximum is enough: with 3, the third failure gives EASY.
    const bool isEasy = needCalculateDynamicDifficulty && currentConfiguration && failCount >= currentConfiguration->maximumFailCount;
    currentDynamicDifficulty = isEasy ? DynamicDifficulty::EASY : DynamicDifficulty::NORMAL;
    if (auto* pieces = GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE))
        pieces->ResetProbabilities(currentDynamicDifficulty);
}

float PlayGameController::GetExpectedFailCount() const
{
    const auto* difficulty = GetGlobalSetting<DifficultyGlobalSetting>(GlobalSettingIndex::DIFFICULTY);
    if (!difficulty) throw NullReference("Need DifficultyGlobalSetting");
    return difficulty->ExpectedFailCount();
}

float PlayGameController::ComputeNarrowness(bool isWin, int remainMove)
{
    return narrownessCalculator ? narrownessCalculator->CalculateNarrowness(isWin, remainMove) : 0;
}

// ---- time bombs

static TimeBombParameter* TimeBombOn(const Tile& tile)
{
    Entity* piece = tile.Piece();
    return piece && piece->Index() != EntityIndex::NORMAL_PIECE ? CachedCast<TimeBombParameter>(piece->GetParameter()) : nullptr;
}

bool PlayGameController::DidTimeBombExploded() const
{
    return std::ranges::any_of(PlayingTiles(), [](const Tile* tile)
    {
        const TimeBombParameter* bomb = TimeBombOn(*tile);
        return bomb && bomb->timeCount == 0;
    });
}

void PlayGameController::AddTimeBombMove(int moveToAddCount)
{
    // Running bombs gain moves too: with 5 added, counts of 0 and 4 become 5 and 9.
    for (const Tile* tile : PlayingTiles())
        if (TimeBombParameter* bomb = TimeBombOn(*tile)) bomb->timeCount += moveToAddCount;
}

}
