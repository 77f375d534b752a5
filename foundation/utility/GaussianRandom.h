#pragma once

namespace Q7NModule::Utility
{

/// Normally distributed numbers by the program's own chance.
struct GaussianRandom
{
    static constexpr int RandomTryCount = 500;

    static double NextNormal();
    static double Next(double mean, double stdDeviation) { return mean + stdDeviation * NextNormal(); }

    /// Strictly between the bounds; the mean itself when that many draws all missed.
    static double NextClamped(double mean, double stdDeviation, double min, double max);
};

}
