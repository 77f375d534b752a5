#pragma once

#include "engine/core/OrderedList.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"

/// Something that the lobby shows by itself when it is entered. A feature enters each of its steps in its own .cpp, with its place among
/// those of each kind of entry:
///     static const EntryStep offersReward("DailyReward", {.First = 170, .FromLevel = 70}, DailyRewardMediator::ShowPopupIfCan);
/// docs/lobby.md says who has which place. The body gives any Task; only a Result is looked at. One that shows several things asks
/// Lobby::WhileEntered() between them.
class EntryStep
{
public:
    struct Places
    {
        /// The first since the start, back from a level, and drawn anew; 0 is none. In place comes only what is owed, or what the midnight
        /// has ended that drew the lobby anew: nobody else would tell of it.
        int First = 0, FromLevel = 0, InPlace = 0;
    };
    using Result = LevelPageEnterTask::Result;

    template <class Body>
    EntryStep(std::string name, Places places, Body body, std::source_location where = std::source_location::current())
    {
        const auto makeTask = [name, body = LevelPageEnterTask::WithResult(std::move(body))]
        { return Engine::New<LevelPageEnterTask>(name, body); };
        if (places.First) first.emplace(First, places.First, makeTask, where);
        if (places.FromLevel) fromLevel.emplace(FromLevel, places.FromLevel, makeTask, where);
        if (places.InPlace) inPlace.emplace(InPlace, places.InPlace, makeTask, where);
        if (!first && !fromLevel && !inPlace) throw std::logic_error("the entry step " + name + " would never run");
    }

    using List = Engine::OrderedList<Engine::Ref<LevelPageEnterTask>()>;
    static inline List First, FromLevel, InPlace;

    /// The notices after an update, which share one step. That of a new episode, when it was shown, awaits
    /// LevelPageEnterTask::AnimateLevelSceneUI().
    static inline Engine::OrderedList<Engine::Task<>()> UpdateNotices;

private:
    std::optional<List::Entry> first, fromLevel, inPlace;
};
