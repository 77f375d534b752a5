/*
 * Answers a touch with a sound, a vibration and a glad mood that later gives way to the usual one.
 */
#include "game/ui/animations/Ticklish.h"

#include "engine/animation/Animation.h"
#include "engine/core/Clock.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"

REGISTER(Ticklish)

Task<> Ticklish::BeGlad()
{
    constexpr double gladSeconds = 1.6;
    const Ref<Animation> figure(GetNode().GetAbove<Animation>());
    const int touch = ++touches;
    SimpleSound::Play(voice, false, 0.4f);
    VibrationHelper::VibrateLevel1();
    figure->SetTrigger(glad);
    co_await Frame.Delay(gladSeconds, WhileInUse());
    // Only the latest touch calms him: touched at 0 and 1 seconds, he stays glad until 2.6.
    if (touch == touches) figure->SetTrigger(usual);
}
