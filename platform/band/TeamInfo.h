#pragma once

#include "engine/core/Json.h"

#include <optional>
#include <string>

namespace Q7NPlatform::Band
{

/// A player's team as the rankings tell it: the member "teamInfo" of his free data.
///     {"teamInfo": {"teamId": "t12", "teamName": "Sugar Rush", "metaData": {"badgeIndex": 3}}}
struct TeamInfo
{
    std::string teamId, teamName; // numbers are taken as texts
    std::optional<int> teamBadge = -1; // when it is not known; nothing for what is no number: then he counts as one without a team
    Engine::Json metaData = nullptr; // the team's free data; null when they are no object

    bool HasTeam() const;

    static std::optional<TeamInfo> In(const Engine::Json& metaData);
    Engine::JsonObject ToMetaData() const;
};

/// A number of free data, which may stand there as a text: 2.5 is 2, 3.5 is 4, "7" is 7 and null is 0. Nothing for what is none.
std::optional<int> WholeNumberIn(const Engine::Json& value);

}
