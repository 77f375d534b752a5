#pragma once

#include <string_view>

namespace DataSync
{

/// Whether a key of the player's store is the platform's or this device's own. No cloud record may write it, and its value stays there
/// whoever plays.
bool IsDeviceKey(std::string_view key);

}
