#include "ui_framework/input_locks/ScreenLock.h"

#include "engine/drawing/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "foundation/localization/LocalizationHelper.h"
#include "foundation/logging/Debugger.h"

namespace Q7NModule::Core
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

REGISTER(IndicatorWithMessage)

Ptr<IndicatorWithMessage> IndicatorWithMessage::Create()
{
    const Ref<Template> found = Template::Named("IndicatorWithMessage");
    return Ptr<Template>(found)->Make(Scenes::Kept().Root())->Get<IndicatorWithMessage>();
}

void IndicatorWithMessage::Show(const LockLook& look)
{
    GetNode().SetActive(!ScreenLocksLifted::IsOn());
    if (const Camera* camera = Camera::Main()) boxCollider->SetPosition(camera->ViewportToWorld({0.5f, 0.5f, 1}));
    curtain->SetColor({0, 0, 0, look.enableCurtain ? 0.8f : 0});
    message->SetText(look.enableCurtain ? LocalizationHelper::TryGetString(look.message).value_or(look.message) : "");
    message->GetNode().SetActive(look.enableCurtain);
    indicator->SetActive(look.enableCurtain || look.enableIndicator);
}

void IndicatorWithMessage::Hide() { GetNode().SetActive(false); }

namespace
{

void LogCallers(const char* lock)
{
    if (!Debugger::EnableLocalLog()) return;
    std::istringstream callers(CallStack(2, 9)); // without this function and Lock
    std::string trace = fmt::format("@@ {} Called! @@\n", lock);
    for (std::string caller; std::getline(callers, caller);) trace += " >> " + caller + "\n";
    Debugger::Verbose(trace);
}

/// The lock counts whether or not its indicator can be shown.
template <class Step> void With(Weak<IndicatorWithMessage>& indicator, Step&& step)
{
    Guard([&]
    {
        if (!indicator) indicator = IndicatorWithMessage::Create();
        step(*indicator);
    });
}

}

void ScreenLocksLifted::Count(int change)
{
    count += change;
    if (const auto indicator = ScreenLock::Indicator()) indicator->GetNode().SetActive(ScreenLock::IsLock());
    if (const auto indicator = ScreenMultiLock::Indicator()) indicator->GetNode().SetActive(ScreenMultiLock::IsLock());
}

void ScreenLockCount::Lock(const LockLook& look)
{
    LogCallers(name);
    ++count;
    With(indicator, [&](IndicatorWithMessage& it) { it.Show(look); });
}

void ScreenLockCount::Unlock()
{
    if (Debugger::EnableLocalLog()) Debugger::Verbose(fmt::format("@@ {} Unlock @@", name));
    if (count == 0) return Debugger::Log("Cannot Unlock: check your Lock,Unlock pair");
    if (--count == 0) With(indicator, [](IndicatorWithMessage& it) { it.Hide(); });
}

void ScreenLockCount::UnlockAll()
{
    ++round;
    while (count > 0) Unlock();
}

}
