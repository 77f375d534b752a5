#include "ui_framework/input_locks/EscapeButtonHandler.h"

#include "engine/core/Describe.h"
#include "engine/input/Input.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Q7NModule::Core
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

REGISTER(EscapeButtonHandler)

std::string EscapeButtonHandler::GetName(Ptr<IEscapeListener> listener)
{
    return listener ? Guard([&] { return listener->EscapeListenerName(); }) : "null";
}

std::vector<std::string> EscapeButtonHandler::GetListenerNames() const
{
    std::vector<std::string> names;
    for (const Weak<IEscapeListener>& listener : listeners) names.push_back(GetName(listener));
    return names;
}

void EscapeButtonHandler::LogChange(std::string_view change, Ptr<IEscapeListener> listener) const
{
    if (!enableLog) return;
    Debugger::Verbose("EscapeButtonHandler >> {}: {}, Current: ({})", change, GetName(listener), fmt::join(GetListenerNames(), ", "));
}

void EscapeButtonHandler::PushListener(Ptr<IEscapeListener> handler)
{
    listeners.emplace_back(handler);
    LogChange("Push", handler);
}

void EscapeButtonHandler::PopListener()
{
    if (listeners.empty()) return;
    const Weak<IEscapeListener> last = listeners.back();
    listeners.pop_back();
    LogChange("Pop ", last);
}

void EscapeButtonHandler::Insert(int i, Ptr<IEscapeListener> handler)
{
    if (i < 0 || i > Count())
    {
        Debugger::Assert(false, fmt::format("i 값이 바르지 않습니다. i:{}, listener count: {}", i, Count()));
        return;
    }
    listeners.insert(listeners.begin() + i, Weak<IEscapeListener>(handler));
    LogChange(fmt::format("Insert {} ", i), handler);
}

void EscapeButtonHandler::Remove(int i)
{
    if (i >= Count()) return;
    if (i < 0) return Debugger::Warning(fmt::format("there is no listener {}", i));
    const Weak<IEscapeListener> removed = listeners[size_t(i)];
    listeners.erase(listeners.begin() + i);
    LogChange(fmt::format("Remove {} ", i), removed);
}

void EscapeButtonHandler::RemoveListener(const IEscapeListener& handler)
{
    for (int i = Count() - 1; i >= 0; --i)
        if (listeners[size_t(i)].IfAlive() == &handler)
        {
            Remove(i);
            return;
        }
}

void EscapeButtonHandler::ClearListeners()
{
    listeners.clear();
    if (enableLog) Debugger::Verbose("EscapeButtonHandler >> Clear");
}

void EscapeButtonHandler::OnUpdate()
{
    if (IsScreenLocked() || lockCount > 0) return;
    if (!Input::WentUp(Key::Escape)) return;
    for (; !listeners.empty() && !listeners.back(); listeners.pop_back()) // it would keep the key from all below it
        Debugger::Assert(false, "EscapeListener가 null입니다. 파괴된 것 같으니 체크해주세요.");
    if (listeners.empty()) return;
    const Ref<IEscapeListener> top(listeners.back().IfAlive()); // it may close itself
    top->OnEscape();
}

}
