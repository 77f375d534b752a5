/*
 * Holds the close callback of a show and calls it with a prepared result if nothing has settled
 * the show in time. SetCallback arms the single instance for its result type and starts listening
 * for pause events; the first return to the foreground starts the wait in Resolve and ends the
 * listening. SetResolved drops the callback, which also cuts a running wait short.
 */
#include "platform/ads/ClosedCallbackSafeResolver.h"

#include "engine/core/Clock.h"
#include "engine/core/Patience.h"
#include "platform/ads/PromotionLog.h"

namespace Vorteq::Promotion
{

using namespace Engine;
using Q7NPlatform::Base::ApplicationEventHelper;

template <class Result> auto ClosedCallbackSafeResolver<Result>::Instance() -> ClosedCallbackSafeResolver&
{
    // The instance is made on first use and not destroyed at exit, so a late event or wait still
    // finds it.
    [[clang::no_destroy]] static const auto instance = New<ClosedCallbackSafeResolver>();
    return *instance;
}

template <class Result> void ClosedCallbackSafeResolver<Result>::Log(std::string_view text) { Q7NLogger::Log("{}.{}", CLASS_NAME, text); }

template <class Result> void ClosedCallbackSafeResolver<Result>::SetCallback(Callback callback, Result result, float delay)
{
    ClosedCallbackSafeResolver& self = Instance();
    // While the return to the foreground is still awaited, a second call changes nothing: the
    // first callback, result and delay stay.
    if (self.registered) return Log("SetCallback already registered");
    Log(fmt::format("SetCallback registered, delay:{0}f", delay));
    Assertion::Check(!self.cachedCallback, fmt::format("{}.SetCallback _cachedCallback already registered", CLASS_NAME));
    self.cachedCallback = std::move(callback);
    self.result = result;
    self.delay = delay;
    // A wait still running for an earlier show kept the old number. Begun at 3 and finding 4, it
    // calls nothing.
    ++self.showCount;
    self.Register();
}

template <class Result> void ClosedCallbackSafeResolver<Result>::SetResolved()
{
    Log("SetResolved");
    Instance().cachedCallback = nullptr;
    // After a return to the foreground the listener is already gone, so it is removed only if it
    // is still there.
    if (Instance().registered) Instance().UnRegister();
}

template <class Result> void ClosedCallbackSafeResolver<Result>::Register()
{
    Log("Register");
    ApplicationEventHelper::AddListener(*this);
    registered = true;
}

template <class Result> void ClosedCallbackSafeResolver<Result>::UnRegister()
{
    Log("UnRegister");
    ApplicationEventHelper::RemoveListener(*this);
    registered = false;
}

template <class Result> void ClosedCallbackSafeResolver<Result>::OnApplicationPause(bool paused)
{
    Log(Format("OnApplicationPause paused:{0}", paused));
    if (paused) return;
    Resolve().Start();
    UnRegister();
}

template <class Result> Task<> ClosedCallbackSafeResolver<Result>::Resolve()
{
    Log("Resolve wait");
    const int show = showCount;
    co_await AtMost(delay, [this] { return !cachedCallback; });
    Log("Resolve wait done");
    // The field is emptied before the call, so the callback cannot run twice and may itself arm
    // the next show.
    if (show == showCount && cachedCallback) std::exchange(cachedCallback, nullptr)(result);
}

// The templates are defined in this source, so each result type in use needs its line here, or
// linking fails.
template class ClosedCallbackSafeResolver<VideoResult>;
template class ClosedCallbackSafeResolver<InterstitialResult>;

}
