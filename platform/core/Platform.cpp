/*
 * Runs the platform's start as a table of steps and offers a system dialog, a broadcast by
 * operation name and the recover point. InitAsync hands the table to AsyncUtility::RunActions,
 * giving each step its share of the progress. Subscribers to InitBAAS and OnCompleteInitialize are
 * called from within those steps, so they have to subscribe before their step comes.
 */
#include "platform/core/Platform.h"

#include "engine/scene/Scene.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/Module.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/PlatformContext.h"
#include "platform/core/Profile.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Assertion;
using Q7NPlatform::Diagnostics::Q7NLogger;

Task<> Platform::InitAsync(Progress progress)
{
    // The order matters: consent goes out before InitBAAS lets SDKs start, and the
    // OnCompleteInitialize subscribers come last, when modules and profile have had their turn.
    static constexpr struct
    {
        const char *owner, *name;
        Task<> (*run)(Progress);
    } actions[] = {
        {"Vorteq.Platform", "PreventInvalidCalendarException", PreventInvalidCalendarException},
        {"Vorteq.Platform", "InitConsentAsync", InitConsentAsync},
        {"Vorteq.Platform", "InvokeInitBass", InvokeInitBass},
        {"Vorteq.Module", "InitAsync", Module::InitAsync},
        {"Vorteq.Profile", "Init", Profile::Init},
        {"Vorteq.Platform", "InvokeOnCompleteInitializeAsync", InvokeOnCompleteInitializeAsync},
    };
    constexpr int count = int(std::size(actions));
    co_await AsyncUtility::RunActions("InitAsync", count, [&](int i)
    {
        Q7NLogger::Log("RunActions: Platform.InitAsync Called: {0}.{1}", actions[i].owner, actions[i].name);
        return actions[i].run(progress.OfStep(i, count));
    });
    // Set after the last step, so on the first start IsInitialized() is still false while the
    // OnCompleteInitialize subscribers run.
    isInitialized = true;
}

/// DateTime is Gregorian under every culture, "ar-SA", "th-TH" and "ps-AF" among them, so no calendar has to be made ready.
Task<> Platform::PreventInvalidCalendarException(Progress progress)
{
    progress.Report(1);
    return Task<>::Done();
}

Task<> Platform::InvokeInitBass(Progress progress)
{
    InitBAAS();
    progress.Report(1);
    return Task<>::Done();
}

Task<> Platform::InvokeOnCompleteInitializeAsync(Progress progress)
{
    const auto subscribers = OnCompleteInitialize.Present();
    const int count = int(subscribers.size());
    co_await AsyncUtility::RunActions("InvokeOnCompleteInitializeAsync", count, [&](int i)
    {
        const auto& [name, call] = subscribers[size_t(i)];
        // Calling an empty std::function would throw bad_function_call, so such a subscriber is
        // passed over with a finished task.
        if (!call) return Task<>::Done();
        Q7NLogger::Log("RunActions: Platform.InvokeOnCompleteInitializeAsync: Called {}: {}", i, name);
        return call(progress.OfStep(i, count));
    });
}

void Platform::SystemAlert(const std::string& title, const std::string& message, const std::string& positiveButton,
                           const std::string& negativeButton, std::function<void(bool)> callback)
{
    Assertion::Check(!title.empty(), "Platform.SystemAlert title instance is null or empty");
    Assertion::Check(!message.empty(), "Platform.SystemAlert message instance is null or empty");
    Assertion::Check(!positiveButton.empty(), "Platform.SystemAlert positiveButton instance is null or empty");
    NativeInterface::SystemAlert(title, message, positiveButton, negativeButton, std::move(callback));
}

void Platform::BroadcastMessage(std::string_view msg, const std::vector<std::string>& param)
{
    // Receivers are gathered before the first call, because an operation may add or remove
    // components and scenes and would disturb the walk.
    std::vector<Ref<Component>> receivers;
    const auto collect = [&](const Scene& scene)
    {
        for (Component* component : scene.Root().GetAllBelow<Component>())
            if (const Description* described = Description::Of(*component); described && described->FindOperation(msg))
                receivers.emplace_back(component);
    };
    // The kept scene is left out here and walked once below, so its components hear last and not
    // twice.
    for (const Ref<Scene>& scene : Scenes::All())
        if (scene.Get() != &Scenes::Kept()) collect(*scene);
    collect(Scenes::Kept());
    // Each call is guarded on its own and only started, not awaited, so the broadcast may return
    // before an operation has finished.
    for (const Ref<Component>& receiver : receivers)
        if (receiver) Guard([&] { CallByName(*receiver, msg, param).Start(); });
}

void Platform::SetRecoverPoint(const std::string& name)
{
    Assertion::Check(!name.empty(), "Platform.SetRecoverPoint is null or empty");
    // Without a context the name is not kept for later; the caller has to set it again once there
    // is one.
    if (const auto context = PlatformContext::Instance()) context->recoverPoint = name;
    else Q7NLogger::LogError("Platform.SetRecoverPoint: the platform is not initialised yet: " + name);
}

}
