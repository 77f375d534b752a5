#pragma once

#include "engine/core/Task.h"

#include <optional>
#include <string>

namespace Engine
{
struct HttpResponse;
}

namespace Q7NPlatform::DeepLink
{

/// Fetches the level that a link like "marzipanmeadow-deeplink://open?level=12&version=beta" names, once the player has agreed to the
/// terms. Such links go round among those who make levels, and its alerts are for them.
class DeepLinkLevelHelper
{
public:
    static constexpr const char *CURRENT_VERSION_STRING = "current", *LEVEL_KEY_STRING = "level", *VERSION_KEY_STRING = "version";

    /// As JSON. Only a sound reply changes it.
    [[clang::no_destroy]] static inline std::string LevelData;

    static Engine::Task<> Initialize();

    static bool HasLevelParam();
    static int Level(); // 0 when the link names none
    static bool IsCurrentVersion(); // the one that ships: there is nothing to fetch

    /// Empty when nothing was fetched.
    static Engine::Task<std::string> GetLevelDataFromServer();

    /// What a reply of the level server comes to: a level, an alert, or neither.
    struct Outcome
    {
        std::string levelData;
        std::string alertTitle, alertMessage;
    };
    static Outcome ReadReply(const Engine::HttpResponse& reply);

private:
    static std::optional<std::string> Parameter(const char* name); // only of a link with a level
    static std::string Version() { return Parameter(VERSION_KEY_STRING).value_or(CURRENT_VERSION_STRING); }
};

}
