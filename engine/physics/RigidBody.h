#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Vector.h"
#include "engine/scene/Component.h"

namespace Engine
{

class RigidBody;

/// What a body is made of: convex pieces that hold together around its centre of mass. Many bodies share one.
class Solid final : public Object
{
public:
    /// The hull of some points, thicker by its rounding. One point makes a ball, two make a capsule.
    struct Piece
    {
        std::vector<Vector3> points;
        float rounding = 0;
    };

    explicit Solid(std::vector<Piece> pieces) : pieces(std::move(pieces)) {}
    static Ref<Solid> Ball(float radius);
    static Ref<Solid> Box(Vector3 size, float rounding = 0);
    /// The hulls of these, their edges rounded off.
    static Ref<Solid> Of(const std::vector<std::vector<Vector3>>& pieces, float rounding = 3);

    const std::vector<Piece>& Pieces() const { return pieces; }

private:
    std::vector<Piece> pieces;
};

/// Lets the bodies of the nodes below it fall, bump into each other and come to rest. It takes one step of 1/60 s a frame; who wants
/// to know the end of a throw before it is seen disables it and steps it by hand. What begins alike ends alike, to the last bit.
///
///     PhysicsSpace& space = stage->Add<PhysicsSpace>();
///     space.SetGravity({0, -980, 0});
///     Node::Create("Floor", stage)->Add<RigidBody>().SetSolid(Solid::Box({400, 20, 400})).SetHeld(true);
///     RigidBody& die = Node::Create("Die", stage)->Add<RigidBody>().SetSolid(Solid::Box({40, 40, 40}, 4));
///     die.GetNode().SetPosition({0, 300, 0});
///     die.SetSpin({5, 0, 3});
///     co_await Frame.Until([&] { return die.IsResting(); });
class PhysicsSpace : public Component
{
    DESCRIBE(PhysicsSpace, Component, gravity, metre, isCalm)

public:
    static constexpr float StepLength = 1 / 60.f;
    void Step();

    Vector3 Gravity() const { return gravity; } // in the world's units, as all lengths here
    void SetGravity(Vector3 value);
    /// Lets what hardly moves come to rest, as a heap must, and a die on its edge must not. Said before there are bodies.
    void SetCalm(bool value) { isCalm = value; }
    void PutToSleep(); // all that falls no longer

    struct Hit
    {
        RigidBody* body = nullptr;
        Vector3 point;
        float distance = 0;
    };
    /// The first body of these layers on the way of a ray, or of a ball that is pushed along it.
    std::optional<Hit> Ray(Vector3 from, Vector3 direction, float length, unsigned layers = ~0u, float radius = 0) const;

    static void StepAll(); // the part of a frame

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class RigidBody;
    struct World;
    World& GetWorld() const;

    Vector3 gravity{0, -981, 0};
    float metre = 100; // in units; bodies should measure between 0.2 and 10 metres
    bool isCalm = false;
    mutable std::shared_ptr<World> world; // with its bodies, which may outlast the space
};

/// A node that falls, slides and turns. It leaves its space while it is disabled. Moving or turning the node moves the body, whose size is
/// the node's at the moment when it was enabled.
class RigidBody : public Component
{
    DESCRIBE(RigidBody, Component, mass, drag, spinDrag, friction, bounce, isHeld)

public:
    RigidBody();
    ~RigidBody() override;

    RigidBody& SetSolid(Ref<Solid> value);
    /// It moves only with its node, and nothing pushes it: floors, walls, and what is about to fall.
    RigidBody& SetHeld(bool value);
    RigidBody& SetGhost(bool value); // it goes through others, but notices them
    RigidBody& SetWeightless(bool value);
    RigidBody& SetMass(float value);
    RigidBody& SetDrag(float ofSpeed, float ofSpin); // the part that it loses in a second, as if it lost it evenly
    RigidBody& SetSurface(float newFriction, float newBounce); // 0 to 1; of two that touch, the product holds

    bool IsHeld() const { return isHeld; }
    bool IsGhost() const { return isGhost; }
    Vector3 Velocity() const;
    void SetVelocity(Vector3 value);
    Vector3 Spin() const; // its axis, as long as the radians in a second
    void SetSpin(Vector3 value);

    /// Asleep: it costs nothing until something touches it.
    bool IsResting() const;
    void Wake();
    bool Touches(unsigned layers = ~0u) const; // in the last step

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PhysicsSpace;
    struct Body;
    template <class Visit> void ForEachContact(Visit&& visit) const;
    void Apply();
    void ApplyDrag();
    void TakeFromNode();
    void GiveToNode();

    float mass = 1, drag = 0, spinDrag = 0.05f, friction = 0.7f, bounce = 0;
    bool isHeld = false, isGhost = false, isWeightless = false;
    Ref<Solid> solid;
    std::shared_ptr<PhysicsSpace::World> world;
    std::unique_ptr<Body> body;
    Vector3 position; // the node's, as the last step left it
    Quaternion rotation;
};

}
