/*
 * Sets up the table of action events and implements those that derive their value from something
 * else. RegisterActionEvents runs when the code is loaded and gives each counter a companion,
 * ActionEventCV30Base, that listens to the counter's OnChangeValue and fires at a threshold.
 * PriceEvent and PlayTimeEvent turn money and time into whole numbers and pass them to SetValue,
 * which does the storing and sending.
 */
#include "platform/analytics/action_events/ActionEvents.h"

#include "engine/core/Program.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/action_events/ActionEventManager.h"
#include "platform/analytics/action_events/FirstDayPlayTime.h"
#include "platform/analytics/sdk/FirebaseActionEventConfigHelper.h"

namespace Q7NPlatform::AnalyticsBase
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;

static void RegisterActionEvents()
{
    using Engine::New;
    using Keys = Constants::AEO_Events;
    using Rule = ActionEventRule;
    constexpr auto byTheGame = CallResponsibility::STUDIO;
    // The counted rules below fill in just the first fields, so each lasts for life, logs every
    // rise and sends each milestone passed: a jump of CLEAR_LEVEL from 9 to 30 sends 10, 20 and
    // 30.
    const std::vector oneToTen{1, 2, 3, 4, 5, 6, 7, 8, 9, 10}, tens{10, 20, 30, 40, 50, 60, 70, 80, 90, 100};
    const std::vector levels{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100};

    // Each of these has a conversion-value event too.
    const Engine::Ref<ActionEventBase> counted[] = {
        New<ActionEventBase>(Rule{Keys::CLEAR_LEVEL, levels, byTheGame, "- AEO_Events.CLEAR_LEVEL: Level clear 횟수"}),
        New<ActionEventBase>(Rule{Keys::CONTINUE, oneToTen, byTheGame, "- AEO_Events.CONTINUE : total continue 횟수"}),
        New<CoinPriceEvent>(Rule{Keys::GAIN_COIN_PRICE, {500}}),
        New<ActionEventBase>(Rule{Keys::INTERSTITIAL, oneToTen}),
        New<PlayTimeEvent>(Rule{Keys::PLAY_TIME, tens}),
        New<PriceEvent>(Rule{Keys::PURCHASE, {99}}),
        New<ActionEventBase>(Rule{Keys::SESSION, oneToTen}),
        New<CoinPriceEvent>(Rule{Keys::USE_COIN_PRICE, {250}}),
        New<ActionEventBase>(Rule{Keys::VIDEO, oneToTen}),
    };

    // The related key is looked up in Start, after registration, so these can be registered ahead
    // of the counters they watch.
    for (const auto& event : counted) ActionEventManager::SetActionEvent(*New<ActionEventCV30Base>(event->Key()));
    ActionEventManager::SetActionEvent(*New<FirstDayPlayTimeEvent>());
    for (const auto& event : counted) ActionEventManager::SetActionEvent(*event);
    ActionEventManager::SetActionEventConfigHelper(*New<AnalyticsFirebase::FirebaseActionEventConfigHelper>());
}

static const Engine::AtStart registersTheActionEvents(Engine::StartStage::CodeLoaded, RegisterActionEvents);

float PriceEvent::TotalPrice() const { return Engine::Store::Main().GetFloat(Key() + "_TotalPrice"); }

void PriceEvent::AddPrice(float price)
{
    Engine::Store::Main().SetFloat(Key() + "_TotalPrice", TotalPrice() + price);
    // SetValue takes whole cents: 1.5 and then 1 make 2.5, which is 250. The limit of 2e9 keeps
    // the conversion within int, and a total of 0 or less changes nothing.
    if (const float cents = TotalPrice() * 100; cents > 0) SetValue(int(std::min(cents, 2e9f)));
}

void CoinPriceEvent::AddPrice(float price)
{
    Assertion::Check(price > 0, "must price > 0f, check coin's unit price");
    PriceEvent::AddPrice(price);
}

void PlayTimeEvent::Start()
{
    playTime->Start();
    Update().Start();
}

Engine::Task<> PlayTimeEvent::Update()
{
    while (true)
    {
        // Whole blocks of ten minutes: 1500 seconds give 20. SetValue ignores the repeats in
        // between, so frequent rounds send nothing extra.
        SetValue(int(playTime->GetTotalSeconds() / 600) * 10);
        co_await Engine::Frame.Delay(1);
    }
}

// Plain sending uses the bare key, as does the log on change, so the latter is turned off to avoid
// two events of one name.
ActionEventCV30Base::ActionEventCV30Base(const std::string& relatedEventKey)
    : ActionEventBase({.Key = relatedEventKey + "_CV30",
                       .Type = ActionEventType::INST,
                       .sending = ActionEventRule::Sending::Plain,
                       .UseSendWithOnChangeValue = false}),
      RelatedEventKey(relatedEventKey)
{}

void ActionEventCV30Base::Start()
{
    // After the first day it doesn't subscribe, and relatedEvent stays unset.
    if (IsTimeout()) return;
    relatedEvent = ActionEventManager::GetActionEvent(RelatedEventKey);
    relatedEvent->OnChangeValue.Add(*this, &ActionEventCV30Base::OnChangeRelatedEvent);
}

int ActionEventCV30Base::BoundaryForSend() const
{
    if (Config) return Config->cv30BoundaryValue;
    Q7NLogger::Log("ActionEventCV30Base::BoundaryForSend _ config is null");
    // Until settings come the first milestone serves: 99 for PURCHASE, 1 for CLEAR_LEVEL.
    return relatedEvent->FirstPostfixValue();
}

void ActionEventCV30Base::OnChangeRelatedEvent(std::string, int value)
{
    // The day may end while the app runs, so the timeout is checked again. Further calls set 1
    // once more, which SetValue ignores.
    if (!IsTimeout() && value >= BoundaryForSend()) SetValue(1);
}

}
