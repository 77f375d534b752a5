#pragma once

#include "engine/core/Guard.h"

#include <list>

/// First in, first out, but elements can be found, removed and inserted anywhere. What is not there is the default value. A condition that
/// fails is logged and ends the search.
template <class T> class FlexibleQueue
{
    using Place = typename std::list<T>::const_iterator;

public:
    int Count() const { return int(list.size()); }
    bool Contains(const T& item) const { return std::ranges::find(list, item) != list.end(); }

    void Enqueue(T item) { Changing().push_back(std::move(item)); }
    T Dequeue()
    {
        T front = Peek();
        if (!list.empty()) Changing().pop_front();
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
        Changing().erase(found);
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
                Changing().erase(element);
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
        Changing().insert(index < 0 || index >= Count() ? list.end() : std::next(list.begin(), index), std::move(item));
    }

    void Clear() { Changing().clear(); }

    /// Its next step throws std::logic_error when the queue has changed since the walk began.
    class Iterator
    {
    public:
        using value_type = T;
        using difference_type = std::ptrdiff_t;

        Iterator() = default;
        Iterator(const FlexibleQueue& queue, Place place) : queue(&queue), place(place), changes(queue.changes) {}
        const T& operator*() const { return *place; }
        Iterator& operator++()
        {
            if (changes != queue->changes) throw std::logic_error("the queue was changed during a walk");
            ++place;
            return *this;
        }
        Iterator operator++(int)
        {
            const Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator& other) const { return place == other.place; }

    private:
        const FlexibleQueue* queue = nullptr;
        Place place;
        int64_t changes = 0;
    };
    Iterator begin() const { return {*this, list.begin()}; }
    Iterator end() const { return {*this, list.end()}; }

private:
    T ValueAt(Place place) const { return place == list.end() ? T() : *place; }
    std::list<T>& Changing()
    {
        ++changes;
        return list;
    }

    std::list<T> list;
    int64_t changes = 0;
};
