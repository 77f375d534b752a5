/*
 * Probes a target at intervals and reports its verdict when that changes. UpdateLoop, begun by
 * Start, runs frame by frame: without network it concludes at once, otherwise it waits out the
 * interval, awaits the subclass's Check and counts failures in a row. Conclude keeps the last
 * verdict in status, which starts as None, so the first verdict is reported too.
 */
#include "platform/network/CheckRoutine.h"

#include "engine/core/Clock.h"
#include "engine/device/Phone.h"
#include "platform/network/WebRequestHelper.h"

namespace Q7NModule::Network
{

using namespace Engine;

bool HasNetwork() { return Service<Phone>::IsInstalled() && Phone::Get().InternetReachability() != NetworkReachability::NotReachable; }

Task<> CheckRoutine::UpdateLoop(Schedule schedule, Callback callback)
{
    uint8_t currTryCount = 0;
    float intervalAcc = 0;
    while (true)
    {
        co_await Frame.Next(stop.GetToken());
        if (!HasNetwork())
        {
            // Losing the network drops the remaining wait, so the first frame that has it again
            // probes at once.
            if (status != Status::NotReachable) intervalAcc = 0;
            Conclude(Status::NotReachable, callback);
            continue;
        }
        intervalAcc -= Frame.RealDelta;
        if (intervalAcc > 0) continue;

        const bool isReached = co_await Check().OrThrow();
        // A stop may arrive during the probe, whose result must then not reach the callback.
        if (stop.IsCancelled()) co_return;
        intervalAcc = isReached ? schedule.reachableInterval : schedule.tryInterval;
        // With maxTryCount 3, two failures leave the verdict alone and the third changes it; one
        // success starts the count again.
        currTryCount = isReached ? 0 : uint8_t(currTryCount + 1);
        if (isReached) Conclude(Status::Reachable, callback);
        else if (currTryCount >= schedule.maxTryCount) Conclude(Status::NotReachable, callback);
    }
}

void CheckRoutine::Conclude(Status verdict, const Callback& callback)
{
    if (std::exchange(status, verdict) != verdict) Guard([&] { callback(verdict == Status::Reachable); });
}

Task<bool> PingCheckRoutine::Check() { co_return co_await WebRequestHelper::CheckPing(hostName, ProbeTimeout).OrThrow() != -1; }

Task<bool> HeadCheckRoutine::Check() { co_return !(co_await WebRequestHelper::Head(url, ProbeTimeout).OrThrow()).error.isNetworkError; }

}
