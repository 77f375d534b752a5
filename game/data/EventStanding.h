#pragma once

/// How the player stands in the events that reach into ordinary levels. While there is no such event, he has no part in it.
struct EventStanding
{
    static inline bool IsMaster = false; // he may play the master character,
    static inline int WinStreakCountAfterActivated = 0; // and has won so many levels since

    static inline bool HasTrophies = false; // yellow pieces are the trophies of a cup
    static inline int ClearedInCups = 0; // levels, in all his cups
};
