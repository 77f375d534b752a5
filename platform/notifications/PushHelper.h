#pragma once

#include "platform/notifications/PushManager.h"

namespace Q7NModule::PushCenter
{

/// The door to local notifications. Until it has a manager they read as off, and it only collects definitions.
class PushHelper
{
public:
    static bool IsInitialized() { return bool(Manager); }
    /// The manager gets the definitions that were added until now; later ones are never scheduled.
    static void Initialize(Engine::Ref<PushManager> manager);
    static void AddPush(Engine::Ref<PushBase> push);

    static bool GetEnabled() { return Manager && Manager->GetEnabled(); }
    static void SetEnabled(bool enabled);

    /// An IPushEvent, for as long as it lives.
    static void AddEvent(Engine::Object& listener);
    static void RemoveEvent(Engine::Object& listener);

    /// Replaces the on-load notifications with those that fit the present. It needs the manager.
    static void RegisterOnLoadPush();

    static void RegisterPushesForCheat();
    static void UnRegisterPushesForCheat();

private:
    [[clang::no_destroy]] static inline Engine::Ref<PushManager> Manager;
    [[clang::no_destroy]] static inline PushManager::List PushesRegisterOnLoad, PushesRegisterOnPause;
};

}
