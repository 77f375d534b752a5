/*
 * Picks the cheer for a win by the first test that holds, so a hard level outranks a narrow win,
 * and a narrow win outranks a streak. Its counterpart for a loss, WasClose, weighs what is left
 * against what was asked over all missions together.
 */
#include "game/flow/level_popups/WinCheer.h"

#include "game/data/EventStanding.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/PlayerInfo.h"
#include "match3/play/Mission.h"

using namespace Custom;

static bool IsHard(const PlayPageParam& level)
{
    const LevelKind kind = LevelKind::Of(level.LevelPlayMode);
    if (!kind.isOfTheMap) return kind.isHard;
    return LevelDifficultyHelper::Instance().GetLevelDifficulty(level.oneBasedLevelIndex) != Difficulty::NORMAL;
}

WinCheer CheerFor(const GameEndResult& win)
{
    constexpr int fewMoves = 1, winsOfAFeast = 5;
    if (!win.playPageParam) return WinCheer::Short;
    if (IsHard(*win.playPageParam)) return WinCheer::HardLevel;
    if (win.remainMove <= fewMoves) return WinCheer::Narrow;
    // WinsInARow is at least 1, so the remainder is 0 only at 5, 10, 15 and so on.
    return ContinueManager::TryCount() == 0 && WinsInARow() % winsOfAFeast == 0 ? WinCheer::Streak : WinCheer::Short;
}

int WinsInARow()
{
    const int onBadge = EventStanding::WinStreakAfter(PlayerInfo::HighestClearedLevelIndex());
    return std::max(onBadge > 0 ? onBadge : PlayerInfo::WinStreakWithoutContinue(), 1);
}

bool WasClose(const IGameController& level)
{
    constexpr float little = 0.2f;
    int left = 0, asked = 0;
    for (const Ref<Mission>& mission : level.Missions())
    {
        if (!mission) continue;
        // A mission that went past its goal counts as 0, so it can't make up for another.
        left += std::max(mission->GetRemainCount(level), 0);
        asked += mission->GetInitialGoalCount();
    }
    // With goals of 20 and 30, up to 10 left in total is close, however they are split. Without
    // missions both sums are 0, which counts as close.
    return float(left) <= little * float(asked);
}

void PretendLeft(int count)
{
    if (const auto level = CurrentGameData::Controller())
        for (const Ref<Mission>& mission : level->Missions())
            if (auto* const left = mission ? dynamic_cast<IGoal*>(&mission->GetParameter()) : nullptr) left->GoalCount() = count;
}
