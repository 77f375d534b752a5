/*
 * Reads and reports the player's purchase record, and tells the help desk whether he has bought
 * anything. A start hook subscribes to the login and data sync events, which decide when the
 * record may be used. Setting isReady lets waiting calls go on and starts the update of the help
 * desk's entry. The reading and reporting calls wait for that readiness first, then take the
 * session key and ask Backend. Failures are logged or come back as an empty result.
 */
#include "platform/user_record/BrindleHelper.h"

#include "engine/core/Program.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/tasks/ReadinessWait.h"
#include "platform/help/Help.h"

namespace Q7NPlatform::Brindle
{

using Diagnostics::Q7NLogger, Engine::NameOf, Engine::Ptr, Engine::Task, Talvor::LoginBridge, Talvor::LoginResult, Talvor::TalvorHelper;
using Lustrane::LustraneHelper, Lustrane::ResolveDataConflictResult, Lustrane::SyncResult;

namespace
{

const Engine::AtStart waitsForTheAccount(Engine::StartStage::CodeLoaded, BrindleHelper::AfterAssembliesLoaded);

void TellHelpDesk(bool isPU) { Help::SetCustomMetaData(BrindleHelper::BRINDLE_PU_KEY, isPU ? "true" : "false"); }

// Success says nothing about the payload, which is optional in the reply and may still be missing.
template <class T> bool IsSuccess(const std::optional<T>& reply) { return reply && reply->result == "success"; }

// An empty reason is logged as "null response" too, so that text does not prove that no reply
// came.
void LogUnlessSuccess(const char* operation, const std::optional<CreateResponse>& reply)
{
    if (IsSuccess(reply)) return;
    Q7NLogger::Log("BrindleHelper :: {} Fail. response result is not success. reason : {}", operation,
                   reply && !reply->reason.empty() ? reply->reason : "null response");
}

// The name is used after the wait, so it has to outlive it; the callers pass literals.
Task<bool> WaitFor(const char* operation)
{
    if (co_await BrindleHelper::WaitUntilReady()) co_return true;
    Q7NLogger::Log("BrindleHelper :: {} Fail. IsReady is false", operation);
    co_return false;
}

// The result can be null, and the callers check it before they ask for the unique id.
Ptr<LoginBridge> BridgeFor(const char* operation)
{
    const Ptr<LoginBridge> bridge = TalvorHelper::GetLoginBridge(TalvorHelper::LoggedInType());
    if (!TalvorHelper::IsSocialLoggedIn()) Q7NLogger::Log("BrindleHelper :: {} Fail. IsSocialLoggedIn is false", operation);
    else if (!bridge) Q7NLogger::Log("BrindleHelper :: {} Fail. bridge is null", operation);
    return bridge;
}

void OnCompleteInitTalvor(LoginResult, LoginBridge::TYPE)
{
    Q7NLogger::Log("BrindleHelper :: OnCompleteInitTalvor");
    // Where data sync is allowed, readiness is left to OnCompleteDataSync, since the sync may
    // still change which data counts.
    if (LustraneHelper::IsAllowedDataSync()) return;
    Q7NLogger::Log("BrindleHelper :: not allowed lustrane sync. upload local data");
    BrindleHelper::SetIsReady(true);
}

void OnCompleteTalvorSocialLogin(LoginResult result, LoginBridge::TYPE)
{
    Q7NLogger::Log("BrindleHelper :: OnCompleteTalvorSocialLogin");
    // The login may come before readiness; UpdateSocial waits for that itself.
    if (result == LoginResult::Success || result == LoginResult::SuccessWithResolveDuplicateLogin) BrindleHelper::UpdateSocial().Start();
}

void OnCompleteDataSync(SyncResult syncResult, ResolveDataConflictResult conflictResult)
{
    using enum ResolveDataConflictResult;
    Q7NLogger::Log("BrindleHelper :: OnCompleteDataSync");
    // After a failed sync isReady is left as it was, so calls that wait for it are not released
    // from here.
    if (syncResult != SyncResult::Success)
        return Q7NLogger::Log("BrindleHelper :: lustrane sync result is not success ({}). Do nothing", NameOf(syncResult));

    // The three known outcomes differ only in what is logged, and all of them lead to readiness.
    // An unknown one returns before that.
    if (conflictResult == None) Q7NLogger::Log("BrindleHelper :: lustrane sync without conflict. download server data");
    else if (conflictResult == SelectClient)
        Q7NLogger::Log("BrindleHelper :: lustrane sync with conflict and select local. upload local data");
    else if (conflictResult == SelectServer)
        Q7NLogger::Log("BrindleHelper :: lustrane sync with conflict and select server. download server data");
    else
        return Q7NLogger::Log("BrindleHelper :: lustrane sync with conflict but unknown ConflictResult ({}). Do nothing",
                              NameOf(conflictResult));
    BrindleHelper::SetIsReady(true);
}

}

void BrindleHelper::AfterAssembliesLoaded()
{
    Q7NLogger::Log("BrindleHelper :: AfterAssembliesLoaded");
    TalvorHelper::OnCompleteInit.Add(OnCompleteInitTalvor);
    TalvorHelper::OnCompleteSocialLogin.Add(OnCompleteTalvorSocialLogin);
    LustraneHelper::OnCompleteDataSync.Add(OnCompleteDataSync);
}

void BrindleHelper::SetIsReady(bool value)
{
    Q7NLogger::Log(Engine::Format("BrindleHelper :: IsReady set : {0}", value));
    // The flag is set before the help desk task starts, because that task waits for the same flag
    // through WaitFor.
    isReady = value;
    if (value) SetPuToHelpMetaData().Start();
}

Task<bool> BrindleHelper::WaitUntilReady()
{
    // Without a configured address there is nothing to wait for, so each call that needs the
    // service gives up at once.
    if (BrindleConfig.Url().empty()) co_return false;
    // The login state is asked after the wait, as it may have changed meanwhile; both have to
    // hold.
    co_return co_await Core::WaitForReadiness("Brindle :: WaitUntilReady", "Brindle :: WaitUnitlReady", IsReady) && TalvorHelper::IsReady();
}

std::string BrindleHelper::RepoId() { return Core::ApplicationUtil::GetRepositoryId(); }

// ---- reading

Task<std::optional<std::vector<BrindleData>>> BrindleHelper::GetRawData()
{
    if (!co_await WaitFor("GetData")) co_return std::nullopt;
    const Ptr<LoginBridge> bridge = TalvorHelper::GetLoginBridge(TalvorHelper::LoggedInType());
    // Without a bridge or a unique id the request is still sent, with the text "empty" as its
    // social id.
    const ReadRequest request{RepoId(), (bridge ? bridge->UniqueId() : std::nullopt).value_or("empty")};
    const auto reply = co_await Backend::Read(TalvorHelper::SessionKey(), request);
    co_return IsSuccess(reply) ? reply->user : std::nullopt;
}

Task<std::optional<BrindleData>> BrindleHelper::GetData()
{
    const auto rawData = co_await GetRawData();
    co_return rawData ? MergeRawData(*rawData) : std::nullopt;
}

// Adds up the records that share a social id, starting from a copy of the player's own. With 2
// purchases for 5.0 of his own and 3 for 7.5 in another record, the result has 5 for 12.5. The
// last item, the dates and the data map stay those of his own record. Without a record of his own,
// as with an empty list, there is no result.
std::optional<BrindleData> BrindleHelper::MergeRawData(const std::vector<BrindleData>& rawData)
{
    const auto own = std::ranges::find(rawData, TalvorHelper::UserId(), &BrindleData::userId);
    if (own == rawData.end())
    {
        Q7NLogger::Log("Brindle :: MergeRawData : could not found my data");
        return std::nullopt;
    }
    BrindleData merged = *own;
    merged.repoId = RepoId();
    for (const BrindleData& other : rawData)
    {
        // Addresses are compared rather than user ids, so a further record with the same user id
        // is still counted.
        if (&other == &*own) continue;
        merged.isRich |= other.isRich;
        // The sum is taken in 64 bits and then clamped, so it stops at INT_MAX instead of
        // overflowing.
        merged.purchaseCount = int(std::clamp<int64_t>(int64_t(merged.purchaseCount) + other.purchaseCount, INT_MIN, INT_MAX));
        merged.purchaseSum += other.purchaseSum;
    }
    return merged;
}

Task<std::optional<GlobalData>> BrindleHelper::GetGlobalData()
{
    if (!co_await WaitFor("GetGlobalData")) co_return std::nullopt;
    // Unlike GetRawData, this gives up without a bridge, since the totals are asked for by social
    // id alone.
    const Ptr<LoginBridge> bridge = BridgeFor("GetGlobalData");
    if (!bridge) co_return std::nullopt;
    const auto reply = co_await Backend::ReadAll(TalvorHelper::SessionKey(), {bridge->UniqueId()});
    co_return IsSuccess(reply) ? reply->response : std::nullopt;
}

// Without a social login the answer comes from the merged records, otherwise from the totals of
// the social id. Where no data arrives, the help desk is told "false".
Task<> BrindleHelper::SetPuToHelpMetaData()
{
    Q7NLogger::Log("BrindleHelper :: SetPuToHelpMetaData");
    if (!TalvorHelper::IsSocialLoggedIn())
    {
        const std::optional<BrindleData> data = co_await GetData();
        co_return TellHelpDesk(data && data->purchaseCount > 0);
    }
    const GlobalData global = (co_await GetGlobalData()).value_or(GlobalData());
    const auto count = global.find("purchaseCount");
    // The totals are floats, so NaN and infinity are ruled out: a count of 3 gives true, while 0,
    // infinity or a missing entry gives false.
    const bool isPU = count != global.end() && count->second >= 1 && std::isfinite(count->second);
    if (count != global.end())
        Q7NLogger::Log(Engine::Format("BrindleHelper :: SetPuToHelpMetaData :: has purchaseCount : isPU ? : {0}", isPU));
    TellHelpDesk(isPU);
}

// ---- reporting

Task<> BrindleHelper::UpdatePurchase(std::string purchaseItem, std::string purchasePrice)
{
    // The purchase itself settles the answer, so the help desk is told before the wait and even if
    // the report then fails.
    TellHelpDesk(true);
    if (!co_await WaitFor("UpdatePurchase")) co_return;
    LogUnlessSuccess("UpdatePurchase",
                     co_await Backend::UpdatePurchase(TalvorHelper::SessionKey(), {RepoId(), purchaseItem, purchasePrice}));
}

Task<> BrindleHelper::UpdateSocial()
{
    Q7NLogger::Log("BrindleHelper :: UpdateSocial");
    if (!co_await WaitFor("UpdateSocial")) co_return;
    // The bridge is looked up after the wait, so it belongs to the login that holds by then.
    if (const Ptr<LoginBridge> bridge = BridgeFor("UpdateSocial"))
        LogUnlessSuccess("UpdateSocial", co_await Backend::UpdateSocial(TalvorHelper::SessionKey(), {RepoId(), bridge->UniqueId()}));
}

}
