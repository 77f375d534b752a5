#pragma once

#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"

#include <filesystem>
#include <string>

namespace Sandbox
{

/// How the stand-in world is set, by the sandbox command or by a test: "country" ("KR"), "language" ("ko"), "offline", and whatever
/// a part of the sandbox adds with a command of its own. All games share them; a running one notices within half a second.
class Settings
{
public:
    /// Cheap enough for every frame. Any thread may ask.
    static std::string Get(std::string_view name, std::string_view otherwise = "");
    static int64_t GetNumber(std::string_view name, int64_t otherwise = 0);
    static bool IsOffline() { return !Get("offline").empty(); }
    static std::string Country() { return Get("country", "US"); }

    /// The empty text takes the setting away.
    static void Set(std::string_view name, std::string_view value);

    /// From now on this program has a sandbox of its own there, with the same settings. Before any other part of it is used.
    static void MoveTo(const std::filesystem::path& folder);

    /// Who keeps elsewhere what his command has set takes that back here.
    static inline Engine::OrderedList<void()> Reset;

    /// With the name of the setting, on the main thread.
    static inline Engine::Event<std::string> OnChanged;
};

}
