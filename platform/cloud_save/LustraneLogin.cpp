/*
 * Compares the device's data with the cloud's after a login and settles what differs. A login
 * passes from SyncAfterLogin through ProcessLoginResult to Sync, which accepts an equal copy,
 * sends the first one, or has the resolver ask the player; ProcessSyncResults then opens uploads
 * and raises the events. If the identity belongs to another account, ResolveDuplicateLogin asks
 * beforehand and leaves the chosen server copy in tempServerDataObjects, and its answer reaches
 * ProcessLoginResult through tempResolveDuplicateLoginResult. The order of saving flags,
 * registering the device and loading data matters, because the service takes uploads only from the
 * device registered last.
 */
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "platform/core/tasks/ReadinessWait.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Q7NPlatform::Lustrane
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger, Engine::NameOf, Engine::Task, Talvor::TalvorHelper;

namespace
{

using Side = ResolveDataConflictResult;

constexpr SyncOutcome FailResult{SyncResult::Fail}, SuccessResult{SyncResult::Success};

SyncOutcome SucceedsIf(bool isDone, Side side = Side::None) { return {isDone ? SyncResult::Success : SyncResult::Fail, side}; }

}

// ---- after a login

Task<SyncResult> LustraneHelper::SyncWithInitLoginResult(LoginResult result, LoginType type)
{
    return SyncAfterLogin(result, type, "SyncWithInitLoginResult", "Lustrane :: SyncWithInitLoginResult : invoke callback with");
}

Task<SyncResult> LustraneHelper::SyncWithSocialLoginResult(LoginResult result, LoginType type)
{
    return SyncAfterLogin(result, type, "SyncWithSocialLoginResult", "Lustrane ::SyncWithSocialLoginResult");
}

Task<SyncResult> LustraneHelper::SyncAfterLogin(LoginResult result, LoginType type, std::string name, std::string logPrefix)
{
    // This way out does not touch isSyncInitialized, so a device that was never allowed to sync
    // keeps its uploads closed.
    if (!CheckDataSyncAllowed()) co_return SyncResult::NotAllowed;
    const SyncOutcome outcome = co_await ProcessLoginResult(result, type, std::move(logPrefix));
    Q7NLogger::Log("Lustrane :: {} end ?", name);
    ProcessSyncResults(outcome);
    co_return outcome.result;
}

bool LustraneHelper::CheckDataSyncAllowed()
{
    if (IsAllowedDataSync()) return true;
    Q7NLogger::Log("LustraneHelper :: if you want sync, you'll need a social login");
    OnCompleteDataSync(SyncResult::NotAllowed, Side::None);
    return false;
}

Task<SyncOutcome> LustraneHelper::ProcessLoginResult(LoginResult result, LoginType type, std::string logPrefix)
{
    // Taking the answer also resets it, so it counts for one login. Left in place, an old
    // SelectServer could make a later login skip its sync.
    const DuplicateResult resolved = std::exchange(tempResolveDuplicateLoginResult, DuplicateResult::Error);
    // The player has just put the question off; a sync now could put it to him again at once.
    if (resolved == DuplicateResult::Later) co_return FailResult;
    const bool hasMetOther = result == LoginResult::SuccessWithResolveDuplicateLogin;
    if (hasMetOther && resolved == DuplicateResult::SelectServer)
    {
        Q7NLogger::Log(
            "LustraneHelper :: Login callback result is SuccessWithResolveDuplicateLogin. already synced when resolve duplicate login");
        // The chosen side is reported although no sync runs here, so listeners of
        // OnCompleteDataSync learn that the device's data was replaced.
        co_return SyncOutcome{SyncResult::Success, Side::SelectServer};
    }
    if (result != LoginResult::Success && !hasMetOther)
    {
        Q7NLogger::Log("LustraneHelper :: Login callback result is .. {}", NameOf(result));
        co_return FailResult;
    }
    // The device's account, to which the identity has moved, may have got a newer copy from another phone.
    SyncOutcome outcome = co_await ProcessSuccessfulLogin();
    // The whole outcome is compared, so this applies only to a success without a conflict. If the
    // sync met a newer copy and the player took the server's, {Success, SelectServer} stays as it
    // is.
    if (hasMetOther && outcome == SuccessResult) outcome.conflict = Side::SelectClient;
    Q7NLogger::Log("{} : {}, {}", logPrefix, NameOf(outcome.result), NameOf(type));
    co_return outcome;
}

