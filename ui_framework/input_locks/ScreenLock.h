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

/// How often the screen is locked in one of the two ways, and what shows it.
class ScreenLockCount
{
public:
    explicit ScreenLockCount(const char* name) : name(name) {}

    void Lock(const LockLook& look);
    void Unlock();
    void UnlockAll();
    bool IsLock() const { return count > 0 && !ScreenLocksLifted::IsOn(); }
    int Count() const { return count; }
    int Round() const { return round; }
    Engine::Ptr<IndicatorWithMessage> Indicator() const { return indicator; }

private:
    const char* const name;
    int count = 0, round = 0; // a new round begins when all are let go at once
    Engine::Weak<IndicatorWithMessage> indicator;
};

/// Stops all touches and the back key until each lock has been let go. The latest look is shown. As an object it lasts for its scope:
///     const ScreenLock lock("Loading...");
template <ScreenLockCount& locks> class HeldScreenLock
{
public:
    explicit HeldScreenLock(const LockLook& look = {}) { Lock(look); }
    HeldScreenLock(const HeldScreenLock&) = delete;
    HeldScreenLock& operator=(const HeldScreenLock&) = delete;
    ~HeldScreenLock()
    {
        if (round == locks.Round()) locks.Unlock();
    }

    // Unlock lets go of one hold, whoever has it. Prefer the object; as a member, in a std::optional.
    static void Lock(const LockLook& look = {}) { locks.Lock(look); }
    static void Unlock() { locks.Unlock(); }
    /// Frees the screen at once. An object that held it releases nobody else's lock when it ends later.
    static void UnlockAll() { locks.UnlockAll(); }
    static bool IsLock() { return locks.IsLock(); }
    static int LockCount() { return locks.Count(); }
    static Engine::Ptr<IndicatorWithMessage> Indicator() { return locks.Indicator(); }

private:
    const int round = locks.Round();
};

[[clang::no_destroy]] inline ScreenLockCount screenLocks("ScreenLock"), screenMultiLocks("ScreenMultiLock");

/// For what does not end with the lobby's steps: a change of pages, the board's large effects, ads, purchases, the questions of consent.
class ScreenLock : public HeldScreenLock<screenLocks>
{
public:
    using HeldScreenLock::HeldScreenLock;
    static void Unlock() { UnlockAll(); } // an ad that has ended gives the screen back, whatever locked it
};
/// For all else. What a step of the lobby's entry leaves locked in this way is let go before the next one.
using ScreenMultiLock = HeldScreenLock<screenMultiLocks>;

/// By a lock of either kind.
inline bool IsScreenLocked() { return ScreenLock::IsLock() || ScreenMultiLock::IsLock(); }

}
