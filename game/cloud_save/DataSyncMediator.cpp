/*
 * Keeps the player's data on the device and in the cloud together, and handles social login,
 * expired sessions and account deletion. Hooks set up at start ask for an upload after a clear, on
 * leaving a scene, when the network returns and after a conflict was settled. These requests meet
 * in UpdateData, which may turn them down, and UploadAtEndOfFrame sends one upload for those that
 * come close together. A social login goes through connecting, signing in and syncing in that
 * order, and is undone if the sync fails.
 */
#include "game/cloud_save/DataSyncMediator.h"

#include "engine/core/Program.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/SyncDataConflictResolver.h"
#include "game/cloud_save/SyncDataConverter.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelRecords.h"
#include "game/Prelude.h"
#include "platform/ads/AdManager.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/cloud_save/DuplicateLoginResolver.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "platform/common_db/CommonDBPrefs.h"
#include "platform/consent/account/SessionExpiredHelper.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;
using Q7NPlatform::AnalyticsBase::AnalyticsHelper, Q7NPlatform::Diagnostics::ErrorReason;
using Q7NPlatform::Lustrane::LustraneHelper, Q7NPlatform::Lustrane::ResolveDataConflictResult, Q7NPlatform::Lustrane::SyncResult;
using Q7NPlatform::Talvor::LoginBridge, Q7NPlatform::Talvor::LoginResult, Q7NPlatform::Talvor::TalvorHelper;

static const ListEntry keepsAClear(Custom::LevelRecords::Cleared, Custom::LevelRecords::Phase::Reports,
                                   [](const Custom::GameEndResult&) { DataSyncMediator::UpdateData(true); });
static const ListEntry keepsWhatThePageHasDone(SwitchSceneManager::Leaving, 10, [] { DataSyncMediator::UpdateData(true); });

static const AtStart joinsTheCloudSave(StartStage::CodeLoaded, DataSyncMediator::AfterAssembliesLoaded);

void DataSyncMediator::AfterAssembliesLoaded()
{
    // The resolver and converter are in place before the login handler below can start a sync that
    // needs them.
    LustraneHelper::SetDataConflictResolver(New<DataSync::SyncDataConflictResolver>());
    LustraneHelper::AddDataConverter(New<DataSync::SyncDataConverter>());
    TalvorHelper::SetDuplicateLoginResolver(New<Q7NPlatform::Lustrane::DuplicateLoginResolver>());

    LustraneHelper::OnSuccessDataSync.Add([] { OnDataSyncCompleted(); });
    LustraneHelper::OnCompleteDataSync.Add([](SyncResult result, ResolveDataConflictResult chosen)
    { // something may have come along with the cloud's save, and his other phone may be the next that he opens
        // A sync in which no conflict had to be decided asks for no further upload.
        if (result == SyncResult::Success && chosen != ResolveDataConflictResult::None) UpdateData(true);
    });
    TalvorHelper::OnCompleteInit.Add([](LoginResult result, LoginBridge::TYPE type)
    { LustraneHelper::SyncWithInitLoginResult(result, type).Start(); });
    TalvorHelper::OnSessionExpired.Add([] { OnSessionExpired().Start(); });
    // Who has no session gets one when the network is back, and that login sends the rest.
    Director::OnNetworkStatusChanged.Add([](bool isReachable)
    {
        // Nothing is sent while a copy still waits to be chosen, nor before the login service is
        // ready.
        if (!isReachable || !TalvorHelper::IsReady() || LustraneHelper::HasUnchosenCopy()) return;
        Q7NPlatform::CommonDB::CommonDBPrefs::SendUnsent();
        UpdateData(true); // the last upload may not have arrived, and his other phone be the next that he opens
    });
}

// ---- uploads

void DataSyncMediator::UpdateData(bool forcedUpdate)
{
    LogHelper::SendVerboseLog("DataSyncMediator.UpdateData");
    Q7NLogger::Log(Format("Called DataSyncMediator:UpdateData({0})", forcedUpdate));
    // Returns before the time is noted, so a refused call does not begin a new interval.
    if (Custom::CurrentGameData::IsProcessingSolver || !TalvorHelper::IsSocialLoggedIn()) return;
    // If the interval were 60 seconds, an unforced call 20 seconds after the last would be
    // dropped, not put off, while a forced one would pass. A difference of -5 passes too, or a
    // clock set back could block uploads for a long time.
    if (const TimeSpan since = PlayerPrefsHelper::Now() - lastUpdateTime; // negative when the clock was set back
        !forcedUpdate && since >= TimeSpan() && since.TotalSeconds() < DataUpdateMinIntervalSecond)
        return Q7NLogger::Log("Called DataSyncMediator:UpdateData - Skip by interval ({0}s)", since.Seconds());

    // Notes the request, not its success: an upload that fails later still holds back unforced
    // calls for the interval.
    lastUpdateTime = PlayerPrefsHelper::Now();
    // The first request starts the task, and others only join it while the flag is up. Three calls
    // before the save is done make one upload.
    if (!std::exchange(isUploadDue, true)) UploadAtEndOfFrame().Start();
}

