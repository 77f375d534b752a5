#pragma once

#include "tools/toolkit/FlatMesh.h"
#include "tools/toolkit/Point.h"

namespace Toolkit
{

/// On which side of its line a ribbon lies. Outer is to the left of who goes along it.
NAMED_ENUM(LineOffset, Centered, Inner, Outer)

// A texture is stretched so that it repeats a whole number of times along a line, about `uvScale` times for each unit.

/// Empty when there are fewer than two points.
Engine::Ref<FlatMesh> CreateLineMesh(const std::vector<Engine::Vector3>& points, float lineWidth, float uvScale, bool flipY, bool closed,
                                     LineOffset offset);

/// A frame that grows outwards with Outer.
Engine::Ref<FlatMesh> CreateBoundMeshFromRect(const Engine::Rect& rect, float lineWidth, float radius, float uvScale, LineOffset offset);

/// Lines around a shape of cells and around its holes. The cell (x, y) has its middle at (x, y) * blockSize, and y grows upwards; no
/// coordinate may be negative. With Inner both lines lie outside: around the shape, and on the cells around a hole.
Engine::Ref<FlatMesh> CreateBoundMeshFromBlocks(const std::vector<Point>& blocks, Engine::Vector2 blockSize, float round, float lineWidth,
                                                float lineUVScale, LineOffset outsideLineOffset, LineOffset insideLineOffset);

/// The outline of a shape that a template draws, on the renderer beside it:
///     <FlatMeshRenderer color="berry.base"/>
///     <BlockOutline rows="###, #.#, ###" blockSize="80" lineWidth="10" round="20"/>
class BlockOutline final : public Engine::Component
{
    DESCRIBE(BlockOutline, Engine::Component, rows, blockSize, round, lineWidth, lineUVScale, outside, inside)

public:
    void BuildMesh();
    void SetLineWidth(float value)
    {
        lineWidth = value;
        BuildMesh();
    }

protected:
    void OnStarted() override { BuildMesh(); }

private:
    std::vector<std::string> rows; // the uppermost first; a point or a blank is a free cell
    Engine::Vector2 blockSize{1, 1};
    float round = 0, lineWidth = 1, lineUVScale = 1;
    LineOffset outside = LineOffset::Centered, inside = LineOffset::Centered;
};

/// Makes the outline on its node as wide as the node is enlarged when it starts.
class ConsistentWidth final : public Engine::Component
{
    DESCRIBE(ConsistentWidth, Engine::Component, multiplier)

protected:
    void OnStarted() override;

private:
    float multiplier = 1;
};

}
