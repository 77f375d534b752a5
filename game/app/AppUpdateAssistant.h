#pragma once

#include "engine/core/OrderedList.h"
#include "foundation/utility/Version.h"

/// Tells features once that the game is another version than at the start before; a lower one too.
struct AppUpdateAssistant
{
    using Version = Q7NModule::Utility::Version;

    enum class Handler { EntityGuide, Boosters, Band, EpisodeUpdate, StageUpdate, UserProfile, LeaderboardChange };
    static inline Engine::OrderedList<void(const Version& prevVersion, const Version& currentVersion), Handler> UpdateHandlers;

    static void OnAppUpdated(); // at each start
    static std::string LastUpdatedVersion();

    /// For developers: the stored version stays as it is.
    static void TestOnAppUpdated(std::string_view prevVersion, std::string_view thisVersion)
    {
        UpdateHandlers.Run(Version(prevVersion), Version(thisVersion));
    }
};
