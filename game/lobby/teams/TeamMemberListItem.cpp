/*
 * Fills one row of a team's member list and keeps the player's own row in step with his profile.
 * SetData decides whose row it is, and the listener held between OnEnabled and OnDisabled acts on
 * that flag.
 */
#include "game/lobby/teams/TeamMemberListItem.h"

#include "game/lobby/profile/UserProfileHelper.h"
#include "game/Prelude.h"
#include "platform/band/Band.h"

using namespace Custom;
using UserProfile::UserProfileHelper, UserProfile::UserProfileInfo;

REGISTER(TeamMemberListItem)

void TeamMemberListItem::OnEnabled()
{
    UserProfileHelper::OnChangeUserProfile.Add(*this, [this](UserProfileInfo profile)
    {
        // SetData sets the flag anew, so a row given another member stops following the player.
        if (isMine) look->SetIcon(profile);
    });
}

void TeamMemberListItem::OnDisabled() { UserProfileHelper::OnChangeUserProfile.Remove(*this); }

void TeamMemberListItem::SetData(int index, const Q7NPlatform::Band::TeamMember& member)
{
    auto common = member.Common;
    isMine = member.UserId == Q7NPlatform::Band::Band::MyUserId();
    // Places count from one: index 0 is shown as 1.
    Show({.place = index + 1,
          .isMine = isMine,
          .name = member.UserName,
          .profile = isMine ? UserProfileHelper::GetUserProfileInfo() : UserProfileHelper::GetUserProfileInfo(&common),
          .role = member.Rank});
    level->SetText(std::to_string(member.Level));
    helpCount->SetText(std::to_string(member.HelpCount));
}
