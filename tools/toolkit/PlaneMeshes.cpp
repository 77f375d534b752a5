/*
 * Builds a rectangle, and a disc or ring, as flat meshes and hands them to the renderer on the
 * same node through ShowMesh. Both components build when they start and again when a setter brings
 * a new colour. The setters return early when the colour they compare is nearly the same, which
 * spares a new mesh on repeated calls.
 */
#include "tools/toolkit/PlaneMeshes.h"

namespace Toolkit
{

using namespace Engine;

REGISTER(PlaneMeshObject)
REGISTER(PlaneRoundSpotObject)

static bool IsSame(Color a, Color b)
{
    const Color way = a + b * -1;
    return way.r * way.r + way.g * way.g + way.b * way.b + way.a * way.a < 1e-5f * 1e-5f;
}

void PlaneMeshObject::SetColor(Color value)
{
    if (colors.empty() || IsSame(value, GetColor())) return;
    std::ranges::fill(colors, value);
    BuildMesh();
}

void PlaneMeshObject::BuildMesh()
{
    const Ref<FlatMesh> mesh = New<FlatMesh>();
    // With x in the outer loop the vertices come in the order of the colours, so the count of
    // vertices so far is also the number of the colour.
    for (const float x : {0.f, 1.f})
        for (const float y : {0.f, 1.f})
            mesh->vertices.push_back({{(region.x + region.width * x) * scale.x, (region.y + region.height * y) * scale.y},
                                      {uv.x + uv.width * x, uv.y + uv.height * y},
                                      colors.size() == 4 ? colors[mesh->vertices.size()] : Color()});
    mesh->triangles = {0, 1, 3, 0, 3, 2};
    mesh->RecalculateBounds();
    ShowMesh(GetNode(), mesh);
}

void PlaneRoundSpotObject::SetColors(Color inner, Color outer)
{
    if (IsSame(inner, innerColor)) return;
    innerColor = inner;
    outerColor = outer;
    BuildMesh();
}

void PlaneRoundSpotObject::BuildMesh()
{
    const Ref<FlatMesh> mesh = New<FlatMesh>();
    const bool isRing = innerRadius > 0;
    const auto count = uint32_t(std::max(divideCount, 0));
    for (uint32_t i = 0; i < count; ++i)
    {
        // With 36 steps the points are 10 degrees apart and start at 5; sine for x and cosine for
        // y let them run with the clock from the top.
        const float angle = (float(i) + 0.5f) * (2 * Pi / float(count));
        const Vector3 way(std::sin(angle), std::cos(angle));
        if (isRing) mesh->vertices.push_back({way * innerRadius, {}, innerColor});
        mesh->vertices.push_back({way * outerRadius, {}, outerColor});
        const uint32_t next = (i + 1) % count;
        if (isRing)
            for (const uint32_t corner : {2 * i, 2 * i + 1, 2 * next + 1, 2 * i, 2 * next + 1, 2 * next}) mesh->triangles.push_back(corner);
        else
            for (const uint32_t corner : {count, i, next}) mesh->triangles.push_back(corner);
    }
    // The centre comes after the rim, so its number is count, which the triangles above already
    // use.
    if (!isRing) mesh->vertices.push_back({{}, {}, innerColor});
    mesh->bounds = {-outerRadius / 2, -outerRadius / 2, outerRadius, outerRadius};
    ShowMesh(GetNode(), mesh);
}

}
