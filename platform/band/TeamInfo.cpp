/*
 * Reads a player's team leniently out of free JSON data and writes it back. In collects the
 * fields, and BadgeIn passes the badge through WholeNumberIn. A missing badge becomes -1 and an
 * unreadable one stays empty; of these two only the empty one makes HasTeam false.
 */
#include "platform/band/TeamInfo.h"

#include "engine/core/Describe.h"
#include "engine/core/Words.h"
#include "foundation/logging/Q7NLogger.h"

#include <cmath>

namespace Q7NPlatform::Band
{

using Diagnostics::Q7NLogger;

namespace
{

std::string TextOf(const Engine::Json& value)
{
    if (value.is_null()) return "";
    // Strings go out bare, since WriteJson would put them in quotes; the number 12 becomes the
    // text 12.
    return value.is_string() ? std::string(value.get_string()) : Engine::WriteJson(value);
}

std::optional<int> BadgeIn(const Engine::Json& metaData)
{
    if (!metaData.is_object()) return -1;
    const Engine::Json* badge = metaData.get_object().if_contains("badgeIndex");
    if (!badge)
    {
        Q7NLogger::Log("TeamInfo :: badgeIndex not found");
        return -1;
    }
    const std::optional<int> index = WholeNumberIn(*badge);
    if (!index) Q7NLogger::LogError("TeamInfo :: badgeIndex is no number: {}", Engine::WriteJson(*badge));
    return index;
}

}

bool TeamInfo::HasTeam() const { return teamBadge && !Engine::IsBlank(teamId); }

std::optional<TeamInfo> TeamInfo::In(const Engine::Json& metaData)
{
    const Engine::Json& info = Engine::Member(metaData, "teamInfo");
    if (!info.is_object()) return std::nullopt;
    const Engine::Json& data = Engine::Member(info, "metaData");
    return TeamInfo{TextOf(Engine::Member(info, "teamId")), TextOf(Engine::Member(info, "teamName")), BadgeIn(data),
                    data.is_object() ? data : Engine::Json()};
}

Engine::JsonObject TeamInfo::ToMetaData() const
{
    // Of metaData only the badge is written, and an empty one goes out as -1.
    return {{"teamInfo", {{"teamId", teamId}, {"teamName", teamName}, {"metaData", {{"badgeIndex", teamBadge.value_or(-1)}}}}}};
}

std::optional<int> WholeNumberIn(const Engine::Json& value)
{
    if (value.is_null()) return 0;
    if (value.is_bool()) return int(value.get_bool());
    if (value.is_string())
    {
        int whole = 0;
        return Engine::FromText(whole, Engine::Trim(std::string_view(value.get_string()))) ? std::optional(whole) : std::nullopt;
    }
    if (!value.is_number()) return std::nullopt;
    const double number = std::nearbyint(value.to_number<double>());
    using Limits = std::numeric_limits<int>;
    // The range is checked before the cast, because converting a double outside int's range is
    // undefined. 3000000000 gives nothing, and so does NaN, which fails both comparisons.
    return number >= Limits::min() && number <= Limits::max() ? std::optional(int(number)) : std::nullopt;
}

}
