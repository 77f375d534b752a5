/*
 * Holds flat triangle shapes and draws them through a painter that takes four corners at a time.
 * FlatMeshRenderer turns its mesh into such pieces on the first draw after a mesh or sprite was
 * set; later draws only map the texture coordinates into the sprite's part of its surface. With a
 * sprite, triangles are first cut wherever a coordinate passes a whole number, so that each piece
 * stays within one repeat. The pieces are copies, so a mesh that is changed in place has to be set
 * again.
 */
#include "tools/toolkit/FlatMesh.h"

namespace Toolkit
{

using namespace Engine;

REGISTER(FlatMeshRenderer)

void FlatMesh::RecalculateBounds()
{
    bounds = {};
    if (vertices.empty()) return;
    Vector2 least = vertices.front().position, most = least;
    for (const Vertex& vertex : vertices)
    {
        least = {std::min(least.x, vertex.position.x), std::min(least.y, vertex.position.y)};
        most = {std::max(most.x, vertex.position.x), std::max(most.y, vertex.position.y)};
    }
    bounds = {least.x, least.y, most.x - least.x, most.y - least.y};
}

void FlatMesh::Append(const FlatMesh& other)
{
    // The other mesh numbers its corners from its own first vertex: with 4 vertices already here,
    // its 0, 1, 2 become 4, 5, 6, so the count is taken before the insertion. The bounds stay as
    // they were until RecalculateBounds is called.
    const auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    for (const uint32_t corner : other.triangles) triangles.push_back(first + corner);
}

Ref<Mesh> FlatMesh::ToSolid() const
{
    MeshFile file;
    for (const Vertex& vertex : vertices)
    {
        const Color32 color = ToColor32(vertex.color);
        file.vertices.push_back({vertex.position, {0, 0, -1}, {color.r, color.g, color.b, 0}, {color.r, color.g, color.b, 255}});
    }
    file.triangles = triangles;
    // Exchanging two corners turns a triangle the other way round: 0, 1, 3 becomes 0, 3, 1. Only
    // the copy changes.
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) std::swap(file.triangles[i + 1], file.triangles[i + 2]);
    return New<Mesh>(std::move(file));
}

void FlatMeshRenderer::SetMesh(Ref<FlatMesh> value)
{
    mesh = std::move(value);
    pieces.clear();
}

void FlatMeshRenderer::SetSprite(Ref<Sprite> value)
{
    sprite = std::move(value);
    pieces.clear();
}

using Polygon = std::vector<Painter::Corner>;

/// What lies on one side of a texture coordinate.
static Polygon PartOf(const Polygon& whole, float Vector2::* axis, float limit, bool above)
{
    Polygon part;
    for (size_t i = 0; i < whole.size(); ++i)
    {
        const Painter::Corner &a = whole[i], &b = whole[(i + 1) % whole.size()];
        const float from = above ? a.uv.*axis - limit : limit - a.uv.*axis, to = above ? b.uv.*axis - limit : limit - b.uv.*axis;
        if (from >= 0) part.push_back(a);
        if ((from > 0 && to < 0) || (from < 0 && to > 0))
        {
            // The signs differ here, so the divisor is not zero and t lies between 0 and 1. From
            // 0.5 to 2.5 with the limit 1, t is 0.25.
            const float t = from / (from - to);
            part.push_back({Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), Lerp(a.color, b.color, t)});
        }
    }
    return part;
}

static std::vector<Polygon> CutAtWholeNumbers(const Polygon& whole, float Vector2::* axis)
{
    float least = whole.front().uv.*axis, most = least;
    for (const Painter::Corner& corner : whole)
    {
        least = std::min(least, corner.uv.*axis);
        most = std::max(most, corner.uv.*axis);
    }
    std::vector<Polygon> parts;
    // Coordinates from 0.5 to 2.5 give three strips, from 0, 1 and 2. The second condition keeps a
    // polygon that lies wholly on one whole number, which would otherwise get no strip.
    for (float from = std::floor(least); from < most || parts.empty(); ++from)
    {
        Polygon part = PartOf(PartOf(whole, axis, from, true), axis, from + 1, false);
        for (Painter::Corner& corner : part) corner.uv.*axis -= from;
        parts.push_back(std::move(part));
    }
    return parts;
}

void FlatMeshRenderer::Cut()
{
    // A fan around the first corner, two triangles to a piece: five corners give 0, 1, 2, 3 and
    // then 0, 3, 4, 4.
    const auto add = [&](const Polygon& polygon)
    {
        for (size_t i = 1; i + 1 < polygon.size(); i += 2)
            pieces.push_back({{polygon[0], polygon[i], polygon[i + 1], polygon[std::min(i + 2, polygon.size() - 1)]}});
    };
    for (size_t i = 0; i + 2 < mesh->triangles.size(); i += 3)
    {
        Polygon triangle;
        for (size_t corner = i; corner < i + 3; ++corner)
        {
            const FlatMesh::Vertex& vertex = mesh->vertices.at(mesh->triangles[corner]);
            triangle.push_back({vertex.position, vertex.uv, vertex.color});
        }
        // A column with fewer than three corners has no area, and an empty one has no first corner
        // for the second cut to start from.
        if (!sprite) add(triangle);
        else
            for (const Polygon& column : CutAtWholeNumbers(triangle, &Vector2::x))
                if (column.size() > 2)
                    for (const Polygon& part : CutAtWholeNumbers(column, &Vector2::y)) add(part);
    }
}

void FlatMeshRenderer::Draw(Painter& painter)
{
    if (!mesh) return;
    if (pieces.empty()) Cut();
    Surface surface;
    Rect part;
    if (sprite)
    {
        painter.Prepare(*sprite, 1);
        surface = sprite->From();
        part = sprite->Part();
    }
    for (const Piece& piece : pieces)
    {
        Piece placed = piece;
        for (Painter::Corner& corner : placed.corners) corner.uv = {part.x + part.width * corner.uv.x, part.y + part.height * corner.uv.y};
        painter.Draw(surface, placed.corners);
    }
}

void ShowMesh(const Node& node, Ref<FlatMesh> mesh)
{
    if (auto* const flat = node.Get<FlatMeshRenderer>()) return flat->SetMesh(std::move(mesh));
    if (auto* const solid = node.Get<MeshRenderer>()) return solid->SetMesh(mesh->ToSolid());
    throw std::logic_error(fmt::format("{} has nothing that shows a mesh", node.Path()));
}

}
