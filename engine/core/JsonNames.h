#pragma once

#include <utility>

namespace Engine
{

/// While it lives, FromJson on this thread takes a member in any letter case for a field that has none of its exact name.
class IgnoreCaseOfJsonNames
{
public:
    IgnoreCaseOfJsonNames() = default;
    IgnoreCaseOfJsonNames(const IgnoreCaseOfJsonNames&) = delete;
    IgnoreCaseOfJsonNames& operator=(const IgnoreCaseOfJsonNames&) = delete;
    ~IgnoreCaseOfJsonNames() { isOn = wasOn; }

    static bool IsOn() { return isOn; }

private:
    static inline thread_local bool isOn = false;
    bool wasOn = std::exchange(isOn, true);
};

}