Task<SyncOutcome> LustraneHelper::ProcessSuccessfulLogin()
{
    using Q7NModule::Core::LockLook, Q7NModule::Core::ScreenLock, Q7NModule::Core::ScreenMultiLock;
    // The lock belongs to this coroutine and lives until Sync has ended. If the screen is locked
    // already, none is added.
    std::optional<ScreenLock> lock;
    if (!ScreenLock::IsLock()) lock.emplace(LockLook(false, "", !ScreenMultiLock::IsLock())); // one spinner is enough
    const SyncOutcome outcome = co_await Sync();
    Q7NLogger::Log("Lustrane :: Sync end ?");
    co_return outcome;
}

void LustraneHelper::ProcessSyncResults(SyncOutcome outcome)
{
    // Set after a failure too, and before the events, so a listener that uploads at once is not
    // turned away for want of a finished sync.
    isSyncInitialized = true;
    if (outcome.result == SyncResult::Success)
    {
        SetUseAlwaysSync(true);
        OnSuccessDataSync();
    }
    OnCompleteDataSync(outcome.result, outcome.conflict);
}

// ---- the sync

Task<SyncOutcome> LustraneHelper::Sync()
{
    Q7NLogger::Log("LustraneHelper :: Sync");
    // Both flags speak of the latest attempt. If the wait below fails they stay false, and that
    // failure counts neither as a conflict nor as a broken line.
    hasOpenConflict = wasCutOff = false;
    if (!co_await WaitUntilReadyToSync())
    {
        Q7NLogger::Log("LustraneHelper :: Sync Fail. IsReady is false");
        co_return FailResult;
    }
    const auto reply = co_await LoadDataIfNotEqual(TalvorHelper::SessionKey(), LastUpdatedAt());
    wasCutOff = !reply;
    if (wasCutOff) co_return FailResult;
    Q7NLogger::Log("LustraneHelper :: LoadDataIfNotEqual. result : {} / reason : {}", reply->result, reply->reason);
    Q7NLogger::Log("local saved LastUpdatedAt : {}", LastUpdatedAt());

    if (reply->result == Constants::Success) co_return co_await HandleSyncConflictAsync(*reply);
    // FirstSync means that the service has no copy for this account, so the device's data goes up
    // without a question.
    if (reply->result == Constants::FirstSync) co_return SucceedsIf(co_await ReplaceDataIfNotEqual());
    // A plain failure passes the check quietly and an unknown word is reported; both end as a
    // failed sync.
    Assertion::Check(reply->result == Constants::Failure, "not supported sync result : " + reply->result);
    co_return FailResult;
}

Task<SyncOutcome> LustraneHelper::HandleSyncConflictAsync(LoadDataIfNotEqualResult result)
{
    SetHasUnchosenCopy(!result.isEqual); // on the disk before the service takes this device's uploads
    if (result.isEqual) co_return SuccessResult;
    // The order of the two calls guards the other copy. If the device were registered first and
    // the program died before the flag was saved, uploads after the restart would be accepted and
    // replace a copy the player never saw. A failed save therefore stops the registration and
    // counts as cut off.
    wasCutOff = !co_await Engine::Store::Main().WhenSaved() || !co_await RegisterDevice(TalvorHelper::SessionKey());
    if (wasCutOff) co_return FailResult;

    // If either side cannot be made whole, nobody is asked. The flag set above stays, so uploads
    // wait for a later sync to settle the matter.
    const std::optional<DataObjects> serverData = DeserializeWithDataObjects(result.serverData), clientData = GetAllClientDataObjects();
    if (!Assertion::Check(serverData.has_value(), "Lustrane :: Sync :: serverDatas is null !!") ||
        !Assertion::Check(clientData.has_value(), "Lustrane :: Sync :: clientDatas is null !!") ||
        !Assertion::Check(bool(dataConflictResolver), "Lustrane :: Sync :: dataconflictResolver is null !!"))
        co_return FailResult;
    // Someone who cannot be asked now, perhaps because he is in a level, leaves the conflict open
    // and the sync fails instead of waiting for him.
    hasOpenConflict = !co_await WaitUntilReadyToResolveConflict();
    if (hasOpenConflict) co_return FailResult;
    co_return co_await ResolveConflict(*clientData, {*serverData, result.lastUpdatedAt});
}

Task<SyncOutcome> LustraneHelper::ResolveConflict(DataObjects clientData, ServerCopy server)
{
    const Side side = co_await dataConflictResolver->Execute(LastUpdatedAt(), clientData, server.lastUpdatedAt, server.objects);
    // A closed question is added to the flag and never taken back here; whoever wants to watch for
    // it sets the flag to false first.
    WasPostponed |= side == Side::None;
    if (side == Side::SelectClient) co_return SucceedsIf(co_await ReplaceDataIfNotEqual(), side);
    // The server's copy is written for SelectServer alone. None and Error fail, but the side still
    // goes out with the result, so listeners can tell a postponed choice from an error.
    co_return SucceedsIf(side == Side::SelectServer && TakeServerCopy(server), side);
}

