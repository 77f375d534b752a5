/*
 * Builds sweets as physics bodies, lays them out, lets them fall and finds the one that is
 * touched. Down is +z throughout: the floor has the greatest z, and whatever lies higher has a
 * smaller one. Sweets are created held, so Add is followed by Stack or Spread, which give them
 * places, and then by Drop, which lets go of them. SetInHeap takes a sweet out of the physics, and
 * TakeBack returns it. Gravity belongs to the whole space, and both Drop and Shuffle change it for
 * a time, so the two should not overlap.
 */
#include "game/modes/match3d/Heap.h"

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "engine/scene/Layers.h"
#include "game/analytics/LogHelper.h"
#include "game/modes/match3d/Match3DParameterManager.h"
#include "game/modes/match3d/SizeData.h"

namespace Custom::Match3D
{

REGISTER(HeapObject)
REGISTER(Heap)

namespace
{

constexpr float earthsGravity = 981;
constexpr float wallHeight = 6000, wallThickness = 400;
constexpr float far = 10000; // as rays go

// The squares of p and q add up to 1, so the quaternion has unit length without being normalised:
// part 0.25 gives p = 0.866 and q = 0.5, and 0.75 + 0.25 = 1.
Quaternion AnyRotation() // each as likely as the next
{
    const float part = Random::Value(), a = 2 * Pi * Random::Value(), b = 2 * Pi * Random::Value();
    const float p = std::sqrt(1 - part), q = std::sqrt(part);
    return {p * std::sin(a), p * std::cos(a), q * std::sin(b), q * std::cos(b)};
}

}

// ---- a sweet

HeapObject& HeapObject::Create(std::string_view kind, Ptr<Node> parent)
{
    static std::map<std::string, Ref<Solid>, std::less<>> solids; // by kind: a mesh goes with its page, and another may take its address
    const Ref<Mesh> mesh = Mesh::Named(kind);
    if (!mesh) LogHelper::SendAssertLog("Match3DPlayPageLoader", fmt::format("{} does not exist", kind)); // a maker's own box may want it
    Ref<Solid>& solid = solids[std::string(kind)];
    // Sweets of one kind share one solid, which is built from the mesh's pieces when the first of
    // them is created.
    if (!solid) solid = Solid::Of(mesh->Pieces());

    const Match3DParameterManager& parameters = Match3DParameters();
    const Ref<Node> node = Node::Create(std::string(kind), parent);
    HeapObject& object = node->Add<HeapObject>();
    // DefaultScale looks the size up by the node's name, so the node has to bear the name of the
    // kind before this.
    node->SetScale(object.DefaultScale());
    node->SetLayer(Layers::Number(parameters.entityLayer));
    object.look = &node->Add<MeshRenderer>();
    object.look->SetMesh(mesh);
    object.body = &node->Add<RigidBody>();
    object.body->SetSurface(0.8f, 0).SetMass(parameters.mass).SetDrag(parameters.drag, parameters.angularDrag);
    object.body->SetHeld(true).SetSolid(solid);
    return object;
}

// This follows the scale that the node has now. TakeBack needs the radius at full size while the
// sweet may still be small, and therefore works it out from DefaultScale.
float HeapObject::Radius() const { return look->GetMesh()->Radius() * GetNode().Scale().x; }
float HeapObject::DefaultScale() const { return SizeDataLoader::Data().PlayScale(GetNode().Name()); }

void HeapObject::SetInHeap(bool value)
{
    isInHeap = value;
    body->SetEnabled(value);
    look->SetSettled(value);
}

// isInHeap stays as it was; it is the held ghost body that makes OnLateUpdate pass the sweet over
// and At refuse it.
void HeapObject::OnMagnet(std::string_view layer)
{
    body->SetEnabled(false); // what lay on it falls
    GetNode().SetLayer(Layers::Number(layer));
    body->SetHeld(true).SetGhost(true).SetEnabled(true);
}

// ---- the box

void Heap::OnCreated()
{
    space = &GetNode().GetOrAdd<PhysicsSpace>();
    space->SetCalm(true);
    const Match3DParameterManager& parameters = Match3DParameters();
    SetGravity(parameters.normalGravityScale);
    const Rect area = GetNode().LocalRect();
    const Vector2 middle = area.Center();
    // The middle of the walls lies half their height above the floor, so they stand on it and
    // reach 6000 up, which leaves room for the layers that Stack piles above the box.
    const float width = area.width + 2 * wallThickness, height = area.height + 2 * wallThickness, up = Depth() - wallHeight / 2;
    BuildWall(parameters.floorLayer, {middle.x, middle.y, Depth() + wallThickness / 2}, {width, height, wallThickness});
    for (const float side : {-1.f, 1.f})
    {
        // Half a thickness is added so that the inner face, not the middle, lies on the edge of
        // the opening: with a width of 1000 the middle is 700 aside, and 700 - 200 = 500.
        BuildWall(parameters.frontWallLayer, {middle.x + side * (area.width + wallThickness) / 2, middle.y, up},
                  {wallThickness, height, wallHeight});
        BuildWall(parameters.frontWallLayer, {middle.x, middle.y + side * (area.height + wallThickness) / 2, up},
                  {width, wallThickness, wallHeight});
    }
}

void Heap::BuildWall(std::string_view layer, Vector3 middle, Vector3 size)
{
    const Ref<Node> wall = Node::Create("Wall", GetNode());
    wall->SetLocalPosition(middle);
    wall->SetLayer(Layers::Number(layer));
    wall->Add<RigidBody>().SetHeld(true).SetSurface(0.8f, 0).SetSolid(Solid::Box(size));
}

float Heap::Depth() const { return Match3DParameters().boardMinZ; }
void Heap::SetGravity(float scale) { space->SetGravity({0, 0, earthsGravity * scale}); }

HeapObject& Heap::Add(std::string_view kind) { return *objects.emplace_back(&HeapObject::Create(kind, GetNode())); }

void Heap::Clear()
{
    // The list is emptied before the first node is destroyed, so nothing that runs meanwhile can
    // find a sweet that is half gone.
    for (const Ref<HeapObject>& object : std::exchange(objects, {})) object->GetNode().Destroy();
}

// Measures from the node's origin and not from the middle of the mesh, since the origin is what
// gets placed. Points from -1 to 3 along x give a half of 3 and a size of 6, so a lopsided mesh
// gets more room than it fills, but never too little.
Vector3 Heap::SizeOf(const HeapObject& object) const
{
    const Quaternion turned = object.GetNode().LocalRotation();
    Vector3 half;
    for (const auto& piece : object.Look().GetMesh()->Pieces())
        for (const Vector3 point : piece)
        {
            const Vector3 p = turned * point;
            half = {std::max(half.x, std::abs(p.x)), std::max(half.y, std::abs(p.y)), std::max(half.z, std::abs(p.z))};
        }
    return half * (2 * object.GetNode().Scale().x);
}

// Fills rows along x, rows into a layer along y, and layers upwards. Positions are known only when
// a layer is complete, because rows and layer are centred by their total size; until then a sweet
// waits in its row with the size it has as turned.
void Heap::Stack()
{
    const Rect area = GetNode().LocalRect();
    std::vector<HeapObject*> order;
    for (const Ref<HeapObject>& object : objects) order.push_back(object.Get());
    for (size_t i = order.size(); i > 1; --i) std::swap(order[i - 1], order[size_t(Random::Range(0, int(i)))]);

    struct Place
    {
        HeapObject* object;
        Vector3 size;
    };
    using Row = std::vector<Place>;
    const auto widthOf = [](const Row& row)
    { return std::accumulate(row.begin(), row.end(), 0.f, [](float sum, const Place& one) { return sum + one.size.x; }); };
    const auto heightOf = [](const Row& row)
    { return std::accumulate(row.begin(), row.end(), 0.f, [](float most, const Place& one) { return std::max(most, one.size.y); }); };
    // There is at least one row at any time, if only an empty one, so layer.back() is valid;
    // closeLayer keeps to this when it starts anew.
    std::vector<Row> layer(1);
    const auto heightOfRows = [&](size_t count)
    {
        return std::accumulate(layer.begin(), layer.begin() + std::ptrdiff_t(count), 0.f,
                               [&](float sum, const Row& row) { return sum + heightOf(row); });
    };

    float bottom = Depth();
    const auto closeLayer = [&] // in the middle of the box
    {
        float y = area.Center().y - heightOfRows(layer.size()) / 2, highest = 0;
        for (const Row& row : layer)
        {
            float x = area.Center().x - widthOf(row) / 2;
            for (const auto& [object, size] : row)
            {
                // Each sweet stands on the bottom of its layer, whatever its height. With bottom
                // at 100, sizes of 80 and 120 put the middles at z 60 and 40, and the next layer
                // begins at 100 - 120 = -20.
                object->GetNode().SetLocalPosition({x + size.x / 2, y + heightOf(row) / 2, bottom - size.z / 2});
                x += size.x;
                highest = std::max(highest, size.z);
            }
            y += heightOf(row);
        }
        bottom -= highest; // what began inside another would be thrown out of the box
        layer.assign(1, {});
    };
    for (HeapObject* object : order)
    {
        object->GetNode().SetLocalRotation(AnyRotation());
        object->Body().SetHeld(true);
        const Vector3 size = SizeOf(*object);
        // An empty row is never full, so a sweet wider than the box still gets a row to itself.
        const bool isRowFull = !layer.back().empty() && widthOf(layer.back()) + size.x > area.width;
        // Counts the rows that would lie below this sweet. In a box 1000 high with rows of 400 and
        // 350, a sweet 300 high fits into the second row, as 400 + 300 = 700; if that row is full,
        // 750 + 300 = 1050 is too much and a new layer begins.
        const float used = heightOfRows(isRowFull ? layer.size() : layer.size() - 1);
        // Without the test for used > 0, a sweet taller than the box would close a layer that may
        // still be empty.
        if (used > 0 && used + size.y > area.height) closeLayer();
        else if (isRowFull) layer.emplace_back();
        layer.back().push_back({object, size});
    }
    // The last layer is still open here, and its sweets have no position yet.
    closeLayer();
}

void Heap::Spread()
{
    // With no sweets there would be 0 columns, and the next lines would divide by it.
    if (objects.empty()) return;
    const Rect area = GetNode().LocalRect();
    const int columns = int(std::sqrt(float(objects.size())));
    // Rounded up, so that the last, partly filled row counts too: 10 sweets make 3 columns and 4
    // rows.
    const int rows = (int(objects.size()) + columns - 1) / columns; // so that none begins inside another
    for (int i = 0; i < int(objects.size()); ++i)
    {
        HeapObject& object = *objects[size_t(i)];
        object.Body().SetHeld(true);
        object.GetNode().SetLocalRotation(AnyRotation());
        object.GetNode().SetLocalPosition({area.x + area.width * (float(i % columns) + 0.5f) / float(columns),
                                           area.y + area.height * (float(i / columns) + 0.5f) / float(rows),
                                           Depth() - SizeOf(object).z / 2 - 2});
    }
}

// ---- how they fall

Task<> Heap::Drop()
{
    // The drop has a gravity and a drag of its own. The normal ones return when Settle has ended,
    // before the space is put to sleep, so that later moves start from them.
    const Match3DParameterManager& parameters = Match3DParameters();
    SetGravity(parameters.dropGravityScale);
    for (const Ref<HeapObject>& object : objects) object->Body().SetDrag(parameters.dropDrag, parameters.angularDrag).SetHeld(false);
    co_await Settle().OrThrow();
    SetGravity(parameters.normalGravityScale);
    for (const Ref<HeapObject>& object : objects) object->Body().SetDrag(parameters.drag, parameters.angularDrag);
    space->PutToSleep();
}

// Creeping slower than the limit counts as lying still, and so does an empty heap, since all_of is
// true for no elements.
bool Heap::IsStill() const
{
    const float slow = Match3DParameters().waitToDropStopSpeed;
    return std::ranges::all_of(objects, [slow](const Ref<HeapObject>& object)
    { return object->Body().IsResting() || object->Body().Velocity().Length() < slow; });
}

Task<> Heap::Settle()
{
    // The limit is taken before the three frames, so they count towards it. Those frames are
    // needed because a sweet just let go has no speed yet and would pass for still. When time runs
    // out the wait ends though some may still move, so callers cannot count on rest.
    const double end = Frame.Time + LongestDrop;
    co_await Frame.Frames(3, WhileInUse()); // until they have begun to fall
    co_await Frame.Until([this, end] { return Frame.Time >= end || IsStill(); }, WhileInUse());
}

void Heap::DropMore(HeapObject& object)
{
    const Rect area = GetNode().LocalRect();
    const float radius = object.Radius();
    float top = Depth();
    // Looks for the highest point, which is the smallest z. A sweet at z -100 with radius 50 gives
    // -150, and a new one of radius 40 starts at -190, just touching that height. Those out of the
    // heap are left out, as their nodes may be far above it.
    for (const Ref<HeapObject>& other : objects)
        if (other.Get() != &object && other->isInHeap) top = std::min(top, other->GetNode().LocalPosition().z - other->Radius());
    object.GetNode().SetLocalPosition(
        {Random::Range(area.x + radius, area.Right() - radius), Random::Range(area.y + radius, area.Top() - radius), top - radius});
    object.Body().SetHeld(false);
}

Task<> Heap::TakeBack(Ref<HeapObject> object)
{
    constexpr float revertDrag = 0.5f, longestWayOut = 1;
    const Match3DParameterManager& parameters = Match3DParameters();
    Node& node = object->GetNode();
    RigidBody& body = object->Body();
    const Rect area = GetNode().LocalRect();

    // from high above the middle of the box, down to what lies highest there
    const Vector3 from = node.Position();
    const float radius = object->Look().GetMesh()->Radius() * object->DefaultScale();
    const Vector2 column(std::clamp(GetNode().ToLocal(from).x, area.x + radius, area.Right() - radius), area.Center().y);
    const unsigned ground = Layers::Mask({parameters.entityLayer, parameters.floorLayer});
    // Cast before SetInHeap switches the body on again, or the sweet could be found as its own
    // landing place.
    const auto landing = space->Ray(GetNode().ToWorld({column.x, column.y, -far / 2}), {0, 0, 1}, far, ground);

    const float sizeBefore = node.Scale().x;
    node.SetScale(object->DefaultScale()); // which the body takes over
    object->SetInHeap(true);
    body.SetHeld(false);
    // With nothing to aim at, it just falls from where it is, already at full size.
    if (!landing) co_return;
    node.SetScale(sizeBefore);
    body.SetGhost(true).SetWeightless(true).SetDrag(revertDrag, parameters.angularDrag);
    // The way to a point one radius above the landing place, divided by the time for it: 600 units
    // in 0.5 seconds make a speed of 1200. Being weightless keeps the path straight; the drag
    // makes it a little slower than reckoned.
    body.SetVelocity((landing->point - Vector3(0, 0, radius) - from) / parameters.revertTime);
    body.SetSpin(node.Rotation() * Vector3(0, parameters.revertRotatePower, 0));
    co_await ScaleTo(node, object->DefaultScale(), parameters.revertScaleDuration).Ended(object->WhileInUse()).OrThrow();

    // A body that turned solid inside a wall would be pushed out hard, so it stays a ghost until
    // it is clear of the walls, though not longer than this second.
    const double end = Frame.Time + longestWayOut;
    co_await Frame.Until([&] { return Frame.Time >= end || !body.Touches(Layers::Mask({parameters.frontWallLayer})); },
                         object->WhileInUse());
    body.SetGhost(false).SetWeightless(false).SetDrag(parameters.drag, parameters.angularDrag);
}

Task<> Heap::Shuffle()
{
    using Engine::Random;
    const Match3DParameterManager& parameters = Match3DParameters();
    // The speed at which a throw against this gravity rises to shuffleMaxHeight, from v² = 2gh:
    // scale 1 and height 200 give about 626. Stronger throws are cut down to it.
    const float highest = std::sqrt(2 * earthsGravity * parameters.shuffleGravityScale * parameters.shuffleMaxHeight);
    SetGravity(parameters.shuffleGravityScale);
    for (const Ref<HeapObject>& object : objects)
    {
        if (!object->isInHeap) continue;
        const float force = std::min(Random::Range(parameters.shuffleMinForce, parameters.shuffleMaxForce), highest);
        const float power = Random::Range(parameters.shuffleMinRotatePower, parameters.shuffleMaxRotatePower);
        const Vector3 aside(Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f), 0);
        object->Body().SetVelocity(aside * (force / 2) - Vector3(0, 0, force));
        // The level part of the axis is at right angles to the sideways push, so a sweet tumbles
        // along its flight; the random z adds a twist.
        object->Body().SetSpin(Vector3(aside.y, -aside.x, Random::Range(-1.f, 1.f)) * power);
    }
    co_await Frame.Delay(parameters.shuffleGravityRollBackWaitTime, WhileInUse());
    SetGravity(parameters.dropGravityScale);
    co_await Settle().OrThrow();
    SetGravity(parameters.normalGravityScale);
    co_await Frame.Delay(parameters.shuffleWaitTime, WhileInUse());
}

