/*
 * Starts reachability routines and keeps hold of them. NetworkChecker files any number in
 * routineList under rising keys, each with its own callback. GlobalNetworkChecker has a single
 * routine, whose verdicts pass through NetworkStateChanged into verdict and on to the listeners of
 * changed. StateEvent wraps that event so that late listeners learn the stored verdict.
 */
#include "platform/network/NetworkChecker.h"

namespace Q7NModule::Network
{

using namespace Engine;

namespace
{

int nextKey = 0;
std::map<int, Ref<CheckRoutine>> routineList;

int AddRoutine(Ref<CheckRoutine> routine, CheckRoutine::Schedule schedule, CheckRoutine::Callback callback)
{
    routine->Start(schedule, std::move(callback));
    // Counting up before use makes 1 the first key.
    routineList[++nextKey] = std::move(routine);
    return nextKey;
}

}

int NetworkChecker::AddCheckerWithPing(std::string targetDomain, uint8_t maxTryCount, float tryInterval, float reachableInterval,
                                       Callback callback)
{
    return AddRoutine(New<PingCheckRoutine>(std::move(targetDomain)), {maxTryCount, tryInterval, reachableInterval}, std::move(callback));
}

int NetworkChecker::AddCheckerWithHttpHead(std::string targetUrl, uint8_t maxTryCount, float tryInterval, float reachableInterval,
                                           Callback callback)
{
    return AddRoutine(New<HeadCheckRoutine>(std::move(targetUrl)), {maxTryCount, tryInterval, reachableInterval}, std::move(callback));
}

int NetworkChecker::AddCheckerWithEngineDefault(uint8_t maxTryCount, float tryInterval, float reachableInterval, Callback callback)
{
    return AddRoutine(New<EngineDefaultCheckRoutine>(), {maxTryCount, tryInterval, reachableInterval}, std::move(callback));
}

void NetworkChecker::RemoveChecker(int key)
{
    // extract takes the entry off the list but holds the routine until it has been stopped. An
    // unknown key gives an empty node, and nothing happens.
    if (auto found = routineList.extract(key)) found.mapped()->StopUpdateLoop();
}

void GlobalNetworkChecker::SetCheckerWithHttpHead(std::string targetUrl, uint8_t maxTryCount, float tryInterval, float reachableInterval)
{
    Replace(New<HeadCheckRoutine>(std::move(targetUrl)), {maxTryCount, tryInterval, reachableInterval});
}

void GlobalNetworkChecker::SetCheckerWithEngineDefault(uint8_t maxTryCount, float tryInterval, float reachableInterval)
{
    Replace(New<EngineDefaultCheckRoutine>(), {maxTryCount, tryInterval, reachableInterval});
}

void GlobalNetworkChecker::Replace(Ref<CheckRoutine> next, CheckRoutine::Schedule schedule)
{
    // The old loop is stopped first, or two routines would report into one verdict. That verdict
    // stays as it was until the new routine reaches its own.
    if (routine) routine->StopUpdateLoop();
    routine = std::move(next);
    routine->Start(schedule, NetworkStateChanged);
}

void GlobalNetworkChecker::NetworkStateChanged(bool reachable)
{
    // Stored before the event goes out, so a listener that asks IsReachable gets the new state.
    verdict = reachable;
    changed(reachable);
}

void GlobalNetworkChecker::StateEvent::Add(Object& owner, std::function<void(bool)> listener, std::source_location where)
{
    changed.Add(owner, listener, where);
    if (verdict) Guard([&] { listener(*verdict); }, where);
}

void GlobalNetworkChecker::StateEvent::Add(std::function<void(bool)> listener, std::source_location where)
{
    // Owner for listeners that name none. Being local, it cannot be passed to Remove from outside.
    static Object everybody;
    Add(everybody, std::move(listener), where);
}

}
