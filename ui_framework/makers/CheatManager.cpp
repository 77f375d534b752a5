#include "ui_framework/makers/CheatManager.h"

#include "engine/core/Marks.h"
#include "engine/core/Program.h"
#include "foundation/utility/ProfileHooks.h"

namespace Q7NModule::Fennix
{

using namespace Engine;

static const AtStart followsTheScreens(StartStage::Earliest, []
{
    Thimbrel::DebugTools::Entered.Add(CheatManager::AddCheatButtons);
    Thimbrel::DebugTools::Left.Add([](Object& screen) { CheatManager::RemoveCheatButtons(screen); });
});

void CheatInfo::Invoke() const
{
    if (caller) Guard([&] { method->Call(caller, {}).Start(); });
}

static std::vector<CheatInfo> InfosOf(Object& caller)
{
    std::vector<CheatInfo> infos;
    if (const Description* description = Description::Of(caller))
        for (const MarkedOperation& marked : MarkedOperations(*description, "Cheat"))
            infos.push_back({&caller, marked.operation, marked.mark->value});
    return infos;
}

void CheatManager::AddCheatButtons(Object& caller)
{
    if (std::ranges::find(callers, &caller, &Weak<Object>::IfAlive) != callers.end()) return;
    callers.emplace_back(&caller);
    if (ProfileHooks::IsEnableCheat())
        for (const CheatInfo& info : InfosOf(caller)) Log::Info(fmt::format("attribute: {}", info.buttonName));
}

void CheatManager::RemoveCheatButtons(const Object& caller)
{
    std::erase_if(callers, [&](const Weak<Object>& one) { return !one || one.IfAlive() == &caller; });
}

std::vector<CheatInfo> CheatManager::GetCheatInfos()
{
    std::vector<CheatInfo> infos;
    for (const Weak<Object>& caller : callers)
        if (caller) std::ranges::move(InfosOf(*caller), std::back_inserter(infos));
    return infos;
}

std::vector<PanelButton> CheatManager::Buttons()
{
    std::vector<PanelButton> buttons;
    for (const Weak<Object>& caller : std::vector(callers))
    {
        if (!caller) continue;
        for (const CheatInfo& info : InfosOf(*caller)) buttons.push_back({std::string(info.buttonName), [info] { info.Invoke(); }});
        for (const auto& button : Beside.Answers(*caller)) buttons.push_back(*button);
    }
    return buttons;
}

}
