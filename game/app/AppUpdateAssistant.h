#pragma once

#include "engine/core/Describe.h"
#include "engine/core/OrderedList.h"
#include "foundation/utility/Version.h"
#include "game/Prelude.h"

/// Tells features once that the game is another version than at the start before; a lower one too.
struct AppUpdateAssistant
{
    using Version = Q7NModule::Utility::Version;

    NAMED_MEMBER_ENUM(Handler, EntityGuide, Boosters, Band, EpisodeUpdate, StageUpdate, UserProfile, LeaderboardChange)
    using OnUpdated = std::function<void(const Version& prevVersion, const Version& currentVersion)>;
    struct Update
    {
        AppUpdateAssistant::Handler Handler;
        OnUpdated Tell;
    };

    class HandlerList : public OrderedList<Update(), Handler>
    {
        using List = OrderedList<Update(), Handler>;

    public:
        struct Entry : List::Entry
        {
            Entry(HandlerList& handlers, Handler handler, OnUpdated tell, std::source_location where = std::source_location::current())
                : List::Entry(handlers, handler, [=] { return Update{handler, tell}; }, where)
            {}
        };
    };
    static inline HandlerList UpdateHandlers;

    static void OnAppUpdated(); // at each start
    static std::string LastUpdatedVersion();

    /// For developers: the stored version stays as it is, and the first that fails is the last.
    static void TestOnAppUpdated(std::string_view prevVersion, std::string_view thisVersion);
};
