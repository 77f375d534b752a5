#pragma once

#include "tools/toolkit/FlatMesh.h"

namespace Toolkit
{

// Simple shapes for the renderer of a mesh that lies beside them on their node.

/// A rectangle, with a colour for each corner if it has four: lower left, upper left, lower right, upper right.
class PlaneMeshObject final : public Engine::Component
{
    DESCRIBE(PlaneMeshObject, Engine::Component, region, uv, scale, colors)

public:
    Engine::Color GetColor() const { return colors.empty() ? Engine::Color() : colors.front(); }
    void SetColor(Engine::Color value); // of all corners; without colours it stays as it is
    void BuildMesh();

protected:
    void OnStarted() override { BuildMesh(); }

private:
    Engine::Rect region{-1, -1, 2, 2}, uv{0, 0, 1, 1};
    Engine::Vector3 scale{1, 1, 1};
    std::vector<Engine::Color> colors;
};

/// A disc or ring whose colour goes over into another towards its edge: a soft spot, a glow.
class PlaneRoundSpotObject final : public Engine::Component
{
    DESCRIBE(PlaneRoundSpotObject, Engine::Component, divideCount, innerRadius, outerRadius, innerColor, outerColor)

public:
    Engine::Color GetColor() const { return innerColor; }
    void SetColor(Engine::Color value) { SetColors(value, value); }
    void SetColorOuterBlur(Engine::Color value) { SetColors(value, value.WithAlpha(0)); } // fades away towards its edge
    void BuildMesh();

protected:
    void OnStarted() override { BuildMesh(); }

private:
    void SetColors(Engine::Color inner, Engine::Color outer);

    int divideCount = 36;
    float innerRadius = 0, outerRadius = 1; // without an inner one it is a disc
    Engine::Color innerColor, outerColor{0, 0, 0};
};

}
