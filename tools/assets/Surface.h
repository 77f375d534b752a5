#pragma once

#include "engine/core/Vector.h"

#include <cstdint>
#include <functional>
#include <vector>

/// Triangles around a solid thing. A label, such as a material, stays with each corner.
struct Surface
{
    std::vector<Engine::Vector3> points;
    std::vector<int> labels;
    std::vector<uint32_t> triangles; // three numbers each

    /// Where the distance is 0, sampled in cubes of this size within half sizes of `reach`.
    static Surface Around(const std::function<float(Engine::Vector3)>& distance, float reach, float cube);

    /// Joins corners until so many triangles are left, those first that change the shape least. Borders between labels stay.
    void Simplify(size_t triangleCount);
};
