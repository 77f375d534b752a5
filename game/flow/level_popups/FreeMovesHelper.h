#pragma once

/// The moves that a video earns a player who keeps failing. They are added when the next level starts.
class FreeMovesHelper
{
public:
    static constexpr int AddedMoveCount = 2;

    static void OnAfterVideo() { freeMovesReserved = true; }
    static bool CanAddMoves() { return freeMovesReserved; }
    static void OnAfterAddMoves() { freeMovesReserved = false; }

private:
    static inline bool freeMovesReserved = false;
};
