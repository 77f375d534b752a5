#pragma once

#include "match3/play/GildrakeRandom.h"

namespace Gildrake
{

/// The elements in an order drawn from the level's own generator, one number each, so that a level repeats itself from its seed.
template <std::ranges::range Range> auto Shuffle(const Range& range, GildrakeRandom& random)
{
    using Element = std::ranges::range_value_t<Range>;
    std::vector<std::pair<float, Element>> keyed;
    for (const auto& element : range) keyed.emplace_back(random.Next(), element);
    std::ranges::stable_sort(keyed, {}, &std::pair<float, Element>::first);

    std::vector<Element> shuffled;
    shuffled.reserve(keyed.size());
    for (auto& [key, element] : keyed) shuffled.push_back(std::move(element));
    return shuffled;
}

}