/// The caller may have booked a reward and not yet the mark that it was taken.
Task<> DataSyncMediator::UploadAtEndOfFrame()
{
    co_await Store::Main().WhenSaved();
    // Lowered after the wait and before the upload, so a request made from here on starts a task
    // of its own instead of relying on data already being sent.
    isUploadDue = false;
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("DataSyncMediator.UpdateData");
    Q7NLogger::Log("[DataSync] Sync All Data...");
    LustraneHelper::UploadClientData(DataSaveKey, DataSync::SyncDataConverter::OnlyIndex);
}

// ---- the account

auto DataSyncMediator::SocialLoginAsync(LoginBridge::TYPE bridgeType) -> Task<CustomLoginResult>
{
    Q7NLogger::Log("Called DataSyncMediator:SocialLoginAsync({0})", NameOf(bridgeType));
    if (!Director::IsNetworkOK()) co_return CustomLoginResult::FailByNetwork;
    if (bridgeType == LoginBridge::TYPE::APPLE && !TalvorHelper::IsCurrentPlatformSupported(bridgeType))
        co_return CustomLoginResult::FailByIosVersion;
    // Connecting holds a lock of its own, which is gone when the next one begins. That one covers
    // signing in, syncing and a possible logout, and ends with this function.
    if (!co_await ConnectForSocialLogin(bridgeType).OrThrow()) co_return CustomLoginResult::FailTalvorLogin;
    const ScreenMultiLock lock(true);
    // Cleared before signing in, so that a postponement from an earlier try is not taken for one
    // of this try.
    LustraneHelper::WasPostponed = false;
    const CustomLoginResult result = co_await SignInAndSync(bridgeType).OrThrow();
    // Signing in may have worked and only the sync failed. Were he left logged in, UpdateData
    // would no longer hold back uploads, although the two saves were never brought together.
    if (result != CustomLoginResult::Success && TalvorHelper::IsSocialLoggedIn()) co_await TalvorHelper::SocialLogout();
    co_return result;
}

auto DataSyncMediator::SignInAndSync(LoginBridge::TYPE bridgeType) -> Task<CustomLoginResult>
{
    if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
    const LoginResult result = co_await TalvorHelper::SocialLogin(bridgeType);
    // A login that had to settle a duplicate counts as well, and the sync is told which of the two
    // it was.
    if (result != LoginResult::Success && result != LoginResult::SuccessWithResolveDuplicateLogin) co_return CustomLoginResult::Fail;
    LogHelper::SendVerboseLog("DataSyncMediator.SocialLoginAsync SyncWithSocialLoginResult");
    const SyncResult synced = co_await LustraneHelper::SyncWithSocialLoginResult(result, bridgeType);
    LogHelper::SendVerboseLog(fmt::format("DataSyncMediator.SocialLoginAsync SyncWithSocialLoginResult({0})", NameOf(synced)));
    // Fail can mean that he is logged in but not synced. Logging out is left to the caller:
    // SocialLoginAsync does it, AskAgain does not.
    co_return synced == SyncResult::Success ? CustomLoginResult::Success : CustomLoginResult::Fail;
}

// Signs in again with the account type already in use, to repeat the sync. The result is dropped,
// so a failure leaves the session as it was.
Task<> DataSyncMediator::AskAgain()
{
    const ScreenMultiLock lock(true);
    co_await SignInAndSync(TalvorHelper::LoggedInType());
}

Task<bool> DataSyncMediator::ConnectForSocialLogin(LoginBridge::TYPE bridgeType)
{
    // Asked once before and once after trying to connect, as the state may change in between. NONE
    // is never ready and so ends in failure.
    const auto isReady = [bridgeType] { return bridgeType != LoginBridge::TYPE::NONE && TalvorHelper::IsReadyToSocialLogin(); };
    if (!isReady())
    {
        const ScreenMultiLock lock("Connecting..");
        // with the network just back, a login may be on its way already
        if (!co_await TalvorHelper::WaitReady()) co_await TalvorHelper::ManualInitAsync();
    }
    // The check hands back its condition, so a failure is reported by it and then also sent to
    // analytics with the same reason.
    if (Assertion::Check(isReady(), "TalvorLoginFail Reason " + TalvorHelper::OnCompleteInitFailReason)) co_return true;
    AnalyticsHelper::LogEvent("TalvorLoginFail", {TalvorHelper::OnCompleteInitFailReason});
    co_return false;
}

Task<> DataSyncMediator::OnSessionExpired()
{
    // A run of the solver is not interrupted by a window that waits for the player.
    if (Custom::CurrentGameData::IsProcessingSolver) co_return;
    Q7NLogger::Log("------ TalvorHelper :: SessionExpired !!!!!!!!!!!");
    co_await Q7NModule::VQConsent::SessionExpiredHelper::Show();
}

Task<ErrorReason> DataSyncMediator::DeleteAccount()
{
    Q7NLogger::Log("Called DataSyncMediator:DeleteAccount()");
    if (!TalvorHelper::IsReady()) co_return ErrorReason{false, "talvor not connected"};
    // If the deletion fails, its reason goes back to the caller and the account is not marked as
    // deleted.
    if (const ErrorReason outcome = co_await TalvorHelper::DeleteUser(); !outcome.isOk) co_return outcome;

    // Set before the wait, so that whatever runs while the store is being saved already sees the
    // account as deleted.
    IsAccountDeleted = true;
    co_await Store::Main().WhenSaved();
    AnalyticsHelper::LogAccountDeleteSucceed();
    co_return ErrorReason::Ok();
}
