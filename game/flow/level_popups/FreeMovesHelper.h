#pragma once

#include "engine/core/DateTime.h"
#include "game/Prelude.h"

/// How often help for a video is offered: no more after two refusals, and not for half an hour after a video. A restart forgets both.
struct AdviceLimit
{
    int NoThanksCount = 0;
    DateTime LastShownTime;

    bool IsOpen() const;
    void OnAfterVideo();
};

/// The moves that a video earns a player who keeps failing. He has watched it for them, so they wait for the start of his next level also
/// across a restart.
class FreeMovesHelper
{
public:
    static constexpr int AddedMoveCount = 2, NeededFailCount = 5;

    static bool CanShow(int levelIndex);
    static void OnAfterVideo();
    static void OnNoThanks() { ++limit.NoThanksCount; }

    static bool CanAddMoves();
    static void OnAfterAddMoves();

private:
    static inline AdviceLimit limit;
};
