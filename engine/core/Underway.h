#pragma once

namespace Engine
{

/// Counts something that is under way, however it ends:
///     const Underway flight(flying);
struct [[nodiscard]] Underway
{
    explicit Underway(int& count) : count(count) { ++count; }
    ~Underway() { --count; }
    Underway(const Underway&) = delete;
    int& count;
};

}
