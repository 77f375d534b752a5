#pragma once

#include "engine/core/Guard.h"

namespace Q7NModule::Utility
{

/// Keeps the latest items: one more than fit costs the oldest. Walked from the newest on, and may change meanwhile: a place that came free
/// holds the default value.
template <class T> class FixedSizeStack
{
public:
    explicit FixedSizeStack(int size) : items(size_t(size)) {}

    void Push(T item)
    {
        if (items.empty()) return Engine::Guard([] { throw std::length_error("a stack without room"); });
        if (count == items.size()) std::shift_left(items.begin(), items.end(), 1);
        else ++count;
        items[count - 1] = std::move(item);
    }

    /// An empty stack is logged and gives the default value.
    T Pop(std::source_location where = std::source_location::current())
    {
        T top = Peek(where);
        if (count > 0) items[--count] = T();
        return top;
    }
    T Peek(std::source_location where = std::source_location::current()) const
    {
        if (count == 0) return Engine::GuardOr(T(), []() -> T { throw std::logic_error("Stack is empty."); }, where);
        return items[count - 1];
    }

    void Clear()
    {
        while (count > 0) items[--count] = T();
    }
    bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }
    int Count() const { return int(count); }
    auto begin() const { return items.rend() - std::ptrdiff_t(count); }
    auto end() const { return items.rend(); }

private:
    std::vector<T> items; // a place for each that fits, the oldest first
    size_t count = 0;
};

}
