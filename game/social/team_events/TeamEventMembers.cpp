/*
 * Fills a list with the team's members by their points and draws each row with profile, points and
 * prize. ShowTeamEventMembers gives the list a Fill function, which passes the member at an index
 * to SetData. That function holds its own copies of the members and the progress and a shared copy
 * of the team, so it stays usable after the caller's objects are gone.
 */
#include "game/social/team_events/TeamEventMembers.h"

#include "game/lobby/profile/UserProfileHelper.h"
#include "game/Prelude.h"
#include "game/social/team_events/TeamEventRewards.h"
#include "platform/band/TeamDBController.h"

namespace Custom
{

using namespace Q7NPlatform::BandChest;
using Q7NPlatform::Band::TeamDBController, UserProfile::UserProfileHelper, UserProfile::UserProfileInfo;

REGISTER(TeamEventRow)

static std::string MyId() { return TeamDBController::Instance().MyData().UId; }

static UserProfileInfo GetUserProfile(const std::string& userId, const Q7NPlatform::Band::Team& team)
{
    // The player's own profile does not come from the team's records, so it is there even if they
    // lack him. Anyone else who is missing from them gets an empty profile.
    if (userId == MyId()) return UserProfileHelper::GetUserProfileInfo();
    const Q7NPlatform::Band::TeamMember* found = team.Members.Find(userId);
    if (!found) return {};
    Q7NPlatform::CommonDB::CommonDBData common = found->Common;
    return UserProfileHelper::GetUserProfileInfo(&common);
}

void TeamEventRow::SetData(int place, const TeamChestMember& member, const BandChestProgress& progress, const Q7NPlatform::Band::Team& team)
{
    const bool hasBrought = member.ContributedPointCount > 0;
    // Place 0 stands for no rank. The prize below is looked up by the real place, but even with
    // ranksAll it goes only to those who have brought something.
    Show({.place = hasBrought || ranksAll ? place : 0,
          .isMine = member.UserId == MyId(),
          .name = member.DisplayName,
          .profile = GetUserProfile(member.UserId, team)});
    points->SetText(std::to_string(member.ContributedPointCount));
    const auto reward = std::ranges::find(progress.PrivateRewardsInfo, place, &PrivateReward::Ranking); // in any order
    const RewardInfos prizes = hasBrought && reward != progress.PrivateRewardsInfo.end()
                                   ? TeamEventRewards::PrizesOf(static_cast<const BandChestReward&>(*reward))
                                   : RewardInfos();
    // Set both ways, because a row is filled again for other members and would keep the prize of
    // the last one.
    prize->GetNode().SetActive(!prizes.empty());
    if (prizes.empty()) return;
    prize->DrawReward(prizes[0]);
    const auto& [id, type, count] = prizes[0];
    // Set after DrawReward, so that this text is the one that stays. A count of 30 reads as 30
    // with the localized unit for TIME, and as x30 for the rest.
    prize->SetTextForce(type == RewardInfoType::TIME ? fmt::format("{}{}", count, Localized("mm")) : fmt::format("x{}", count));
}

void ShowTeamEventMembers(RankedList& list, const BandChestProgress& progress, const Q7NPlatform::Band::Team& team,
                          Weak<HoverBubble> profileBubble, bool keepsOwnInSight)
{
    const std::vector<TeamChestMember> members = progress.MembersByPoints();
    const auto indexOf = [&](const auto& value, auto member)
    {
        const auto found = std::ranges::find(members, value, member);
        return found == members.end() ? -1 : int(found - members.begin());
    };
    const auto known = std::make_shared<const Q7NPlatform::Band::Team>(team); // one for all rows, which are filled again and again
    list.Fill = [=](RankedRow& row, int index)
    {
        const TeamChestMember& member = members.at(size_t(index));
        // Places count from 1 and follow the index, so members with equal points still get
        // different places.
        dynamic_cast<TeamEventRow&>(row).SetData(index + 1, member, progress, *known);
        row.WhenTapped = [=, id = member.UserId, tapped = &row.GetNode()]
        {
            if (!known->Members.Find(id)) return; // he has left the team, and the bubble would lead nowhere
            // The later lookup finds the member again, because the shared team is const and is the
            // very one just checked.
            profileBubble->Show(tapped->ToWorld(tapped->LocalRect().Center()),
                                [=] { UserProfileHelper::ShowProfile(*known->Members.Find(id), *known); });
        };
    };
    // With points 9, 4, 0 and 0 the line comes at index 2; it is -1 when everyone has brought
    // something. This needs the members without points to come last.
    list.Show({.count = int(members.size()),
               .own = keepsOwnInSight ? indexOf(MyId(), &TeamChestMember::UserId) : -1,
               .dividedAt = indexOf(0, &TeamChestMember::ContributedPointCount),
               .keepsPlace = !keepsOwnInSight,
               .opensOwn = true});
}

}
