#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/Generator.h"

namespace Q7NModule::PushCenter
{

NAMED_ENUM(PushTiming, OnPause, // scheduled while the game is in the background
           OnLoad // scheduled anew whenever the game asks for it
)

/// One local notification.
struct PushInfo
{
    DESCRIBE_RECORD(PushInfo, key, title, message, date, onlyOnce)

    std::string key;
    std::optional<std::string> title; // without one it gets the game's
    std::string message;
    Engine::DateTime date; // local
    bool onlyOnce = false; // not again once its time has come

    bool operator==(const PushInfo&) const = default;
    int GetHashCode() const;
};

/// A kind of reminder. It is asked anew at each registration, and need not mind times that are past or at night.
class PushBase : public Engine::Object
{
public:
    virtual PushCenter::PushTiming PushTiming() const { return PushTiming::OnPause; }
    virtual Engine::Generator<PushInfo> GetPushInfos() = 0;

    /// Those that this run of the game has scheduled and not cancelled.
    const std::vector<PushInfo>& RegisteredPushes() const { return registeredPushes; }
    void OnRegister(PushInfo info) { registeredPushes.push_back(std::move(info)); }
    void OnUnRegisterAll() { registeredPushes.clear(); }

private:
    std::vector<PushInfo> registeredPushes;
};

}
