#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/Event.h"

namespace Q7NPlatform::AnalyticsBase
{

/// For how long an event is sent: a day from the installation; each day anew; 7 or 10 days from that day's midnight; for life.
enum class ActionEventType { INST, DAILY, D7, D10, LT };

/// Who feeds it: the platform or the game.
enum class CallResponsibility { PLATFORM, STUDIO };

struct ActionEventConfig
{
    DESCRIBE_RECORD(ActionEventConfig, key, cv30BoundaryValue)
    std::string key;
    int cv30BoundaryValue = 0;
};

/// What tells one action event from another.
struct ActionEventRule
{
    enum class Sending {
        Plain, // under its key, without milestones
        Interpolation, // every milestone that was passed
        FitToAllowedPostfix, // only the highest of them
        Exact // one that is met exactly
    };

    std::string Key;
    std::vector<int> AllowedPostfixes; // the milestones, ascending
    CallResponsibility Responsibility = CallResponsibility::PLATFORM;
    std::string Description;
    ActionEventType Type = ActionEventType::LT;
    Sending sending = Sending::Interpolation;
    bool UseSendWithOnChangeValue = true;
};

/// A stored counter that never goes down, and that tells the advertisers of its milestones: "AEO_LEVEL_5".
class ActionEventBase : public Engine::Object
{
public:
    explicit ActionEventBase(ActionEventRule rule) : rule(std::move(rule)) {}

    const ActionEventRule rule;
    std::optional<ActionEventConfig> Config; // once the remote list has come
    Engine::Event<std::string, int> OnChangeValue, OnResetValue, OnSendEvent;

    virtual void Start() {}

    const std::string& Key() const { return rule.Key; }
    int Value() const;
    int SentIndex() const;
    int SendValue() const;
    int FirstPostfixValue() const { return rule.AllowedPostfixes.empty() ? 0 : rule.AllowedPostfixes.front(); }
    std::string CurrentEventName() const;
    bool IsTimeout() const;
    bool IsSendable() const;

    void SetValue(int value);
    /// The milestones that were sent stay sent.
    void Reset();

    static Engine::TimeSpan SinceInstallTime();
    static Engine::TimeSpan SinceInstallDate();

private:
    bool UsePostfix() const { return rule.sending != ActionEventRule::Sending::Plain; }
    void CheckAndSend();
    void SendWithAllowedPostfix(int index);
    void Send(std::string_view how);
};

}
