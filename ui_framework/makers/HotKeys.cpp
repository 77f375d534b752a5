#include "ui_framework/makers/HotKeys.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/input/Keyboard.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "foundation/utility/ColoredDebug.h"
#include "foundation/utility/ProfileHooks.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"

namespace Q7NModule::HotKeyView
{

using namespace Engine;
using Core::EscapeButtonHandler;
using Utility::ColoredDebug, Utility::DebugColor;

REGISTER(HotKeyHelper, {"HotKey", "ShowList", "F1: 단축키 목록 보기 / this list"})
REGISTER(HotKeyView)

HotKeyBinding::HotKeyBinding(const MarkedOperation& marked) : method(marked.operation)
{
    const std::string_view text = marked.mark->value, keys = text.substr(0, text.find(':'));
    comment = Trim(text.substr(std::min(keys.size() + 1, text.size())));
    for (std::string_view rest = keys; !rest.empty();)
    {
        const size_t end = std::min(rest.find('+'), rest.size());
        const std::optional<Key> key = ValueOf<Key>(rest.substr(0, end));
        if (!key) throw std::invalid_argument(fmt::format("{}: there is no key {}", method->name, keys));
        subKeyCodes.push_back(*key);
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    if (subKeyCodes.empty()) throw std::invalid_argument(fmt::format("{} has no key", method->name));
    keyCode = subKeyCodes.back();
    subKeyCodes.pop_back();
}

std::string HotKeyBinding::ToString() const
{
    std::string keys;
    for (const Key key : subKeyCodes) keys += NameOf(key == Key::LeftCommand ? Input::CommandKey() : key) + " + ";
    return fmt::format("<color=#FAD656>{}{}</color>: {}", keys, NameOf(keyCode), comment);
}

void HotKeyHelper::AddKeyBindings(Object& caller)
{
    std::erase_if(keyRegistries, [](const HotKeyBinding& binding) { return !binding.method->isStatic && !binding.owner; });
    const Description* description = Description::Of(caller);
    if (!description) return;
    for (const MarkedOperation& marked : MarkedOperations(*description, "HotKey"))
        if (!marked.operation->isStatic) keyRegistries.emplace_back(marked).owner = &caller;
}

void HotKeyHelper::RemoveKeyBindings(const Object& caller)
{
    std::erase_if(keyRegistries, [&](const HotKeyBinding& binding) { return binding.owner.IfAlive() == &caller; });
}

void HotKeyHelper::Initialize()
{
    for (const Description* description : Description::Registered())
        for (const Mark& mark : description->marks)
            if (const Operation* operation = description->FindOperation(mark.member); mark.kind == "HotKey" && operation->isStatic)
                keyRegistries.emplace_back(MarkedOperation{&mark, operation});
}

static const AtStart collectsGlobalHotKeys(StartStage::Earliest, []
{
    HotKeyHelper::Initialize();
    Program::At(FrameStage::Updates, HotKeyHelper::Step);
    Thimbrel::DebugTools::Entered.Add(HotKeyHelper::AddKeyBindings);
    Thimbrel::DebugTools::Left.Add([](Object& screen) { HotKeyHelper::RemoveKeyBindings(screen); });
});

// ---- the keyboard

void HotKeyHelper::Step()
{
    if (isDisabled || Keyboard::IsTyping() || !ProfileHooks::IsEnableCheat()) return;
    if (Input::IsAnyDown()) CheckTriggeredHotkey();
    else if (!pendingAction.empty() && (Input::WentUp(pressedTriggerKey) || !Keyboard::IsAnyHeld())) InvokeCachedMethod();
}

void HotKeyHelper::CheckTriggeredHotkey()
{
    pendingAction.clear();
    size_t most = 0;
    const bool closesWhatLiesAbove = EscapeButtonHandler::Instance().Count() > 1;
    for (const HotKeyBinding& binding : keyRegistries)
    {
        if (binding.keyCode == Key::Escape && closesWhatLiesAbove) continue;
        const size_t count = binding.subKeyCodes.size();
        if (!Input::WentDown(binding.keyCode) || !std::ranges::all_of(binding.subKeyCodes, Input::IsDown)) continue;
        if (count > most) pendingAction.clear();
        most = std::max(most, count);
        if (count == most) pendingAction.push_back(binding);
    }
    for (const HotKeyBinding& binding : pendingAction)
    {
        ColoredDebug::Log(fmt::format("Triggered: {} - {}", binding.method->name, binding.comment), DebugColor::Purple);
        pressedTriggerKey = binding.keyCode;
    }

    // What went down may be the beginning of a longer combination, which has until the key is let go.
    const bool mayGoOn = std::ranges::any_of(keyRegistries, [](const HotKeyBinding& binding)
    { return !Input::IsDown(binding.keyCode) && std::ranges::any_of(binding.subKeyCodes, Input::WentDown); });
    if (!mayGoOn) InvokeCachedMethod();
}

void HotKeyHelper::InvokeCachedMethod()
{
    for (const HotKeyBinding& binding : std::exchange(pendingAction, {}))
    {
        ColoredDebug::Log(fmt::format("Invoke: {}", binding.comment), DebugColor::Lime);
        if (binding.method->isStatic || binding.owner) Guard([&] { binding.method->Call(binding.owner, {}).Start(); });
    }
}

// ---- the list

void HotKeyHelper::ShowList()
{
    static Weak<HotKeyView> view;
    if (!view)
    {
        const Ref<Node> node = Template::Named("HotKeyView")->Make();
        Scenes::Keep(*node);
        view = node->Get<HotKeyView>();
    }
    view->Show();
}

void HotKeyView::Show()
{
    std::string global = "<b>### Global Hotkeys</b>\n", local = "<b>### Hotkeys used by this Page or Popups</b>\n";
    for (const HotKeyBinding& binding : HotKeyHelper::KeyRegistries())
        (binding.method->isStatic ? global : local) += binding.ToString() + "\n";
    globalHotkeyText->SetText(global);
    localHotkeyText->SetText(local);
    EscapeButtonHandler::Instance().RemoveListener(*this); // it may be open already, or still fading out
    EscapeButtonHandler::Instance().PushListener(this);
    GetNode().SetActive(true);
    Fade(1, 0.15f).Start();
}

void HotKeyView::Hide()
{
    EscapeButtonHandler::Instance().RemoveListener(*this);
    Fade(0, 0.075f).Start();
}

/// Ever faster, so that it is there before its time is over. Time is real: a hot key may have stopped the game.
Task<> HotKeyView::Fade(float alpha, float seconds)
{
    fading.Renew();
    const Cancellation::Token token = fading.GetToken();
    const float way = alpha - opacity->Alpha();
    for (float elapsed = 0; elapsed < seconds;)
    {
        elapsed += Frame.RealDelta;
        opacity->SetAlpha(std::clamp(opacity->Alpha() + way * elapsed / seconds, 0.f, 1.f));
        co_await Frame.Next(token);
    }
    GetNode().SetActive(alpha != 0);
}

}
