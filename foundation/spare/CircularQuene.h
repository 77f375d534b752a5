#pragma once

#include "engine/core/Guard.h"

#include <deque>

namespace Q7NModule::Core
{

/// A list of which Add keeps the latest items: each one beyond the maximum costs the oldest. A lower maximum removes nothing by itself.
template <class T> class CircularQuene : public std::deque<T>
{
public:
    explicit CircularQuene(int maxCount) : maxCount(maxCount) {}

    int MaxCount() const { return maxCount; }
    void SetMaxCount(int value) { maxCount = value; }

    void Add(T variable)
    {
        this->push_back(std::move(variable));
        if (std::ssize(*this) > maxCount) this->pop_front();
    }

    /// The newest; an empty list is logged and gives the default value.
    T Pop(std::source_location where = std::source_location::current())
    {
        if (this->empty()) return Engine::GuardOr(T(), []() -> T { throw std::out_of_range("the queue is empty"); }, where);
        T last = std::move(this->back());
        this->pop_back();
        return last;
    }

private:
    int maxCount;
};

}
