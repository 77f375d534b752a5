#pragma once

#include <string_view>

/// The player's ways out of the game, to those who make it.
class AccountHelper
{
public:
    static constexpr std::string_view DeleteAccountKey = "ACCOUNT_DELETED";

    static void ShowStoreRating(); // the game's page in the app store
    static void CheckAccountDeletion(); // the start after a deletion is that of a first install
};
