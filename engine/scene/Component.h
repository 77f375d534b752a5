#pragma once

#include "engine/core/Cancellation.h"
#include "engine/scene/SceneObject.h"

#include <string>

namespace Engine
{

class DrawList;

/// A part of a node that does something. Its described fields are set by templates and go along into copies; what else it
/// holds starts afresh in each copy.
class Component : public SceneObject
{
public:
    using Described = Component;
    using DescribedBase = void;
    static Description& RegisteredDescription();
    static constexpr const char* DescribedName = "Component";
    template <class Visitor> static void DescribeMembers(Visitor& visit) { visit("enabled", &Component::isEnabled); }

    /// Throws NullReference before the component has a node and after it was destroyed.
    Node& GetNode() const;
    bool HasNode() const { return node != nullptr; }

    /// Its own switch; it works while its node is active too.
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool value);
    bool IsActive() const { return isWorking; }

    /// For waits that end when the component is disabled.
    const Cancellation::Token& WhileEnabled() const { return enabled.GetToken(); }
    /// For waits that end when it is destroyed or handed back to its pool.
    const Cancellation::Token& WhileInUse() const { return inUse.GetToken(); }

    /// Leaves its node at the end of the frame.
    void Destroy();

protected:
    // The life of a component, in this order. A failure in one of these costs only that call.
    virtual void OnCreated() {} // once, before it is enabled for the first time
    virtual void OnEnabled() {}
    virtual void OnStarted() {} // once, before its first update
    virtual void OnUpdate() { isUpdated = false; } // each frame, for those that override it
    virtual void OnLateUpdate() { isLateUpdated = false; } // after tweens and animations
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {} // once, and only if it was created

    virtual void OnDraw(DrawList& list) {} // each time a camera looks for what it sees
    virtual bool HidesWhileDisabled() const { return false; } // its node and all below

    virtual void OnResized() {} // its node's rectangle has another size
    virtual void OnChildrenChanged() {}
    virtual void OnPause(bool isPaused) {}
    virtual void OnFocus(bool hasFocus) {}
    virtual void OnQuit() {}

private:
    friend class Copier;
    friend class CallList;
    friend class DrawList;
    friend class Node;
    friend class Scenes;
    void Enable();
    void Disable();
    void End();
    void EndUse();

    Node* node = nullptr;
    int updatePlace = -1, lateUpdatePlace = -1; // among those that want a call each frame
    bool isEnabled = true, isWorking = false, isCreated = false, isStarted = false, isUpdated = true, isLateUpdated = true;
    Cancellation enabled, inUse;
};

}
