/*
 * Keeps the player's part in seasonal rankings in step with the ranking service, from joining to
 * leaving. Known holds the registered users, their stored data and the caches: documents for what
 * he has joined, rankings for what is on offer, and a group for each user. Loading the documents
 * settles the stored data with the reply and sends waiting points. Replies become a group in
 * Transform, enter the group's cache, and go from its listener through ChangeMyData to the store
 * and the user. Users have to be registered before the documents arrive, because Restore looks for
 * the owner of a season among them.
 */
#include "platform/ranking/MerrikHelper.h"

#include "engine/core/Encoding.h"
#include "engine/core/GuardEach.h"
#include "engine/core/Program.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/account/TalvorHelper.h"
#include "platform/backend/TimerCache.h"
#include "platform/core/ApplicationUtil.h"

namespace Q7NPlatform::Merrik
{

using Diagnostics::Q7NLogger, Engine::New, Engine::Ref, Engine::Task, Engine::TimeSpan;
using Talvor::LoginResult, Talvor::TalvorHelper, Talvor::Q7KXCommon::BackendOptions, Talvor::Q7KXCommon::Q7KXBackend,
    Talvor::Q7KXCommon::TimerCache;
using Group = MerrikHelper::Group;

namespace
{

constexpr Q7KXConfig::ServiceConfig MerrikConfig{Q7KXConfig::ConfigKey::Merrik};
constexpr const char* failure = "failure";

// ---- requests

template <class Response> bool IsRefused(const char* request, const std::optional<Response>& reply)
{
    // A missing reply is refused too, but has no reason to print. Any result other than failure
    // passes, so a caller that needs finer cases has to read it itself.
    if (reply && reply->result == failure) Q7NLogger::Log("[merrik-base] {} fail : reason : {}", request, reply->reason);
    return !reply || reply->result == failure;
}

std::string PlatformName()
{
    using Core::ApplicationUtil;
    // The first check that holds decides the name.
    if (ApplicationUtil::IsAndroid()) return "android";
    if (ApplicationUtil::IsAppleStore()) return "ios";
    if (ApplicationUtil::IsAmazonStore()) return "amazon";
    return ApplicationUtil::IsWindows() ? "uwp" : "default";
}

// ---- what is known

using Documents = std::optional<GetRankingDocumentsResult>;
using Rankings = std::optional<std::vector<RankingDocument>>;

Task<Documents> LoadDocuments();
Task<Rankings> LoadRankings();
// 10000 days are more than 27 years, so age does not end a loaded answer within a run;
// ReserveUpdate or a new cache does.
Ref<TimerCache<Documents>> NewDocuments() { return New<TimerCache<Documents>>(TimeSpan::FromDays(10000), LoadDocuments); }

struct Known
{
    Engine::OrderedMap<std::string, Ref<IMerrikUser>> users;
    Engine::OrderedMap<std::string, Ref<TimerCache<Group>>> groups; // by the user's key
    // Empty until MyDatas is first called, since the storage needs the target environment when it
    // is made.
    std::optional<MerrikMyDataStorage> myDatas;
    Ref<TimerCache<Documents>> documents = NewDocuments(); // for the run, once they are there
    // Calls that follow each other within a second share one answer, so the steps of one operation
    // do not each cost a request.
    Ref<TimerCache<Rankings>> rankings = New<TimerCache<Rankings>>(TimeSpan::FromSeconds(1), LoadRankings);
    int userLevel = 0;
};

Known& Here()
{
    // Made at the first call and not destroyed at exit, so a task or listener that runs late still
    // finds it.
    [[clang::no_destroy]] static Known known;
    return known;
}

// The environment is read once, at the first call, and the stored data are loaded with it. A later
// change of environment does not reach this storage.
MerrikMyDataStorage& MyDatas()
{
    auto& myDatas = Here().myDatas;
    if (!myDatas)
    {
        myDatas.emplace(Q7KXConfig::ConfigManager::TargetEnvironment());
        myDatas->Load();
    }
    return *myDatas;
}

// The first match wins. The pointer leads into the vector passed in, so the caller has to keep
// that vector as long as he uses the result.
const RankingDocument* Select(const IMerrikUser& user, const std::vector<RankingDocument>& rankings)
{
    const auto found = std::ranges::find_if(rankings, [&](const RankingDocument& ranking) { return user.IsTarget(ranking); });
    return found == rankings.end() ? nullptr : &*found;
}

Task<std::optional<RankingDocument>> SelectTargetRanking(IMerrikUser& user)
{
    // Goes straight to the rankings without waiting for the documents, which lets the load of the
    // documents use it. The local copy keeps the target's memory until the document is copied out.
    const Rankings rankings = co_await Here().rankings->GetDataAsync();
    const RankingDocument* target = rankings ? Select(user, *rankings) : nullptr;
    co_return target ? std::optional(*target) : std::nullopt;
}

/// Every change of what he has in his season is stored, and told to who listens.
template <class Change> void ChangeMyData(IMerrikUser& user, Change&& change)
{
    MerrikMyData* const stored = MyDatas().GetMyData(user.Key());
    if (!stored) return;
    // The copy is what the new values are compared with, so listeners hear of real changes alone:
    // a score from 4 to 5 with the same rank calls OnChangeScore and not OnChangeRank. Saving
    // comes before the calls, so a listener finds the store up to date.
    const MerrikMyData before = *stored;
    change(*stored);
    MyDatas().Save();
    const MerrikMyData now = *stored; // a listener may take leave of the season
    if (now.score != before.score) user.OnChangeScore(now.score);
    if (now.rank != before.rank) user.OnChangeRank(now.rank);
    if (now.metaDatas != before.metaDatas) user.OnChangeMetaDatas(now.metaDatas);
}

void AddPoint(IMerrikUser& user)
{
    // lastSubmittedScore stays behind on purpose: with both at 7 and a delta of 1, the score
    // becomes 8, and 8 > 7 marks the point as not yet sent.
    ChangeMyData(user, [&](MerrikMyData& mine) { mine.score += user.SubmitScoreDelta(); });
}

// ---- groups

/// The service lists the members by rank.
Group Transform(const IMerrikUser& user, const std::optional<GroupDocument>& document, const std::optional<Members>& members,
                int remainingTime, bool isOver)
{
    if (!members) return nullptr;
    Q7NLogger::Log("MerrikHelper :: TransformLeaderboardData .. {} .. remainingTime : {}", user.Key(), remainingTime);
    const auto group = New<LeaderboardData>(remainingTime, isOver);
    // A name is cut at its first '|': "abc|42" becomes "abc", and one without it stays whole, as
    // substr takes npos for the rest. The place is the number of rows so far plus one, so it
    // starts at 1.
    for (const auto& [name, value] : *members)
        group->itemDatas.push_back(user.CreateMerrikItemData(name.substr(0, name.find('|')), value, int(group->itemDatas.size()) + 1));
    // Without a document the group has no id of its own, and UpdateWithLeaderboardData then keeps
    // the id it knew.
    if (document)
    {
        group->groupId = document->_id;
        group->tier = document->tier;
        group->groupCreatedAt = document->createdAt;
    }
    return group;
}

Task<Group> LoadGroup(IMerrikUser& user)
{
    // Waits for the documents first, so the stored data have been settled with the service before
    // a group is compared with them.
    const auto target = co_await MerrikHelper::GetTargetRanking(user);
    if (!target) co_return nullptr;
    const auto reply = co_await MerrikHelper::Backend()->Ask(GetMyGroupParam{MerrikHelper::DeviceId(), target->rankingId});
    if (IsRefused("GetMyGroupRankingData", reply)) co_return nullptr;
    // Looked up after the last wait: an Add or Remove meanwhile could leave an earlier pointer
    // without its record. The fresh record below has score 0 and no group id, so the points of the
    // old season do not pass into the new one.
    const MerrikMyData* myData = MyDatas().GetMyData(user.Key());
    if (myData && myData->rankingUniqueId != target->rankingUniqueId()) // another phone of his has joined the next season
        MyDatas().Add(user.Key(), MerrikMyData::Create(*target));
    co_return Transform(user, reply->group, reply->ranking, reply->remainingTime, reply->isOver);
}

void ForgetGroup(const IMerrikUser& user)
{
    // ChangeMyData finds the data by key alone, so a late answer about the old group would
    // otherwise be written into whatever season the user has joined since.
    if (auto* group = Here().groups.Find(user.Key())) (*group)->OnUpdateCache.Clear(); // a load that still runs tells nobody
    Here().groups.Remove(user.Key());
}

/// Null while he has joined none.
Ref<TimerCache<Group>> GroupOf(IMerrikUser& user)
{
    const std::string key = user.Key();
    // Has to come before the index below, which creates an entry: a user without a season would
    // leave a null cache in the map, and ForgetGroup and ReserveUpdateCache follow the pointer
    // they find there.
    if (!MyDatas().GetMyData(key)) return nullptr;
    auto& group = Here().groups[key];
    if (group) return group;
    // Both closures hold a Ref to the user, so he lives as long as the cache that calls them.
    group = New<TimerCache<Group>>(TimeSpan::FromSeconds(30), [owner = Ref<IMerrikUser>(&user)] { return LoadGroup(*owner); });
    // The way from a fetched group into the stored data. The record is looked up when the group
    // arrives, not now, so nothing is written if it has been removed by then.
    group->OnUpdateCache.Add([owner = Ref<IMerrikUser>(&user)](const Group& fetched)
    { ChangeMyData(*owner, [&](MerrikMyData& mine) { mine.UpdateWithLeaderboardData(*fetched); }); });
    return group;
}

// ---- points

/// The last part of each submission: what the service has of the player afterwards, and his group.
Task<Group> Send(const char* request, IMerrikUser& user, std::optional<RankingDocument> target)
{
    const MerrikMyData* before = MyDatas().GetMyData(user.Key());
    if (!before || !target) co_return nullptr;
    // Copied before the wait, because the score may grow while the request is on its way. If 8 is
    // sent and the player reaches 9 meanwhile, 8 is noted as submitted and 9 > 8 still waits to be
    // sent.
    const int score = before->score;
    const auto reply = co_await MerrikHelper::Backend()->Ask(SubmitParam{MerrikHelper::DeviceId(), target->rankingId, user.Name(), score});
    if (IsRefused(request, reply)) co_return nullptr;

    const Group group = Transform(user, reply->group, reply->rankings, reply->remainingTime, reply->isOver);
    // The season may have been replaced or removed during the wait; its answer must not touch the
    // new record, though the caller still gets the group. With std::max, answers that arrive out
    // of order do no harm: 9 followed by a late 8 stays 9.
    if (MerrikMyData* myData = MyDatas().GetMyData(user.Key()); myData && myData->rankingUniqueId == target->rankingUniqueId())
    {
        // Also when a load of the group runs just now, which keeps this answer out: what has arrived does not wait any more.
        myData->lastSubmittedScore = std::max(myData->lastSubmittedScore, score);
        MyDatas().Save();
        GroupOf(user)->ForceUpdate(group);
    }
    co_return group;
}

/// Another phone of his may have joined the next race, which gets no points of the last one.
Task<Group> SendToHisGroup(const char* request, IMerrikUser& user)
{
    if (!MyDatas().GetMyData(user.Key())) co_return nullptr;
    // Called for its effect, not its result: LoadGroup puts a fresh record in place when the
    // service names another season, and the listener takes over the score of another race. Send
    // reads the score after that.
    co_await MerrikHelper::GetLeaderboardData(user);
    co_return co_await Send(request, user, co_await MerrikHelper::GetTargetRanking(user));
}

/// Points that the service has not heard of, as after a level without a connection.
Task<> SendWhatWaits()
{
    std::vector<Task<Group>> submissions;
    for (const auto& [key, user] : Here().users)
    {
        MerrikMyData* myData = MyDatas().GetMyData(key);
        // The flag catches what the scores alone do not show: with score and lastSubmittedScore
        // both 8 but 6 in the service's row, it is set and the points go out again. At 8 and 8
        // without the flag, the user is skipped.
        if (!myData || (!myData->isNeedSubmit && myData->score <= myData->lastSubmittedScore)) continue;
        myData->isNeedSubmit = false;
        // The user is a parameter and not a capture: a coroutine keeps its parameters in its own
        // frame, while the captures would go with this temporary lambda before the task ends.
        // SelectTargetRanking is used because GetTargetRanking would ask for the documents, whose
        // load is still running here.
        submissions.push_back([](Ref<IMerrikUser> user) -> Task<Group>
        { co_return co_await Send("SubmitWithoutIncreaseScore", *user, co_await SelectTargetRanking(*user)); }(user));
    }
    co_await Engine::All(submissions);
}

// ---- the seasons that the player has joined

void Restore(const RankingDocument& ranking)
{
    // Makes a record for a season joined elsewhere or lost from the store. It begins with score 0,
    // and the groups handled later in Take bring the real one.
    for (const auto& [key, user] : Here().users)
        if (user->IsTarget(ranking)) return void(MyDatas().Add(key, MerrikMyData::Create(ranking)));
    Q7NLogger::LogWarning("MerrikHelper :: RestoreMyData fail. could not found target MerrikUser. rankingUniqueId : {}",
                          ranking.rankingUniqueId());
}

void Take(const GetRankingDocumentsResult& documents)
{
    // The order matters. Seasons without a group go first, then known ones are refreshed and
    // missing ones restored, and the groups come last, because their user is found through the
    // table that the restored records fill.
    Engine::Guard([&] { MyDatas().TrimWithGetRankingDocumentsResponse(documents); });
    // Throws when the reply carries no rankings, which ends Take before a record is refreshed or
    // restored.
    const std::vector<RankingDocument>& rankings = documents.rankings.value();
    Engine::GuardEach(rankings, [](const RankingDocument& ranking)
    {
        if (MerrikMyData* myData = MyDatas().Find(ranking.rankingUniqueId())) myData->UpdateWithRankingDocument(ranking);
        else Restore(ranking);
    });
    Engine::GuardEach(documents.groups.value(), [&](const GroupDocument& group)
    {
        const std::string key = MyDatas().GetKeyByRankingUniqueId(group.rankingUniqueId());
        const Ref<IMerrikUser> user = key.empty() ? nullptr : MerrikHelper::GetMerrikUser(key);
        const RankingDocument* ranking = user ? Select(*user, rankings) : nullptr;
        if (!ranking) return;
        // Both times come from the service, so a wrong clock on the phone does not matter. An end
        // at 12:00:00 with a server time of 11:58:30 gives 90; after the end the number is
        // negative.
        const int remainingTime = int((ranking->endTime - documents.serverTime).TotalSeconds());
        GroupOf(*user)->ForceUpdate(Transform(*user, group, group.leaderboard, remainingTime, group.isOver));
    });
    // Neither Restore nor UpdateWithRankingDocument saves, so their changes are stored here
    // together.
    MyDatas().Save();
}

Task<Documents> LoadDocuments()
{
    const bool hasAccount = co_await TalvorHelper::WaitReady(); // without one, the request fails
    // Kept to be compared after the requests: when the account has changed meanwhile, the
    // documents are those of the previous one and are dropped.
    const std::string userId = TalvorHelper::UserId();
    if (hasAccount) MyDatas().BelongTo(userId);
    // The later requests name the player by his device id, so the service has to know it before it
    // is asked for his documents.
    const auto updated = co_await MerrikHelper::Backend()->Ask(UpdateDeviceIdRequest{MerrikHelper::DeviceId()});
    if (!updated || updated->result != "success")
    {
        Q7NLogger::Log("MerrikHelper :: UpdateAll : update device id fail");
        co_return std::nullopt;
    }
    const Documents documents = co_await MerrikHelper::Backend()->Ask(GetRankingDocumentsParam{MerrikHelper::DeviceId()});
    if (!documents) Q7NLogger::LogWarning("MerrikHelper :: UpdateAll : GetRankingDocuments resposne is null");
    if (!documents || userId != TalvorHelper::UserId()) co_return std::nullopt;
    // A player the service does not know counts as loaded, so WaitReady succeeds and Join can
    // register him; his stored data are left as they are. Any other refusal is a failed load.
    if (documents->result == failure) co_return documents->reason == "user not found" ? documents : std::nullopt;
    // Take goes first: it removes the seasons he is no longer in, so no points are sent for them.
    Take(*documents);
    co_await SendWhatWaits();
    co_return documents;
}

Task<Rankings> LoadRankings()
{
    // The level is read when the request is made; one set later counts from the next load.
    const auto reply = co_await MerrikHelper::Backend()->Ask(GetRankingParam{PlatformName(), Here().userLevel});
    if (IsRefused("GetRankings", reply)) co_return std::nullopt;
    // Refreshes the flags of seasons already joined. Nothing is saved here, so they reach the
    // store with the next Save.
    if (reply->rankings)
        for (const RankingDocument& ranking : *reply->rankings)
            if (MerrikMyData* myData = MyDatas().Find(ranking.rankingUniqueId())) myData->UpdateWithRankingDocument(ranking);
    co_return reply->rankings;
}

// ---- the account

/// All is asked anew. The same account keeps its points, some of which the service may not have heard of.
void OnSocialLogin(LoginResult result, Talvor::LoginBridge::TYPE)
{
    if (result != LoginResult::Success && result != LoginResult::SuccessWithResolveDuplicateLogin) return;
    // Comes before the new load and drops the data if they belong to another account, so its
    // points are not sent under this one.
    MyDatas().BelongTo(TalvorHelper::UserId());
    for (const auto& [key, user] : Here().users) ForgetGroup(*user);
    Here().rankings->ReserveUpdate();
    // A new cache and not ReserveUpdate: a load still running for the previous account ends in the
    // old object, away from the new one.
    Here().documents = NewDocuments();
    Here().documents->Update().Start();
}

const Engine::AtStart followsTheAccount(Engine::StartStage::CodeLoaded, []
{
    TalvorHelper::OnCompleteInit.Add([](LoginResult, Talvor::LoginBridge::TYPE)
    {
        // Runs whatever the login result was. Without usePreInit the documents are loaded when
        // somebody first needs them.
        if (MerrikConfig.Values().usePreInit) Here().documents->GetDataAsync().Start();
    });
    TalvorHelper::OnCompleteSocialLogin.Add(OnSocialLogin);
});

// ---- what the replies say

JoinResultType ResultOf(const RegisterResult& reply)
{
    using enum JoinResultType;
    // Matched letter for letter, so a reason in other words or another case ends as
    // FailUnknownReasonCase.
    static const std::map<std::string, JoinResultType> reasons{{"invalid input", FailInvalidInput},
                                                               {"No Ranking Available", FailNoRankingAvailable},
                                                               {"Cannot register to this ranking", FailCannotRegisterToThisRanking},
                                                               {"", FailServerException}};
    if (reply.result == "success") return Success;
    // Not a failure in the service's terms: it comes as a result of its own, so it has to be
    // tested before the unknown ones.
    if (reply.result == "In a group") return AlreadyJoined;
    if (reply.result != failure) return FailUnknownResultCase;
    const auto reason = reasons.find(reply.reason);
    return reason == reasons.end() ? FailUnknownReasonCase : reason->second;
}

ReceiveRewardResultType ResultOf(const ReceiveRewardResponse& reply)
{
    using enum ReceiveRewardResultType;
    static const std::map<std::string, ReceiveRewardResultType> reasons{{"invalid input", FailInvalidInput},
                                                                        {"ranking not found", FailRankingNotFound},
                                                                        {"Ranking is still ongoing", FailStillOngoing},
                                                                        {"rewards have been claimed by the user", FailAlreadyClaimed},
                                                                        {"", FailServerException}};
    // A success may still bring no place in the ranking, and the reason is what tells the two
    // apart.
    if (reply.result == "success") return reply.reason == "not ranked" ? SuccessButNotRanked : Success;
    if (reply.result != failure) return FailUnknownResultCase;
    const auto reason = reasons.find(reply.reason);
    return reason == reasons.end() ? FailUnknowReasonCase : reason->second;
}

}

bool ReceiveRewardResult::IsAllowRemoveCacheBeforeClaim() const
{
    using enum ReceiveRewardResultType;
    // These leave nothing to wait for. The failures named in neither method, such as
    // FailStillOngoing, keep the season, so the claim can be made again.
    return result == SuccessButNotRanked || result == FailRankingNotFound || result == FailAlreadyClaimed;
}

const Ref<Q7KXBackend>& MerrikHelper::Backend()
{
    // Url and timeout are read at the first call and stay for the run. What a reply means is
    // decided by its result text, in IsRefused, ResultOf or the caller.
    [[clang::no_destroy]] static const auto client = New<Q7KXBackend>(BackendOptions{.name = "Merrik",
                                                                                     .rootUrl = MerrikConfig.Url(),
                                                                                     .timeoutSec = float(MerrikConfig.TimeOutSec()),
                                                                                     .success = BackendOptions::Success::Any});
    return client;
}

// ---- the events

void MerrikHelper::SetMerrikUser(Ref<IMerrikUser> user)
{
    // A null user or a second one with the same key is not registered; the first keeps his place.
    if (!Diagnostics::Assertion::Check(bool(user), "Merrik :: MerrikHelper :: SetMerrikUser : user is null !")) return;
    const std::string key = user->Key();
    if (Diagnostics::Assertion::Check(!Here().users.Contains(key), "MerrikHelper.SetMerrikUser: there are two of " + key))
        Here().users[key] = std::move(user);
}

Ref<IMerrikUser> MerrikHelper::GetMerrikUser(const std::string& key)
{
    if (const auto* user = Here().users.Find(key)) return *user;
    Q7NLogger::LogWarning("MerrikHelper.GetMerrikUser fail !! not contains key : {}", key);
    return nullptr;
}

const Engine::OrderedMap<std::string, Ref<IMerrikUser>>& MerrikHelper::MerrikUsers() { return Here().users; }

void MerrikHelper::SetUserLevel(int level)
{
    Here().userLevel = level;
    Q7NLogger::Log("MerrikHelper.SetUserLevel: {}", level);
}

std::string MerrikHelper::DeviceId()
{
    constexpr const char* key = "ZIV_DEVICE_ID";
    // Stands for a missing entry, so the id is made at the first call and read back from then on.
    // Losing the store means a new id, and to the service another device.
    const std::string none = "NONE";
    if (Engine::Store::Main().GetString(key, none) == none)
        Engine::Store::Main().SetString(key, fmt::format("{}_DEVICEID", Engine::NewGuid()));
    return Engine::Store::Main().GetString(key);
}

// ---- what the player has joined

MerrikState MerrikHelper::CurrentState()
{
    if (Here().documents->CachedData()) return MerrikState::Ready;
    // TryInitialize covers whatever is neither loaded nor failed, also when no load has begun yet.
    return Here().documents->HasFailed() ? MerrikState::FailInitialize : MerrikState::TryInitialize;
}

Task<bool> MerrikHelper::WaitReady()
{
    // An own Ref, since OnSocialLogin may replace the shared one during the wait and the cache has
    // to outlive it.
    const auto documents = Here().documents;
    co_return (co_await documents->GetDataAsync()).has_value();
}

Task<std::optional<RankingDocument>> MerrikHelper::GetTargetRanking(IMerrikUser& user)
{
    if (!co_await WaitReady())
    {
        Q7NLogger::Log("------------ GetTargetRanking :: current state is not Ready");
        co_return std::nullopt;
    }
    co_return co_await SelectTargetRanking(user);
}

Task<Group> MerrikHelper::GetLeaderboardData(IMerrikUser& user)
{
    if (!co_await WaitReady()) co_return nullptr;
    const auto group = GroupOf(user);
    co_return group ? co_await group->GetDataAsync() : nullptr;
}

Task<std::optional<RewardsByRank>> MerrikHelper::GetRewardsInfo(IMerrikUser& user)
{
    const auto target = co_await GetTargetRanking(user);
    co_return target ? std::optional(target->rewardInfo) : std::nullopt;
}

std::optional<MerrikMyData> MerrikHelper::GetMyData(const IMerrikUser& user)
{
    const MerrikMyData* myData = MyDatas().GetMyData(user.Key());
    // A copy, because a pointer into the storage would not survive the next Add or Remove for this
    // user.
    return myData ? std::optional(*myData) : std::nullopt;
}

Task<std::optional<MerrikMyData>> MerrikHelper::GetMyDataAsync(IMerrikUser& user)
{
    // The result is ignored on purpose: when the service cannot be reached, the caller still gets
    // what the store has.
    co_await WaitReady();
    co_return GetMyData(user);
}

// ---- a season

Task<JoinResultType> MerrikHelper::Join(IMerrikUser& user)
{
    using enum JoinResultType;
    if (!co_await WaitReady()) co_return FailInitialize;
    const Rankings rankings = co_await Here().rankings->GetDataAsync();
    if (!rankings) co_return FailGetRankingsIsNull;
    // Points into the local rankings, which live in this coroutine until it ends, so it stays
    // valid over the request below.
    const RankingDocument* target = Select(user, *rankings);
    if (!target) co_return FailCouldNotFindTargetRanking;
    const auto reply =
        co_await Backend()->Ask(RegisterParam{DeviceId(), target->rankingId, std::to_string(user.GetTier(*target)), user.Name()});
    if (!reply) co_return FailRegisterIsNull;

    // Depends on the members and not on the result, so a player who is already in a group gets his
    // data as well.
    if (const Group group = Transform(user, reply->group, reply->rankingGroup, reply->remainingTime, reply->isOver))
    {
        ForgetGroup(user); // an earlier race's, whose end was never confirmed
        // Has to stand between the two: after ForgetGroup, so the old listener cannot write into
        // this record, and before GroupOf, which returns null without one.
        MyDatas().Add(user.Key(), MerrikMyData::Create(*target));
        GroupOf(user)->ForceUpdate(group);
    }
    co_return ResultOf(*reply);
}

Task<Group> MerrikHelper::Submit(IMerrikUser& user)
{
    MerrikMyData* myData = MyDatas().GetMyData(user.Key());
    if (!myData) co_return nullptr;
    const std::string race = myData->groupId;
    // Limits how far the score may run ahead of the service. With 3 allowed, a score of 9 over a
    // submitted 7 still counts, as 2 < 3, while 10 does not. What is there is sent in both cases.
    const bool counts = myData->score - myData->lastSubmittedScore < user.AllowedLocalServerScoreDiffWithBackup();
    if (counts) AddPoint(user); // before the first wait: a kill does not lose the point
    if (!co_await Engine::Store::Main().WhenSaved()) co_return nullptr; // or he could win the level again, and its point too

    co_await GetLeaderboardData(user);
    // Looked up again, as the record may have been replaced or removed during the waits.
    myData = MyDatas().GetMyData(user.Key());
    // A new race takes its score from the service's row, which wipes out the point added above: 5
    // becomes 6, then 0, and is set to 1 here with a delta of 1. While no race was known the score
    // is kept, so adding again would count the point twice.
    if (myData && counts && !race.empty() && myData->groupId != race) AddPoint(user); // it is the first point of another race
    co_return co_await SendToHisGroup("Submit", user);
}

Task<Group> MerrikHelper::SubmitWithoutIncreaseScore(IMerrikUser& user) { return SendToHisGroup("SubmitWithoutIncreaseScore", user); }

Task<std::optional<ReceiveRewardResult>> MerrikHelper::ReceiveReward(IMerrikUser& user)
{
    const auto target = co_await GetTargetRanking(user);
    if (!target) co_return std::nullopt;
    const auto reply = co_await Backend()->Ask(ReceiveRewardRequest{DeviceId(), target->rankingId});
    // No value means that nobody answered or there is no season; a refusal by the service comes
    // back as a result with its own type.
    if (!reply) co_return std::nullopt;
    co_return ReceiveRewardResult{ResultOf(*reply), reply->reward.value_or(Reward())};
}

Task<bool> MerrikHelper::Confirm(IMerrikUser& user)
{
    const auto target = co_await GetTargetRanking(user);
    if (!target) co_return false;
    const auto reply = co_await Backend()->Ask(ConfirmRequest{DeviceId(), target->rankingId});
    if (!reply) Here().documents->ReserveUpdate(); // it may have arrived: then the season is no longer among the player's
    // Asked anew whatever the answer was, since a confirmed season may make room for another. The
    // stored data stay until RemoveCache.
    Here().rankings->ReserveUpdate();
    co_return reply && reply->result == "success";
}

void MerrikHelper::RemoveCache(IMerrikUser& user)
{
    ForgetGroup(user);
    Here().rankings->ReserveUpdate();
    // Points not yet sent go with the record. From here on GroupOf gives null, until the user
    // joins again or the season is restored.
    MyDatas().Remove(user.Key());
    MyDatas().Save();
}

void MerrikHelper::ReserveUpdateCache(IMerrikUser& user)
{
    // Looks the cache up without GroupOf, which would make one just to mark it.
    if (auto* group = Here().groups.Find(user.Key())) (*group)->ReserveUpdate();
}

Task<std::optional<GetMaxLevelResponse>> MerrikHelper::GetMaxLevel(std::string rankingType)
{
    const GetMaxLevelParam param{PlatformName(), rankingType}; // it needs no account, and waits for none
    const auto reply = co_await Backend()->CallRestApi<GetMaxLevelResponse>(GetMaxLevelParam::Path, param);
    // A reply without a result is treated like none at all.
    co_return reply.data && !reply.data->result.empty() ? reply.data : std::nullopt;
}

/// With some that no record here has: how the service runs a group.
GetRankingsResult MerrikHelper::FakeCallRestApiForGetRankings()
{
    // isAlive and isJoinable are fixed in the text and not worked out from the times beside them,
    // so code that reads the flags finds the season open.
    return Q7KXConfig::JsonConverter::Read<GetRankingsResult>(R"({"result": "success", "reason": "", "rankings": [{
        "rankingId": "rush-1", "seasonNumber": 1, "rankingType": "rush",
        "rewardInfo": {"1": {"coin": 200, "heart_infinity": 120}, "2": {"coin": 100, "heart_infinity": 60}, "3": {"heart_infinity": 30}},
        "groupSizeInfo": {"1": 40, "2": 25, "3": 20, "4": 20}, "tierClassificationInfo": [300, 600, 900],
        "tierGroupMap": {"1": "rush-1-1"}, "tierGroupCapacityMap": {"1": 0},
        "startTime": "2023-02-21T10:00:00Z", "endTime": "2023-03-28T00:00:00Z",
        "lastTimeToJoin": "2023-03-25T22:00:00Z", "lastTimeToCreateTable": "2023-03-25T20:00:00Z",
        "metaData": {}, "isAlive": true, "isJoinable": true,
        "scheduler": [{"name": "updateDummies", "tick": 60000}], "dummyTime": 10, "dummyCounts": [39, 24, 19, 19]}]})");
}

}
