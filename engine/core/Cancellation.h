#pragma once

#include "engine/core/Task.h"

namespace Engine
{

/// Says to the waits that carry its token that their work is no longer wanted.
class Cancellation
{
    struct Flag : Object
    {
        bool raised = false;
        Completion<> wait{*this};
    };

public:
    class Token
    {
    public:
        Token() = default; // never cancelled
        bool IsCancelled() const { return flag.Get() && flag.Get()->raised; }
        void ThrowIfCancelled() const
        {
            if (IsCancelled()) throw Cancelled{};
        }

        /// Ends when the token is cancelled, inside that call.
        Task<> WhenCancelled() const;

    private:
        friend class Cancellation;
        explicit Token(Ref<Flag> flag) : flag(std::move(flag)) {}
        Ref<Flag> flag;
    };

    Cancellation() = default;
    Cancellation(const Cancellation&) = delete;
    Cancellation& operator=(const Cancellation&) = delete;
    ~Cancellation() { Cancel(); }

    void Cancel()
    {
        if (!token.flag.Get() || token.flag->raised) return;
        const Ref<Flag> flag = token.flag;
        flag->raised = true;
        flag->wait.Set();
    }
    bool IsCancelled() const { return token.IsCancelled(); }

    /// Cancels what was begun before and starts afresh.
    void Renew()
    {
        Cancel();
        token = {};
    }

    const Token& GetToken() const
    {
        if (!token.flag.Get()) token = Token(New<Flag>());
        return token;
    }

private:
    mutable Token token; // made for the first who asks
};

inline Task<> Cancellation::Token::WhenCancelled() const
{
    if (!flag.Get())
    {
        static struct : Object
        {
            Completion<> wait{*this};
        } never;
        return never.wait.Wait();
    }
    return flag->raised ? Task<>::Done() : flag->wait.Wait();
}

/// Waits for an operation no longer than the token allows; then the caller is told that it was cancelled. The operation runs on.
template <class T> Task<T> OrCancelled(Task<T> task, Cancellation::Token token)
{
    if (co_await First(task, token.WhenCancelled()) == 1) throw Cancelled{};
    co_return co_await task.OrThrow();
}

}
