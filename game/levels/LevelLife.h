#pragma once

#include "platform/lives/HeartSystemHelper.h"

namespace Custom
{

/// The life, or the magic card, that the player puts into a level, and has again once he wins it. One that is begun while lives are
/// unlimited costs none, also when that time runs out before its end; one that has cost a life can lose it, also when lives are unlimited
/// by then.
struct LevelLife
{
    /// It costs nothing yet. A maker's trial never does.
    static void Begin(bool isTrial = false);
    /// True when it has cost one.
    static bool Pay(Q7NModule::HeartSystem::IHeartController& lives = *Q7NModule::HeartSystem::HeartSystemHelper::Controller);

    /// Its page is left: what the player begins in the lobby is no trial.
    static void End();

    // ---- of the level that was begun last: it may go on after the program's end
    static bool IsAtStake();
    static bool IsTrial();

    /// What popups show and say of it (LossNotice).
    struct Loss
    {
        std::string_view picture, words; // a sprite, and the key of a text
    };
    static Loss Shown();
};

}
