/*
 * Carries the typed calls of the header to the popup manager, with the popup as a name and its
 * parameter and result as std::any. Showing and queueing are logged first. Closing the top popup
 * or a named one waits until none is opening or closing, while closing all of them waits for
 * nothing and puts the sorting order back to its base.
 */
#include "game/ui/PopupUtility.h"

#include "engine/core/Clock.h"
#include "game/analytics/LogHelper.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Define.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/Prelude.h"
#include "game/ui/BasePopupHandler.h"

using Q7NModule::Thimbrel::PopupHandler;
using Q7NModule::Thimbrel::PopupManager;

static constexpr std::array popupsOfRecord{"DailySpinPopup", "BuyWinStreakProtectPopup", "CommunityPopup"};

// Both records of each popup in the list are synced, so a name added there is covered here too,
// and ResetPopupRecordsOnDebug then forgets its lifetime record.
static const DataSyncTarget syncsThePopupHistory([](SyncDataContainer& container)
{
    for (const char* name : popupsOfRecord)
    {
        container.AddSyncData(BasePopupHandler::GetShowCheckKey(name), DataType::String);
        container.AddSyncData(BasePopupHandler::GetLifetimeShowCheckKey(name), DataType::Int);
    }
});

static void Tell(const char* operation, const std::string& popupName)
{
    LogHelper::SendVerboseLog(fmt::format("PopupUtility.{} :: {}", operation, popupName), true);
}

static bool IsStill() { return !PopupManager::IsChanging(); }

bool PopupUtility::IsOpening(std::string_view popupName)
{
    return std::ranges::any_of(PopupManager::GetOpenedPopups(), [&](const PopupHandler* popup) { return popup->GetName() == popupName; });
}

Task<> PopupUtility::WaitForPopupsToCloseAsync()
{
    // Asked first, so that no frame is waited for when there is no popup.
    if (!IsNoPopup()) co_await Frame.Until(IsNoPopup);
}

void PopupUtility::ShowUntyped(std::string popupName, std::any param, Manager::CloseCallback closeCallback)
{
    // Show runs the same task as ShowAsync without waiting for it, so one call leaves two log
    // lines. The name is logged before it is moved away.
    Tell("Show", popupName);
    ShowUntypedAsync(std::move(popupName), std::move(param), std::move(closeCallback)).Start();
}

Task<std::any> PopupUtility::ShowUntypedAsync(std::string popupName, std::any param, Manager::CloseCallback closeCallback)
{
    Tell("ShowAsync", popupName);
    const std::any result = co_await PopupManager::ShowAsync(popupName, std::move(param));
    // The callback runs before the waiting caller goes on, so what it changes is already in place
    // there.
    if (closeCallback) closeCallback(result);
    co_return result;
}

Task<> PopupUtility::ShowByNameAsync(std::string popupName) { co_await ShowUntypedAsync(std::move(popupName), {}, {}); }

Task<std::any> PopupUtility::ShowUntypedWithoutAnimationAsync(std::string popupName, std::any param)
{
    Tell("ShowWithoutAnimationAsync", popupName);
    co_return co_await PopupManager::ShowImmediatelyAsync(popupName, std::move(param));
}

void PopupUtility::QueueUntyped(std::string popupName, std::any param, Manager::CloseCallback closeCallback)
{
    Tell("Queue", popupName);
    PopupManager::Queue(std::move(popupName), std::move(param), std::move(closeCallback));
}

Task<> PopupUtility::CloseTop()
{
    // The popup is chosen before the wait and held weakly: by the end of it another may lie on
    // top, which must not be closed instead, or this one may be gone.
    const Weak<PopupHandler> top = CurrentPopup();
    if (top && !IsStill()) co_await Frame.Until(IsStill);
    if (top) PopupManager::ClosePopup(*top);
}

Task<> PopupUtility::CloseNamed(std::string popupName, std::any result)
{
    // Here the name is looked up only after the wait, so a popup that was still opening can be
    // found.
    if (!IsStill()) co_await Frame.Until(IsStill);
    PopupManager::CloseByName(std::move(popupName), std::move(result));
}

void PopupUtility::CloseAll()
{
    PopupManager::CloseAllImmediate();
    InitSortingOrder();
}

void PopupUtility::OnSceneChange()
{
    PopupManager::ClearAll();
    // The order is static and outlives the scene; without this the next popup would go on from
    // where the last scene left it.
    InitSortingOrder();
}

void PopupUtility::ResetPopupRecordsOnDebug()
{
    if (!Define::IsTesting()) return;
    for (const char* name : popupsOfRecord) ValueAt<bool>(BasePopupHandler::GetLifetimeShowCheckKey(name)).Forget();
}
