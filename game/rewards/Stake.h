#pragma once

#include "game/data/RewardInfo.h"

namespace GameSave
{

/// What the player has put into the running level, and no capture of it holds yet: the life that it costs, a booster on its way to the
/// board. Should the program end meanwhile, the next start gives it back.
struct Stake
{
    static void Add(const RewardInfo& spent); // in the frame that takes it from him
    static void Settle(); // the level is captured with it, or over
    static void GiveBack(); // he leaves the level without having got anything for it
    static RewardInfos Open();
};

}
