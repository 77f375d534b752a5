#pragma once

#include <concepts>

namespace Engine
{

/// Says that something is under way, however it ends: in a flag, or in a count where several may be at a time.
///     const Underway flight(flying);
template <class Mark> struct [[nodiscard]] Underway
{
    explicit Underway(Mark& mark) : mark(mark)
    {
        if constexpr (std::same_as<Mark, bool>) mark = true;
        else ++mark;
    }
    ~Underway()
    {
        if constexpr (std::same_as<Mark, bool>) mark = false;
        else --mark;
    }
    Underway(const Underway&) = delete;
    Mark& mark;
};

}
