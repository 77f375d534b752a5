/*
 * Finds the colliders at a point, in a circle or along a ray, and tells listeners when contacts
 * begin and end. Enabled colliders stand in one shared list, which the questions and the step both
 * walk. Outlines are worked out anew from the node for each test, so a moved node needs no notice.
 * The step compares what overlaps now with what each watcher remembers as touching, and reports
 * the differences.
 */
#include "engine/physics/Collider.h"

#include "engine/core/Describe.h"
#include "engine/core/Program.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Node.h"

namespace Engine
{

REGISTER(Collider)

namespace
{

std::vector<Collider*> all;

// The shift binds before the &: layer 3 with the mask 8 gives 8 >> 3 = 1, so it is in.
bool IsIn(const Collider& collider, unsigned layers) { return layers >> collider.GetNode().Layer() & 1; }

/// How far two convex outlines are apart along the normals of the first; above 0 when one of them parts them.
float Gap(std::span<const Vector2> a, std::span<const Vector2> b)
{
    // The corners must run counter-clockwise, for then (y, -x) of a side points outwards. A square
    // from 0 to 1 and another from 3 to 4 along x: the right side has the normal (1, 0), outside
    // is 1, nearest is 3, the gap 2. As only the sides of the first are tried, two boxes need a
    // call each way round.
    float widest = -1e9f;
    for (size_t i = 0; i < a.size(); ++i)
    {
        const Vector2 side = a[(i + 1) % a.size()] - a[i], normal = Vector2(side.y, -side.x).Normalized();
        float outside = -1e9f, nearest = 1e9f;
        for (const Vector2 point : a) outside = std::max(outside, Dot(point, normal));
        for (const Vector2 point : b) nearest = std::min(nearest, Dot(point, normal));
        widest = std::max(widest, nearest - outside);
    }
    return widest;
}

bool HasArea(std::span<const Vector2, 4> box)
{
    const Vector2 a = box[1] - box[0], b = box[3] - box[0];
    return a.x * b.y - a.y * b.x != 0;
}

float DistanceToSide(Vector2 point, Vector2 a, Vector2 b)
{
    const Vector2 way = b - a;
    // Clamping keeps the nearest point between the ends. The lower bound avoids 0 / 0 for a side
    // without length, which then counts as the point a.
    const float t = std::clamp(Dot(point - a, way) / std::max(Dot(way, way), 1e-9f), 0.f, 1.f);
    return (point - a - way * t).Length();
}

}

void Collider::SetBox(Vector2 newOffset, Vector2 newSize)
{
    shape = ColliderShape::Box;
    offset = newOffset;
    size = newSize;
}

void Collider::SetCircle(Vector2 newOffset, float radius)
{
    shape = ColliderShape::Circle;
    offset = newOffset;
    size = {radius * 2, radius * 2};
}

void Collider::OnEnabled() { all.push_back(this); }

void Collider::OnDisabled()
{
    std::erase(all, this);
    IContact* const listener = GetNode().Get<IContact>();
    // The list is emptied before the listener hears of it, so whatever the listener does finds no
    // old contacts here. Watchers that remember this collider notice in their next Step.
    for (const Weak<Collider>& other : std::exchange(touching, {}))
        if (listener) Guard([&] { listener->OnContactEnded(other); });
}

Collider::Outline Collider::GetOutline() const
{
    // A size of exactly zero stands for the node's rectangle, and the offset then plays no part.
    const Rect area = size == Vector2() ? GetNode().LocalRect() : Rect{offset.x - size.x / 2, offset.y - size.y / 2, size.x, size.y};
    const Matrix& world = GetNode().World();
    // Zeroed, so that a box keeps the radius 0 by which the tests tell it from a circle.
    Outline outline{};
    outline.center = world.Point(area.Center());
    if (shape == ColliderShape::Circle) outline.radius = world.Direction({area.width / 2, 0, 0}).Length();
    else
    {
        const Vector3 corners[4] = {{area.x, area.y}, {area.Right(), area.y}, {area.Right(), area.Top()}, {area.x, area.Top()}};
        for (int i = 0; i < 4; ++i) outline.corners[i] = world.Point(corners[i]);
        const Vector2 a = outline.corners[1] - outline.corners[0], b = outline.corners[3] - outline.corners[0];
        // Gap needs this direction. Sides (-2, 0) and (0, 1) give -2; after the swap they are (0,
        // 1) and (-2, 0) and give 2.
        if (a.x * b.y - a.y * b.x < 0) std::swap(outline.corners[1], outline.corners[3]); // mirrored: turn it round again
    }
    return outline;
}

bool Collider::Contains(Vector2 world) const { return OverlapsCircle(world, 0); }

bool Collider::OverlapsCircle(Vector2 world, float radius) const
{
    const Outline outline = GetOutline();
    if (outline.radius > 0) return (world - outline.center).Length() <= outline.radius + radius;
    // Catches a centre inside the box, which may be farther than the radius from all four sides;
    // the loop below catches the rest.
    if (HasArea(outline.corners) && Gap(outline.corners, {&world, 1}) <= 0) return true; // one that is scaled to nothing has no sides
    for (int i = 0; i < 4; ++i)
        if (DistanceToSide(world, outline.corners[i], outline.corners[(i + 1) % 4]) <= radius) return true;
    return false;
}

bool Collider::Overlaps(const Collider& other) const
{
    const Outline a = GetOutline(), b = other.GetOutline();
    if (a.radius > 0) return other.OverlapsCircle(a.center, a.radius);
    if (b.radius > 0) return OverlapsCircle(b.center, b.radius);
    return Gap(a.corners, b.corners) <= 0 && Gap(b.corners, a.corners) <= 0;
}

std::optional<float> Collider::Enter(Vector2 from, Vector2 way) const
{
    if (Contains(from)) return 0;
    const Outline outline = GetOutline();
    if (outline.radius > 0)
    {
        const Vector2 to = from - outline.center;
        // Solves |to + way * t| = radius. With radius 1 around the origin, from (-3, 0) along (4,
        // 0): a = 16, b = -24, c = 8, root = 64, so t = (24 - 8) / 32 = 0.5, at (-1, 0). The
        // smaller root is the way in.
        const float a = Dot(way, way), b = 2 * Dot(to, way), c = Dot(to, to) - outline.radius * outline.radius, root = b * b - 4 * a * c;
        if (a <= 0 || root < 0) return std::nullopt;
        const float t = (-b - std::sqrt(root)) / (2 * a);
        return t >= 0 && t <= 1 ? std::optional(t) : std::nullopt;
    }
    std::optional<float> nearest;
    for (int i = 0; i < 4; ++i)
    {
        const Vector2 a = outline.corners[i], side = outline.corners[(i + 1) % 4] - a, to = a - from;
        const float cross = way.x * side.y - way.y * side.x;
        // Parallel to this side; a ray that meets the box there crosses a neighbouring side as
        // well.
        if (std::abs(cross) < 1e-9f) continue;
        const float t = (to.x * side.y - to.y * side.x) / cross, u = (to.x * way.y - to.y * way.x) / cross;
        if (t >= 0 && t <= 1 && u >= 0 && u <= 1 && (!nearest || t < *nearest)) nearest = t;
    }
    return nearest;
}

static std::vector<Collider*> Find(unsigned layers, const std::function<bool(const Collider&)>& isHit)
{
    std::vector<Collider*> found;
    for (Collider* collider : all)
        if (IsIn(*collider, layers) && isHit(*collider)) found.push_back(collider);
    // The greatest z comes first, and equals keep the order in which they were enabled. At relies
    // on this when it takes the front.
    std::ranges::stable_sort(found, std::greater(), [](const Collider* collider) { return collider->GetNode().Position().z; });
    return found;
}

Collider* Physics2D::At(Vector2 world, unsigned layers)
{
    const std::vector<Collider*> found = AllAt(world, layers);
    return found.empty() ? nullptr : found.front();
}

std::vector<Collider*> Physics2D::AllAt(Vector2 world, unsigned layers)
{
    return Find(layers, [&](const Collider& collider) { return collider.Contains(world); });
}

std::vector<Collider*> Physics2D::AllInCircle(Vector2 world, float radius, unsigned layers)
{
    return Find(layers, [&](const Collider& collider) { return collider.OverlapsCircle(world, radius); });
}

std::vector<Physics2D::Hit> Physics2D::Ray(Vector2 from, Vector2 direction, float length, unsigned layers)
{
    // As way is as long as the ray, t is a part of it: 0.5 of a length of 10 is a distance of 5.
    const Vector2 way = direction.Normalized() * length;
    std::vector<Hit> hits;
    for (Collider* collider : all)
        if (IsIn(*collider, layers))
            if (const std::optional<float> t = collider->Enter(from, way)) hits.push_back({collider, from + way * *t, *t * length});
    std::ranges::stable_sort(hits, {}, &Hit::distance);
    return hits;
}

void Physics2D::Step()
{
    std::vector<Ref<Collider>> watchers; // most boards have none
    for (Collider* collider : all)
        if (collider->noticesContacts) watchers.emplace_back(collider);
    for (const Ref<Collider>& held : watchers)
    {
        Collider* const watcher = held.Get();
        if (!held || !watcher->IsActive()) continue;
        IContact* const listener = watcher->GetNode().Get<IContact>();
        if (!listener) continue;
        // Walks a copy, as the list shrinks inside the loop and a listener may change it too. Ends
        // are told before beginnings.
        for (const Weak<Collider>& other : std::vector(watcher->touching))
        {
            if (other && other->IsActive() && watcher->Overlaps(*other)) continue;
            std::erase_if(watcher->touching, [&](const Weak<Collider>& one) { return one.IfAlive() == other.IfAlive(); });
            Guard([&] { listener->OnContactEnded(other); });
        }
        for (Collider* other : std::vector(all))
        {
            if (other == watcher || !held || !watcher->IsActive()) continue;
            // A listener may have disabled or destroyed colliders since the copy was made, so the
            // pointer is looked up in the living list before it is followed.
            if (std::ranges::find(all, other) == all.end() || !watcher->Overlaps(*other)) continue;
            if (std::ranges::any_of(watcher->touching, [&](const Weak<Collider>& one) { return one.IfAlive() == other; })) continue;
            // Remembered before the listener is called, so that the contact is already on record
            // whatever the listener does.
            watcher->touching.emplace_back(other);
            Guard([&] { listener->OnContactBegan(*other); });
        }
    }
}

static const AtStart install(StartStage::Earliest, []
{
    Program::At(FrameStage::Updates, Physics2D::Step);
    Program::At(FrameStage::Updates, PhysicsSpace::StepAll);
}, 2);

}
