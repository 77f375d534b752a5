/*
 * Draws normal numbers by the Box-Muller transform and, for bounded ones, redraws until one fits.
 */
#include "foundation/utility/GaussianRandom.h"

#include "engine/core/Random.h"

#include <numbers>

namespace Q7NModule::Utility
{

double GaussianRandom::NextNormal()
{
    const auto unit = [] { return Engine::Random::Next() / 4294967296.0; }; // below 1, so that the logarithm is finite
    const double radius = std::sqrt(-2 * std::log(1 - unit()));
    return radius * std::sin(2 * std::numbers::pi * (1 - unit()));
}

double GaussianRandom::NextClamped(double mean, double stdDeviation, double min, double max)
{
    // Bounds that leave no room, such as min equal to max, use up every draw and yield the mean,
    // even where it lies outside them.
    for (int i = 0; i < RandomTryCount; ++i)
        if (const double x = Next(mean, stdDeviation); min < x && x < max) return x;
    return mean;
}

}
