#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/EntityWithParameter.h"

namespace Gildrake
{

/// A place on a path: where in it, and the sides through which the path comes in and leaves.
struct PathPlace
{
    PathType type;
    Direction input, output;
};

/// The place of each tile of a path that is drawn along them. Its ends are straight; a path of one tile runs from left to right.
inline PathPlace PathPlaceAlong(const std::vector<Tile*>& tiles, size_t position)
{
    const bool isFirst = position == 0, isLast = position + 1 == tiles.size();
    if (isFirst && isLast) return {PathType::SINGLE, Direction::LEFT, Direction::RIGHT};

    const auto towards = [&](size_t other)
    { return Engine::Guard([&] { return tiles[position]->GetDirection(*Ptr<Tile>(tiles[other])); }); };
    const Direction back = isFirst ? Direction::NONE : towards(position - 1);
    const Direction on = isLast ? Direction::NONE : towards(position + 1);
    if (isFirst) return {PathType::BEGIN, Opposite(on), on};
    if (isLast) return {PathType::END, back, Opposite(back)};
    return {PathType::MIDDLE, back, on};
}

/// An entity that is one tile of a path; its record holds the place.
template <std::derived_from<Entity> Base, class Interface = IPath> class PathEntity : public Base, public Interface
{
public:
    Direction Input() const override { return this->parameter.input; }
    Direction Output() const override { return this->parameter.output; }
    PathType Type() const override { return this->parameter.type; }
    void SetInput(Direction input) { this->parameter.input = input; }
    void SetOutput(Direction output) { this->parameter.output = output; }
    void SetType(PathType type) { this->parameter.type = type; }
    void SetPlace(const PathPlace& place)
    {
        SetType(place.type);
        SetInput(place.input);
        SetOutput(place.output);
    }

protected:
    using Base::Base;
};

}
