#pragma once

#include "engine/core/OrderedList.h"
#include "game/notifications/PushInfoFactory.h"

/// The game's reminders. A feature derives one from PushBase or ShuffledPushBase, and enters it in its own .cpp:
///     static const GamePushes::Entry<HeartAddedPush> remindsOfLives;
struct GamePushes
{
    using PushBase = Q7NModule::PushCenter::PushBase;

    using List = OrderedList<Ref<PushBase>()>;
    static inline List All;
    static inline List Resting; // complete, but not sent at present

    template <class Push> struct Entry : List::Entry
    {
        explicit Entry(List& list = All, std::source_location where = std::source_location::current())
            : List::Entry(list, 0, [] { return Ref<PushBase>(New<Push>()); }, where)
        {}
    };

    /// Before the first page. It does nothing a second time.
    static void Start();
};
