#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::Kasbrin
{

/// A gift that waits on the server.
struct ItemInfo
{
    DESCRIBE_RECORD(ItemInfo, _id, type, itemId, itemName, itemCount, inGameNotiTitle, inGameNotiMsg)

    std::string _id; // the gift's own
    std::string type; // "shop" or "inventory": what itemId names
    std::string itemId, itemName;
    int itemCount = 0;
    std::string inGameNotiTitle, inGameNotiMsg;

    /// False when it names nothing that can be given. One of another type gives nothing, and counts as given.
    bool Gain() const;
    std::string ToString() const
    {
        return fmt::format("{0} / {1} / {2} / {3} / {4} / {5}", _id, type, itemId, itemCount, inGameNotiTitle, inGameNotiMsg);
    }
};

using ItemInfos = std::vector<ItemInfo>;

}
