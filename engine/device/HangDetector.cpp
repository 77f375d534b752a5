#include "engine/device/HangDetector.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/store/Folders.h"

#include <condition_variable>
#include <csignal>
#include <execinfo.h>
#include <fstream>
#include <thread>

namespace Engine
{

namespace
{

std::array<void*, 64> frames;
std::atomic<int> frameCount;
std::atomic<int64_t> frameNumber; // of signs of life

constexpr int64_t LookEvery = 50; // milliseconds

/// In milliseconds, without the times for which the thread could have run and no processor was free.
int64_t OwnTimeOf(pid_t thread)
{
    std::ifstream file(fmt::format("/proc/self/task/{}/schedstat", thread));
    int64_t ran = 0, waited = 0; // nanoseconds; not every system tells them
    file >> ran >> waited;
    return int64_t(Monotonic::MachineSeconds() * 1000) - waited / 1'000'000;
}

/// Runs on the main thread, in the middle of whatever it does.
void Capture(int)
{
    const int error = errno;
    frameCount = backtrace(frames.data(), int(frames.size()));
    errno = error;
}

class LocalDetector final : public HangDetector
{
public:
    explicit LocalDetector(std::filesystem::path file) : file(std::move(file))
    {
        if (!std::filesystem::exists(this->file)) return;
        Guard([&] { stacktrace = ReadFile(this->file); });
        std::error_code ignored;
        std::filesystem::remove(this->file, ignored); // told once
    }
    ~LocalDetector() override
    {
        {
            const std::lock_guard lock(mutex);
            isOver = true;
        }
        wake.notify_all();
        if (thread.joinable()) thread.join();
    }

    void Start(int64_t milliseconds) override
    {
        SetTimeout(milliseconds);
        mainThread = pthread_self();
        mainThreadId = gettid();
        Capture(0); // its first call loads a library, which a signal handler may not
        struct sigaction action{};
        action.sa_handler = Capture;
        action.sa_flags = SA_RESTART;
        sigaction(SIGUSR2, &action, nullptr);

        Program::At(FrameStage::Input, StillHere);
        thread = std::thread([this] { Watch(); });
    }
    void SetTimeout(int64_t milliseconds) override { timeout = milliseconds; }
    std::string Stacktrace() override
    {
        const std::lock_guard lock(mutex);
        return stacktrace;
    }

private:
    /// A busy machine makes a frame long, and that is no hang; nor is it one when this thread has stood still too.
    void Watch()
    {
        std::unique_lock lock(mutex);
        int64_t frame = -1, told = -1, length = 0;
        for (int64_t time = OwnTimeOf(mainThreadId); !wake.wait_for(lock, std::chrono::milliseconds(LookEvery), [&] { return isOver; });)
        {
            const int64_t passed = OwnTimeOf(mainThreadId) - time, present = frameNumber;
            time += passed;
            length = present == frame ? length + std::min(passed, 2 * LookEvery) : 0;
            frame = present;
            if (frame == told || length <= timeout) continue;
            frameCount = 0;
            pthread_kill(mainThread, SIGUSR2);
            if (wake.wait_for(lock, std::chrono::milliseconds(100), [&] { return isOver; }) || frameCount == 0) continue;
            told = frame;
            stacktrace = CallStack({frames.data(), size_t(frameCount)});
            Guard([&] { WriteFile(file, stacktrace); });
        }
    }

    std::filesystem::path file;
    std::atomic<int64_t> timeout = 0;
    pthread_t mainThread{};
    pid_t mainThreadId = 0;
    std::thread thread;
    std::mutex mutex;
    std::condition_variable wake;
    bool isOver = false;
    std::string stacktrace;
};

}

void HangDetector::StillHere() { ++frameNumber; }

std::unique_ptr<HangDetector> HangDetector::Local(std::filesystem::path file) { return std::make_unique<LocalDetector>(std::move(file)); }

}
