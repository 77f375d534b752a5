#pragma once

#include "game/Prelude.h"

namespace Gildrake
{
class PlayGameController;
}

namespace Custom
{

/// What a win earns in its bonus time. It is given when that ends; until then it is noted, for a game that does not live so long, what a
/// tap to skip would pay.
struct BonusCoins
{
    static constexpr int AtStart = 20, AtHardStart = 100, AtSuperHardStart = 200, Most = 999;

    static int ForWin(); // of the current level
    static int ForPiece(const Entity* entity); // drawn anew each time; 0 for all but special pieces
    static int ForTheRest(const PlayGameController& level); // the moves and the special pieces that are left

    static void Note(int coins);
    /// For good. They are shown when the player sees his coins again.
    static void Pay(int coins);
};

}
