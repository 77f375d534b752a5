#pragma once

#include "engine/core/DateTime.h"

#include <string>

namespace Sandbox
{

/// The seasons of the rush and of the race, which follow each other by the date. "sandbox season" moves them.
struct RankingSeason
{
    enum class Kind { Rush, Race };

    static RankingSeason Now(Kind kind); // until the next begins, also when it is over

    std::string RankingId() const;
    bool IsAlive() const;
    bool IsJoinable() const;
    static Engine::DateTime LastTimeToJoin(const Engine::DateTime& end) { return end.AddMinutes(-30); }

    Kind kind;
    int number; // from 1
    Engine::DateTime start, end;
};

}
