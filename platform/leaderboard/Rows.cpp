/*
 * Builds the rows of a ranking from the service's records and tells which row is the player's own.
 * The user rows share one constructor, which also unpacks the team from the player's metaData,
 * while the team row reads its badge from its own. Both hand their rank to the base, which checks
 * it. VudazadazItemDataCollection makes the rows and asks IsMine once for each, right after making
 * it.
 */
#include "platform/leaderboard/Rows.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/account/TalvorHelper.h"
#include "platform/leaderboard/VudazadazHelper.h"

namespace Q7NPlatform::Vudazadaz
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;

VudazadazItemData::VudazadazItemData(std::string_view row, int rank) : Rank(rank)
{
    Assertion::Check(rank >= 1, fmt::format("Vudazadaz :: {} :: SetData : rank is wrong (rank < 1)", row));
}

VudazadazUserItemDataBase::VudazadazUserItemDataBase(std::string_view row, const PlayerItemData& record, int rank)
    : VudazadazItemData(row, rank), UserId(record.userId), Name(record.name.empty() ? "AnonymousPlayer" : record.name),
      Country(record.country), Score1(record.score1), Score2(record.score2)
{
    // When no team can be read from metaData, the row still stands, with HasTeam false, empty team
    // texts and badge 0.
    const std::optional<Band::TeamInfo> team = Band::TeamInfo::In(record.metaData);
    HasTeam = team && team->HasTeam();
    TeamId = team ? team->teamId : "";
    TeamName = team ? team->teamName : "";
    TeamBadgeIndex = team ? team->teamBadge.value_or(0) : 0;
    if (record.HasCommon()) Common = record.Common();
}

bool VudazadazUserItemDataBase::IsMine() const { return UserId == Talvor::TalvorHelper::UserId(); }

// Members are initialised in the order of their declaration. GetMetaDataToIntSafely reads MetaData
// and names TeamId in its log, so TeamBadgeIndex must stay declared after both.
VudazadazTeamItemData::VudazadazTeamItemData(const TeamItemData& record, int rank)
    : VudazadazItemData("VudazadazTeamItemData", rank), TeamId(record.teamId), Name(record.name), Country(record.country),
      Score(record.score), MemberCount(record.memberCount), MetaData(record.metaData),
      TeamBadgeIndex(GetMetaDataToIntSafely("badgeIndex", 0))
{}

int VudazadazTeamItemData::GetMetaDataToIntSafely(std::string_view key, int defaultValue) const
{
    const Engine::JsonObject* const data = MetaData.if_object();
    const Engine::Json* const value = data ? data->if_contains(key) : nullptr;
    // Only an object that lacks the key gives defaultValue, and without a log line.
    if (data && !value) return defaultValue;
    const std::optional<int> number = value ? Band::WholeNumberIn(*value) : std::nullopt;
    if (!number) Q7NLogger::LogError("the team {} has no number as its {}", TeamId, key);
    return number.value_or(Engine::Neutral<int>::Value());
}

bool VudazadazTeamItemData::IsMine() const
{
    // Until the game has set its delegate, no team counts as the player's.
    const auto& game = VudazadazHelper::ExFunctions();
    return game && TeamId == game->MyTeamId();
}

}
