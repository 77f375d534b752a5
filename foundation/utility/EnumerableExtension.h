#pragma once

#include "foundation/utility/CollectionExtension.h"
#include "foundation/utility/ComparableExtension.h"

#include <ranges>

namespace Q7NModule::Utility
{

/// Stops, logged, at the first element for which the action fails.
template <std::ranges::range Range, class Action>
void ForEach(Range&& source, Action action, std::source_location where = std::source_location::current())
{
    Engine::Guard([&]
    {
        for (auto&& element : source) action(element);
    }, where);
}

template <std::ranges::range Range> std::string Join(const Range& arr, std::string_view separator)
{
    return fmt::format("{}", fmt::join(arr, separator));
}
template <std::ranges::range Range> std::string Join(const Range& arr, char separator)
{
    return Join(arr, std::string_view(&separator, 1));
}

/// One element, by the program's own chance. The default value when there is none, silently.
template <std::ranges::range Range> ElementOf<Range> PickRandomOrDefault(const Range& arr)
{
    const auto count = std::ranges::distance(arr);
    if (count == 0) return {};
    return *std::ranges::next(std::ranges::begin(arr), Engine::Random::Range(0, int(count)));
}

/// The same where an element must be there: nothing to pick from is logged.
template <std::ranges::range Range>
ElementOf<Range> PickRandom(const Range& arr, std::source_location where = std::source_location::current())
{
    return Engine::GuardOr(ElementOf<Range>(), [&]
    {
        if (IsEmpty(arr)) throw std::invalid_argument("리스트가 null이거나 인자가 없습니다.");
        return PickRandomOrDefault(arr);
    }, where);
}

/// As many different ones as there are, up to the count. Throws when there is nothing to pick from.
template <std::ranges::range Range> std::vector<ElementOf<Range>> PickRandom(const Range& arr, int count)
{
    if (IsEmpty(arr)) throw std::invalid_argument("리스트가 null이거나 인자가 없습니다.");
    std::vector<ElementOf<Range>> picked = Shuffle(arr);
    picked.resize(std::min(picked.size(), size_t(std::max(count, 0))));
    return picked;
}

/// Whether the target has every element of the other.
template <std::ranges::range Range, std::ranges::range Other> bool ContainsRange(const Range& target, const Other& other)
{
    return std::ranges::all_of(other, [&](const auto& element) { return std::ranges::find(target, element) != std::ranges::end(target); });
}
template <std::ranges::range Range, std::ranges::range Other> bool IsSubsetOf(const Range& target, const Other& other)
{
    return ContainsRange(other, target);
}

namespace Detail
{

template <class Range, class Key> ElementOf<Range> Extreme(const Range& source, Key& keySelector, int sign, std::source_location where)
{
    return Engine::GuardOr(ElementOf<Range>(), [&]
    {
        auto best = std::ranges::begin(source);
        if (best == std::ranges::end(source)) throw std::invalid_argument("there is nothing to choose from");
        auto bestKey = std::invoke(keySelector, *best);
        for (auto at = std::ranges::next(best); at != std::ranges::end(source); ++at)
            if (auto key = std::invoke(keySelector, *at); Compare(key, bestKey) * sign > 0)
            {
                best = at;
                bestKey = std::move(key);
            }
        return *best;
    }, where);
}

}

/// The first of the elements with the greatest key; no elements are logged and answered with the default value.
template <std::ranges::range Range, class Key>
ElementOf<Range> MaxBy(const Range& source, Key keySelector, std::source_location where = std::source_location::current())
{
    return Detail::Extreme(source, keySelector, 1, where);
}
template <std::ranges::range Range, class Key>
ElementOf<Range> MinBy(const Range& source, Key keySelector, std::source_location where = std::source_location::current())
{
    return Detail::Extreme(source, keySelector, -1, where);
}

/// Walks the target again and again, for as long as the condition answers true to each element that comes. A target that has
/// become empty ends it. The target may change between two passes.
template <std::ranges::view View, class Condition> class Repetition : public std::ranges::view_interface<Repetition<View, Condition>>
{
public:
    Repetition(View target, Condition goesOn) : target(std::move(target)), goesOn(std::move(goesOn)) {}

    class Iterator
    {
    public:
        using value_type = std::ranges::range_value_t<View>;
        using difference_type = std::ptrdiff_t;

        explicit Iterator(Repetition& all) : all(&all) { StartPass(); }
        decltype(auto) operator*() const { return *at; }
        Iterator& operator++()
        {
            if (isLast) StartPass();
            else
            {
                ++at;
                Arrive();
            }
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return isOver; }

    private:
        void StartPass()
        {
            at = std::ranges::begin(all->target);
            isOver = at == std::ranges::end(all->target);
            if (!isOver) Arrive();
        }
        void Arrive()
        {
            isLast = std::ranges::next(at) == std::ranges::end(all->target);
            isOver = !all->goesOn();
        }

        Repetition* all;
        std::ranges::iterator_t<View> at{};
        bool isLast = false, isOver = false;
    };

    Iterator begin() { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    View target;
    Condition goesOn;
};

template <std::ranges::viewable_range Range, class Condition> auto RepeatWhile(Range&& target, Condition continueValidator)
{
    return Repetition(std::views::all(std::forward<Range>(target)), std::move(continueValidator));
}
template <std::ranges::viewable_range Range, class Condition> auto RepeatUntil(Range&& target, Condition isOver)
{
    return RepeatWhile(std::forward<Range>(target), [isOver = std::move(isOver)]() mutable { return !isOver(); });
}
/// For as long as the caller takes elements.
template <std::ranges::viewable_range Range> auto RepeatInfinitely(Range&& target)
{
    return RepeatWhile(std::forward<Range>(target), [] { return true; });
}

}
