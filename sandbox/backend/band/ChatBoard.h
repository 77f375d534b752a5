#pragma once

#include "engine/core/Json.h"

#include <cstdint>
#include <string>

namespace Sandbox
{

/// What is said in the teams. It stands in tables, and the server of each running game hands on the rows whose time has come: so two
/// games on one desk hear each other, and people can say something later. Times are those of Bands::Now().
struct ChatBoard
{
    struct Entry
    {
        std::string team;
        std::string type; // 'n' for a text, 's' for a notice, 'h' for a request for lives, 'j' for one to join
        std::string subType;
        std::string user, name, text;
    };

    /// Gives the entry's id. It may be gone again at some time, as a request is that was answered.
    static std::string Post(const Entry& entry, int64_t when, int64_t goneAt = Forever);
    static void Delete(const std::string& team, const std::string& id);
    static Engine::JsonArray Read(const std::string& team); // oldest first
    static bool WasSaid(const std::string& team, const std::string& text); // today

    /// The request for lives of a member that is open now; empty when there is none.
    static std::string RequestOf(const std::string& team, const std::string& user);
    /// False when he has given one for this request already, or it is full.
    static bool GiveLife(const std::string& team, const std::string& request, const std::string& from, int64_t when);
    static Engine::JsonArray WaitingLives(const std::string& user);

    /// An event for all in a team, for one user, or for both. One about a life goes with it when it is not given after all.
    static void Tell(const std::string& team, const std::string& user, std::string_view event, const Engine::JsonObject& argument,
                     int64_t when, const std::string& life = "");

    static constexpr int64_t Forever = int64_t(1) << 60;
    static constexpr size_t LivesForARequest = 5;
};

}
