#pragma once

#include "engine/core/Vector.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace Engine
{

class Scene;

/// A thing in a scene: a place, a rectangle, components and children. It is in play while it and all nodes above it are active,
/// up to the root of a scene.
class Node final : public SceneObject
{
public:
    explicit Node(std::string name = "Node");
    ~Node() override;

    /// A new node, in play at once when its parent is. Without a parent it belongs to the active scene.
    static Ref<Node> Create(std::string name, Ptr<Node> parent = nullptr);

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }

    // ---- the tree

    Node* Parent() const { return parent; }
    const std::vector<Ref<Node>>& Children() const { return children; }
    int ChildCount() const { return int(children.size()); }
    Node& Child(int index) const { return *children.at(size_t(index)); }

    /// With keepWorld it stays where it is seen; else its place counts from the new parent on.
    void SetParent(Ptr<Node> newParent, bool keepWorld = true);
    int SiblingIndex() const;
    void SetSiblingIndex(int index); // later siblings are drawn over earlier ones
    void SetAsFirst() { SetSiblingIndex(0); }
    void SetAsLast() { SetSiblingIndex(1 << 30); }
    bool IsBelow(const Node& other) const; // or the same

    /// By path: "Panel/Desc", ".." for the parent, "." for itself. Null when there is none.
    Node* Find(std::string_view path) const;
    /// The first of this name below, at any depth.
    Node* FindBelow(std::string_view name) const;
    std::string Path() const;

    // ---- in play or not

    bool IsActiveSelf() const { return isActiveSelf; }
    bool IsActive() const { return isActive; }
    void SetActive(bool value);

    /// Leaves the scene, with all below, at the end of the frame.
    void Destroy();
    void DestroyNow();
    bool IsBeingDestroyed() const { return isBeingDestroyed; }

    /// A copy of this node and all below, live values included; references among them lead into the copy.
    Ref<Node> Copy(Ptr<Node> newParent = nullptr) const;

    /// Ends what its components and those below still wait for: a pool calls it when the node comes back.
    void EndUse();

    /// The named layer by which cameras and hit tests choose. Children keep their own.
    int Layer() const { return layer; }
    void SetLayer(int value) { layer = value; }
    void SetLayerBelow(int value);

    // ---- place. Local values count from the parent's pivot

    Vector3 LocalPosition() const { return anchoredPosition + AnchorPoint(); }
    void SetLocalPosition(Vector3 value) { SetAnchoredPosition(value - AnchorPoint()); }
    /// From the anchors in the parent's rectangle; the same as the local position while they are in its middle.
    Vector3 AnchoredPosition() const { return anchoredPosition; }
    void SetAnchoredPosition(Vector3 value);
    Vector3 Position() const { return World().origin; }
    void SetPosition(Vector3 value);

    Quaternion LocalRotation() const { return rotation; }
    void SetLocalRotation(Quaternion value);
    Quaternion Rotation() const;
    void SetRotation(Quaternion value);
    float Angle() const; // about z, in degrees
    void SetAngle(float degrees) { SetLocalRotation(Quaternion::AngleAxis(degrees, {0, 0, 1})); }

    Vector3 Scale() const { return scale; }
    void SetScale(Vector3 value);
    void SetScale(float value) { SetScale({value, value, value}); }
    Vector3 WorldScale() const;

    const Matrix& World() const;
    Vector3 ToWorld(Vector3 local) const { return World().Point(local); }
    Vector3 ToLocal(Vector3 world) const { return World().Inverse().Point(world); }

    // ---- rectangle. A node without a size is a point

    Vector2 Size() const;
    void SetSize(Vector2 value);
    Vector2 SizeDelta() const { return sizeDelta; } // beyond what the anchors span
    void SetSizeDelta(Vector2 value);
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 value); // the rectangle moves, the pivot stays
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    /// Fills the parent's rectangle but for these margins.
    void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
    Rect LocalRect() const; // around the pivot
    bool ContainsWorld(Vector3 world) const { return LocalRect().Contains(ToLocal(world)); }

    // ---- components. T is a class or an interface

    template <class T> T& Add() { return static_cast<T&>(Add(New<T>())); }
    Component& Add(Ref<Component> component);
    const std::vector<Ref<Component>>& Components() const { return components; }

    template <class T> T* Get() const
    {
        for (const Ref<Component>& component : components)
            if (T* found = dynamic_cast<T*>(component.Get())) return found;
        return nullptr;
    }
    template <class T> T& GetOrAdd()
    {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    /// Here or below, this node first; inactive nodes only when asked for.
    template <class T> T* GetBelow(bool inactiveToo = false) const
    {
        if (!inactiveToo && !isActive) return nullptr;
        if (T* found = Get<T>()) return found;
        for (const Ref<Node>& child : children)
            if (T* found = child.Get()->GetBelow<T>(inactiveToo)) return found;
        return nullptr;
    }
    template <class T> std::vector<T*> GetAllBelow(bool inactiveToo = false) const
    {
        std::vector<T*> found;
        Collect(found, inactiveToo);
        return found;
    }
    /// Here or on the nearest node above.
    template <class T> T* GetAbove() const
    {
        for (const Node* at = this; at; at = at->parent)
            if (T* found = at->Get<T>()) return found;
        return nullptr;
    }

private:
    friend class Component;
    friend class Copier;
    friend class Scene;
    friend class Scenes;

    template <class T> void Collect(std::vector<T*>& found, bool inactiveToo) const
    {
        if (!inactiveToo && !isActive) return;
        for (const Ref<Component>& component : components)
            if (T* one = dynamic_cast<T*>(component.Get())) found.push_back(one);
        for (const Ref<Node>& child : children) child.Get()->Collect(found, inactiveToo);
    }
    Vector3 AnchorPoint() const;
    void Moved();
    void Resized();
    void SetInPlay(bool value);
    void UpdateInPlay() { SetInPlay(isActiveSelf && (parent ? parent->isActive : isSceneRoot)); }
    void End();
    template <class Visit> void ForEachComponent(Visit&& visit);

    std::string name;
    Node* parent = nullptr;
    std::vector<Ref<Node>> children;
    std::vector<Ref<Component>> components;
    int layer = 0;
    bool isActiveSelf = true, isActive = false, isSceneRoot = false, isBeingDestroyed = false;

    Vector3 anchoredPosition, scale{1, 1, 1};
    Quaternion rotation;
    Vector2 sizeDelta, pivot{0.5f, 0.5f}, anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
    mutable Matrix world;
    mutable bool worldIsKnown = false;
};

}
