#pragma once

/// The player's ways out of the game, to those who make it.
class AccountHelper
{
public:
    static void ShowStoreRating(); // the game's page in the app store
};
