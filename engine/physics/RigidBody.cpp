/*
 * Lets Bullet move the nodes that carry a RigidBody, in a world belonging to the PhysicsSpace
 * above them. Once a frame each enabled space takes over nodes that were moved from outside,
 * simulates one step and writes the awake bodies back. Bullet counts in metres, so lengths are
 * converted at the border by the world's metre. A body exists in Bullet only while its component
 * is enabled with a solid and a space; without one, setters just store their values or do nothing.
 */
#include "engine/physics/RigidBody.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/scene/Node.h"

#include <btBulletDynamicsCommon.h>

extern btScalar gDeactivationTime;

namespace Engine
{

REGISTER(PhysicsSpace)
REGISTER(RigidBody)

namespace
{

std::vector<PhysicsSpace*> spaces;

btVector3 ToBullet(Vector3 v) { return {v.x, v.y, v.z}; }
Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
btTransform Unturned(const btVector3& place) { return btTransform(btQuaternion::getIdentity(), place); }

}

// Order matters: the dynamics world points at the four members before it, so it has to be made
// after them and destroyed first. The bodies share ownership, so the world stays until the last of
// them lets go.
struct PhysicsSpace::World
{
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld bullet{&dispatcher, &broadphase, &solver, &configuration};
    std::vector<RigidBody*> bodies;
    float metre = 1;

    // With a metre of 100 units, 250 goes in as 2.5 and comes out as 250 again.
    btVector3 In(Vector3 v) const { return ToBullet(v / metre); }
    Vector3 Out(const btVector3& v) const { return FromBullet(v) * metre; }
};

// Bullet keeps plain pointers from the body to the compound and from there to the hulls. Declared
// in this order, the body goes first and the hulls last.
struct RigidBody::Body
{
    explicit Body(bool isCalm) : bullet(Facts(all, isCalm)) {}

    static btRigidBody::btRigidBodyConstructionInfo Facts(btCompoundShape& shape, bool isCalm)
    {
        // The mass of 1 only fills the place until Apply sets the real one.
        btRigidBody::btRigidBodyConstructionInfo facts(1, nullptr, &shape);
        facts.m_additionalDamping = isCalm;
        facts.m_additionalDampingFactor = 0.3f; // of its speed, when it is below these
        // Compared with squared speeds, hence 0.6 metres and 3 radians a second. Bullet damps
        // further only when both are below their limits.
        facts.m_additionalLinearDampingThresholdSqr = 0.6f * 0.6f;
        facts.m_additionalAngularDampingThresholdSqr = 3 * 3;
        return facts;
    }

