#pragma once

#include "engine/core/Task.h"
#include "platform/backend/ServiceConfig.h"
#include "platform/gifts/ItemInfo.h"

namespace Q7NPlatform::Kasbrin
{

inline constexpr Q7KXConfig::ServiceConfig KasbrinConfig{Q7KXConfig::ConfigKey::Kasbrin};

enum class DefaultReceiveItemsResult { Success, Empty, LoadItemFail, ReceiveItemFail, UserCancelled, PlatformInitFail };

}

template <> struct Engine::Neutral<Q7NPlatform::Kasbrin::DefaultReceiveItemsResult>
{
    static auto Value() { return Q7NPlatform::Kasbrin::DefaultReceiveItemsResult::ReceiveItemFail; }
};

namespace Q7NPlatform::Kasbrin
{

/// The client of the gift service. Without a ready account nothing is sent. Who gives the gifts out takes them through GiftInbox.
class KasbrinHelper
{
public:
    /// Nothing when they could not be loaded.
    static Engine::Task<std::optional<ItemInfos>> LoadItems();

    // Takes gifts off the server's list. False when it refuses, or its answer is lost.
    static Engine::Task<bool> ReceiveItem(std::string itemId);
    static Engine::Task<bool> ReceiveItem(const ItemInfo& itemInfo) { return ReceiveItem(itemInfo._id); }
    static Engine::Task<bool> ReceiveMultipleItems(std::vector<std::string> itemIds);
    static Engine::Task<bool> ReceiveMultipleItems(const ItemInfos& itemInfoArray);

    static std::string GetTitle(const ItemInfos& itemInfoArray);
    static std::string GetDefaultTitle() { return "Received Items"; }
    static std::string GetDescription(const ItemInfos& itemInfoArray);
    static std::string GetDefaultDescription(const ItemInfos& itemInfoArray); // a line for each

    /// For an app without a screen of its own for gifts: loads them, asks with the system's alert, and gives them.
    static Engine::Task<DefaultReceiveItemsResult> ShowDefaultReceiveItemsPopup();

private:
    static Engine::Task<bool> WaitUntilPlatformInit();
};

}
