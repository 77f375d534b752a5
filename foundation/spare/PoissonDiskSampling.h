#pragma once

#include "engine/core/Vector.h"

#include <vector>

namespace Q7NModule::Utility
{

/// Spreads points in a rectangle at random, and yet none nearer to another than the distance, until there is no room for more:
///     for (const Vector2 place : PoissonDiskSampling::Sampling({}, {640, 800}, 60)) …
struct PoissonDiskSampling
{
    static constexpr int DefaultIterationPerPoint = 30; // places that are tried around each point; also for less than 1
    static std::vector<Engine::Vector2> Sampling(Engine::Vector2 bottomLeft, Engine::Vector2 topRight, float minimumDistance,
                                                 int iterationPerPoint = DefaultIterationPerPoint);
};

}
