/*
 * Ties the stored user record to three events: a finished login, a finished cloud sync and a local
 * save. The login loads the record and, where cloud sync isn't allowed, uploads it; otherwise the
 * sync's outcome decides between download and upload. A save sends just the changed entries, which
 * are then either confirmed or marked for another try. Apart from an empty service address, the
 * login and sync flows end in SetReady even when a call fails, so that nobody waits on the network
 * for good.
 */
#include "platform/common_db/CommonDBHelper.h"

#include "engine/core/Program.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/common_db/CommonDBPrefs.h"

namespace Q7NPlatform::CommonDB
{

using Diagnostics::Q7NLogger, Engine::NameOf, Engine::Task, Talvor::TalvorHelper;
using Lustrane::LustraneHelper, Lustrane::ResolveDataConflictResult, Lustrane::SyncResult;

namespace
{

// Before the cloud save hears of a login, which it may answer at once.
const Engine::AtStart followsTheLogin(Engine::StartStage::CodeLoaded, CommonDBHelper::AfterAssembliesLoaded, -1);

Task<bool> WaitForSession(const char* flow)
{
    if (co_await TalvorHelper::WaitReady()) co_return true;
    Q7NLogger::Log("CommonDBHelper :: {} fail. because Talvor is not ready", flow);
    co_return false;
}

// True guarantees that the reply is there, so callers may read it without another check.
bool HasSucceeded(const char* flow, const std::optional<ReadResponse>& reply)
{
    if (reply && reply->IsSuccess()) return true;
    Q7NLogger::Log("CommonDBHelper :: {} fail. result : {}", flow, reply && !reply->result.empty() ? reply->result : "response is null");
    return false;
}

}

// The handlers start their tasks and return at once, so an event is not held up by the network.
void CommonDBHelper::AfterAssembliesLoaded()
{
    TalvorHelper::OnCompleteInit.Add([](Talvor::LoginResult, Talvor::LoginBridge::TYPE) { OnCompleteInitTalvor().Start(); });
    LustraneHelper::OnCompleteDataSync.Add([](SyncResult result, ResolveDataConflictResult conflict)
    { OnCompleteDataSync(result, conflict).Start(); });
    CommonDBPrefs::OnSave.Add([](const UpdateRequest& request) { OnSaveCommonDBPrefs(request).Start(); });
}

Task<> CommonDBHelper::OnCompleteInitTalvor()
{
    if (CommonDBConfig.Url().empty()) co_return;
    CommonDBPrefs::Init(Q7KXConfig::ConfigManager::TargetEnvironment());
    // Where syncing is allowed, OnCompleteDataSync takes over and calls SetReady; doing it here
    // would announce the record before the download.
    if (LustraneHelper::IsAllowedDataSync()) co_return;
    Q7NLogger::Log("CommonDBHelper :: not allowed lustrane sync. upload local data");
    co_await UploadLocalData();
    CommonDBPrefs::SetReady();
}

Task<> CommonDBHelper::OnCompleteDataSync(SyncResult syncResult, ResolveDataConflictResult conflictResult)
{
    if (CommonDBConfig.Url().empty()) co_return;
    if (syncResult != SyncResult::Success)
        Q7NLogger::Log("CommonDBHelper :: lustrane sync result is not success ({}). Do nothing", NameOf(syncResult));
    else if (conflictResult == ResolveDataConflictResult::None)
    {
        Q7NLogger::Log("CommonDBHelper :: lustrane sync without conflict. download server data");
        // The download lays unsent changes over the service's record, so they survive it and can
        // be sent afterwards.
        co_await DownloadServerData();
        CommonDBPrefs::SendUnsent(); // what was changed without a connection
    }
    else if (conflictResult == ResolveDataConflictResult::SelectClient)
    {
        Q7NLogger::Log("CommonDBHelper :: lustrane sync with conflict and select local. upload local data");
        co_await UploadLocalData();
    }
    else if (conflictResult == ResolveDataConflictResult::SelectServer)
    {
        Q7NLogger::Log("CommonDBHelper :: lustrane sync with conflict and select server. download server data");
        // Must come before the download, which would otherwise put the device's pending changes
        // back on top of the record the player chose.
        CommonDBPrefs::ForgetChanges();
        co_await DownloadServerData();
    }
    else
        Q7NLogger::Log("CommonDBHelper :: lustrane sync with conflict but unknown ConflictResult ({}). Do nothing", NameOf(conflictResult));
    CommonDBPrefs::SetReady();
}

// The request is a copy because it is needed again after the awaits. Without a session no call is
// made, and the entries are marked again just as after a failed call.
Task<> CommonDBHelper::OnSaveCommonDBPrefs(UpdateRequest request)
{
    constexpr const char* flow = "Update";
    if (co_await WaitForSession(flow) && HasSucceeded(flow, co_await Backend::Update(TalvorHelper::SessionKey(), request)))
        CommonDBPrefs::Confirm(request);
    else CommonDBPrefs::RestoreDirty(request);
}

Task<> CommonDBHelper::DownloadServerData()
{
    constexpr const char* flow = "Read(DownloadServerData)";
    if (!co_await WaitForSession(flow)) co_return;
    // Say a=2 is unsent when the read starts. Its update may be confirmed while the read still
    // returns a=1, and by then the stored list no longer has a. This earlier list lets
    // ReplaceDataSet keep 2.
    const UpdateRequest unsent = CommonDBPrefs::Unsent(); // their update may overtake the reply
    const auto reply = co_await Backend::Read(TalvorHelper::SessionKey());
    // A successful reply without a record counts as an empty one, so the device's pending entries
    // remain. After a failure the data set is left alone.
    if (HasSucceeded(flow, reply)) CommonDBPrefs::ReplaceDataSet(reply->common.value_or(Common()), unsent);
}

Task<> CommonDBHelper::UploadLocalData()
{
    constexpr const char* flow = "Replace(UploadLocalData)";
    if (!co_await WaitForSession(flow)) co_return;
    // Kept for Confirm, which must compare with exactly what was sent, as values may change during
    // the call.
    const ReplaceRequest request = CommonDBPrefs::ToReplaceRequest();
    if (HasSucceeded(flow, co_await Backend::Replace(TalvorHelper::SessionKey(), request))) CommonDBPrefs::Confirm(request);
}

}
