#pragma once

#include "engine/core/Describe.h"
#include "engine/drawing/Image.h"
#include "engine/text/Text.h"

namespace Q7NModule::Core
{

/// What the player sees of a lock: nothing, a dark curtain with a message and a spinner, or a spinner alone.
struct LockLook
{
    LockLook() = default;
    LockLook(std::same_as<bool> auto enableCurtain) : enableCurtain(enableCurtain), message("Loading...") {}
    LockLook(const char* message) : LockLook(std::string(message)) {}
    LockLook(std::string message) : enableCurtain(true), message(std::move(message)), enableIndicator(true) {}
    LockLook(bool enableCurtain, std::string message, bool enableIndicator = false)
        : enableCurtain(enableCurtain), message(std::move(message)), enableIndicator(enableIndicator)
    {}

    bool enableCurtain = false;
    std::string message; // a key of the string tables, or shown as it is
    bool enableIndicator = false;
};

/// Lies over everything and catches all touches. Each of the two locks has its own.
class IndicatorWithMessage : public Engine::Component
{
    DESCRIBE(IndicatorWithMessage, Component, curtain, message, indicator, boxCollider)

public:
    static Engine::Ptr<IndicatorWithMessage> Create(); // from its template; null when that is damaged

    void Show(const LockLook& look);
    void Hide();
    std::string Text() const { return message->GetText(); }
    void SetText(std::string value) { message->SetText(std::move(value)); }

private:
    Engine::Weak<Engine::Image> curtain;
    Engine::Weak<Engine::Text> message;
    Engine::Weak<Engine::Node> indicator;
    Engine::Weak<Engine::Node> boxCollider; // catches what the world below the camera would hear
};

/// For a question that must be answered in the middle of a locked wait: while it lives, locks of both kinds are counted, but hold nothing.
class ScreenLocksLifted
{
public:
    ScreenLocksLifted() { Count(+1); }
    ScreenLocksLifted(const ScreenLocksLifted&) = delete;
    ScreenLocksLifted& operator=(const ScreenLocksLifted&) = delete;
    ~ScreenLocksLifted() { Count(-1); }

    static bool IsOn() { return count > 0; }

private:
    static void Count(int change);

    static inline int count = 0;
};

/// Stops all touches and the back key. One Unlock ends every lock of this kind; for a wait inside another one use ScreenMultiLock.
/// As an object it lasts for its scope:
///     const ScreenLock lock("Loading...");
class ScreenLock
{
public:
    explicit ScreenLock(const LockLook& look = {}) { Lock(look); }
    ScreenLock(const ScreenLock&) = delete;
    ScreenLock& operator=(const ScreenLock&) = delete;
    ~ScreenLock() { Unlock(); }

    static void Lock(const LockLook& look = {});
    static void Unlock();
    static bool IsLock() { return isLock && !ScreenLocksLifted::IsOn(); }
    static Engine::Ptr<IndicatorWithMessage> Indicator() { return indicator; }

private:
    static inline bool isLock = false;
    static inline Engine::Weak<IndicatorWithMessage> indicator;
};

/// The same, counted: it holds until each lock has been let go. The latest look is shown.
class ScreenMultiLock
{
public:
    explicit ScreenMultiLock(const LockLook& look = {}) { Lock(look); }
    ScreenMultiLock(const ScreenMultiLock&) = delete;
    ScreenMultiLock& operator=(const ScreenMultiLock&) = delete;
    ~ScreenMultiLock()
    {
        if (round == currentRound) Unlock();
    }

    // Unlock lets go of one hold, whoever has it. Prefer the object; as a member, in a std::optional.
    static void Lock(const LockLook& look = {});
    static void Unlock();
    /// Frees the screen at once. An object that held it releases nobody else's lock when it ends later.
    static void UnlockAll();
    static bool IsLock() { return lockCount > 0 && !ScreenLocksLifted::IsOn(); }
    static int LockCount() { return lockCount; }
    static Engine::Ptr<IndicatorWithMessage> Indicator() { return indicator; }

private:
    static inline int lockCount = 0, currentRound = 0;
    static inline Engine::Weak<IndicatorWithMessage> indicator;
    const int round = currentRound;
};

/// By a lock of either kind.
inline bool IsScreenLocked() { return ScreenLock::IsLock() || ScreenMultiLock::IsLock(); }

}
