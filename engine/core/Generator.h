#pragma once

#include <coroutine>
#include <exception>
#include <iterator>
#include <utility>

namespace Engine
{

/// Values that are worked out one by one, when they are asked for: `for (Move& move : Moves(board))`. Whoever has enough
/// just stops. The function that gives one runs with its caller, so its caller's variables are there.
template <class T> class Generator
{
public:
    struct promise_type
    {
        T* current = nullptr;
        std::exception_ptr failure;

        Generator get_return_object() { return Generator(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always yield_value(T& value) noexcept
        {
            current = &value;
            return {};
        }
        std::suspend_always yield_value(T&& value) noexcept
        {
            current = &value;
            return {};
        }
        void return_void() {}
        void unhandled_exception() { failure = std::current_exception(); }
        void await_transform() = delete; // it never waits
    };

    class Iterator
    {
    public:
        explicit Iterator(std::coroutine_handle<promise_type> values) : values(values) { ++*this; }
        T& operator*() const { return *values.promise().current; }
        Iterator& operator++()
        {
            values.resume();
            if (values.promise().failure) std::rethrow_exception(std::exchange(values.promise().failure, nullptr));
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return values.done(); }

    private:
        std::coroutine_handle<promise_type> values;
    };

    Generator(Generator&& other) noexcept : values(std::exchange(other.values, nullptr)) {}
    Generator& operator=(Generator other) noexcept
    {
        std::swap(values, other.values);
        return *this;
    }
    ~Generator()
    {
        if (values) values.destroy();
    }

    /// Once only.
    Iterator begin() const { return Iterator(values); }
    std::default_sentinel_t end() const { return {}; }

private:
    explicit Generator(std::coroutine_handle<promise_type> values) : values(values) {}

    std::coroutine_handle<promise_type> values;
};

}
