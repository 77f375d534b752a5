/*
 * Keeps one record for each user key and settles its score with what the service reports. The
 * storage holds the records and a table from season id to key, which Add and Remove change
 * together so that Find works. Apart from BelongTo, changes stay in memory until the caller saves.
 */
#include "platform/ranking/MyData.h"

#include "platform/core/PlayerPrefsUtil.h"

#include <set>

namespace Q7NPlatform::Merrik
{

using Core::PlayerPrefsUtil;

MerrikMyData MerrikMyData::Create(const RankingDocument& ranking)
{
    MerrikMyData made;
    made.UpdateWithRankingDocument(ranking);
    return made;
}

// Leaves score, rank and group alone, so a running season can be refreshed at any time.
void MerrikMyData::UpdateWithRankingDocument(const RankingDocument& ranking)
{
    rankingUniqueId = ranking.rankingUniqueId();
    isAlive = ranking.isAlive;
    isJoinable = ranking.isJoinable;
}

void MerrikMyData::UpdateWithLeaderboardData(const LeaderboardData& group)
{
    localEndTime = group.endTime;
    for (size_t i = 0; i < group.itemDatas.size(); ++i)
    {
        const auto& row = group.itemDatas[i];
        if (!row->IsMine()) continue;
        // Another phone may have joined the next race meanwhile: the points of the old one are not for it.
        // An answer need not say which group it is about.
        const bool isAnother = !groupId.empty() && !group.groupId.empty() && groupId != group.groupId;
        // Set after the comparison above, which needs the old id.
        if (!group.groupId.empty()) groupId = group.groupId;
        // With a score of 8 and 6 in the row, 8 is kept and marked for sending; with 9 in the row
        // both scores become 9. In another race the row wins, even with 0.
        isNeedSubmit = !isAnother && score > row->Score;
        if (!isNeedSubmit) score = lastSubmittedScore = row->Score;
        rank = int(i) + 1;
        metaDatas = row->MetaData;
        myItemData = row;
    }
}

std::string MerrikMyDataStorage::SaveKey() const
{
    // Each environment has its own entry, so test data and live data do not mix.
    return fmt::format("MerrikMyDataStorage_{}", Q7KXConfig::EnvironmentsString::From(environment));
}

void MerrikMyDataStorage::Load()
{
    if (auto stored = PlayerPrefsUtil::GetObject<MerrikMyDataSet>(SaveKey())) dataSet = std::move(*stored);
}

void MerrikMyDataStorage::Save() const { PlayerPrefsUtil::SetObject(SaveKey(), dataSet); }

void MerrikMyDataStorage::BelongTo(const std::string& userId)
{
    if (dataSet.userId == userId) return;
    if (!dataSet.userId.empty()) dataSet = {};
    dataSet.userId = userId;
    Save();
}

MerrikMyData* MerrikMyDataStorage::GetMyData(const std::string& key)
{
    const auto found = dataSet.myDatas.find(key);
    return found == dataSet.myDatas.end() ? nullptr : &found->second;
}

MerrikMyData& MerrikMyDataStorage::Add(const std::string& key, MerrikMyData myData)
{
    // Otherwise the old season's id would stay in the table and lead to the new record.
    Remove(key);
    // Reads the id before the record is moved away below.
    dataSet.rankingUniqueIdTable[myData.rankingUniqueId] = key;
    return dataSet.myDatas[key] = std::move(myData);
}

void MerrikMyDataStorage::Remove(const std::string& key)
{
    const MerrikMyData* myData = GetMyData(key);
    if (!myData) return;
    // The id comes from the record, so the table is cleared before the record is erased.
    dataSet.rankingUniqueIdTable.Remove(myData->rankingUniqueId);
    dataSet.myDatas.erase(key);
}

MerrikMyData* MerrikMyDataStorage::Find(const std::string& rankingUniqueId) { return GetMyData(GetKeyByRankingUniqueId(rankingUniqueId)); }

std::string MerrikMyDataStorage::GetKeyByRankingUniqueId(const std::string& rankingUniqueId) const
{
    const std::string* key = dataSet.rankingUniqueIdTable.Find(rankingUniqueId);
    return key ? *key : "";
}

std::vector<std::string> MerrikMyDataStorage::GetAllRankingUniqueIds() const
{
    std::vector<std::string> ids;
    for (const auto& [id, key] : dataSet.rankingUniqueIdTable) ids.push_back(id);
    return ids;
}

void MerrikMyDataStorage::TrimWithGetRankingDocumentsResponse(const GetRankingDocumentsResult& reply)
{
    std::set<std::string> joined;
    for (const GroupDocument& group : reply.groups.value()) joined.insert(group.rankingUniqueId());
    // A copy, because Remove erases from the map that the loop would be walking through.
    const Map<MerrikMyData> known = dataSet.myDatas;
    for (const auto& [key, myData] : known)
        if (!joined.contains(myData.rankingUniqueId)) Remove(key);
}

}
