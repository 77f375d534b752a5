#pragma once

#include "game/social/teams/HeartBox.h"
#include "platform/band/Records.h"

/// What the rest of the game needs of the teams.
struct BandMediator
{
    static constexpr const char *TutorialSaveKey = "BAND_MEDIATOR_SHOWN_TUTORIAL_POPUP",
                                *ChangedNameSaveKey = "BAND_MEDIATOR_HAVE_EVER_CHANGED_NAME";

    static bool HasTeam();
    static bool CanRequestHeart() { return HeartBox::CanAddHeart(); }
    static std::string GetTeamTypeText(const Q7NPlatform::Band::Team& team);

    static void ReceiveHeart(const std::string& sender);
    static void GiveHeartForce(const std::string& sender, int count);
    static bool TakeOutHeartFromBox(const ReceivedRewardInfo& info); // into the player's lives; false when they are full
    static void UpdateReceiveHeartAlert();
    static void OnSendHeart(); // five coins
};
