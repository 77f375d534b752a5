#pragma once

#include <string_view>

namespace DataSync
{

/// Whether a key of the player's store is the platform's or this device's own, which no cloud record may write.
bool IsDeviceKey(std::string_view key);

}
