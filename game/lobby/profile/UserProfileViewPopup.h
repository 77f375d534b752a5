#pragma once

#include "engine/core/OrderedList.h"
#include "engine/text/Text.h"
#include "game/lobby/profile/UserProfileIconView.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "game/ui/Popup.h"
#include "platform/band/Band.h"

namespace Custom::UserProfile
{

struct PopupParam
{
    UserProfileInfo ProfileInfo;
    std::string TeamId = {}; // empty without a team
    std::string UserName = {};
    std::string TeamName = {};
    int BadgeIndex = -1, LevelCount = 0, HelpCount = 0;
};

/// One player's profile. His own leads on to where he changes it.
class UserProfileViewPopup : public Popup<PopupParam>
{
    DESCRIBE(UserProfileViewPopup, BasePopupHandler, iconView, userNameText, teamNameText, levelCountText, helpCountText, teamBadgeImage,
             teamButton, editButton, teamBubble, OnClickEdit, OnClickTeam)

public:
    static inline OrderedList<void(const std::string& teamId)> TeamChosen; // shows it, where this popup was

    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

    void OnClickEdit();
    void OnClickTeam(); // offers to show it

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool IsOwn() const { return Param().UserName == Q7NPlatform::Band::Band::MyUserName(); }
    Task<> ShowTeam();
    void SetTeamInfo(const std::string& teamName, int badgeIndex);
    void OnChangeUserProfile(UserProfileInfo userProfileInfo);

    Weak<UserProfileIconView> iconView;
    Weak<Text> userNameText, teamNameText, levelCountText, helpCountText;
    Weak<Image> teamBadgeImage;
    Weak<Control> teamButton; // leads nowhere without a team
    Weak<Node> editButton;
    Weak<HoverBubble> teamBubble;
};

}
