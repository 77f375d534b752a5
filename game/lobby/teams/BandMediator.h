#pragma once

#include "engine/core/Task.h"
#include "game/data/SavedValue.h"
#include "game/lobby/teams/HeartBox.h"
#include "platform/band/Records.h"

/// What the rest of the game needs of the teams.
struct BandMediator
{
    static inline SavedValue<bool> ShownTutorial{"BAND_MEDIATOR_SHOWN_TUTORIAL_POPUP", InCloud};
    static inline SavedValue<bool> HaveEverChangedName{"BAND_MEDIATOR_HAVE_EVER_CHANGED_NAME", InCloud};

    static bool HasTeam();
    static bool CanRequestHeart() { return HeartBox::CanAddHeart(); }
    static std::string GetTeamTypeText(const Q7NPlatform::Band::Team& team);

    static Task<bool> TryChangeName(); // once; whether he has another name now

    static Task<> ShowTutorialIfCan(); // points at the tab, once it is open
    static Task<> ShowApologizeIfNeed();

    static bool ReceiveHeart(const std::string& sender); // false when the box is full
    static void GiveHeartForce(const std::string& sender, int count);
    static bool TakeOutHeartFromBox(const ReceivedRewardInfo& info); // into the player's lives; false when they are full
    static void UpdateReceiveHeartAlert();
    static void OnSendHeart(); // five coins
};
