#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "platform/band/Records.h"

class ToastMessageAnim;

/// Shows a team: the badge, the name, and whatever else its template has a place for.
class TeamInfoHolder : public Component
{
    DESCRIBE(TeamInfoHolder, Component, badgeImage, teamNameText, memberCountText, descriptionText, teamScoreText, reqLevelText,
             teamTypeText, teamTypeIcon, teamIdText, toastMessageRoot, OnClickTeamId, OnClickInfo)

public:
    void Setup(const Q7NPlatform::Band::Team& team); // one without members is not known yet, and changes nothing
    void OnClickTeamId(); // copies it
    void OnClickInfo(); // of the player's own team

protected:
    void OnDisabled() override { AbandonToast(); }

private:
    void AbandonToast();

    Weak<Image> badgeImage, teamTypeIcon;
    Weak<Text> teamNameText, memberCountText, descriptionText, teamScoreText, reqLevelText, teamTypeText, teamIdText;
    Weak<Node> toastMessageRoot;
    Weak<ToastMessageAnim> toastMessage;
};
