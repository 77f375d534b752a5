#pragma once

#include <optional>
#include <string>

namespace Q7NPlatform::Store
{

/// Leaves the game for the app store. Where purchases are only simulated, an alert says where it would have gone.
struct StorePages
{
    static void OpenStore(const std::optional<std::string>& storeParam, bool reviewPage);
    static bool SearchStore(std::string_view keyword);
};

}
