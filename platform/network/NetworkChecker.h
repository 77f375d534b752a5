#pragma once

#include "engine/core/Event.h"
#include "platform/network/CheckRoutine.h"

namespace Q7NModule::Network
{

/// Reachability routines for those who watch a target of their own. Each is known by the key that adding it gives.
struct NetworkChecker
{
    using Callback = CheckRoutine::Callback;

    static int AddCheckerWithPing(std::string targetDomain, uint8_t maxTryCount, float tryInterval, float reachableInterval,
                                  Callback callback);
    static int AddCheckerWithHttpHead(std::string targetUrl, uint8_t maxTryCount, float tryInterval, float reachableInterval,
                                      Callback callback);
    static int AddCheckerWithEngineDefault(uint8_t maxTryCount, float tryInterval, float reachableInterval, Callback callback);
    static void RemoveChecker(int key);
};

/// The one routine whose verdict is the app's. A new one takes the place of the old, and announces its first verdict in any case.
class GlobalNetworkChecker
{
public:
    static void SetCheckerWithHttpHead(std::string targetUrl, uint8_t maxTryCount, float tryInterval, float reachableInterval);
    static void SetCheckerWithEngineDefault(uint8_t maxTryCount, float tryInterval, float reachableInterval);

    static bool IsReachable() { return verdict.value_or(false); }

    /// Who comes after the first verdict hears the present one at once.
    class StateEvent
    {
    public:
        void Add(Engine::Object& owner, std::function<void(bool)> listener, std::source_location where = std::source_location::current());
        void Add(std::function<void(bool)> listener, std::source_location where = std::source_location::current());
        void Remove(const Engine::Object& owner) { changed.Remove(owner); }
    };
    static inline StateEvent OnNetworkStateChanged;

private:
    static void Replace(Engine::Ref<CheckRoutine> next, CheckRoutine::Schedule schedule);
    static void NetworkStateChanged(bool reachable);

    static inline Engine::Ref<CheckRoutine> routine;
    static inline std::optional<bool> verdict;
    static inline Engine::Event<bool> changed;
};

}
