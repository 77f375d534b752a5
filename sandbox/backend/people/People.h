#pragma once

#include "engine/core/DateTime.h"
#include "sandbox/backend/people/ChatLines.h"

#include <map>
#include <optional>

namespace Sandbox
{

/// The 1,200 people whom a player meets: mates, rivals and names in the rankings are the same ones everywhere. They and their teams
/// never change; what they have reached is a function of the date, and never goes back. What a player does to them (who was given a
/// life, who was asked to leave) belongs to the service that hears of it. Any thread may ask.
struct People
{
    static constexpr int TeamCapacity = 30, LastLevel = 300;

    struct Person
    {
        int number; // the place in All()
        std::string id; // like an account's
        std::string name; // letters, digits and blanks, as the game lets players choose
        std::string country;
        Language language;
        Temper temper;
        int picture, frame; // the ids of the game's profiles; no picture is -1
        int team; // the place in Teams(); -1 for none

        // Of the moment.
        int Level(const Engine::DateTime& when) const { return int(std::min<int64_t>(Cleared(when), LastLevel)); }
        int Crowns(const Engine::DateTime& when) const { return int(std::max<int64_t>(Cleared(when) - LastLevel, 0)); }
        int Helps(const Engine::DateTime& when) const; // the lives that he has given to mates
        bool IsAwake(const Engine::DateTime& when) const;

        /// All levels that he has ever won, those after the last level too. What he wins in a race is the difference of two moments.
        int64_t Cleared(const Engine::DateTime& when) const { return int64_t(std::floor(Progress(when))); }
        double LevelsPerDay() const { return pace; } // from 0.45 to 13; one in five makes more than 3

        /// Whether lists of this country have him. A country without people of its own borrows some.
        bool IsFrom(std::string_view anyCountry) const;

        /// What others see of his common user record.
        std::map<std::string, int> CommonInt() const;

        double Progress(const Engine::DateTime& when) const;
        double start, pace; // how many levels he had won when this world began, and wins in a day
    };

    struct Team
    {
        int number; // the place in Teams()
        std::string id, name, description;
        Language language;
        std::string country;
        int badge; // 0 to 44
        bool isPrivate;
        int requiredLevel; // each member had it when this world began
        std::vector<int> members; // places in All(): the leader first, then two co-leaders; some teams are full

        bool IsFrom(std::string_view anyCountry) const;
    };

    /// Their world begins when they are first asked for. Whoever will count what they win from now on says so, or it may begin later.
    static void Begin();

    static const std::vector<Person>& All();
    static const std::vector<Team>& Teams();

    // Nothing for an account of a real player, or his team.
    static const Person* Find(std::string_view userId);
    static const Team* FindTeam(std::string_view teamId);
};

}
