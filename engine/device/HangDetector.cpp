#include "engine/device/HangDetector.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/store/Folders.h"

#include <condition_variable>
#include <csignal>
#include <execinfo.h>
#include <thread>

namespace Engine
{

namespace
{

std::array<void*, 64> frames;
std::atomic<int> frameCount;
std::atomic<int64_t> lastFrame;

int64_t Now() { return int64_t(Monotonic::MachineSeconds() * 1000); }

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
        Capture(0); // its first call loads a library, which a signal handler may not
        struct sigaction action{};
        action.sa_handler = Capture;
        action.sa_flags = SA_RESTART;
        sigaction(SIGUSR2, &action, nullptr);

        Program::At(FrameStage::Input, [] { lastFrame = Now(); });
        lastFrame = Now();
        thread = std::thread([this] { Watch(); });
    }
    void SetTimeout(int64_t milliseconds) override { timeout = milliseconds; }
    std::string Stacktrace() override
    {
        const std::lock_guard lock(mutex);
        return stacktrace;
    }

private:
    void Watch()
    {
        std::unique_lock lock(mutex);
        for (int64_t told = 0; !wake.wait_for(lock, std::chrono::milliseconds(50), [&] { return isOver; });)
        {
            const int64_t frame = lastFrame;
            if (frame == told || Now() - frame <= timeout) continue;
            told = frame;
            frameCount = 0;
            pthread_kill(mainThread, SIGUSR2);
            if (wake.wait_for(lock, std::chrono::milliseconds(100), [&] { return isOver; }) || frameCount == 0) continue;
            stacktrace = CallStack({frames.data(), size_t(frameCount)});
            Guard([&] { WriteFile(file, stacktrace); });
        }
    }

    std::filesystem::path file;
    std::atomic<int64_t> timeout = 0;
    pthread_t mainThread{};
    std::thread thread;
    std::mutex mutex;
    std::condition_variable wake;
    bool isOver = false;
    std::string stacktrace;
};

}

std::unique_ptr<HangDetector> HangDetector::Local(std::filesystem::path file) { return std::make_unique<LocalDetector>(std::move(file)); }

}
