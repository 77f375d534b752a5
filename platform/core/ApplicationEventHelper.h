#pragma once

#include "engine/core/Object.h"

namespace Q7NPlatform::Base
{

/// For services that are no components. The class that implements it is an Object.
class IApplicationEventListener
{
public:
    virtual ~IApplicationEventListener() = default;
    virtual int callbackOrder() const { return 0; } // lower ones hear first
    virtual void OnApplicationFocus(bool focused) {}
    virtual void OnApplicationPause(bool paused) {}
    virtual void OnApplicationQuit() {}
};

class IOnGUIListener
{
public:
    virtual ~IOnGUIListener() = default;
    virtual void OnGUI() = 0; // once a frame, after the updates
};

/// Keeps its listeners alive, each of them once. One that fails costs the others nothing, for they save what they have at a pause; who
/// comes or goes during an event does so from the next one on.
struct ApplicationEventHelper
{
    static void AddListener(IApplicationEventListener& listener);
    static void RemoveListener(IApplicationEventListener& listener);
    static void AddGuiListener(IOnGUIListener& listener);
    static void RemoveGuiListener(IOnGUIListener& listener);

    /// Part of the start, before the first scene.
    static void Initialize();
};

}
