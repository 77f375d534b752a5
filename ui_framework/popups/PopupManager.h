#pragma once

#include "ui_framework/popups/PopupController.h"

namespace Q7NModule::Thimbrel
{

/// Opens, queues and closes popups by the names of their templates. What a popup is closed with is what its caller gets:
///     if (co_await PopupManager::ShowAsync<bool>("QuitPopup", level)) …
/// The game goes through PopupUtility, where the compiler checks parameter and result.
class PopupManager
{
public:
    using CloseCallback = PopupItem::CloseCallback;

    static Engine::Ptr<BasePopupController> Controller() { return controller; }
    static void SetPopupController(Engine::Ref<BasePopupController> value);

    static Engine::Ptr<PopupHandler> CurrentPopup() { return Now().CurrentPopup(); }
    static std::vector<PopupHandler*> GetOpenedPopups() { return Now().GetOpenedPopups(); } // from the bottom up
    static int ActivePopupCount() { return Now().ActivePopupCount(); }
    static bool IsChanging() { return Now().IsChanging(); }
    static bool IsNoPopup() { return Now().IsNoPopup(); } // and none on its way
    static Engine::Ref<IGlobalPopupAnimation> GlobalAnimation() { return Now().GlobalAnimation(); }
    static void SetGlobalAnimation(Engine::Ref<IGlobalPopupAnimation> value) { Now().SetGlobalAnimation(std::move(value)); }

    /// A popup that is open already is not shown again; the callback then hears of an empty result at once.
    static void Show(std::string popupName, std::any param = {}, CloseCallback closeCallback = {});
    template <std::invocable<const std::any&> Callback> static void Show(std::string popupName, Callback closeCallback)
    {
        Show(std::move(popupName), std::any(), std::move(closeCallback));
    }
    /// Ends when the popup is closed, with the value that it was closed with.
    static Engine::Task<std::any> ShowAsync(std::string popupName, std::any param = {});
    static Engine::Task<std::any> ShowImmediatelyAsync(std::string popupName, std::any param = {}); // without the animation
    template <class T> static Engine::Task<T> ShowAsync(std::string popupName, std::any param = {}); // T{} when it was none

    /// Shown when the screen is free, one after another.
    static void Queue(std::string popupName, std::any param = {}, CloseCallback closeCallback = {});
    static Engine::Task<std::any> QueueAsync(std::string popupName, std::any param = {}, CloseCallback closeCallback = {});

    // Nothing is closed while a popup opens or closes with its animation.
    static Engine::Task<> Close(std::any param = {}) { return Now().Close(std::move(param)); } // the one on top
    static Engine::Task<> CloseAllAsync(std::any param = {});
    static void CloseByName(std::string popupName, std::any param = {})
    {
        Now().CloseByName(std::move(popupName), std::move(param)).Start();
    }
    static void ClosePopup(const PopupHandler& popup, std::any param = {}) { Now().ClosePopup(popup, std::move(param)); }
    static void CloseImmediate(std::any param = {}) { Now().CloseImmediate(std::move(param)); }
    static void CloseAllImmediate(std::any param = {}) { Now().CloseAllImmediate(std::move(param)); }
    static void ClearAll() { Now().ClearAll(); }

    /// Locked, it opens nothing.
    static void LockPopup() { Now().LockPopup(); }
    static void UnlockPopup() { Now().UnlockPopup(); }

private:
    static BasePopupController& Now() { return *controller; }
    [[clang::no_destroy]] static inline Engine::Ref<BasePopupController> controller;
};

template <class T> Engine::Task<T> PopupManager::ShowAsync(std::string popupName, std::any param)
{
    const std::any result = co_await ShowAsync(std::move(popupName), std::move(param)).OrThrow();
    const T* value = std::any_cast<T>(&result);
    co_return value ? *value : T{};
}

}
