#pragma once

namespace Engine
{

/// What drawing may cost. Play is the same whatever is set here.
struct Quality
{
    /// Low takes one size of a sprite where Medium blends two.
    enum class Level { Medium, Low };
    static inline Level CurrentLevel = Level::Medium;

    static inline int TargetFrameRate = 60; // pictures a second, at most

    /// The picture is drawn with no more dots an inch than this share of TargetDpi, and stretched over the screen.
    static constexpr float TargetDpi = 1000;
    static float FixedDpiFactor() { return fixedDpiFactor; }
    static void SetFixedDpiFactor(float factor, float screenDpi)
    {
        fixedDpiFactor = factor;
        resolutionScale = factor > 0 && factor * TargetDpi < screenDpi ? factor * TargetDpi / screenDpi : 1;
    }
    static float ResolutionScale() { return resolutionScale; }

private:
    static inline float fixedDpiFactor = 1, resolutionScale = 1;
};

}
