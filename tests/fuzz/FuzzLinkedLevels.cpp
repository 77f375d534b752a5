// cmake --preset fuzz && cmake --build --preset fuzz --target fuzz_linkedlevels
// build/fuzz/fuzz_linkedlevels -max_total_time=600 tests/fuzz/linked_levels

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/net/Http.h"
#include "platform/deep_link/DeepLinkLevelHelper.h"

/// Whatever the level server sends, no failure gets out; a level is an object, comes only with a success, and without an alert.
extern "C" int FuzzLinkedLevels(const uint8_t* data, size_t size)
{
    const bool wasLogging = Engine::Log::Enabled.exchange(false);
    for (const int status : {200, 404})
    {
        const auto outcome =
            Q7NPlatform::DeepLink::DeepLinkLevelHelper::ReadReply({.status = status, .body = {reinterpret_cast<const char*>(data), size}});
        if (outcome.levelData.empty()) continue;
        if (status != 200 || !outcome.alertTitle.empty() || !Engine::ParseJson(outcome.levelData).is_object()) __builtin_trap();
    }
    Engine::Log::Enabled = wasLogging;
    return 0;
}
