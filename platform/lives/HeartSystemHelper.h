/*
 * Gives the rest of the game static access to the lives without passing a controller around.
 * Initialize stores the controller, and the other calls are forwarded to it, so the rules and the
 * state stay there and nothing is cached here.
 */
#pragma once

#include "platform/lives/IHeartController.h"

namespace Q7NModule::HeartSystem
{

/// The lives of the one controller that the start-up has registered. To listen:
///     HeartSystemHelper::Controller->OnGainHeart.Add(*this, …);
struct HeartSystemHelper
{
    [[clang::no_destroy]] static inline Engine::Ref<IHeartController> Controller;
    // The forwarding calls below do not test for a controller. Code that may run before the
    // start-up has registered one must ask this first.
    static bool IsInitialized() { return bool(Controller); }
    // Listeners belong to the controller they were added to. If another one is set later, they do
    // not move over to it.
    static void Initialize(Engine::Ref<IHeartController> controller) { Controller = std::move(controller); }

    static int GetMaxHeartCount() { return Controller->GetMaxHeartCount(); }
    static int GetCurrentHeartCount() { return Controller->GetCurrentHeartCount(); }
    static int GetGainHeartSeconds() { return Controller->GetGainHeartSeconds(); }
    static void GainHeart(int count, GainFrom gainFrom) { Controller->GainHeart(count, gainFrom); }
    static void UseHeart(int count) { Controller->UseHeart(count); }
    static bool IsAnyHeart() { return Controller->IsAnyHeart(); }
    static bool IsFullHeart() { return Controller->IsFullHeart(); }
    static Engine::TimeSpan GetRemainGainHeartTimeSpan() { return Controller->GetRemainGainHeartTimeSpan(); }
    static Engine::DateTime GetNextGainHeartTime() { return Controller->GetNextGainHeartTime(); }
    static Engine::DateTime GetGainFullHeartTime() { return Controller->GetGainFullHeartTime(); }
    static bool IsInfinityTime() { return Controller->IsInfinityTime(); }
    static Engine::TimeSpan GetInfinityTimeSpan() { return Controller->GetInfinityTimeSpan(); }
    static void AddInfinityTime(int seconds, GainFrom gainFrom) { Controller->AddInfinityTime(seconds, gainFrom); }
};

}
