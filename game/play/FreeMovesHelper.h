#pragma once

/// The moves that a watched video owes to the next level. A restart of the game forgets them.
struct FreeMovesHelper
{
    static constexpr int AddedMoveCount = 2;
    static inline bool freeMovesReserved = false;

    static bool CanAddMoves() { return freeMovesReserved; }
    static void OnAfterAddMoves() { freeMovesReserved = false; }
};
