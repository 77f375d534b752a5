#pragma once

#include "engine/core/Guard.h"

#include <list>

/// First in, first out, but elements can be found, removed and inserted anywhere. What is not there is the default value. A condition that
/// fails is logged and ends the search.
template <class T> class FlexibleQueue
{
public:
    int Count() const { return int(list.size()); }
    bool Contains(const T& item) const { return std::ranges::find(list, item) != list.end(); }

    void Enqueue(T item) { list.push_back(std::move(item)); }
    T Dequeue()
    {
        T front = Peek();
        if (!list.empty()) list.pop_front();
        return front;
    }
    T Peek() const { return list.empty() ? T() : list.front(); }
    bool TryDequeue(T& item)
    {
        const bool isThere = !list.empty();
        item = Dequeue();
        return isThere;
    }
    bool TryPeek(T& item) const
    {
        item = Peek();
        return !list.empty();
    }

    /// The first that equals the item.
    bool Remove(const T& item)
    {
        const auto found = std::ranges::find(list, item);
        if (found == list.end()) return false;
        list.erase(found);
        return true;
    }
    template <std::predicate<const T&> Condition> int RemoveIf(Condition condition)
    {
        return Engine::Guard([&]
        {
            int removed = 0;
            for (auto at = list.begin(); at != list.end();)
            {
                const auto element = at++;
                if (!condition(*element)) continue;
                list.erase(element);
                ++removed;
            }
            return removed;
        });
    }

    T Find(const T& item) const { return ValueAt(std::ranges::find(list, item)); }
    template <std::predicate<const T&> Condition> T Find(Condition condition) const
    {
        return Engine::GuardOr(T(), [&] { return ValueAt(std::ranges::find_if(list, condition)); });
    }

    /// The element at this place, counted from the front.
    T IndexOf(int index) const { return index < 0 || index >= Count() ? T() : *std::next(list.begin(), index); }

    /// At the back when there is no such place.
    void Insert(T item, int index)
    {
        list.insert(index < 0 || index >= Count() ? list.end() : std::next(list.begin(), index), std::move(item));
    }

    void Clear() { list.clear(); }
    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }

private:
    T ValueAt(typename std::list<T>::const_iterator place) const { return place == list.end() ? T() : *place; }
    std::list<T> list;
};
