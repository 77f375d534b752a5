#pragma once

namespace Custom
{

/// The life that the player puts into a level, and has again once he wins it. One that is begun while lives are unlimited costs none, also
/// when that time runs out before its end; one that has cost a life can lose it, also when lives are unlimited by then.
struct LevelLife
{
    static bool Pay(); // true when it has cost one
    static void PayNone(); // while one that is paid later has cost nothing yet
    static bool IsAtStake(); // in the level that was begun last: it may go on after the program's end. A trial costs none
};

}
