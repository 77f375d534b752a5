/*
 * Measures meshes, and gathers the enabled mesh renderers into the picture that a scene hands to
 * its painter. Renderers enter and leave one shared list as they are enabled and disabled; each
 * scene picks from it by layer, sorts by mesh and brings the places into its own space. Settled
 * things also become shadows and are weighed for how much lies on them. When many of them move at
 * once, the picture gets coarser and buried things are left out. The ray and the two SeenAt
 * conversions use the same eye, so touches agree with what is drawn.
 */
#include "engine/drawing/Mesh.h"

#include "engine/drawing/Canvas.h"
#include "engine/drawing/MeshPainter.h"
#include "engine/drawing/Painter.h"

namespace Engine
{

REGISTER(MeshRenderer)
REGISTER(MeshScene)

static std::vector<MeshRenderer*> meshesInPlay;
static constexpr size_t fewMoving = 20;

Mesh::Mesh(MeshFile source) : file(std::move(source))
{
    // The box starts inside out, so the first vertex sets both ends. Without vertices it would
    // stay so, and size is therefore left alone. The radius is measured from the mesh's origin,
    // not from the middle of the box.
    Vector3 least{1e9f, 1e9f, 1e9f}, most = -least;
    for (const MeshFile::Vertex& vertex : file.vertices)
    {
        const Vector3 p = vertex.position;
        least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
        radius = std::max(radius, p.Length());
    }
    if (!file.vertices.empty()) size = most - least;
}

Mesh::~Mesh()
{
    // The number is set when the mesh is first bound for drawing; one that was never drawn has
    // nothing to give back.
    if (vertexArray) MeshPainter::Forget(*this);
}

Ref<Mesh> Mesh::Read(std::string bytes, const std::string&) { return New<Mesh>(MeshFile::FromBytes(bytes)); }
Ref<Mesh> Mesh::Named(std::string_view name) { return Resources::Load<Mesh>(fmt::format("objects/{}", name)); }

void MeshRenderer::OnEnabled() { meshesInPlay.push_back(this); }
void MeshRenderer::OnDisabled() { std::erase(meshesInPlay, this); }

MeshScene::Ray MeshScene::RayAt(Vector2 screen) const
{
    const Matrix& place = GetNode().World();
    const Vector2 middle = GetNode().LocalRect().Center();
    const Vector3 eye = place.Point({middle.x, middle.y, -eyeDistance}),
                  seen = place.Point(ScreenToLocal(GetNode(), screen, Camera::Main()));
    return {eye, (seen - eye).Normalized()};
}

Vector3 MeshScene::SeenAt(Vector3 world) const
{
    // Things shrink with depth: with the eye at 2400, a point 100 off the middle at z = 600 is
    // seen at 100 * 2400 / 3000 = 80. The lower bound of 1 keeps points at or behind the eye from
    // dividing by zero or flipping over.
    const Vector3 here = GetNode().ToLocal(world);
    const Vector2 middle = GetNode().LocalRect().Center();
    return GetNode().ToWorld(middle + (Vector2(here) - middle) * (eyeDistance / std::max(eyeDistance + here.z, 1.f)));
}

Vector3 MeshScene::PlaceSeenAt(Vector3 seen, float z) const
{
    // SeenAt the other way round: 80 off the middle, for z = 600, leads back to 80 * 3000 / 2400 =
    // 100.
    const Vector2 middle = GetNode().LocalRect().Center();
    const Vector2 place = middle + (Vector2(GetNode().ToLocal(seen)) - middle) * ((eyeDistance + z) / eyeDistance);
    return GetNode().ToWorld({place.x, place.y, z});
}

/// How much of each lies below others, as balls see it. Tells which of them nobody sees any more.
static std::vector<bool> Cover(std::vector<MeshPicture::Thing>& things)
{
    constexpr float hidesAll = 2; // less leaves gaps
    std::vector<bool> hidden;
    for (MeshPicture::Thing& low : things)
    {
        float covered = 0;
        for (const MeshPicture::Thing& high : things)
        {
            const Vector3 way = high.place.origin - low.place.origin;
            const float reach = (low.radius + high.radius) * 0.8f, above = -way.z / reach;
            // Smaller z is nearer the viewer. This also skips the thing itself, whose distance is
            // 0.
            if (above <= 0) continue;
            const float size = std::min(high.radius / low.radius, 1.f);
            // Two equal balls of radius 50 have a reach of 80. One straight above the other by 80
            // adds 1, which makes covered 0.8; sideways distance and a smaller size make it less.
            covered += size * size * std::max(1 - Vector2(way).Length() / reach, 0.f) * std::min(above * 2, 1.f);
        }
        low.covered = std::min(covered * 0.8f, 1.f);
        hidden.push_back(covered > hidesAll);
    }
    return hidden;
}

void MeshScene::Draw(Painter& painter)
{
    const Matrix toScene = GetNode().World().Inverse();
    // The last frame's shadows are kept for the comparison below, and their old memory is used
    // again.
    std::swap(before, picture.shadows);
    picture.things.clear();
    picture.kinds.clear();
    picture.shadows.clear();

    static std::vector<const MeshRenderer*> seen;
    seen.clear();
    for (const MeshRenderer* one : meshesInPlay)
        if (one->mesh && layers.Has(one->GetNode().Layer())) seen.push_back(one);
    // Kinds below rely on this order: each mesh in one run, its plain things before its outlined
    // ones.
    std::ranges::stable_sort(seen, {}, [](const MeshRenderer* one) // what lies in front spares the drawing of what is behind
    { return std::tuple(one->mesh.Get(), one->outlineWidth > 0, one->GetNode().Position().z); });

    const auto thingOf = [&](const MeshRenderer& one)
    {
        // Only the x axis is measured for scale, so the radius fits nodes that are scaled evenly.
        const Matrix place = toScene * one.GetNode().World();
        return MeshPicture::Thing{
            place,           one.mesh->Radius() * place.x.Length(), one.outlineWidth, 0, ToColor32(one.tint), ToColor32(one.outline),
            one.mesh->Size()};
    };
    for (const MeshRenderer* one : seen)
        if (one->isSettled) picture.shadows.push_back(thingOf(*one));
    const std::vector<bool> hidden = Cover(picture.shadows);

    size_t moved = 0;
    // Places are compared by index. Of 40 settled things 21 must have moved to count as tumbling,
    // of 100 it takes 26.
    for (size_t i = 0; i < std::min(before.size(), picture.shadows.size()); ++i) moved += before[i].place != picture.shadows[i].place;
    const bool isTumbling = moved > fewMoving && moved * 4 > picture.shadows.size();
    picture.part = isTumbling ? 0.6f : 1;

    size_t settled = 0;
    for (const MeshRenderer* one : seen)
    {
        // Shadows were filled in the order of seen, so settled counts along both lists. It must be
        // read here before the next line moves it on, also for things that are then left out.
        const bool isHidden = isTumbling && one->isSettled && hidden[settled];
        const MeshPicture::Thing thing = one->isSettled ? picture.shadows[settled++] : thingOf(*one);
        if (isHidden) continue;
        if (picture.kinds.empty() || picture.kinds.back().mesh != one->mesh.Get())
            picture.kinds.push_back({one->mesh.Get(), picture.things.size(), 0, 0});
        ++(one->outlineWidth > 0 ? picture.kinds.back().outlined : picture.kinds.back().plain);
        picture.things.push_back(thing);
    }
    if (picture.things.empty()) return;
    picture.area = GetNode().LocalRect();
    picture.eyeDistance = eyeDistance;
    picture.floor = floor;
    painter.Draw(picture);
}

}
