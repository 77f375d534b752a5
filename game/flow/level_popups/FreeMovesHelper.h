#pragma once

#include "engine/core/DateTime.h"

/// How often help for a video is offered: no more after two refusals, and not for half an hour after a video. A restart forgets both.
struct AdviceLimit
{
    int NoThanksCount = 0;
    Engine::DateTime LastShownTime;

    bool IsOpen() const;
    void OnAfterVideo();
};

/// The moves that a video earns a player who keeps failing. They are added when the next level starts.
class FreeMovesHelper
{
public:
    static constexpr int AddedMoveCount = 2, NeededFailCount = 5;

    static bool CanShow(int levelIndex);
    static void OnAfterVideo();
    static void OnNoThanks() { ++limit.NoThanksCount; }

    static bool CanAddMoves() { return freeMovesReserved; }
    static void OnAfterAddMoves() { freeMovesReserved = false; }

private:
    static inline AdviceLimit limit;
    static inline bool freeMovesReserved = false;
};
