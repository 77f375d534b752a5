#pragma once

#include "engine/core/Task.h"

#include <functional>

namespace Engine
{

/// The way between the main thread, where all objects live, and the threads that work for it.
class Threads
{
public:
    /// Runs an action on the main thread, in the next frame. May be called from any thread.
    static void Post(std::function<void()> action, std::source_location where = std::source_location::current());

    /// Runs what was posted, in its order.
    static void RunPosted();

    static bool IsMain();

    /// Waits for the work that is running.
    static void WaitUntilIdle();

    /// The same, and lets those who wait for it go on.
    static void Finish();

    /// Work on another thread: values go in by copy, and a value comes back, on the main thread. It may not touch objects.
    template <class Work> static Task<std::invoke_result_t<Work>> Run(Work work)
    {
        using Result = std::invoke_result_t<Work>;
        std::exception_ptr failure;
        if constexpr (std::is_void_v<Result>)
        {
            co_await Elsewhere{[&]
            {
                try
                {
                    work();
                }
                catch (...)
                {
                    failure = std::current_exception();
                }
            }};
            if (failure) std::rethrow_exception(failure);
        }
        else
        {
            std::optional<Result> result;
            co_await Elsewhere{[&]
            {
                try
                {
                    result.emplace(work());
                }
                catch (...)
                {
                    failure = std::current_exception();
                }
            }};
            if (failure) std::rethrow_exception(failure);
            co_return std::move(*result);
        }
    }

private:
    struct Elsewhere
    {
        std::function<void()> work;
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<> waiter) { Enqueue(work, waiter); }
        void await_resume() const {}
    };
    static void Enqueue(std::function<void()> work, std::coroutine_handle<> waiter);
};

}
