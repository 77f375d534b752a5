#include "game/lobby/community/CommunityPopup.h"

#include "game/data/Define.h"
#include "game/lobby/OutsideLinks.h"
#include "game/Prelude.h"

using namespace Engine;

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

/// In the network's own app; in the browser, when no app has taken the player out of the game.
Task<> CommunityPopup::OpenFacebook()
{
    const std::string id = OutsideLinks::Instance()->facebookPageId;
    const std::string webPage = OutsideLinks::Instance()->facebookHost + "profile.php?id=" + id;
    didFocusOutFromBtnFacebook = false;
    OutsideLinks::Open(Define::IsAndroid() ? "fb://page/" + id : Define::IsIOS() ? "fb://profile/" + id : webPage);
    co_await Frame.Next();
    if (!didFocusOutFromBtnFacebook) OutsideLinks::Open(webPage);
}

void CommunityPopup::OnClickInstagram()
{
    OutsideLinks::Open(OutsideLinks::Instance()->instagramUrl);
    Close(LeaveParam::ClickInstagram);
}

}
