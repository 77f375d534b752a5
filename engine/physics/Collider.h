#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Vector.h"
#include "engine/scene/Component.h"

namespace Engine
{

NAMED_ENUM(ColliderShape, Box, Circle)

/// An area of the board's plane that can be hit, and that notices others which touch it.
class Collider : public Component
{
    DESCRIBE(Collider, Component, shape, offset, size, noticesContacts)

public:
    /// In the node's own units; without a size it is the node's rectangle. A circle is as wide as the size's x.
    void SetBox(Vector2 offset, Vector2 size);
    void SetCircle(Vector2 offset, float radius);
    void SetNoticesContacts(bool value) { noticesContacts = value; }

    bool Contains(Vector2 world) const;
    bool Overlaps(const Collider& other) const;
    bool OverlapsCircle(Vector2 world, float radius) const;

    /// Where a ray from `from` along `way` enters, in lengths of `way`; nothing when it misses.
    std::optional<float> Enter(Vector2 from, Vector2 way) const;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Physics2D;
    struct Outline
    {
        Vector2 corners[4];
        Vector2 center;
        float radius;
    }; // in the world; a circle has no corners but a radius
    Outline GetOutline() const;

    ColliderShape shape = ColliderShape::Box;
    Vector2 offset, size;
    bool noticesContacts = false;
    std::vector<Weak<Collider>> touching;
};

/// For components beside a collider that notices contacts.
struct IContact
{
    virtual ~IContact() = default;
    virtual void OnContactBegan(Collider& other) = 0;
    virtual void OnContactEnded(Ptr<Collider> other) {}
};

/// Asks the colliders of named layers (a mask of Layers). What lies nearer to the viewer comes first.
class Physics2D
{
public:
    static constexpr unsigned Everything = ~0u;
    static Collider* At(Vector2 world, unsigned layers = Everything);
    static std::vector<Collider*> AllAt(Vector2 world, unsigned layers = Everything);
    static std::vector<Collider*> AllInCircle(Vector2 world, float radius, unsigned layers = Everything);

    struct Hit
    {
        Collider* collider;
        Vector2 point;
        float distance;
    };
    static std::vector<Hit> Ray(Vector2 from, Vector2 direction, float length, unsigned layers = Everything); // by distance

    static void Step(); // the part of a frame
};

}
