/*
 * Builds new vectors from a range and leaves the source as it is: shuffled, reversed, without an
 * item, or in every order. GetPermutations is lazy: it yields one arrangement at a time from a
 * working vector whose elements Arrange swaps in place by recursion.
 */
#pragma once

#include "engine/core/Generator.h"
#include "engine/core/Random.h"

namespace Q7NModule::Utility
{

template <class Range> using ElementOf = std::ranges::range_value_t<Range>;

/// The elements by ascending keys, one drawn for each in their order, so that a seeded generator repeats itself.
template <std::ranges::range Range, class Generator> std::vector<ElementOf<Range>> Shuffle(const Range& collection, Generator& random)
{
    using Key = decltype(random.Next());
    std::vector<std::pair<Key, ElementOf<Range>>> keyed;
    for (const auto& element : collection) keyed.emplace_back(random.Next(), element);
    // Stable, so that elements with equal keys keep their order and the same keys always give the
    // same result. Keys 7, 2, 5 for a, b, c give b, c, a.
    std::ranges::stable_sort(keyed, {}, [](const auto& item) { return item.first; });

    std::vector<ElementOf<Range>> shuffled;
    shuffled.reserve(keyed.size());
    for (auto& item : keyed) shuffled.push_back(std::move(item.second));
    return shuffled;
}
template <std::ranges::range Range> std::vector<ElementOf<Range>> Shuffle(const Range& collection)
{
    Engine::Random shared;
    return Shuffle(collection, shared);
}

template <std::ranges::range Range> bool IsEmpty(const Range& collection)
{
    // Compares the ends instead of asking for a size, which not every range has.
    return std::ranges::begin(collection) == std::ranges::end(collection);
}

/// Without the elements that equal the item.
template <std::ranges::range Range>
std::vector<ElementOf<Range>> Except(const Range& collection, const std::type_identity_t<ElementOf<Range>>& item)
{
    std::vector<ElementOf<Range>> rest;
    for (const auto& element : collection)
        if (!(element == item)) rest.push_back(element);
    return rest;
}

template <std::ranges::range Range> std::vector<ElementOf<Range>> Reversed(const Range& source)
{
    std::vector<ElementOf<Range>> reversed(std::ranges::begin(source), std::ranges::end(source));
    std::ranges::reverse(reversed);
    return reversed;
}

namespace Detail
{

// Puts each element from start on into the place start in turn and recurses for the places behind
// it. Swaps go by position, so equal elements yield equal arrangements more than once. The
// generator holds order by reference, so order must outlive it.
template <class T> Engine::Generator<std::vector<T>> Arrange(std::vector<T>& order, size_t start)
{
    // A copy goes out, so that a caller who changes or moves it leaves order untouched.
    if (start + 1 == order.size()) co_yield std::vector<T>(order);
    for (size_t i = start; start + 1 < order.size() && i < order.size(); ++i)
    {
        std::swap(order[start], order[i]);
        for (std::vector<T>& arranged : Arrange(order, start + 1)) co_yield arranged;
        // Undoes the swap, so that the next i starts from the same order.
        std::swap(order[start], order[i]);
    }
}

}

/// Every order of the elements, one by one: xyz, xzy, yxz, yzx, zyx, zxy. None for no elements.
template <std::ranges::range Range> Engine::Generator<std::vector<ElementOf<Range>>> GetPermutations(Range source)
{
    std::vector<ElementOf<Range>> order(std::ranges::begin(source), std::ranges::end(source));
    for (auto& arranged : Detail::Arrange(order, 0)) co_yield arranged;
}

}
