/*
 * Declares the popup with the two links: it is given which rewards can still be had, and closes
 * with the link that was followed. It pays nothing itself; CommunityHelper does that from the
 * answer.
 */
#pragma once

#include "game/lobby/community/CommunityHelper.h"
#include "game/ui/Popup.h"

namespace Community
{

struct CommunityParam
{
    bool canGainFaceBookReward = false, canGainInstagramReward = false;
};

/// The two links. It answers with the one that was followed.
class CommunityPopup : public Popup<CommunityParam, LeaveParam>
{
    DESCRIBE(CommunityPopup, BasePopupHandler, facebookRewardGo, instagramRewardGo, OnClickFacebook, OnClickInstagram)

public:
    void OnWillEnter() override;
    void OnDidEnter() override { CommunityHelper::UpdateAlert(); }
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override { return {Sample({true, true}), Sample()}; }

    void OnClickFacebook();
    void OnClickInstagram();

protected:
    // Once lost, the focus stays noted even if it returns before OpenFacebook looks, a frame after
    // opening the app.
    void OnFocus(bool hasFocus) override { didFocusOutFromBtnFacebook |= !hasFocus; }

private:
    Task<> OpenFacebook();

    Weak<Node> facebookRewardGo, instagramRewardGo;
    bool didFocusOutFromBtnFacebook = false; // since the last click
};

}
