#pragma once

#include <cstdint>
#include <string>

namespace Sandbox
{

/// What people do in a team that has a player in it. Whatever happens there has them write rows that come due a little later, so no
/// one works in the background. At night they sleep. "sandbox people quiet" keeps them still, as in tests.
struct Mates
{
    static bool AreQuiet();

    static void ComeTo(const std::string& team); // people find a player's new team in the course of days
    static void Decide(const std::string& team, const std::string& applicant); // a leader lets him in after a minute or two
    static int64_t WhenDecided(const std::string& team, const std::string& applicant); // ChatBoard::Forever when that is a player's
    static void Greet(const std::string& team, const std::string& newcomer, int64_t when);
    static void Answer(const std::string& team, const std::string& user, const std::string& text);
    static void Congratulate(const std::string& team, int level); // to a round one
    static void GiveLives(const std::string& team, const std::string& request); // the first within a minute
    static void Thank(const std::string& team, const std::string& receiver); // for the player's life
    static void PassTheDay(const std::string& team); // what they talk about today, and who asks for lives
};

}
