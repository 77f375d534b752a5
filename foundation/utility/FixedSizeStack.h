#pragma once

#include "engine/core/Guard.h"

namespace Q7NModule::Utility
{

/// Keeps the latest items: one more than fit costs the oldest. Walked from the newest on.
template <class T> class FixedSizeStack
{
public:
    explicit FixedSizeStack(int size) : maxSize(size) { items.reserve(size_t(size)); }

    void Push(T item)
    {
        if (maxSize <= 0) return Engine::Guard([] { throw std::length_error("a stack without room"); });
        if (Count() == maxSize) items.erase(items.begin());
        items.push_back(std::move(item));
    }

    /// An empty stack is logged and gives the default value.
    T Pop(std::source_location where = std::source_location::current())
    {
        T top = Peek(where);
        if (!items.empty()) items.pop_back();
        return top;
    }
    T Peek(std::source_location where = std::source_location::current()) const
    {
        if (items.empty()) return Engine::GuardOr(T(), []() -> T { throw std::logic_error("Stack is empty."); }, where);
        return items.back();
    }

    void Clear() { items.clear(); }
    bool Contains(const T& item) const { return std::ranges::find(items, item) != items.end(); }
    int Count() const { return int(items.size()); }
    auto begin() const { return items.rbegin(); }
    auto end() const { return items.rend(); }

private:
    std::vector<T> items;
    int maxSize;
};

}
