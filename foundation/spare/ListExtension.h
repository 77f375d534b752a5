/*
 * Finds the element before or after a given one in a vector. Six thin functions choose the
 * direction and what happens where the list ends, and Neighbour does the search for them all. Each
 * takes the source location as a default argument, which is evaluated at the call, so the place
 * handed to the guard is the caller's and not one in this header.
 */
#pragma once

#include "engine/core/Guard.h"

#include <stdexcept>
#include <vector>

namespace Q7NModule::Utility
{

namespace Detail
{

enum class BeyondEnd { Fails, IsDefault, Wraps };

template <class T> T Neighbour(const std::vector<T>& list, const T& item, int step, BeyondEnd beyond, std::source_location where)
{
    return Engine::GuardOr(T(), [&]() -> T
    {
        const auto found = std::ranges::find(list, item);
        if (found == list.end()) throw std::invalid_argument("포함된 아이템이 아닙니다.");
        // Signed, since a step back from the first element gives -1, which an unsigned index would
        // turn into a huge one.
        const std::ptrdiff_t place = found - list.begin() + step;
        if (place >= 0 && place < std::ssize(list)) return list[size_t(place)];
        if (beyond == BeyondEnd::Fails) throw std::invalid_argument(step > 0 ? "마지막 아이템입니다." : "첫 번째 아이템입니다.");
        // Wrapping goes to the far end, which fits the steps of 1 and -1 used here: after c in {a,
        // b, c} comes a, before a comes c, and a lone element is its own neighbour.
        return beyond == BeyondEnd::IsDefault ? T() : step > 0 ? list.front() : list.back();
    }, where);
}

}

// The neighbours of the first element that equals the item. An item that is not there, and for NextOf and PrevOf one that
// has no neighbour, is logged and answered with the default value.

template <class T>
T NextOf(const std::vector<T>& list, const std::type_identity_t<T>& item, std::source_location where = std::source_location::current())
{
    return Detail::Neighbour(list, item, 1, Detail::BeyondEnd::Fails, where);
}
// T is deduced from the list alone, so a string literal can be looked up in a list of std::string.
template <class T>
T NextOrDefault(const std::vector<T>& list, const std::type_identity_t<T>& item,
                std::source_location where = std::source_location::current())
{
    return Detail::Neighbour(list, item, 1, Detail::BeyondEnd::IsDefault, where);
}
template <class T>
T NextOrFirst(const std::vector<T>& list, const std::type_identity_t<T>& item, std::source_location where = std::source_location::current())
{
    return Detail::Neighbour(list, item, 1, Detail::BeyondEnd::Wraps, where);
}
template <class T>
T PrevOf(const std::vector<T>& list, const std::type_identity_t<T>& item, std::source_location where = std::source_location::current())
{
    return Detail::Neighbour(list, item, -1, Detail::BeyondEnd::Fails, where);
}
template <class T>
T PrevOrDefault(const std::vector<T>& list, const std::type_identity_t<T>& item,
                std::source_location where = std::source_location::current())
{
    return Detail::Neighbour(list, item, -1, Detail::BeyondEnd::IsDefault, where);
}
template <class T>
T PrevOrLast(const std::vector<T>& list, const std::type_identity_t<T>& item, std::source_location where = std::source_location::current())
{
    return Detail::Neighbour(list, item, -1, Detail::BeyondEnd::Wraps, where);
}

}
