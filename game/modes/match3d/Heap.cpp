#include "game/modes/match3d/Heap.h"

#include "engine/core/Random.h"
#include "engine/scene/Layers.h"

namespace Custom::Match3D
{

REGISTER(HeapObject)
REGISTER(Heap)

namespace
{

constexpr float gravity = 981, droppingGravity = 3 * gravity; // so that nobody waits for sweets that float down
constexpr float wallHeight = 6000, wallThickness = 400;
constexpr float far = 10000; // as rays go

}

// ---- a sweet

HeapObject& HeapObject::Create(std::string_view kind, float size, Ptr<Node> parent)
{
    static std::map<const Mesh*, Ref<Solid>> solids;
    const Ref<Mesh> mesh = Mesh::Named(kind);
    Ref<Solid>& solid = solids[mesh.Get()];
    if (!solid) solid = Solid::Of(mesh->Pieces());

    const Ref<Node> node = Node::Create(std::string(kind), parent);
    node->SetScale(size);
    node->SetLayer(Layers::Number(Heap::ObjectLayer));
    HeapObject& object = node->Add<HeapObject>();
    object.look = &node->Add<MeshRenderer>();
    object.look->SetMesh(mesh);
    object.body = &node->Add<RigidBody>();
    object.body->SetSurface(0.8f, 0).SetDrag(0.3f, 0.6f).SetHeld(true).SetSolid(solid);
    return object;
}

float HeapObject::Radius() const { return look->GetMesh()->Radius() * GetNode().Scale().x; }

void HeapObject::SetInHeap(bool value)
{
    body->SetEnabled(value);
    look->SetSettled(value);
}

// ---- the box

void Heap::OnCreated()
{
    space = &GetNode().GetOrAdd<PhysicsSpace>();
    space->SetCalm(true);
    space->SetGravity({0, 0, gravity});
    const Rect area = GetNode().LocalRect();
    const Vector2 middle = area.Center();
    const float width = area.width + 2 * wallThickness, height = area.height + 2 * wallThickness, up = depth - wallHeight / 2;
    BuildWall({middle.x, middle.y, depth + wallThickness / 2}, {width, height, wallThickness});
    for (const float side : {-1.f, 1.f})
    {
        BuildWall({middle.x + side * (area.width + wallThickness) / 2, middle.y, up}, {wallThickness, height, wallHeight});
        BuildWall({middle.x, middle.y + side * (area.height + wallThickness) / 2, up}, {width, wallThickness, wallHeight});
    }
}

void Heap::BuildWall(Vector3 middle, Vector3 size)
{
    const Ref<Node> wall = Node::Create("Wall", GetNode());
    wall->SetLocalPosition(middle);
    wall->SetLayer(Layers::Number("Match3DWall"));
    wall->Add<RigidBody>().SetHeld(true).SetSurface(0.8f, 0).SetSolid(Solid::Box(size));
}

HeapObject& Heap::Add(std::string_view kind, float size) { return *objects.emplace_back(&HeapObject::Create(kind, size, GetNode())); }

void Heap::Clear()
{
    for (const Ref<HeapObject>& object : std::exchange(objects, {})) object->GetNode().Destroy();
}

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

void Heap::Stack()
{
    const Rect area = GetNode().LocalRect();
    std::vector<HeapObject*> order;
    for (const Ref<HeapObject>& object : objects) order.push_back(object.Get());
    for (size_t i = order.size(); i > 1; --i) std::swap(order[i - 1], order[size_t(Engine::Random::Range(0, int(i)))]);

    struct Place
    {
        HeapObject* object;
        Vector3 size, corner;
    };
    std::vector<Place> row;
    float used = 0, rowHeight = 0, layerUsed = 0, layerHeight = 0, bottom = depth;
    const auto closeRow = [&]
    {
        const float gap = (area.width - used) / float(row.size() + 1); // they stand as far apart as there is room
        for (size_t i = 0; i < row.size(); ++i)
            row[i].object->GetNode().SetLocalPosition(row[i].corner + row[i].size / 2 + Vector3(gap * float(i + 1), 0, -row[i].size.z));
        row.clear();
        layerUsed += rowHeight;
        used = rowHeight = 0;
    };
    for (HeapObject* object : order)
    {
        const auto part = [] { return Engine::Random::Range(-1.f, 1.f); };
        object->GetNode().SetLocalRotation(Quaternion::AngleAxis(part() * 180, {part(), part(), part() + 0.01f}));
        object->Body().SetHeld(true);
        const Vector3 size = SizeOf(*object);
        if (!row.empty() && used + size.x > area.width) closeRow();
        if (layerUsed > 0 && layerUsed + size.y > area.height)
        {
            if (!row.empty()) closeRow();
            bottom -= layerHeight;
            layerUsed = layerHeight = 0;
        }
        row.push_back({object, size, {area.x + used, area.y + layerUsed, bottom}});
        used += size.x;
        rowHeight = std::max(rowHeight, size.y);
        layerHeight = std::max(layerHeight, size.z);
    }
    if (!row.empty()) closeRow();
}

void Heap::Spread()
{
    if (objects.empty()) return;
    const Rect area = GetNode().LocalRect();
    const int columns = int(std::sqrt(float(objects.size()))), rows = (int(objects.size()) + columns - 1) / columns;
    for (int i = 0; i < int(objects.size()); ++i)
    {
        HeapObject& object = *objects[size_t(i)];
        object.Body().SetHeld(true);
        object.GetNode().SetLocalRotation({});
        object.GetNode().SetLocalPosition({area.x + area.width * (float(i % columns) + 0.5f) / float(columns),
                                           area.y + area.height * (float(i / columns) + 0.5f) / float(rows),
                                           depth - SizeOf(object).z / 2 - 2});
    }
}

Task<> Heap::Drop()
{
    space->SetGravity({0, 0, droppingGravity});
    for (const Ref<HeapObject>& object : objects) object->Body().SetHeld(false);
    const double end = Frame.Time + LongestDrop;
    co_await Frame.Until([this, end]
    { return Frame.Time >= end || std::ranges::all_of(objects, [](const Ref<HeapObject>& object) { return object->Body().IsResting(); }); },
                         WhileInUse());
    space->SetGravity({0, 0, gravity});
    space->PutToSleep();
}

/// What has got out of the box after all is dropped in again.
void Heap::OnLateUpdate()
{
    const Rect area = GetNode().LocalRect();
    for (const Ref<HeapObject>& object : objects)
    {
        if (!object->Body().IsActive() || object->Body().IsResting() || object->Body().IsHeld()) continue;
        const Vector3 at = object->GetNode().LocalPosition();
        if (area.Contains(at) && at.z < depth) continue;
        object->GetNode().SetLocalPosition(Vector3(area.Center()) - Vector3(0, 0, 200));
        object->Body().SetVelocity({});
    }
}

HeapObject* Heap::At(const MeshScene& scene, Vector2 screen, float fingerRadius) const
{
    const MeshScene::Ray ray = scene.RayAt(screen);
    const unsigned layer = Layers::Mask({touchLayer});
    auto hit = space->Ray(ray.from, ray.direction, far, layer);
    if (!hit) hit = space->Ray(ray.from, ray.direction, far, layer, fingerRadius);
    return hit ? hit->body->GetNode().Get<HeapObject>() : nullptr;
}

std::vector<HeapObject*> Heap::Uncovered() const
{
    constexpr float cell = 40;
    const Rect area = GetNode().LocalRect();
    const unsigned layer = Layers::Mask({ObjectLayer});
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
