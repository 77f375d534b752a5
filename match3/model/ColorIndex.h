#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// The colour of a piece: a number from 0 that the game gives a meaning, or one of the reserved ones.
class ColorIndex
{
public:
    static const ColorIndex NONE, ALL, RANDOM, NO_COLOR;

    constexpr ColorIndex() = default; // NONE
    explicit constexpr ColorIndex(int value) : value(value) {}

    constexpr int Value() const { return value; }
    std::string ToString() const { return std::to_string(value); }

    constexpr auto operator<=>(const ColorIndex&) const = default;

private:
    int value = std::numeric_limits<int>::min();
};

inline constexpr ColorIndex ColorIndex::NONE{}, ColorIndex::ALL{-3}, ColorIndex::RANDOM{-2}, ColorIndex::NO_COLOR{-1};

inline Engine::Json WriteOwnJson(ColorIndex color) { return color.Value(); }
inline void ReadOwnJson(ColorIndex& color, const Engine::Json& json)
{
    int value = 0;
    Engine::FromJson(value, json);
    color = ColorIndex(value);
}

}

template <> struct std::hash<Gildrake::ColorIndex>
{
    size_t operator()(Gildrake::ColorIndex color) const { return size_t(color.Value()); }
};
