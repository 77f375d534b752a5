/*
 * Dresses a player's icon from his profile: the frame and the picture are looked up separately,
 * and either is hidden when there is no profile or no resource for its id.
 */
#include "game/lobby/profile/UserProfileIconView.h"

#include "game/Prelude.h"

namespace Custom::UserProfile
{

REGISTER(UserProfileIconView)

static void ShowResource(Image& image, const UserProfileResourceInfo* resource)
{
    image.GetNode().SetActive(bool(resource));
    if (resource) image.SetSprite(resource->Sprite);
}

void UserProfileIconView::SetIcon(const std::optional<UserProfileInfo>& profileInfo)
{
    ShowResource(*frameImage, profileInfo ? profileInfo->GetFrameData() : nullptr);
    ShowResource(*iconImage, profileInfo ? profileInfo->GetIconData() : nullptr);
}

}
