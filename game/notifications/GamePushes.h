#pragma once

#include "engine/core/OrderedList.h"
#include "game/notifications/PushInfoFactory.h"

/// The game's reminders. A feature derives one from PushBase or ShuffledPushBase, and enters it in its own .cpp:
///     static const ListEntry remindsOfLives(GamePushes::All, GamePushes::HeartAdded, GamePushes::Make<HeartAddedPush>);
struct GamePushes
{
    using PushBase = Q7NModule::PushCenter::PushBase;

    enum Place {
        Christmas,
        ComeBack,
        DailyReward,
        EndlessTreasure,
        FirstInstall,
        HeartAdded,
        BalloonRace,
        HeroRush,
        DailyDiceQuest,
        ZurIvore,
        SeasonPass
    };
    static inline Engine::OrderedList<Engine::Ref<PushBase>(), Place> All;
    template <class Push> static Engine::Ref<PushBase> Make() { return Engine::New<Push>(); }

    /// Before the first page. It does nothing a second time.
    static void Start();
};
