#include "game/ui/PopupUtility.h"

#include "engine/core/Clock.h"
#include "game/Prelude.h"

using namespace Engine;
using Q7NModule::Thimbrel::PopupHandler;
using Q7NModule::Thimbrel::PopupManager;

static void Tell(const char* operation, const std::string& popupName) { Q7NLogger::Log("PopupUtility.{} :: {}", operation, popupName); }

static bool IsStill() { return !PopupManager::IsChanging(); }

bool PopupUtility::IsOpening(std::string_view popupName)
{
    return std::ranges::any_of(PopupManager::GetOpenedPopups(), [&](const PopupHandler* popup) { return popup->GetName() == popupName; });
}

bool PopupUtility::IsNoPopup() { return PopupManager::IsNoPopup() && IsStill(); }

Task<> PopupUtility::WaitForPopupsToCloseAsync() { co_await Frame.Until(IsNoPopup); }

void PopupUtility::Show(std::string popupName, std::any param, CloseCallback closeCallback)
{
    Tell("Show", popupName);
    ShowAsync(std::move(popupName), std::move(param), std::move(closeCallback)).Start();
}

Task<std::any> PopupUtility::ShowAsync(std::string popupName, std::any param, CloseCallback closeCallback)
{
    Tell("ShowAsync", popupName);
    const std::any result = co_await PopupManager::ShowAsync(popupName, std::move(param));
    if (closeCallback) closeCallback(result);
    co_return result;
}

Task<std::any> PopupUtility::ShowWithoutAnimationAsync(std::string popupName, std::any param)
{
    Tell("ShowWithoutAnimationAsync", popupName);
    co_return co_await PopupManager::ShowImmediatelyAsync(popupName, std::move(param));
}

void PopupUtility::Queue(std::string popupName, std::any param, CloseCallback closeCallback)
{
    Tell("Queue", popupName);
    PopupManager::Queue(std::move(popupName), std::move(param), std::move(closeCallback));
}

Task<> PopupUtility::CloseTop(std::any param)
{
    if (IsStill())
    {
        co_await PopupManager::Close(std::move(param));
        co_return;
    }
    const Ptr<PopupHandler> top = PopupManager::CurrentPopup();
    if (!top) co_return;
    const std::string name = top->GetName();
    co_await Frame.Until(IsStill);
    PopupManager::CloseByName(name, std::move(param));
}

Task<> PopupUtility::CloseNamed(std::string popupName, std::any param)
{
    if (!IsStill()) co_await Frame.Until(IsStill);
    PopupManager::CloseByName(std::move(popupName), std::move(param));
}

void PopupUtility::CloseAll()
{
    PopupManager::CloseAllImmediate();
    InitSortingOrder();
}

void PopupUtility::OnSceneChange()
{
    PopupManager::ClearAll();
    InitSortingOrder();
}