// A lost reply and a refusal both give false, and the callers stop before they ask for or load
// anything further.
Task<bool> LustraneHelper::RegisterDevice(std::string sessionKey)
{
    const auto reply = co_await UpdateDeviceId(std::move(sessionKey));
    if (!Assertion::Check(reply.has_value(), "Lustrane :: UpdateDeviceId fail !! response is null")) co_return false;
    if (reply->result == Constants::Success) co_return true;
    Q7NLogger::Log("Lustrane :: UpdateDeviceId fail !! : result : {} / reason : {}", reply->result, reply->reason);
    co_return false;
}

Task<bool> LustraneHelper::WaitUntilReadyToSync()
{
    return Core::WaitForReadiness("Lustrane :: WaitUntilReadyToSync", "Lustrane :: WaitUnitlReadyToSync", IsReadyToSync);
}

Task<bool> LustraneHelper::WaitUntilReadyToResolveConflict()
{
    if (!Assertion::Check(bool(dataConflictResolver), "LustraneHelper.WaitUntilReadyToResolveConflict dataConflictResolver is null"))
        co_return false;
    // Being busy ends the wait as well, or the login would hang for a whole level.
    const bool isOver =
        co_await Core::WaitForReadiness("Lustrane :: WaitUntilReadyToResolveConflict", "Lustrane :: WaitUnitlReadyToResolve",
                                        [] { return dataConflictResolver->IsReadyToResolve() || dataConflictResolver->IsPlayerBusy(); });
    // Readiness is read again because the wait may have ended for the other reason: for a player
    // in a level isOver is true, yet the answer must be false.
    co_return isOver && dataConflictResolver->IsReadyToResolve();
}

// ---- an identity that belongs to another account

bool LustraneHelper::IsReadyToResolveDuplicateLogin()
{
    return Assertion::Check(bool(dataConflictResolver), "LustraneHelper.IsReadyToResolveDuplicateLogin dataConflictResolver is null") &&
           dataConflictResolver->IsReadyToResolve();
}

bool LustraneHelper::IsDevicesDataHis()
{
    // False takes all three together: the login has met another account, nobody is signed in, and
    // the device has synced before. A device that has never synced holds just what was played on
    // it, so that data counts as his.
    return TalvorHelper::CurrentState() != Talvor::LoginState::DuplicateLogin || TalvorHelper::IsSocialLoggedIn() || !UseAlwaysSync();
}

/// Who has signed out may have gone on, or bought something. False when the line has failed. What the service refuses is older than what
/// the owner has saved with another device.
Task<bool> LustraneHelper::LeaveDataToItsOwner()
{
    // With an unchosen copy in the cloud this upload would replace it unseen, so it is left out
    // and the login may go on.
    if (IsDevicesDataHis() || HasUnchosenCopy()) co_return true;
    // The session in use is still the one of the device's account, so the data goes to its owner
    // and not to the account just chosen. A snapshot that is not whole is not sent and gives
    // false.
    const std::optional<JsonDatas> data = SerializeAllClientData();
    if (!data) co_return false;
    // A reply is enough, even a refusal; just a missing one holds the switch back.
    co_return (co_await Backend::UpdateData(TalvorHelper::SessionKey(), {DeviceId(), *data})).has_value();
}

