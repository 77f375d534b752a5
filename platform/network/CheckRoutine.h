#pragma once

#include "engine/core/Cancellation.h"

#include <functional>

namespace Q7NModule::Network
{

/// Whether the device has any network, which says nothing of whether a server answers.
bool HasNetwork();

/// Watches, from the next frame on, whether a target can be reached, and calls back when its verdict changes.
class CheckRoutine : public Engine::Object
{
public:
    enum class Status { None, Reachable, NotReachable };
    using Callback = std::function<void(bool reachable)>;

    struct Schedule
    {
        uint8_t maxTryCount; // failed probes in a row after which the target counts as not reachable
        float tryInterval, reachableInterval; // seconds until the next probe after one that failed, and after one that did not
    };

    void Start(Schedule schedule, Callback callback) { UpdateLoop(schedule, std::move(callback)).Start(); }
    void StopUpdateLoop() { stop.Cancel(); }

protected:
    static constexpr float ProbeTimeout = 15;
    virtual Engine::Task<bool> Check() = 0;

private:
    Engine::Task<> UpdateLoop(Schedule schedule, Callback callback);
    void Conclude(Status verdict, const Callback& callback);

    Status status = Status::None;
    Engine::Cancellation stop;
};

class PingCheckRoutine final : public CheckRoutine
{
public:
    explicit PingCheckRoutine(std::string hostName) : hostName(std::move(hostName)) {}

private:
    Engine::Task<bool> Check() override;
    std::string hostName;
};

/// Any answer will do, also one with an error status.
class HeadCheckRoutine final : public CheckRoutine
{
public:
    explicit HeadCheckRoutine(std::string url) : url(std::move(url)) {}

private:
    Engine::Task<bool> Check() override;
    std::string url;
};

class EngineDefaultCheckRoutine final : public CheckRoutine
{
    Engine::Task<bool> Check() override { return Engine::Task<bool>::Done(HasNetwork()); }
};

}
