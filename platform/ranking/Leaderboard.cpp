/*
 * Builds the rows and the group of a ranking from fetched values, deriving team and look from each
 * value.
 */
#include "platform/ranking/Leaderboard.h"

#include "platform/account/TalvorHelper.h"
#include "platform/time/ServerTime.h"

namespace Q7NPlatform::Merrik
{

MerrikItemData::MerrikItemData(std::string name, const LeaderboardValue& value, int rank)
    : UserId(value.userId), Name(std::move(name)), Score(value.score), Rank(rank), MetaData(value.metaData),
      TeamInfo(Band::TeamInfo::In(value.metaData)), Common(value.Common())
{}

bool MerrikItemData::IsMine() const { return UserId == Talvor::TalvorHelper::UserId(); }

LeaderboardData::LeaderboardData(int remainingTime, bool isOver)
    : endTime(Q7NModule::TimeUtility::ServerTime::Instance().GetServerTime().AddSeconds(remainingTime)), isOver(isOver)
{}

}
