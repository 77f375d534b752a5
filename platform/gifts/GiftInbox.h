#pragma once

#include "engine/core/Task.h"
#include "platform/gifts/ItemInfo.h"

namespace Q7NPlatform::Kasbrin
{

/// Brings gifts from the server to the player exactly once. A gift is on the disk before the server is told to forget it, and is given
/// only when the server has: so neither a kill nor a lost answer loses it, or gives it twice.
class GiftInbox
{
public:
    static constexpr std::string_view Key = "KasbrinGiftInbox";

    /// What waits on the server. A stored gift that is no longer among them has been acknowledged, though the answer never came.
    static Engine::Task<std::optional<ItemInfos>> Load();

    /// Stores them, and then tells the server. False when that has not been seen to work.
    static Engine::Task<bool> Acknowledge(ItemInfos items);

    /// Offers each acknowledged gift, oldest first. One that is not taken stays stored. Gives those that were.
    static ItemInfos HandOut(const std::function<bool(const ItemInfo&)>& take);
};

}