    std::vector<std::unique_ptr<btConvexHullShape>> pieces;
    btCompoundShape all;
    btRigidBody bullet;
};

// ---- solids

Ref<Solid> Solid::Ball(float radius) { return New<Solid>(std::vector<Piece>{{{{}}, radius}}); }

Ref<Solid> Solid::Box(Vector3 size, float rounding)
{
    // The hull is made smaller by what its margin adds again: a side of 2 with a rounding of 0.1
    // has its points at 0.9 from the middle and its surface at 1.
    const Vector3 half = size / 2 - Vector3(rounding, rounding, rounding);
    Piece piece{{}, rounding};
    for (const float x : {-half.x, half.x})
        for (const float y : {-half.y, half.y})
            for (const float z : {-half.z, half.z}) piece.points.emplace_back(x, y, z);
    return New<Solid>(std::vector{std::move(piece)});
}

Ref<Solid> Solid::Of(const std::vector<std::vector<Vector3>>& hulls, float rounding)
{
    std::vector<Piece> pieces;
    for (const std::vector<Vector3>& hull : hulls)
    {
        Piece& piece = pieces.emplace_back(hull, rounding);
        // The mean of the points; the lower bound of 1 keeps an empty hull from dividing by zero.
        const Vector3 middle = std::accumulate(hull.begin(), hull.end(), Vector3()) / float(std::max<size_t>(hull.size(), 1));
        // Makes room for the margin, but never past the middle: with a rounding of 0.1, a point 1
        // away moves to 0.9, and one 0.05 away lands on the middle.
        for (Vector3& point : piece.points) point += (middle - point).Normalized() * std::min(rounding, Distance(middle, point));
    }
    return New<Solid>(std::move(pieces));
}

// ---- the space

PhysicsSpace::World& PhysicsSpace::GetWorld() const
{
    // Made at first need. The metre is copied only here, so a world keeps the scale it began with,
    // while gravity can follow later.
    if (!world)
    {
        world = std::make_shared<World>();
        world->metre = metre;
        gDeactivationTime = 0.4f; // seconds, for all spaces
        world->bullet.setGravity(world->In(gravity));
    }
    return *world;
}

void PhysicsSpace::OnEnabled() { spaces.push_back(this); }
void PhysicsSpace::OnDisabled() { std::erase(spaces, this); }

void PhysicsSpace::SetGravity(Vector3 value)
{
    gravity = value;
    if (!world) return;
    world->bullet.setGravity(world->In(gravity));
    // Bullet hands a new gravity only to bodies that are awake; the others would wake up with the
    // old one.
    for (RigidBody* one : world->bodies) // those asleep, too
        if (!one->isHeld && !one->isWeightless) one->body->bullet.setGravity(world->In(gravity));
}

void PhysicsSpace::Step()
{
    World& here = GetWorld();
    for (RigidBody* one : here.bodies)
        if (one->GetNode().Position() != one->position || one->GetNode().Rotation() != one->rotation) one->TakeFromNode();
    // With 0 substeps Bullet makes exactly one step of the given length, without interpolating
    // between steps.
    here.bullet.stepSimulation(StepLength, 0);
    // Held bodies follow their nodes and are never written back; sleeping ones have not moved.
    for (RigidBody* one : here.bodies)
        if (!one->isHeld && one->body->bullet.isActive()) one->GiveToNode();
}

void PhysicsSpace::PutToSleep()
{
    constexpr float falling = 1.5f;
    // The speed is Bullet's own, so the limit is 1.5 metres a second whatever the metre of the
    // space. Faster bodies go on moving.
    for (RigidBody* one : GetWorld().bodies)
        if (!one->isHeld && one->body->bullet.getLinearVelocity().length() < falling)
            one->body->bullet.forceActivationState(ISLAND_SLEEPING);
}

void PhysicsSpace::StepAll()
{
    // No step while time stands still; otherwise one step a frame, however long the frame was.
    if (Frame.Delta <= 0) return;
    for (const Ref<PhysicsSpace>& space : std::vector<Ref<PhysicsSpace>>(spaces.begin(), spaces.end())) space->Step();
}

std::optional<PhysicsSpace::Hit> PhysicsSpace::Ray(Vector3 from, Vector3 direction, float length, unsigned layers, float radius) const
{
    const auto bodyOf = [](const btCollisionObject* object) { return static_cast<RigidBody*>(object->getUserPointer()); };
    const auto isWanted = [&](const btBroadphaseProxy* proxy)
    { return layers >> bodyOf(static_cast<const btCollisionObject*>(proxy->m_clientObject))->GetNode().Layer() & 1; };

    World& here = GetWorld();
    const btVector3 start = here.In(from), end = here.In(from + direction.Normalized() * length);
    // The part runs from 0 to 1 and has no unit, so it is multiplied by the caller's length: 0.2
    // of 500 is 100.
    const auto found = [&](const btCollisionObject* object, const btVector3& point, float part)
    { return Hit{bodyOf(object), here.Out(point), part * length}; };
    if (radius <= 0)
    {
        struct Nearest : btCollisionWorld::ClosestRayResultCallback
        {
            const decltype(isWanted)& test;
            Nearest(const btVector3& a, const btVector3& b, const decltype(isWanted)& test) : ClosestRayResultCallback(a, b), test(test) {}
            // Replaces Bullet's own filter groups, so that the layer mask alone decides.
            bool needsCollision(btBroadphaseProxy* proxy) const override { return test(proxy); }
        } nearest(start, end, isWanted);
        here.bullet.rayTest(start, end, nearest);
        if (!nearest.hasHit()) return std::nullopt;
        return found(nearest.m_collisionObject, nearest.m_hitPointWorld, nearest.m_closestHitFraction);
    }
    struct Nearest : btCollisionWorld::ClosestConvexResultCallback
    {
        const decltype(isWanted)& test;
        Nearest(const btVector3& a, const btVector3& b, const decltype(isWanted)& test) : ClosestConvexResultCallback(a, b), test(test) {}
        bool needsCollision(btBroadphaseProxy* proxy) const override { return test(proxy); }
    } nearest(start, end, isWanted);
    const btSphereShape ball(radius / here.metre);
    // Sweeps a ball along the line. The hit point lies on the surface that it meets, while the
    // distance is how far its centre has come.
    here.bullet.convexSweepTest(&ball, Unturned(start), Unturned(end), nearest);
    if (!nearest.hasHit()) return std::nullopt;
    return found(nearest.m_hitCollisionObject, nearest.m_hitPointWorld, nearest.m_closestHitFraction);
}

// ---- a body

template <class Visit> void RigidBody::ForEachContact(Visit&& visit) const
{
    // Needs a body and its world. Bullet keeps a manifold for pairs that are merely near, so a
    // visit does not yet mean a touch; see the distances in Touches.
    for (int i = 0; i < world->dispatcher.getNumManifolds(); ++i)
    {
        const btPersistentManifold& contact = *world->dispatcher.getManifoldByIndexInternal(i);
        const btCollisionObject *const a = contact.getBody0(), *const b = contact.getBody1();
        if (a == &body->bullet || b == &body->bullet)
            visit(*static_cast<RigidBody*>((a == &body->bullet ? b : a)->getUserPointer()), contact);
    }
}

// Both are defined here, where Body is complete, because the unique_ptr has to be able to delete
// it.
RigidBody::RigidBody() = default;
RigidBody::~RigidBody() = default;

void RigidBody::OnEnabled()
{
    PhysicsSpace* const space = GetNode().GetAbove<PhysicsSpace>();
    if (!space || !solid) return;
    space->GetWorld();
    world = space->world;
    body = std::make_unique<Body>(space->isCalm);
    // Below both, in metres and radians a second, for as long as gDeactivationTime, a body may
    // fall asleep.
    if (space->isCalm) body->bullet.setSleepingThresholds(0.4f, 1.5f);
    // Only x is read, so the node is taken to be scaled evenly. A scale of 1 and a metre of 100
    // make 0.01, and a point at 50 lands at 0.5.
    const float size = GetNode().WorldScale().x / world->metre;
    for (const Solid::Piece& piece : solid->Pieces())
    {
        auto hull = std::make_unique<btConvexHullShape>();
        for (const Vector3 point : piece.points) hull->addPoint(ToBullet(point * size), false);
        hull->recalcLocalAabb();
        hull->setMargin(std::max(piece.rounding * size, 0.001f));
        body->all.addChildShape(btTransform::getIdentity(), hull.get());
        body->pieces.push_back(std::move(hull));
    }
    // Has to be set before Apply files the body, since rays and contacts find their RigidBody
    // through it.
    body->bullet.setUserPointer(this);
    world->bodies.push_back(this);
    TakeFromNode();
    Apply();
}

void RigidBody::OnDisabled()
{
    if (!body) return;
    // Must come before the removal, which also clears away the contacts that lead to the
    // neighbours.
    ForEachContact([](RigidBody& other, const btPersistentManifold&) { other.Wake(); }); // what lay on it falls
    world->bullet.removeRigidBody(&body->bullet);
    std::erase(world->bodies, this);
    body.reset();
    world.reset();
}

void RigidBody::Apply()
{
    if (!body) return;
    btRigidBody& bullet = body->bullet;
    // Bullet sorts a body into its groups when it is added, so changes to its mass and flags are
    // made while it is out.
    world->bullet.removeRigidBody(&bullet); // it is filed by what it is
    btVector3 inertia(0, 0, 0);
    if (!isHeld) body->all.calculateLocalInertia(mass, inertia);
    bullet.setMassProps(isHeld ? 0 : mass, inertia);
    ApplyDrag();
    bullet.setFriction(friction);
    bullet.setRollingFriction(friction * 0.03f); // or a ball would roll on for ever
    bullet.setRestitution(bounce);
    using Flags = btCollisionObject::CollisionFlags;
    bullet.setCollisionFlags((isHeld ? Flags::CF_KINEMATIC_OBJECT : 0) | (isGhost ? Flags::CF_NO_CONTACT_RESPONSE : 0));
    bullet.setFlags(isWeightless ? BT_DISABLE_WORLD_GRAVITY : 0);
    // Clears what an earlier state left behind. Adding the body then gives it the world's gravity,
    // unless it is held or weightless. The mass has to be set by then, as Bullet stores gravity as
    // a force.
    bullet.setGravity({0, 0, 0});
    world->bullet.addRigidBody(&bullet);
    bullet.forceActivationState(ACTIVE_TAG);
    bullet.setDeactivationTime(0);
}

void RigidBody::ApplyDrag()
{
    // Bullet multiplies speed by (1 - damping) to the power of the step, and this is solved so
    // that a step takes away part * step. With a step of 0.02 and a part of 1, 0.98 is kept each
    // time: damping = 1 - 0.98^50, about 0.64. The lower bound 0 means a full stop.
    const auto loss = [](float part)
    { return 1 - std::pow(std::max(1 - part * PhysicsSpace::StepLength, 0.f), 1 / PhysicsSpace::StepLength); };
    if (body) body->bullet.setDamping(loss(drag), loss(spinDrag));
}

void RigidBody::TakeFromNode()
{
    position = GetNode().Position();
    rotation = GetNode().Rotation();
    const btTransform place({rotation.x, rotation.y, rotation.z, rotation.w}, world->In(position));
    body->bullet.setCenterOfMassTransform(place);
    // Sets the earlier place to the same one, so that a held body does not gain speed from the
    // jump. The velocity of a free body stays as it was.
    body->bullet.setInterpolationWorldTransform(place);
    body->bullet.activate(true);
}

void RigidBody::GiveToNode()
{
    const btQuaternion turned = body->bullet.getOrientation();
    GetNode().SetPosition(world->Out(body->bullet.getWorldTransform().getOrigin()));
    GetNode().SetRotation({turned.x(), turned.y(), turned.z(), turned.w()});
    // Read back from the node, not from Bullet: Step compares exactly, and a rounding on the way
    // would look like a move from outside.
    position = GetNode().Position();
    rotation = GetNode().Rotation();
}

RigidBody& RigidBody::SetSolid(Ref<Solid> value)
{
    solid = std::move(value);
    if (!IsActive()) return *this;
    // The shape is built only on enabling, so the body is made anew and loses its velocity and
    // spin. An inactive one takes the new solid when it is enabled.
    OnDisabled();
    OnEnabled();
    return *this;
}

RigidBody& RigidBody::SetHeld(bool value)
{
    isHeld = value;
    Apply();
    return *this;
}

RigidBody& RigidBody::SetGhost(bool value)
{
    isGhost = value;
    Apply();
    return *this;
}

RigidBody& RigidBody::SetWeightless(bool value)
{
    isWeightless = value;
    Apply();
    return *this;
}

RigidBody& RigidBody::SetMass(float value)
{
    mass = value;
    Apply();
    return *this;
}

RigidBody& RigidBody::SetDrag(float ofSpeed, float ofSpin)
{
    drag = ofSpeed;
    spinDrag = ofSpin;
    ApplyDrag();
    return *this;
}

RigidBody& RigidBody::SetSurface(float newFriction, float newBounce)
{
    friction = newFriction;
    bounce = newBounce;
    Apply();
    return *this;
}

Vector3 RigidBody::Velocity() const { return body ? world->Out(body->bullet.getLinearVelocity()) : Vector3(); }
// Radians a second, so the metre plays no part.
Vector3 RigidBody::Spin() const { return body ? FromBullet(body->bullet.getAngularVelocity()) : Vector3(); }

void RigidBody::SetVelocity(Vector3 value)
{
    // Setting a speed does not wake a body in Bullet, and a sleeping one would not move. Without a
    // body the value is lost.
    Wake();
    if (body) body->bullet.setLinearVelocity(world->In(value));
}

void RigidBody::SetSpin(Vector3 value)
{
    Wake();
    if (body) body->bullet.setAngularVelocity(ToBullet(value));
}

// Without a body it counts as resting, too.
bool RigidBody::IsResting() const { return !body || !body->bullet.isActive(); }
void RigidBody::Wake()
{
    if (body) body->bullet.activate(true);
}

bool RigidBody::Touches(unsigned layers) const
{
    bool isTouched = false;
    if (body)
        ForEachContact([&](RigidBody& other, const btPersistentManifold& contact)
        {
            // Distances are in metres and negative where the two overlap, so up to a centimetre of
            // air still counts as touching. Ghosts count as well, since they lack only the
            // response.
            for (int i = 0; i < contact.getNumContacts() && (layers >> other.GetNode().Layer() & 1); ++i)
                isTouched |= contact.getContactPoint(i).getDistance() <= 0.01f;
        });
    return isTouched;
}

}
