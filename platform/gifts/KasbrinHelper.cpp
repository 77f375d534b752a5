/*
 * Talks to the gift service through one shared backend client, and runs the default flow in which
 * a player receives gifts. That flow loads the waiting gifts through GiftInbox, hands out those
 * already acknowledged, asks the player with an alert, acknowledges the rest and hands out again.
 * The requests themselves only change the server's list; goods are given when HandOut calls
 * ItemInfo::Gain.
 */
#include "platform/gifts/KasbrinHelper.h"

#include "engine/core/Clock.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/account/TalvorHelper.h"
#include "platform/backend/Q7KXBackend.h"
#include "platform/core/Platform.h"
#include "platform/core/tasks/ReadinessWait.h"
#include "platform/gifts/GiftInbox.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Q7NPlatform::Kasbrin
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Engine::Frame, Engine::Task;
using Talvor::Q7KXCommon::BackendOptions, Talvor::Q7KXCommon::Q7KXBackend, Talvor::Q7KXCommon::Q7KXResponse, Talvor::TalvorHelper;

namespace
{

// The list is optional so that a reply without one differs from an empty list: LoadItems passes
// the first on as null, and the popup reports LoadItemFail instead of Empty.
struct LoadItemsResult : Q7KXResponse
{
    DESCRIBE_RECORD(LoadItemsResult, result, reason, items)
    std::optional<ItemInfos> items;
};

struct ReceiveItemsParam
{
    DESCRIBE_RECORD(ReceiveItemsParam, itemId)
    std::string itemId;
};

struct ReceiveMultipleItemsParam
{
    DESCRIBE_RECORD(ReceiveMultipleItemsParam, itemIds)
    std::vector<std::string> itemIds;
};

Q7KXBackend& Backend()
{
    // Made at the first call and shared by all requests after it; its destructor is not run at
    // exit.
    [[clang::no_destroy]] static const auto client =
        Engine::New<Q7KXBackend>(BackendOptions{.name = "Kasbrin",
                                                .rootUrl = KasbrinConfig.Url(),
                                                .timeoutSec = float(KasbrinConfig.TimeOutSec()),
                                                .success = BackendOptions::Success::AllButFailure,
                                                .logsReplies = true});
    return *client;
}

// Takes its arguments by value because ReceiveItem and ReceiveMultipleItems return this task
// without awaiting it: references to their locals would dangle once they have returned.
Task<bool> Receive(std::string endpoint, Talvor::Q7KXCommon::RequestBody param)
{
    if (!TalvorHelper::IsReady()) co_return false;
    Q7NLogger::Log("Kasbrin :: Backend :: {} param : {}", endpoint, param.text);
    co_return !(co_await Backend().CallRestApi<Q7KXResponse>("/" + endpoint, param)).HasError();
}

Task<bool> AskWithAnAlert(std::string title, std::string text)
{
    // Shared by the alert's callback and the wait below, so neither depends on the other's
    // lifetime. The optional tells "no answer yet" from an answer of false.
    const auto isConfirmed = std::make_shared<std::optional<bool>>();
    Vorteq::Platform::SystemAlert(title, text, "OK", "", [isConfirmed](bool answer) { *isConfirmed = answer; });
    co_await Frame.Until([isConfirmed] { return isConfirmed->has_value(); });
    co_return **isConfirmed;
}

}

Task<std::optional<ItemInfos>> KasbrinHelper::LoadItems()
{
    if (!TalvorHelper::IsReady()) co_return std::nullopt;
    Q7NLogger::Log("Kasbrin :: Backend :: LoadItems");
    const auto loaded = co_await Backend().CallRestApi<LoadItemsResult>("/LoadItems");
    co_return loaded.HasError() ? std::nullopt : loaded.data->items;
}

Task<bool> KasbrinHelper::ReceiveItem(std::string itemId)
{
    Assertion::Check(!itemId.empty(), "KasbrinHelper :: ReceiveItem :: itemId is null or empty");
    return Receive("ReceiveItems", ReceiveItemsParam{std::move(itemId)});
}

Task<bool> KasbrinHelper::ReceiveMultipleItems(std::vector<std::string> itemIds)
{
    return Receive("ReceiveMultipleItems", ReceiveMultipleItemsParam{std::move(itemIds)});
}

Task<bool> KasbrinHelper::ReceiveMultipleItems(const ItemInfos& itemInfoArray)
{
    std::vector<std::string> itemIds;
    for (const ItemInfo& item : itemInfoArray) itemIds.push_back(item._id);
    return ReceiveMultipleItems(std::move(itemIds));
}

std::string KasbrinHelper::GetTitle(const ItemInfos& itemInfoArray)
{
    // The first gift speaks for the whole list; titles of later ones are not looked at.
    return itemInfoArray.empty() || itemInfoArray[0].inGameNotiTitle.empty() ? GetDefaultTitle() : itemInfoArray[0].inGameNotiTitle;
}

std::string KasbrinHelper::GetDescription(const ItemInfos& itemInfoArray)
{
    const bool hasMessage = !itemInfoArray.empty() && !itemInfoArray[0].inGameNotiMsg.empty();
    // With a first message "Thanks" and a single shop gift named Gold, count 3, the text is
    // "Thanks", a line break, then "- [shop] Gold : 3".
    return (hasMessage ? itemInfoArray[0].inGameNotiMsg + "\n" : "") + GetDefaultDescription(itemInfoArray);
}

std::string KasbrinHelper::GetDefaultDescription(const ItemInfos& itemInfoArray)
{
    std::string lines;
    for (const ItemInfo& item : itemInfoArray) lines += fmt::format("- [{0}] {1} : {2}\n", item.type, item.itemName, item.itemCount);
    return lines;
}

Task<bool> KasbrinHelper::WaitUntilPlatformInit()
{
    constexpr const char* name = "Kasbrin :: WaitUntilPlatformInit";
    return Core::WaitForReadiness(name, name, Vorteq::Platform::IsInitialized);
}

Task<DefaultReceiveItemsResult> KasbrinHelper::ShowDefaultReceiveItemsPopup()
{
    using Q7NModule::Core::ScreenLock;
    using Outcome = DefaultReceiveItemsResult;
    // Taken only when the screen is not locked already. As a local it lasts through every await
    // below and ends at whichever co_return is reached.
    std::optional<ScreenLock> lock;
    if (!ScreenLock::IsLock()) lock.emplace(true);

    if (!co_await TalvorHelper::WaitReady()) co_return Outcome::LoadItemFail;
    const std::optional<ItemInfos> items = co_await GiftInbox::Load();
    // Comes before the check of items, so gifts acknowledged in an earlier run are given even when
    // this load failed or found nothing new.
    GiftInbox::HandOut(&ItemInfo::Gain);
    if (!items) co_return Outcome::LoadItemFail;
    if (items->empty()) co_return Outcome::Empty;

    if (!co_await WaitUntilPlatformInit()) co_return Outcome::PlatformInitFail;
    // Nothing has been stored or acknowledged yet, so after a refusal the gifts still wait on the
    // server for the next load.
    if (!co_await AskWithAnAlert(GetTitle(*items), GetDescription(*items))) co_return Outcome::UserCancelled;
    // On failure the gifts may already be stored, unflagged. A later Load flags those that the
    // server has dropped, and the HandOut after it gives them.
    if (!co_await GiftInbox::Acknowledge(*items)) co_return Outcome::ReceiveItemFail;
    GiftInbox::HandOut(&ItemInfo::Gain);
    co_return Outcome::Success;
}

}
