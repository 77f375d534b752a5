#pragma once

#include "platform/ads/AdTypes.h"
#include "platform/core/ApplicationEventHelper.h"

namespace Vorteq::Promotion
{

/// Closes a full-screen ad whose network stays silent after the game has come back to the foreground.
template <class Result> class ClosedCallbackSafeResolver final : public Engine::Object, public Q7NPlatform::Base::IApplicationEventListener
{
public:
    using Callback = std::function<void(Result)>;

    /// Arms it for one show. The delay is in seconds of game time.
    static void SetCallback(Callback callback, Result result, float delay);
    /// The network has reported the close.
    static void SetResolved();

    void OnApplicationPause(bool paused) override;

private:
    static constexpr std::string_view CLASS_NAME =
        std::same_as<Result, VideoResult> ? "AdManagerVideoClosedCallbackSafeResolver" : "AdManagerInterstitialClosedCallbackSafeResolver";
    static ClosedCallbackSafeResolver& Instance();
    static void Log(std::string_view text);
    void Register();
    void UnRegister();
    Engine::Task<> Resolve();

    Callback cachedCallback;
    bool registered = false;
    float delay = 2;
    Result result{};
    int showCount = 0; // a wait is only for the show that it was begun for
};

using AdManagerVideoClosedCallbackSafeResolver = ClosedCallbackSafeResolver<VideoResult>;
using AdManagerInterstitialClosedCallbackSafeResolver = ClosedCallbackSafeResolver<InterstitialResult>;

}
