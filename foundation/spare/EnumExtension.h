#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::Utility
{

namespace Detail
{

/// Ascending, negative values last.
template <Engine::NamedEnum E> std::vector<E> InOrder()
{
    std::vector<E> all = Engine::AllOf<E>();
    std::ranges::stable_sort(all, {}, [](E value) { return (unsigned long long)(long long)value; });
    return all;
}

}

/// The next value of an enumeration that has names, and the first after the last or for a value without a name.
template <Engine::NamedEnum E> E NextOrFirst(E src)
{
    const std::vector<E> all = Detail::InOrder<E>();
    const auto found = std::ranges::find(all, src);
    return found == all.end() || found + 1 == all.end() ? all.front() : found[1];
}

/// The value before, and the last before the first. A value without a name is logged and answered with zero.
template <Engine::NamedEnum E> E PrevOrLast(E src, std::source_location where = std::source_location::current())
{
    return Engine::GuardOr(E(), [&]
    {
        const std::vector<E> all = Detail::InOrder<E>();
        const auto found = std::ranges::find(all, src);
        if (found == all.end()) throw std::out_of_range(fmt::format("{} has no value {}", NamesOf(src).Name(), (long long)src));
        return found == all.begin() ? all.back() : found[-1];
    }, where);
}

}
