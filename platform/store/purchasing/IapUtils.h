#pragma once

#include "platform/store/Outputs.h"

namespace Q7NPlatform::Store
{

/// Ends an operation of the store; its message is the reason's name.
struct StoreRefusal : std::runtime_error
{
    explicit StoreRefusal(Reason reason) : std::runtime_error(std::string(Engine::NameOf(reason))) {}
};

struct IapUtils
{
    static constexpr int PollMilliseconds = 32, NoTimeout = -1;

    /// In any case of letters; Unknown for a text that names none.
    static Reason Str2Reason(std::string_view str);
    static std::string GetIapStoreName();
    static bool HasNetwork();
    static void Require(bool condition, Reason otherwise);

    /// In milliseconds of game time. False when the time ran out.
    static Engine::Task<bool> WaitUntil(std::function<bool()> condition, int frequency = PollMilliseconds, int timeout = NoTimeout);
};

}
