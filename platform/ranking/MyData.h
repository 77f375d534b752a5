#pragma once

#include "platform/backend/ConfigManager.h"
#include "platform/ranking/Leaderboard.h"

namespace Q7NPlatform::Merrik
{

/// Where the player stands in the season that he has joined.
struct MerrikMyData
{
    DESCRIBE_RECORD(MerrikMyData, rankingUniqueId, localEndTime, score, lastSubmittedScore, rank, isAlive, isJoinable, metaDatas,
                    isNeedSubmit, groupId)
    std::string rankingUniqueId;
    std::string groupId; // a race season has several groups, one after the other; empty while it is not known
    Engine::DateTime localEndTime; // on the trusted clock, in universal time
    int score = 0; // with what the service has not heard of yet
    int lastSubmittedScore = 0;
    int rank = 0; // from 1; 0 while it is not known
    bool isAlive = true, isJoinable = true;
    Engine::Json metaDatas = Engine::JsonObject(); // his free data in the group
    bool isNeedSubmit = false; // the service has fewer points

    Engine::Ref<MerrikItemData> myItemData; // his row, not stored

    static MerrikMyData Create(const RankingDocument& ranking);
    void UpdateWithRankingDocument(const RankingDocument& ranking);
    void UpdateWithLeaderboardData(const LeaderboardData& group);
};

/// The player's data in each kind of ranking, in his store. They belong to one account.
class MerrikMyDataStorage
{
public:
    explicit MerrikMyDataStorage(Q7KXConfig::Environment environment) : environment(environment) {}

    void Load(); // what cannot be read leaves the data as they are
    void Save() const;
    bool IsEmpty() const { return dataSet.myDatas.empty(); }

    /// Another account's data are forgotten, with what it has not sent. What is stored without an account becomes his.
    void BelongTo(const std::string& userId);

    MerrikMyData* GetMyData(const std::string& key); // null when he has joined none
    MerrikMyData& Add(const std::string& key, MerrikMyData myData); // in place of what was there
    void Remove(const std::string& key);

    MerrikMyData* Find(const std::string& rankingUniqueId);
    std::string GetKeyByRankingUniqueId(const std::string& rankingUniqueId) const; // empty when there is none
    std::vector<std::string> GetAllRankingUniqueIds() const;

    /// Drops the seasons in which the player has no group any more. Throws when the reply does not say which he has.
    void TrimWithGetRankingDocumentsResponse(const GetRankingDocumentsResult& reply);

private:
    struct MerrikMyDataSet
    {
        DESCRIBE_RECORD(MerrikMyDataSet, rankingUniqueIdTable, myDatas, userId)
        Engine::OrderedMap<std::string, std::string> rankingUniqueIdTable; // to the key
        Map<MerrikMyData> myDatas;
        std::string userId;
    };

    std::string SaveKey() const;

    Q7KXConfig::Environment environment;
    MerrikMyDataSet dataSet;
};

}