/// What has got out of the box after all is dropped in again.
void Heap::OnLateUpdate()
{
    const Rect area = GetNode().LocalRect();
    for (const Ref<HeapObject>& object : objects)
    {
        const RigidBody& body = object->Body();
        // Sleeping and held bodies do not stray, and a ghost may pass through a wall on purpose
        // while TakeBack guides it.
        if (!body.IsActive() || body.IsResting() || body.IsHeld() || body.IsGhost()) continue;
        const Vector3 at = object->GetNode().LocalPosition();
        if (area.Contains(at) && at.z < Depth()) continue;
        object->GetNode().SetLocalPosition(Vector3(area.Center()) - Vector3(0, 0, 200));
        // With its old speed it would fly out again.
        object->Body().SetVelocity({});
    }
}

// ---- what a finger finds

HeapObject* Heap::At(const MeshScene& scene, Vector2 screen) const
{
    const Match3DParameterManager& parameters = Match3DParameters();
    const MeshScene::Ray ray = scene.RayAt(screen);
    const unsigned layer = Layers::Mask({isTaught ? parameters.tutorialLayer : parameters.entityLayer});
    auto hit = space->Ray(ray.from, ray.direction, far, layer);
    // The thick ray comes second, so a sweet hit exactly wins over a neighbour that is merely
    // near.
    if (!hit) hit = space->Ray(ray.from, ray.direction, far, layer, parameters.touchCorrectionRadius);
    return hit && !hit->body->IsGhost() ? hit->body->GetNode().Get<HeapObject>() : nullptr;
}

// Points are 40 apart and begin 20 from the edge, so an opening 200 wide has them at 20, 60, 100,
// 140 and 180. A sweet that shows only between them is not found; one hit several times is listed
// once, where it was first met.
std::vector<HeapObject*> Heap::Uncovered() const
{
    constexpr float cell = 40;
    const Rect area = GetNode().LocalRect();
    const unsigned layer = Layers::Mask({Match3DParameters().entityLayer});
    std::vector<HeapObject*> found;
    for (float y = area.y + cell / 2; y < area.Top(); y += cell)
        for (float x = area.x + cell / 2; x < area.Right(); x += cell)
        {
            const auto hit = space->Ray(GetNode().ToWorld({x, y, -far / 2}), {0, 0, 1}, far, layer);
            HeapObject* const object = hit ? hit->body->GetNode().Get<HeapObject>() : nullptr;
            if (object && std::ranges::find(found, object) == found.end()) found.push_back(object);
        }
    return found;
}

}
