#pragma once

#include "engine/core/Describe.h"
#include "game/Prelude.h"

namespace Custom
{

// How readily the pieces that refill the board match, in percent. The tables are texts of the game, and may be incomplete.

struct CascadingRateByRemainMoveOnNarrowness
{
    DESCRIBE_RECORD(CascadingRateByRemainMoveOnNarrowness, minMove, cascadingRate)
    int minMove = 0, cascadingRate = 0;

    CascadingRateByRemainMoveOnNarrowness() = default;
    explicit CascadingRateByRemainMoveOnNarrowness(int cascadingRate) : cascadingRate(cascadingRate) {}
};

/// Holds from this share of the missions that remains, in percent.
struct CascadingRateByNarrowness
{
    DESCRIBE_RECORD(CascadingRateByNarrowness, minRemainMissionRate, rateByRemainMove)
    int minRemainMissionRate = 0;
    std::vector<CascadingRateByRemainMoveOnNarrowness> rateByRemainMove;

    CascadingRateByNarrowness() = default;
    explicit CascadingRateByNarrowness(int minRemainMissionRate) : minRemainMissionRate(minRemainMissionRate) {}
    void SortAndValidate();
};

/// By how much is left to do when few moves are left.
struct CascadingByNarrownessData
{
    DESCRIBE_RECORD(CascadingByNarrownessData, defaultCascadingRate, calculatorMinLevel, cascadingEnableTurn, data, dataOnContinue)
    int defaultCascadingRate = 40; // when nothing else holds
    int calculatorMinLevel = 51; // the first level for which the table counts
    int cascadingEnableTurn = 15; // with more moves left it does not count
    std::vector<CascadingRateByNarrowness> data;
    std::vector<int> dataOnContinue; // after the first continue, the second, …; the last holds on

    static CascadingByNarrownessData LoadText(const std::string& dataName);
    void SortAndValidate();
};

struct CascadingRateByWinStreak
{
    DESCRIBE_RECORD(CascadingRateByWinStreak, minWinStreak, minRate, maxRate)
    int minWinStreak = 0, minRate = 0, maxRate = 0;

    CascadingRateByWinStreak() = default;
    CascadingRateByWinStreak(int minWinStreak, int cascadingRate)
        : minWinStreak(minWinStreak), minRate(cascadingRate), maxRate(cascadingRate)
    {}
    void CheckValidate();
    int GetRandomValue(); // from the lower rate to the higher, both included
};

struct CascadingRateByWinStreakByCurrentLevel
{
    DESCRIBE_RECORD(CascadingRateByWinStreakByCurrentLevel, minLevel, dataByWinStreak)
    int minLevel = 1;
    std::vector<CascadingRateByWinStreak> dataByWinStreak;

    CascadingRateByWinStreakByCurrentLevel() = default;
    explicit CascadingRateByWinStreakByCurrentLevel(int minLevel) : minLevel(minLevel) {}
    void SortAndValidate();
};

/// By the levels that were won in a row.
struct CascadingByWinStreakData
{
    DESCRIBE_RECORD(CascadingByWinStreakData, defaultCascadingRate, data, dataOnContinue)
    int defaultCascadingRate = 40;
    std::vector<CascadingRateByWinStreakByCurrentLevel> data;
    std::vector<int> dataOnContinue;

    static CascadingByWinStreakData LoadFromText();
    void SortAndValidate();
};

/// From so many special pieces on the board, the rate is lower by this share.
struct CascadingReduceBySpecialPieces
{
    DESCRIBE_RECORD(CascadingReduceBySpecialPieces, minSpecialCount, reduceRate)
    int minSpecialCount = 0, reduceRate = 0;

    void Validate();
};

}
