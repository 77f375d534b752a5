#pragma once

#include "engine/core/Vector.h"

#include <string>
#include <string_view>
#include <vector>

namespace Engine
{

struct Color32
{
    uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr bool operator==(const Color32&) const = default;
};

constexpr uint8_t ToByte(float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); }
constexpr Color32 ToColor32(Color c) { return {ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a)}; }

/// From a colour that was multiplied by its alpha.
constexpr Color32 WithAlphaTakenOut(Color32 c)
{
    const auto whole = [&](int part) { return uint8_t(c.a > 0 ? std::min(part * 255 / c.a, 255) : part); };
    return {whole(c.r), whole(c.g), whole(c.b), c.a};
}

/// An image in memory: rows from the lowest up, alpha not multiplied in.
struct Picture
{
    int width = 0, height = 0;
    std::vector<Color32> pixels;

    Color32 At(int x, int y) const { return pixels.at(size_t(y) * size_t(width) + size_t(x)); }
    bool IsEmpty() const { return pixels.empty(); }

    /// Throws std::runtime_error when the bytes are no sound PNG.
    static Picture FromPng(std::string_view bytes);
    std::string ToPng() const;
};

}
