/*
 * Runs numbered jobs in forked workers that write their answers into shared memory. Workers draw
 * the next number from a common atomic counter until none is left, while the parent polls them,
 * starts replacements and finally copies the answers back.
 */
#include "tools/levels/Processes.h"

#include <atomic>
#include <csignal>
#include <cstring>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{

/// What all the processes see. The answers follow it.
struct alignas(std::max_align_t) JobCounter
{
    // Goes beyond the job count at the end, as each worker draws one number too many before it
    // stops.
    std::atomic<int> next = 0;
};

void ShowProgress(int done, int count)
{
    constexpr int Width = 40;
    if (!isatty(STDERR_FILENO)) return;
    // Widened to 64 bits before multiplying; 10 of 50 gives 8 marks.
    if (done < count)
        fmt::print(stderr, "\r[{:<{}}] {} of {}", std::string(size_t(int64_t(Width) * done / count), '#'), Width, done, count);
    else fmt::print(stderr, "\r\033[K");
}

}

void Processes::Run(int count, int processes, std::span<std::byte> answers, const std::function<void(int, std::byte*)>& job)
{
    if (count < 1) return;
    if (processes < 1) processes = std::max(int(std::thread::hardware_concurrency()), 1);
    const size_t size = sizeof(JobCounter) + answers.size();
    void* memory = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::system_error(errno, std::generic_category(), "no memory to share");
    const std::shared_ptr<void> mapping(memory, [size](void* mapped) { munmap(mapped, size); });
    std::atomic<int>& next = (new (memory) JobCounter)->next;
    std::byte* shared = static_cast<std::byte*>(memory) + sizeof(JobCounter);
    // Puts the caller's initial answers in place, so a job that never finishes leaves its own
    // untouched.
    std::memcpy(shared, answers.data(), answers.size());

    const auto start = [&]
    {
        // Text still in the buffers would be copied by fork and printed twice.
        std::fflush(nullptr);
        const pid_t worker = fork();
        if (worker < 0) throw std::system_error(errno, std::generic_category(), "no process to play in");
        if (worker > 0) return worker;
        // Workers must not play on when the parent dies.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        for (int number = next++; number < count; number = next++)
            Engine::Guard([&] { job(number, shared + size_t(number) * (answers.size() / size_t(count))); });
        // _exit does not flush, and skips the parent's exit handlers and destructors.
        std::fflush(nullptr);
        _exit(0);
    };

    // One that has crashed is replaced, so that only its own job is lost.
    for (std::vector<pid_t> workers; next < count || !workers.empty(); std::this_thread::sleep_for(std::chrono::milliseconds(10)))
    {
        while (next < count && std::ssize(workers) < std::min(processes, count)) workers.push_back(start());
        // An error from waitpid also drops the worker, or the loop would never end.
        std::erase_if(workers, [](pid_t worker) { return waitpid(worker, nullptr, WNOHANG) != 0; });
        // Jobs in hand are not counted as done; the limit keeps the bar until all workers are
        // gone.
        ShowProgress(std::clamp(next - int(workers.size()), 0, count - 1), count);
    }
    ShowProgress(count, count);
    std::memcpy(answers.data(), shared, answers.size());
}
