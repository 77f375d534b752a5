#pragma once

#include "engine/core/Cancellation.h"
#include "engine/core/Marks.h"
#include "engine/drawing/Opacity.h"
#include "engine/input/Input.h"
#include "engine/text/Text.h"
#include "ui_framework/ScreenHandler.h"

namespace Q7NModule::HotKeyView
{

/// An operation that a key calls. Its class marks it; the last key triggers it while those before it are held:
///     REGISTER(EditPage, {"HotKey", "Save", "LeftControl+S: saves the level"})
struct HotKeyBinding
{
    explicit HotKeyBinding(const Engine::MarkedOperation& marked); // throws std::invalid_argument for a key that there is not

    std::string ToString() const; // as the list shows it

    Engine::Key keyCode;
    std::vector<Engine::Key> subKeyCodes;
    std::string_view comment;
    const Engine::Operation* method;
    Engine::Weak<Engine::Object> owner; // none for a static operation, which is a global hot key
};

/// Hears the keyboard for testers. Pages and popups that are in play have their hot keys by themselves; another object adds and removes
/// its own. Of those that match, the ones with the most keys are called.
class HotKeyHelper
{
    DESCRIBE(HotKeyHelper, void, ShowList)

public:
    static void AddKeyBindings(Engine::Object& caller);
    static void RemoveKeyBindings(const Engine::Object& caller);
    static void RemoveAllKeyRegistries() { keyRegistries.clear(); }
    static const std::vector<HotKeyBinding>& KeyRegistries() { return keyRegistries; }

    static void DisableHotKey() { isDisabled = true; }
    static void EnableHotKey() { isDisabled = false; }

    static void ShowList();

    static void Initialize(); // the global ones enter
    static void Step(); // the part of a frame

private:
    static void CheckTriggeredHotkey();
    static void InvokeCachedMethod();

    [[clang::no_destroy]] static inline std::vector<HotKeyBinding> keyRegistries, pendingAction;
    static inline Engine::Key pressedTriggerKey = Engine::Key::None;
    static inline bool isDisabled = false;
};

/// The list of all hot keys, over everything. A touch or the back key closes it.
class HotKeyView : public Engine::Component, public Core::IEscapeListener
{
    DESCRIBE(HotKeyView, Component, opacity, globalHotkeyText, localHotkeyText, OnClickAnywhere)

public:
    void Show();
    void OnClickAnywhere() { Hide(); }
    void OnEscape() override { Hide(); }

private:
    void Hide();
    Engine::Task<> Fade(float alpha, float seconds);

    Engine::Cancellation fading;
    Engine::Weak<Engine::Opacity> opacity;
    Engine::Weak<Engine::Text> globalHotkeyText, localHotkeyText;
};

}
