#pragma once

#include "ui_framework/popups/PopupManager.h"

/// How the game's screens open and close popups. Nothing that is asked for while a popup opens or closes is lost.
class PopupUtility
{
public:
    using CloseCallback = Q7NModule::Thimbrel::PopupManager::CloseCallback;
    static constexpr int BaseSortingOrder = -5000, OrderDifference = 1000;

    static Engine::Ptr<Q7NModule::Thimbrel::PopupHandler> CurrentPopup() { return Q7NModule::Thimbrel::PopupManager::CurrentPopup(); }
    static int CurrentPopupCount() { return Q7NModule::Thimbrel::PopupManager::ActivePopupCount(); }
    static bool IsOpening(std::string_view popupName);
    template <class T> static bool IsOpening()
    {
        return std::ranges::any_of(Q7NModule::Thimbrel::PopupManager::GetOpenedPopups(),
                                   [](const auto* popup) { return dynamic_cast<const T*>(popup) != nullptr; });
    }
    static bool IsNoPopup();
    static Engine::Task<> WaitForPopupsToCloseAsync();

    static void Show(std::string popupName, std::any param = {}, CloseCallback closeCallback = {});
    static Engine::Task<std::any> ShowAsync(std::string popupName, std::any param = {}, CloseCallback closeCallback = {});
    static Engine::Task<std::any> ShowWithoutAnimationAsync(std::string popupName, std::any param = {});
    template <class T> static Engine::Task<T> ShowAsync(std::string popupName, std::any param = {})
    {
        const std::any result = co_await ShowAsync(std::move(popupName), std::move(param), CloseCallback());
        const T* value = std::any_cast<T>(&result);
        co_return value ? *value : T{};
    }
    static void Queue(std::string popupName, std::any param = {}, CloseCallback closeCallback = {});

    static void Close(std::any param = {}) { CloseTop(std::move(param)).Start(); }
    static void CloseByName(std::string popupName, std::any param = {}) { CloseNamed(std::move(popupName), std::move(param)).Start(); }
    static void CloseForce() { Q7NModule::Thimbrel::PopupManager::CloseImmediate(); }
    static void CloseAll();

    // The order that the next popup takes.
    static int CurrentSortingOrder() { return currentSortingOrder; }
    static void InitSortingOrder() { currentSortingOrder = BaseSortingOrder; }
    static void IncreaseSortingOrder() { currentSortingOrder += OrderDifference; }
    static void DecreaseSortingOrder() { currentSortingOrder -= OrderDifference; }

    static void OnSceneChange();

private:
    static Engine::Task<> CloseTop(std::any param);
    static Engine::Task<> CloseNamed(std::string popupName, std::any param);

    static inline int currentSortingOrder = BaseSortingOrder;
};
