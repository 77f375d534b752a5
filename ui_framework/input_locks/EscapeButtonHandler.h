#pragma once

#include "ui_framework/ScreenHandler.h"
#include "ui_framework/SingletonComponent.h"

namespace Q7NModule::Core
{

/// Brings the back key to the listener on top of its stack: the popup on top, else the page. Screen locks silence it.
class EscapeButtonHandler final : public SingletonComponent<EscapeButtonHandler>
{
    DESCRIBE(EscapeButtonHandler, Component)

public:
    /// From the bottom up; one that is gone is null.
    const std::vector<Engine::Weak<IEscapeListener>>& Listeners() const { return listeners; }
    std::vector<std::string> GetListenerNames() const;
    int Count() const { return int(listeners.size()); }

    void PushListener(Engine::Ptr<IEscapeListener> handler);
    void PopListener();
    void Insert(int i, Engine::Ptr<IEscapeListener> handler);
    void Remove(int i);
    void RemoveListener(const IEscapeListener& handler); // wherever it is
    void ClearListeners();

    static int LockCount() { return lockCount; }
    static void Lock() { ++lockCount; }
    static void Unlock() { --lockCount; }

    bool EnableLog() const { return enableLog; } // of every change of the stack
    void SetEnableLog(bool value) { enableLog = value; }

    static std::string GetName(Engine::Ptr<IEscapeListener> listener);

protected:
    void OnUpdate() override;

private:
    void LogChange(std::string_view change, Engine::Ptr<IEscapeListener> listener) const;

    std::vector<Engine::Weak<IEscapeListener>> listeners;
    static inline int lockCount = 0;
    bool enableLog = false;
};

/// Keeps the back key from everybody as long as it lives.
class EscapeLock
{
public:
    EscapeLock() { EscapeButtonHandler::Lock(); }
    EscapeLock(const EscapeLock&) = delete;
    EscapeLock& operator=(const EscapeLock&) = delete;
    ~EscapeLock() { EscapeButtonHandler::Unlock(); }
};

}
