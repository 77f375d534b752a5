/*
 * Turns lines of points into textured ribbons and outlines rectangles and shapes of cells with
 * them. For cells, CellGrid numbers the connected groups and gives the corners around each,
 * MakeRound cuts the right angles, CreateLineMesh makes the ribbon, and the ribbons are joined in
 * one mesh. BlockOutline reads its cells from rows of text and passes the mesh to ShowMesh. A
 * closed line has to end with its first point once more, since the neighbours across the seam are
 * found from that.
 */
#include "tools/toolkit/Outlines.h"

#include "foundation/logging/Q7NLogger.h"
#include "tools/toolkit/CellGrid.h"

#include <set>

namespace Toolkit
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Assertion;

REGISTER(BlockOutline)
REGISTER(ConsistentWidth)

static Vector3 LeftOf(Vector3 from, Vector3 to) { return Vector3(from.y - to.y, to.x - from.x).Normalized(); }

Ref<FlatMesh> CreateLineMesh(const std::vector<Vector3>& points, float lineWidth, float uvScale, bool flipY, bool closed, LineOffset offset)
{
    const size_t count = points.size();
    if (!Assertion::Check(count >= 2, fmt::format("VQTool.CreateLineMesh pos lenth fail : {}", count))) return {};

    std::vector<float> way{0};
    for (size_t i = 1; i < count; ++i) way.push_back(way.back() + Distance(points[i - 1], points[i]));
    // The length is rounded before it is scaled: 7.6 with a scale of 1 gives 8 repeats, spread
    // evenly over the true length.
    const float length = way.back(), repeats = std::trunc(length + 0.5f) * uvScale;

    // Where the ribbon starts, in widths to the left of the line. It ends one width further left,
    // so Inner covers -1 to 0 and Outer 0 to 1.
    const float low = offset == LineOffset::Centered ? -0.5f : offset == LineOffset::Inner ? -1 : 0;
    const Ref<FlatMesh> mesh = New<FlatMesh>();
    Vector3 before = closed ? LeftOf(points[count - 2], points[count - 1]) : Vector3();
    for (size_t i = 0; i < count; ++i)
    {
        const bool isLast = i + 1 == count;
        const Vector3 here = isLast ? before : LeftOf(points[i], points[i + 1]);
        const Vector3 side = isLast ? here : (before + here).Normalized();
        const float u = length > 0 ? repeats * way[i] / length : 0;
        mesh->vertices.push_back({points[i] + side * (low * lineWidth), {u, flipY ? 1.f : 0.f}, {}});
        mesh->vertices.push_back({points[i] + side * ((low + 1) * lineWidth), {u, flipY ? 0.f : 1.f}, {}});
        before = here;
    }
    // Point i owns the vertices 2i and 2i + 1, so a segment takes four in a row, as two triangles
    // that run with the clock.
    for (uint32_t i = 0; i + 2 < 2 * count; i += 2)
        for (const uint32_t corner : {0, 3, 2, 0, 1, 3}) mesh->triangles.push_back(i + corner);
    mesh->RecalculateBounds();
    return mesh;
}

/// Cuts the right-angled corners of a line whose end is its beginning.
static std::vector<Vector3> MakeRound(const std::vector<Vector3>& points, float radius)
{
    std::vector<Vector3> rounded;
    const size_t count = points.size();
    for (size_t i = 0; i < count; ++i)
    {
        const Vector3 point = points[i];
        const Vector3 a = (points.at(i == 0 ? count - 2 : i - 1) - point).Normalized(),
                      b = (points.at(i == 0 || i + 1 == count ? 1 : i + 1) - point).Normalized();
        // Both are unit vectors, so a product near 0 means a right angle. With radius 10 and arms
        // to the right and up, a corner at (0, 0) becomes (10, 0), (3, 3), (0, 10).
        if (std::abs(Dot(a, b)) < 0.1f)
            rounded.insert(rounded.end(), {point + a * radius, point + (a + b) * (radius * 0.3f), point + b * radius});
        else rounded.push_back(point);
    }
    return rounded;
}

Ref<FlatMesh> CreateBoundMeshFromRect(const Rect& rect, float lineWidth, float radius, float uvScale, LineOffset offset)
{
    // Up the left side first and so round with the clock, which puts the outside on the left.
    const Vector3 start(rect.x, rect.y);
    return CreateLineMesh(MakeRound({start, {rect.x, rect.Top()}, {rect.Right(), rect.Top()}, {rect.Right(), rect.y}, start}, radius),
                          lineWidth, uvScale, false, true, offset);
}

Ref<FlatMesh> CreateBoundMeshFromBlocks(const std::vector<Point>& blocks, Vector2 blockSize, float round, float lineWidth,
                                        float lineUVScale, LineOffset outsideLineOffset, LineOffset insideLineOffset)
{
    if (blocks.empty()) throw std::invalid_argument("an outline of no blocks");
    const int width = std::ranges::max(blocks, {}, &Point::x).x + 1, height = std::ranges::max(blocks, {}, &Point::y).y + 1;
    const Ref<FlatMesh> outline = New<FlatMesh>();
    const auto add = [&](const CellGrid& labels, int label, bool flipY, LineOffset offset)
    {
        std::vector<Vector3> line;
        // The corner (2, 1) is the upper right one of that cell, half a block beyond its middle:
        // with blocks of 80 it lies at (200, 120).
        for (const Point corner : labels.CreateEdgePointsForLabel(label))
            line.emplace_back((float(corner.x) + 0.5f) * blockSize.x, (float(corner.y) + 0.5f) * blockSize.y);
        if (!line.empty()) outline->Append(*CreateLineMesh(MakeRound(line, round), lineWidth, lineUVScale, flipY, true, offset));
    };

    const auto [shapes, last] = CellGrid::CreateBitMapFromBlocks(blocks, 1, 0, width, height).ConnectedComponentLabeling(true);
    for (int label = 1; label <= last; ++label) add(shapes, label, false, outsideLineOffset);

    const CellGrid free = CellGrid::CreateBitMapFromBlocks(blocks, 0, 1, width, height).ConnectedComponentLabeling(false).first;
    std::set<int> holes, open{0}; // what reaches the edge is no hole
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) (x == 0 || y == 0 || x + 1 == width || y + 1 == height ? open : holes).insert(free.Grid({x, y}));
    // A group with cells both on the edge and further in is in both sets, so it has to be looked
    // up in open as well.
    for (const int label : holes)
        if (!open.contains(label)) add(free, label, true, insideLineOffset);
    outline->RecalculateBounds();
    return outline;
}

void BlockOutline::BuildMesh()
{
    std::vector<Point> blocks;
    // The first row is the uppermost: of three rows it gets y 2.
    for (size_t row = 0; row < rows.size(); ++row)
        for (size_t x = 0; x < rows[row].size(); ++x)
            if (rows[row][x] != '.' && rows[row][x] != ' ') blocks.emplace_back(int(x), int(rows.size() - 1 - row));
    ShowMesh(GetNode(), CreateBoundMeshFromBlocks(blocks, blockSize, round, lineWidth, lineUVScale, outside, inside));
}

void ConsistentWidth::OnStarted()
{
    // SetLineWidth builds the mesh anew, so the width holds whichever of the two components starts
    // first.
    if (auto* line = GetNode().Get<BlockOutline>()) line->SetLineWidth(GetNode().WorldScale().x * multiplier);
}

}
