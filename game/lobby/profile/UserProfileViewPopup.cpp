/*
 * Fills a profile popup from its parameter and follows changes of the player's look while it is
 * enabled. Whose profile it is comes from comparing names, and that decides both the edit button
 * and whether a changed look is taken over. A tap on the team opens a bubble, and from there the
 * popup closes before TeamChosen is run.
 */
#include "game/lobby/profile/UserProfileViewPopup.h"

#include "engine/text/AsWritten.h"
#include "game/analytics/NamedFailure.h"
#include "game/lobby/profile/UserProfileEditPopup.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/TeamBadge.h"

namespace Custom::UserProfile
{

REGISTER(UserProfileViewPopup)

std::vector<UserProfileViewPopup::Sample> UserProfileViewPopup::Samples() const
{
    // The first sample makes Ann the player's own name, so IsOwn holds and the edit button shows.
    return {Sample({.ProfileInfo = {0, 2}, .UserName = "Ann", .LevelCount = 24}, [] { Q7NPlatform::Band::Band::SetMyUserName("Ann"); }),
            Sample({{4, 9}, "7", "Wilhelmina Butterscotch", "The Wandering Waffles", 3, 12345, 67890})};
}

void UserProfileViewPopup::OnEnabled() { UserProfileHelper::OnChangeUserProfile.Add(*this, &UserProfileViewPopup::OnChangeUserProfile); }
void UserProfileViewPopup::OnDisabled() { UserProfileHelper::OnChangeUserProfile.Remove(*this); }

void UserProfileViewPopup::OnWillEnter()
{
    iconView->SetIcon(Param().ProfileInfo);
    userNameText->SetText(AsWritten(Param().UserName));
    levelCountText->SetText(std::to_string(Param().LevelCount));
    helpCountText->SetText(std::to_string(Param().HelpCount));
    editButton->SetActive(IsOwn());
    teamButton->SetInteractable(!Param().TeamId.empty());
    NameFailure("UserProfileViewPopup.SetTeamInfo : ", [this] { SetTeamInfo(Param().TeamName, Param().BadgeIndex); });
}

void UserProfileViewPopup::SetTeamInfo(const std::string& teamName, int badgeIndex)
{
    // Needs both a name and a badge; -1, the parameter's default, counts as no team.
    const bool hasTeam = !teamName.empty() && badgeIndex != -1;
    teamBadgeImage->GetNode().SetActive(hasTeam);
    if (hasTeam) teamBadgeImage->SetSprite(TeamBadge::SpriteName(badgeIndex));
    teamNameText->SetText(hasTeam ? AsWritten(teamName) : Localized("PROFILE_NO_TEAM"));
}

void UserProfileViewPopup::OnChangeUserProfile(UserProfileInfo userProfileInfo)
{
    if (IsOwn()) iconView->SetIcon(userProfileInfo);
}

void UserProfileViewPopup::OnClickTeam()
{
    teamBubble->Show([this] { ShowTeam().Start(); });
}

Task<> UserProfileViewPopup::ShowTeam()
{
    // Copied before the popup closes, so that the id does not depend on Param() afterwards.
    const std::string team = Param().TeamId;
    co_await CloseWith({});
    TeamChosen.Run(team);
}

void UserProfileViewPopup::OnClickEdit() { PopupUtility::Show<UserProfileEditPopup>(); }

}
