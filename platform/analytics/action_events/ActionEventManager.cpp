/*
 * Holds the registry of action events and routes calls to them by key. Events have to register
 * before BeforeSceneLoad, which arms the daily resets, starts the events and then the timer. When
 * the remote settings arrive, OnReadyActionEventConfig hands each entry to the event of the same
 * key.
 */
#include "platform/analytics/action_events/ActionEventManager.h"

#include "engine/core/OrderedMap.h"
#include "engine/core/Program.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/action_events/ActionEvents.h"
#include "platform/analytics/action_events/PeriodicTimer.h"

namespace Q7NPlatform::AnalyticsBase
{

using Diagnostics::Q7NLogger;
using Engine::Guard;

// Left undestroyed at exit, so code that still runs then can reach the events.
[[clang::no_destroy]] static Engine::OrderedMap<std::string, Engine::Ref<ActionEventBase>> allActionEvent;

static const Engine::AtStart startsTheActionEvents(Engine::StartStage::BeforeFirstScene, ActionEventManager::BeforeSceneLoad);

Engine::Ptr<ActionEventBase> ActionEventManager::GetActionEvent(const std::string& key)
{
    if (const auto* found = allActionEvent.Find(key)) return *found;
    Engine::Log::Error("not contains ActionEvent Key : " + key);
    return nullptr;
}

// Adds in 64 bits and clamps, so a sum past the int limit stays at that limit instead of
// overflowing. A negative amount has no effect: 5 and -3 give 2, which SetValue ignores as lower.
void ActionEventManager::AddValue(const std::string& key, int value)
{
    if (const auto event = GetActionEvent(key))
        Guard([&] { event->SetValue(int(std::clamp<int64_t>(int64_t(event->Value()) + value, 0, std::numeric_limits<int>::max()))); });
}

void ActionEventManager::SetValue(const std::string& key, int value)
{
    if (const auto event = GetActionEvent(key)) Guard([&] { event->SetValue(value); });
}

void ActionEventManager::AddPrice(const std::string& key, float price)
{
    if (const auto event = GetActionEvent(key)) Guard([&] { event.As<PriceEvent>()->AddPrice(price); });
}

void ActionEventManager::SetActionEvent(ActionEventBase& actionEvent)
{
    Q7NLogger::Log("call SetActionEvent !! :: add ActionEvent to allActionEvent (dict) : {0}", float(Engine::Monotonic::Seconds()));
    // The first event under a key stays; a later one is logged and not added.
    if (allActionEvent.Contains(actionEvent.Key())) return Q7NLogger::LogError("There is an action event {} already", actionEvent.Key());
    allActionEvent[actionEvent.Key()] = Engine::Ref<ActionEventBase>(&actionEvent);
}

void ActionEventManager::SetActionEventConfigHelper(ActionEventConfigHelper& helper)
{
    Q7NLogger::Log("call SetActionEventConfigHelper !! :: will ActionEventConfigHelper.Init()");
    helper.Init();
    helper.OnFetchComplete.Add(OnReadyActionEventConfig);
}

void ActionEventManager::OnReadyActionEventConfig(ActionEventConfigHelper& helper)
{
    Q7NLogger::Log("OnReadyActionEventConfig !!");
    if (!helper.Configs) return Q7NLogger::LogError("ActionEventManager.OnReadyActionEventConfig: the settings are no JSON");
    for (const ActionEventConfig& config : *helper.Configs)
    {
        Q7NLogger::Log("{0} : cv30BoundaryValue : {1}", config.key, config.cv30BoundaryValue);
        // ActionEventCV30Base reads its own Config, so its entry must carry the key with the
        // suffix. A threshold that comes late governs the changes after it.
        if (const auto event = GetActionEvent(config.key)) event->Config = config;
    }
}

void ActionEventManager::BeforeSceneLoad()
{
    Q7NLogger::Log("ActionEventManager::BeforeSceneLoad");
    // Resets are added before PeriodicTimer starts, so its first check already covers them.
    for (const auto& [key, event] : allActionEvent)
        if (event->rule.Type == ActionEventType::DAILY) PeriodicTimer::Add(Engine::TimeSpan::FromDays(1), [event] { event->Reset(); });
    // Guarded one by one, so that a failing start doesn't keep the others from running.
    for (const auto& [key, event] : allActionEvent) Guard([&] { event->Start(); });
    PeriodicTimer::Start();
}

}
