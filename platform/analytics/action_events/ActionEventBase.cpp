/*
 * Keeps a stored counter that only rises between resets and sends events as it reaches milestones.
 * SetValue stores the new value, tells the listeners, may log the value itself, and then lets
 * CheckAndSend compare it with the milestones. The value, the sent index and the last sent
 * milestone lie in the store under names made from the key, so progress survives a restart.
 */
#include "platform/analytics/action_events/ActionEventBase.h"

#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Profile.h"

namespace Q7NPlatform::AnalyticsBase
{

using Diagnostics::Q7NLogger;
using Engine::DateTime, Engine::TimeSpan;

int ActionEventBase::Value() const { return Engine::Store::Main().GetInt(Key() + "_Value"); }
int ActionEventBase::SentIndex() const { return std::max(-1, Engine::Store::Main().GetInt(Key() + "_SentIndex", -1)); }
int ActionEventBase::SendValue() const { return Engine::Store::Main().GetInt(Key() + "_SendValue"); }
std::string ActionEventBase::CurrentEventName() const { return UsePostfix() ? fmt::format("{0}_{1}", Key(), SendValue()) : Key(); }

TimeSpan ActionEventBase::SinceInstallTime() { return DateTime::Now() - Vorteq::Profile::InstallTime(); }
TimeSpan ActionEventBase::SinceInstallDate() { return DateTime::Now() - Vorteq::Profile::InstallTime().Date(); }

bool ActionEventBase::IsTimeout() const
{
    switch (rule.Type)
    {
    // Counted from the exact moment of installation, the other two from its midnight: installed at
    // 18:00, D7 ends 6 days and 6 hours later.
    case ActionEventType::INST: return SinceInstallTime() >= TimeSpan::FromDays(1);
    case ActionEventType::D7: return SinceInstallDate() >= TimeSpan::FromDays(7);
    case ActionEventType::D10: return SinceInstallDate() >= TimeSpan::FromDays(10);
    default: return false;
    }
}

// A plain INST event may go out at value 1 but not above it.
bool ActionEventBase::IsSendable() const { return !IsTimeout() && !(rule.Type == ActionEventType::INST && !UsePostfix() && Value() > 1); }

void ActionEventBase::SetValue(int value)
{
    if (Value() >= value) return;
    Engine::Store::Main().SetInt(Key() + "_Value", value);
    OnChangeValue(Key(), value);
    if (rule.UseSendWithOnChangeValue)
    {
        // Comes before the check for a timeout, so rises are still logged once the event has
        // expired.
        AnalyticsHelper::LogEvent(Key(), {value});
        Q7NLogger::Log("OnChange SendEvent : {0}, value: {1}", Key(), value);
    }
    CheckAndSend();
}

void ActionEventBase::Reset()
{
    Engine::Store::Main().SetInt(Key() + "_Value", 0);
    OnResetValue(Key(), 0);
}

void ActionEventBase::CheckAndSend()
{
    if (!IsSendable()) return;
    const std::vector<int>& milestones = rule.AllowedPostfixes;
    // Index of the last milestone not above the value, or -1: with 10, 20, 30 a value of 25 gives
    // 1. If nothing was sent yet, Interpolation then sends 10 and 20, FitToAllowedPostfix just 20,
    // and Exact nothing.
    const int highest = int(std::ranges::upper_bound(milestones, Value()) - milestones.begin()) - 1; // of those that are reached
    switch (rule.sending)
    {
    case ActionEventRule::Sending::Plain: return Send("not use postfix and Send");
    case ActionEventRule::Sending::Interpolation:
        while (SentIndex() < highest) SendWithAllowedPostfix(SentIndex() + 1);
        return;
    case ActionEventRule::Sending::FitToAllowedPostfix:
        if (SentIndex() < highest) SendWithAllowedPostfix(highest);
        return;
    case ActionEventRule::Sending::Exact:
        if (highest >= 0 && milestones[size_t(highest)] == Value()) SendWithAllowedPostfix(highest);
        return;
    }
}

void ActionEventBase::SendWithAllowedPostfix(int index)
{
    // Both are stored before sending: CurrentEventName builds the name from the first, and the
    // loop in CheckAndSend ends because the second moves on.
    Engine::Store::Main().SetInt(Key() + "_SendValue", rule.AllowedPostfixes[size_t(index)]);
    Engine::Store::Main().SetInt(Key() + "_SentIndex", index);
    Send("SendWithAllowedPostfix");
}

void ActionEventBase::Send(std::string_view how)
{
    AnalyticsHelper::LogEvent(CurrentEventName(), ANALYTICS_TYPE::ALL, {1});
    Q7NLogger::Log("{} :: {}", how, CurrentEventName());
    OnSendEvent(Key(), Value());
}

}
