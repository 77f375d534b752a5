#pragma once

#include "engine/core/OrderedList.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"

/// What an entry into the lobby goes through, in this order.
enum class EntryPhase {
    Arrival = 1000, // until the loading screen is gone
    Owed = 2000, // what the player has earned, bought or been given flies in
    Events = 3000, // they end with their results, and others begin
    Offers = 4000, // of shops and prizes, and questions
    Map = 5000, // moves on after a level
    Invitations = 6000, // to what is new, with its lessons
    End = 7000,
};

/// One entry step's, in one kind of entry: EntryPhase::Offers + 10.
struct EntryPlace
{
    int Number = 0; // 0 is none
};
constexpr EntryPlace operator+(EntryPhase phase, int place) { return {int(phase) + place}; }

/// Something that the lobby shows by itself when it is entered. A feature enters each of its steps in its own .cpp, with its phase in each
/// kind of entry, and its place there:
///     static const EntryStep asks("Survey", {.First = EntryPhase::Offers + 20, .FromLevel = EntryPhase::Offers + 40}, SurveyPopup::Ask);
/// The player sees them one after the other, so no two have the same place. The body gives any Task; only a Result is looked at. One that
/// shows several things asks Lobby::WhileEntered() between them.
class EntryStep
{
public:
    struct Places
    {
        /// The first since the start, back from a level, and drawn anew. In place comes only what is owed, or what the midnight has ended
        /// that drew the lobby anew: nobody else would tell of it.
        EntryPlace First, FromLevel, InPlace;
    };
    using Result = LevelPageEnterTask::Result;

    template <class Body>
    EntryStep(std::string name, Places places, Body body, std::source_location where = std::source_location::current())
    {
        const auto makeTask = [name, body = LevelPageEnterTask::WithResult(std::move(body))]
        { return New<LevelPageEnterTask>(name, body); };
        if (places.First.Number) first.emplace(First, places.First.Number, makeTask, where);
        if (places.FromLevel.Number) fromLevel.emplace(FromLevel, places.FromLevel.Number, makeTask, where);
        if (places.InPlace.Number) inPlace.emplace(InPlace, places.InPlace.Number, makeTask, where);
        if (!first && !fromLevel && !inPlace) throw std::logic_error("the entry step " + name + " would never run");
    }

    using List = OrderedList<Ref<LevelPageEnterTask>()>;
    static inline List First, FromLevel, InPlace;

    /// The notices after an update, which share one step. That of a new episode, when it was shown, awaits
    /// LevelPageEnterTask::AnimateLevelSceneUI().
    static inline OrderedList<Task<>()> UpdateNotices;

private:
    std::optional<List::Entry> first, fromLevel, inPlace;
};
