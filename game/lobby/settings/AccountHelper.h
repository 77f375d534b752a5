#pragma once

#include "engine/core/OrderedList.h"
#include "foundation/logging/Q7NResult.h"
#include "game/Prelude.h"

/// The player's ways out of the game, to those who make it.
class AccountHelper
{
public:
    static inline OrderedList<void()> BeforeHelp; // what the help desk is to know of the player

    static void ShowHelpshift(); // the help desk
    static void ShowStoreRating(); // the game's page in the app store
    static Task<> ShowDeleteAccountPopup(); // asks, deletes, and ends the game
    static void CheckAccountDeletion(); // the start after a deletion is that of a first install

private:
    static Task<Q7NPlatform::Diagnostics::ErrorReason> ProcessDeleteAccount();
};
