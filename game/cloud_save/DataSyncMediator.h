#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"
#include "foundation/logging/Q7NResult.h"
#include "game/data/SavedValue.h"
#include "game/Prelude.h"
#include "platform/account/LoginBridge.h"

namespace DataSync
{
class SyncDataContainer;
}

/// The game's door to the cloud save. What goes into it, features say with a DataSyncTarget.
class DataSyncMediator
{
public:
    enum class CustomLoginResult { Success, Fail, FailTalvorLogin, FailByNetwork, FailByIosVersion };

    static constexpr const char* DataSaveKey = "z3_userdata";
    static constexpr double DataUpdateMinIntervalSecond = 5;

    /// After each sync that has succeeded, whichever side has won. For screens: the features have read their values again by then.
    [[clang::no_destroy]] static inline Event<> OnDataSyncCompleted;
    static inline OrderedList<void()> BeforeWalletIsReplaced; // by the cloud's

    /// Something worth keeping has changed: a player who is signed in has all his data uploaded, as it is at the end of this frame.
    /// Unless it is forced, a call soon after another is dropped.
    static void UpdateData(bool forcedUpdate = false);

    /// Signs in and syncs. When the sync fails, or the player has not chosen between two saves, he is signed out again.
    static Task<CustomLoginResult> SocialLoginAsync(Q7NPlatform::Talvor::LoginBridge::TYPE bridgeType);
    /// In the lobby: who is signed in, but with an identity that belongs to another account than this phone's, and could not be asked yet
    /// which save he keeps.
    static Task<> AskAgain();
    /// On the servers now, and on the device at the next start, which finds the mark.
    static Task<Q7NPlatform::Diagnostics::ErrorReason> DeleteAccount();
    static inline SavedValue<bool> IsAccountDeleted{"ACCOUNT_DELETED", OnPhone};

    static void SaveToSyncData(DataSync::SyncDataContainer& dataContainer);
    /// Keys that it does not name stay as they are. Entries of the wrong kind, and those that name a key of the device's own, are
    /// reported and left out.
    static void LoadFromSyncData(const DataSync::SyncDataContainer& dataContainer);

    static void AfterAssembliesLoaded(); // the program's start calls it

private:
    static Task<> UploadAtEndOfFrame();
    static Task<CustomLoginResult> SignInAndSync(Q7NPlatform::Talvor::LoginBridge::TYPE bridgeType);
    static Task<bool> ConnectForSocialLogin(Q7NPlatform::Talvor::LoginBridge::TYPE bridgeType);
    static Task<> OnSessionExpired();

    static inline DateTime lastUpdateTime;
    static inline bool isUploadDue = false;
};

template <> struct Neutral<DataSyncMediator::CustomLoginResult>
{
    static auto Value() { return DataSyncMediator::CustomLoginResult::Fail; }
};
