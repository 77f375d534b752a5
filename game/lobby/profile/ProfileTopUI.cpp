/*
 * Draws the player's icon in the top bar, and draws it again once the lobby is set up or his
 * profile changes. While enabled, the component publishes its icon's node in IconObject and
 * listens for taps and changes; disabling it undoes this.
 */
#include "game/lobby/profile/ProfileTopUI.h"

#include "game/lobby/Lobby.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/Prelude.h"
#include "platform/common_db/CommonDBPrefs.h"

namespace Custom::UserProfile
{

REGISTER(ProfileTopUI)

static const ListEntry hasButton(Lobby::TopBarParts, 10, [] { return "ProfileTopUI"; });
static const ListEntry drawsTheButton(Lobby::AfterSetup, Lobby::Setup::Views, []
{
    // IconObject is the icon's own node, so the component is looked for above it.
    if (ProfileTopUI::IconObject) ProfileTopUI::IconObject->GetAbove<ProfileTopUI>()->SetUserProfile().Start();
});

void ProfileTopUI::OnEnabled()
{
    IconObject = &iconView->GetNode();
    iconView->OnClick.Add(*this, [] { UserProfileHelper::ClickUserProfileIcon().Start(); });
    UserProfileHelper::OnChangeUserProfile.Add(*this, [this](UserProfileInfo) { SetUserProfile().Start(); });
}

void ProfileTopUI::OnDisabled()
{
    IconObject = nullptr;
    UserProfileHelper::OnChangeUserProfile.Remove(*this);
    if (iconView) iconView->OnClick.Remove(*this);
}

Task<> ProfileTopUI::SetUserProfile()
{
    co_await Frame.Until(Q7NPlatform::CommonDB::CommonDBPrefs::IsReady, WhileInUse());
    iconView->SetIcon(UserProfileHelper::GetUserProfileInfo());
}

}
