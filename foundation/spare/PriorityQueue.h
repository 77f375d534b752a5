#pragma once

#include "engine/core/Guard.h"
#include "foundation/utility/ComparableExtension.h"

namespace Q7NModule::Utility
{

struct NaturalOrder
{
    template <class T> int operator()(const T& a, const T& b) const { return Compare(a, b); }
};

/// Hands out the greatest element first. Paths through the board depend on the order of equal ones: an element climbs past its equals.
/// A comparison that fails is logged and ends the operation where it is.
template <class T, class Comparer = NaturalOrder> class PriorityQueue
{
public:
    explicit PriorityQueue(Comparer comparison = {}) : compare(std::move(comparison)) {}

    int Count() const { return int(heap.size()); }

    void Enqueue(T data)
    {
        Engine::Guard([&]
        {
            heap.push_back(std::move(data));
            for (size_t i = heap.size() - 1; i > 0;)
            {
                const size_t parent = (i - 1) / 2;
                if (compare(heap[i], heap[parent]) < 0) return;
                std::swap(heap[i], heap[parent]);
                i = parent;
            }
        });
    }

    /// An empty queue is logged and gives the default value.
    T Dequeue(std::source_location where = std::source_location::current())
    {
        return Engine::GuardOr(T(), [&]() -> T
        {
            if (heap.empty()) throw std::out_of_range("the queue is empty");
            T front = std::exchange(heap.front(), std::move(heap.back()));
            heap.pop_back();
            for (size_t i = 0;;)
            {
                size_t best = i;
                for (const size_t child : {2 * i + 1, 2 * i + 2})
                    if (child < heap.size() && compare(heap[best], heap[child]) < 0) best = child;
                if (best == i) return front;
                std::swap(heap[i], heap[best]);
                i = best;
            }
        }, where);
    }

    /// Throws std::out_of_range when the queue is empty.
    const T& Peek() const { return heap.at(0); }

    /// A copy, greatest first.
    std::vector<T> GetSortedList() const
    {
        return Engine::Guard([&]
        {
            std::vector<T> sorted = heap;
            std::ranges::sort(sorted, [&](const T& a, const T& b) { return compare(a, b) > 0; });
            return sorted;
        });
    }

private:
    std::vector<T> heap;
    Comparer compare;
};

}
