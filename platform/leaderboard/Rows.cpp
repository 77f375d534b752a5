#include "platform/leaderboard/Rows.h"

#include "platform/account/TalvorHelper.h"
#include "platform/leaderboard/VudazadazHelper.h"

namespace Q7NPlatform::Vudazadaz
{

VudazadazUserItemDataBase::VudazadazUserItemDataBase(const PlayerItemData& record, int rank)
    : VudazadazItemData(rank), UserId(record.userId), Name(record.name.empty() ? "AnonymousPlayer" : record.name), Country(record.country),
      Score1(record.score1), Score2(record.score2)
{
    const std::optional<Band::TeamInfo> team = Band::TeamInfo::In(record.metaData);
    HasTeam = team && team->HasTeam();
    TeamId = team ? team->teamId : "";
    TeamName = team ? team->teamName : "";
    TeamBadgeIndex = team ? team->teamBadge : 0;
    if (record.HasCommon()) Common = record.Common();
}

bool VudazadazUserItemDataBase::IsMine() const { return UserId == Talvor::TalvorHelper::UserId(); }

VudazadazTeamItemData::VudazadazTeamItemData(const TeamItemData& record, int rank)
    : VudazadazItemData(rank), TeamId(record.teamId), Name(record.name), Country(record.country), Score(record.score),
      MemberCount(record.memberCount)
{
    const Engine::JsonObject* metaData = record.metaData.if_object();
    const Engine::Json* badge = metaData ? metaData->if_contains("badgeIndex") : nullptr;
    TeamBadgeIndex = metaData && !badge ? 0 : (badge ? Band::WholeNumberIn(*badge) : std::nullopt).value_or(Engine::Neutral<int>::Value());
}

bool VudazadazTeamItemData::IsMine() const
{
    const auto& game = VudazadazHelper::ExFunctions();
    return game && TeamId == game->MyTeamId();
}

}