auto LustraneHelper::ResolveDuplicateLogin(std::string clientUserId, std::string clientSessionKey, std::string serverUserId,
                                           std::string serverSessionKey) -> Task<DuplicateResult>
{
    Assertion::Check(!clientUserId.empty(), "LustraneHelper.ResolveDuplicateLogin clientUserId is null or empty");
    Assertion::Check(!clientSessionKey.empty(), "LustraneHelper.ResolveDuplicateLogin clientSessionKey is null or empty");
    Assertion::Check(!serverUserId.empty(), "LustraneHelper.ResolveDuplicateLogin serverUserId is null or empty");
    Assertion::Check(!serverSessionKey.empty(), "LustraneHelper.ResolveDuplicateLogin serverSessionKey is null or empty");

    // The answer of this question takes the place of a sync's, so what an earlier one left behind
    // must not show.
    hasOpenConflict = wasCutOff = false;
    const bool wasSignedIn = TalvorHelper::IsSocialLoggedIn();
    // The waits below can last as long as the player thinks, and he may sign out meanwhile. For
    // someone who was not signed in at the start this stays false.
    const auto hasSignedOut = [wasSignedIn] { return wasSignedIn && !TalvorHelper::IsSocialLoggedIn(); };
    const auto reply = co_await LoadDataIfNotEqual(serverSessionKey, LastUpdatedAt());
    if (!reply)
    {
        Q7NLogger::Log("Lustrane :: ResolveDuplicateLogin : fail LoadDataIfNotEqual. response is null");
        co_return DuplicateResult::NotAsked;
    }
    // The other account has no save, so there is nothing to choose between and the device's data
    // stays without a question.
    if (reply->result == Constants::FirstSync) co_return DuplicateResult::SelectClient;
    if (reply->result != Constants::Success)
    {
        Q7NLogger::Log("Lustrane :: ResolveDuplicateLogin : fail LoadDataIfNotEqual : result {} / reason {}", reply->result, reply->reason);
        co_return DuplicateResult::Error;
    }

    const std::optional<DataObjects> clientData = GetAllClientDataObjects(), serverData = DeserializeWithDataObjects(reply->serverData);
    // Both copies must be whole before the question, since the player is to compare them and
    // either may be kept.
    if (!Assertion::Check(serverData.has_value(), "LustraneHelper.ResolveDuplicateLoginResult serverDatas is null") || !clientData)
        co_return DuplicateResult::Error;
    const bool isReady = co_await WaitUntilReadyToResolveConflict();
    if (!Assertion::Check(isReady, "LustraneHelper.ResolveDuplicateLoginResult IsReadyToResolve is null"))
        co_return DuplicateResult::NotAsked;
    if (hasSignedOut()) co_return DuplicateResult::NotAsked;

    const Side side = co_await dataConflictResolver->Execute(LastUpdatedAt(), *clientData, reply->lastUpdatedAt, *serverData);
    WasPostponed |= side == Side::None;
    if (side == Side::SelectClient) co_return DuplicateResult::SelectClient;
    // Closing the question while signed in is no error: uploads are held back until he chooses,
    // and ProcessLoginResult ends the sync on Later. Someone not signed in falls through to Error
    // below.
    if (side == Side::None && wasSignedIn)
    {
        SetHasUnchosenCopy(true);
        co_return DuplicateResult::Later;
    }

    // All that can fail comes before the answer: on it the session changes its credentials, and the data must follow in that frame.
    if (side != Side::SelectServer) co_return DuplicateResult::Error;
    // The registration comes before the second load. From here on the service refuses the other
    // phone's uploads, so the copy loaded next cannot be overtaken; the other way round, an upload
    // in between would be lost.
    if (!co_await RegisterDevice(serverSessionKey)) co_return DuplicateResult::NotAsked;
    const auto now = co_await LoadDataIfNotEqual(serverSessionKey, reply->lastUpdatedAt); // his other phone may have gone on meanwhile
    if (!now || now->result != Constants::Success || hasSignedOut()) co_return DuplicateResult::NotAsked;
    // The stamp sent was that of the copy he was shown. If the service calls it equal, that first
    // reply is used; if not, the newer data is taken together with its own stamp.
    const LoadDataIfNotEqualResult& newest = now->isEqual ? *reply : *now; // an equal one need not be sent again, nor its stamp
    const std::optional<DataObjects> chosen = DeserializeWithDataObjects(newest.serverData);
    // Checked while the old session still holds, because after the answer a copy that cannot be
    // written could no longer be turned down.
    if (!chosen || !CanSaveToClient(*chosen)) co_return DuplicateResult::Error;
    if (!co_await LeaveDataToItsOwner()) co_return DuplicateResult::NotAsked; // the last, or he would be asked about his own upload
    // Filled only at the very end, when each step above has succeeded. ProcessAfterResolve has it
    // written through SaveTempServerDataToClient.
    tempServerDataObjects = {*chosen, newest.lastUpdatedAt};
    co_return DuplicateResult::SelectServer;
}

void LustraneHelper::OnCompleteResolveDuplicateLoginFromTalvor(bool isSuccess, DuplicateResult resolveResult)
{
    // Later is kept although the login did not succeed, because ProcessLoginResult must know of
    // it. A SelectServer without success becomes Error, or the next login could report server data
    // that was never taken.
    const bool isSettled = isSuccess || resolveResult == DuplicateResult::Later;
    tempResolveDuplicateLoginResult = isSettled ? resolveResult : DuplicateResult::Error;
}

}
