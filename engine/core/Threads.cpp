#include "engine/core/Threads.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace Engine
{

namespace
{

const std::thread::id mainThread = std::this_thread::get_id();

class Workers
{
public:
    ~Workers()
    {
        {
            std::lock_guard lock(mutex);
            ending = true;
        }
        changed.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

    struct Action
    {
        std::function<void()> run;
        std::source_location where;
    };

    void Post(Action action)
    {
        std::lock_guard lock(mutex);
        posted.push_back(std::move(action));
    }

    std::vector<Action> TakePosted()
    {
        std::lock_guard lock(mutex);
        return std::exchange(posted, {});
    }

    void Enqueue(std::function<void()> job)
    {
        std::lock_guard lock(mutex);
        jobs.push_back(std::move(job));
        ++open;
        if (open > int(threads.size()) && threads.size() < std::max(2u, std::thread::hardware_concurrency()))
            threads.emplace_back([this] { Work(); });
        changed.notify_one();
    }

    void WaitUntilIdle()
    {
        std::unique_lock lock(mutex);
        idle.wait(lock, [this] { return open == 0; });
    }

private:
    void Work()
    {
        std::unique_lock lock(mutex);
        while (true)
        {
            changed.wait(lock, [this] { return ending || !jobs.empty(); });
            if (jobs.empty()) return;
            auto job = std::move(jobs.front());
            jobs.pop_front();
            lock.unlock();
            job();
            lock.lock();
            if (--open == 0) idle.notify_all();
        }
    }

    std::mutex mutex;
    std::condition_variable changed, idle;
    std::deque<std::function<void()>> jobs;
    std::vector<Action> posted;
    std::vector<std::thread> threads;
    int open = 0;
    bool ending = false;
};

Workers& TheWorkers()
{
    static Workers workers;
    return workers;
}

}

void Threads::Post(std::function<void()> action, std::source_location where) { TheWorkers().Post({std::move(action), where}); }

void Threads::RunPosted()
{
    for (const auto& action : TheWorkers().TakePosted()) Guard(action.run, action.where);
}

bool Threads::IsMain() { return std::this_thread::get_id() == mainThread; }

void Threads::WaitUntilIdle() { TheWorkers().WaitUntilIdle(); }

void Threads::Finish()
{
    WaitUntilIdle();
    RunPosted();
}

void Threads::Enqueue(std::function<void()> work, std::coroutine_handle<> waiter)
{
    TheWorkers().Enqueue([work = std::move(work), waiter]
    {
        work();
        Post([waiter] { waiter.resume(); });
    });
}

}
