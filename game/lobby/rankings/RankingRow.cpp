/*
 * Turns ranking entries, event rivals and the standing of the player or his team into one kind of
 * row. Each public setter gathers a holder, a second line, a badge and points, and hands them to
 * the private Show. There a holder without a profile means a team, so a new kind of player must
 * bring a profile, even a default one, or he is drawn with a crest.
 */
#include "game/lobby/rankings/RankingRow.h"

#include "engine/text/AsWritten.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/Prelude.h"
#include "game/ui/TeamBadge.h"
#include "platform/band/TeamDBController.h"
#include "platform/leaderboard/VudazadazHelper.h"

namespace Custom
{

using namespace Q7NPlatform::Vudazadaz;
using UserProfile::UserProfileHelper;

REGISTER(RankingRow)

/// The service may not have heard yet what the player is called now, and how he looks.
static std::string KnownAs(bool isMine, const std::string& told) { return isMine ? VudazadazHelper::ExFunctions()->MyName() : told; }
// Taking the optional by value gives a copy that can be passed on as a pointer to non-const; the
// pointer is good only until this function returns.
static UserProfile::UserProfileInfo LookOf(bool isMine, std::optional<Q7NPlatform::CommonDB::CommonDBData> common)
{
    return isMine ? UserProfileHelper::GetUserProfileInfo() : UserProfileHelper::GetUserProfileInfo(common ? &*common : nullptr);
}

void RankingRow::SetData(const VudazadazItemData& data)
{
    if (const auto* team = dynamic_cast<const VudazadazTeamItemData*>(&data))
        return Show({.place = team->Rank, .isMine = team->IsMine(), .name = team->Name},
                    fmt::format("{}/{}", team->MemberCount, VudazadazHelper::TeamCapacity()), team->TeamBadgeIndex, team->Score);
    // Whatever is not a team must be a user item, or this reference cast throws std::bad_cast.
    const auto& player = dynamic_cast<const VudazadazUserItemDataBase&>(data);
    const bool isFriend = dynamic_cast<const VudazadazFriendItemData*>(&data); // who all have the same picture, the player too
    // A default profile has icon -1, while ids run from 0, so a friend shows frame 0 and no
    // picture.
    Show({.place = player.Rank,
          .isMine = player.IsMine(),
          .name = KnownAs(player.IsMine(), player.Name),
          .profile = isFriend ? UserProfile::UserProfileInfo() : LookOf(player.IsMine(), player.Common)},
         player.TeamName, player.HasTeam ? std::optional(player.TeamBadgeIndex) : std::nullopt, player.Score1);
}

void RankingRow::SetData(const Q7NPlatform::Merrik::MerrikItemData& rival)
{
    const bool hasTeam = rival.TeamInfo && rival.TeamInfo->HasTeam();
    // Without a team the badge is empty, so the name moves to the row's middle.
    Show({.place = rival.Rank,
          .isMine = rival.IsMine(),
          .name = KnownAs(rival.IsMine(), rival.Name),
          .profile = LookOf(rival.IsMine(), rival.Common)},
         hasTeam ? rival.TeamInfo->teamName : "", hasTeam ? rival.TeamInfo->teamBadge : std::nullopt, rival.Score);
}

void RankingRow::SetOwnWithoutRank()
{
    const auto& teams = Q7NPlatform::Band::TeamDBController::Instance();
    // Place 1001 is past LastPlace, so the rank reads 1000+ and no medal shows.
    Show({.place = LastPlace + 1,
          .isMine = true,
          .name = VudazadazHelper::ExFunctions()->MyName(),
          .profile = UserProfileHelper::GetUserProfileInfo()},
         teams.HasTeam() ? teams.TeamData().Name : "", teams.HasTeam() ? std::optional(teams.TeamData().BadgeIndex) : std::nullopt,
         PlayerInfo::HighestClearedLevelIndex());
}

/// A team has the levels of its members together.
void RankingRow::SetOwnTeamWithoutRank()
{
    const Q7NPlatform::Band::Team& team = Q7NPlatform::Band::TeamDBController::Instance().TeamData();
    int levels = 0;
    for (const auto& [id, member] : team.Members) levels += member.Level;
    Show({.place = LastPlace + 1, .isMine = true, .name = team.Name},
         fmt::format("{}/{}", team.CurrentMemberCount, VudazadazHelper::TeamCapacity()), team.BadgeIndex, levels);
}

void RankingRow::Show(const Holder& holder, const std::string& second, std::optional<int> badge, int points)
{
    RankedRow::Show(holder);
    const bool isTeam = !holder.profile;
    look->GetNode().SetActive(!isTeam);
    crest->GetNode().SetActive(isTeam);
    // A team must bring a badge: value() throws std::bad_optional_access on an empty one.
    if (isTeam) crest->SetSprite(TeamBadge::SpriteName(badge.value()));

    // Must follow RankedRow::Show, which has placed the name by the role tag; here the badge
    // decides instead, at height 22 with one and 2 without.
    PlaceName(badge.has_value());
    teamName->SetText(AsWritten(second));
    teamBadge->GetNode().SetActive(badge.has_value());
    // The crest already carries a team's own badge, so a general icon stands here with the member
    // count.
    if (badge) teamBadge->SetSprite(isTeam ? "IconTeam" : TeamBadge::SpriteName(*badge));
    count->SetText(std::to_string(points));
}

}
