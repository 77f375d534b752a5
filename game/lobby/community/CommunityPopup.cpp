#include "game/lobby/community/CommunityPopup.h"

#include "game/data/Define.h"
#include "game/lobby/OutsideLinks.h"
#include "game/Prelude.h"

namespace Community
{

REGISTER(CommunityPopup)

void CommunityPopup::OnWillEnter()
{
    facebookRewardGo->SetActive(Param().canGainFaceBookReward);
    instagramRewardGo->SetActive(Param().canGainInstagramReward);
}

void CommunityPopup::OnClickFacebook()
{
    OpenFacebook().Start();
    Close(LeaveParam::ClickFacebook);
}

/// In the network's own app; in the browser, when no app has taken the player out of the game. A computer has only the browser, where
/// the page must not open twice.
Task<> CommunityPopup::OpenFacebook()
{
    const std::string id = OutsideLinks::Instance()->facebookPageId;
    if (Define::IsAndroid() || Define::IsIOS())
    {
        didFocusOutFromBtnFacebook = false;
        OutsideLinks::Open((Define::IsAndroid() ? "fb://page/" : "fb://profile/") + id);
        co_await Frame.Next();
        if (didFocusOutFromBtnFacebook) co_return;
    }
    OutsideLinks::Open(OutsideLinks::Instance()->facebookHost + "profile.php?id=" + id);
}

void CommunityPopup::OnClickInstagram()
{
    OutsideLinks::Open(OutsideLinks::Instance()->instagramUrl);
    Close(LeaveParam::ClickInstagram);
}

}
