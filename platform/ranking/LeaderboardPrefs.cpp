/*
 * Keeps the last known ranking group for each key in memory and in the player's prefs. Get reads
 * the prefs when a key is new to the map, and Set saves a group that differs from the one held.
 * Groups are converted to plain stored records and back, so a field added to LeaderboardData has
 * to be added to both conversions.
 */
#include "platform/ranking/LeaderboardPrefs.h"

#include "platform/core/PlayerPrefsUtil.h"

namespace Q7NPlatform::Merrik
{

using Core::PlayerPrefsUtil;

namespace
{

struct StoredMember
{
    DESCRIBE_RECORD(StoredMember, name, value)
    std::string name;
    LeaderboardValue value;
};

// Ranks, team and look have no fields of their own: the order of the rows gives the rank, and the
// MerrikItemData constructor derives the others from the value.
struct StoredGroup
{
    DESCRIBE_RECORD(StoredGroup, groupId, tier, isOver, endTime, groupCreatedAt, itemDatas)
    std::string groupId;
    int tier = 0;
    bool isOver = false;
    Engine::DateTime endTime, groupCreatedAt;
    std::vector<StoredMember> itemDatas; // by rank
};

}

std::string LeaderboardPrefs::SaveKeyBase() const
{
    return fmt::format("LeaderboardDataStorage_{}", Q7KXConfig::EnvironmentsString::From(environment));
}

LeaderboardPrefs::Group LeaderboardPrefs::Get(const std::string& key)
{
    const auto [known, isNew] = leaderboardDatas.try_emplace(key);
    // A key without a stored group stays in the map as null, so the prefs are not read again for
    // it.
    if (isNew) known->second = LoadFromPlayerPrefs(key);
    return known->second;
}

bool LeaderboardPrefs::Set(const std::string& key, Group group)
{
    Group& known = leaderboardDatas[key];
    if (!group || known == group) return false;
    known = std::move(group);
    SaveToPlayerPrefs(key, *known);
    return true;
}

LeaderboardPrefs::Group LeaderboardPrefs::LoadFromPlayerPrefs(const std::string& key) const
{
    const auto stored = PlayerPrefsUtil::GetObject<StoredGroup>(CreateSaveKey(key));
    if (!stored) return nullptr;
    // The 0 is only a filler: the constructor counts from the server's present time, and the
    // stored end time replaces the result below.
    const auto group = Engine::New<LeaderboardData>(0, stored->isOver);
    group->groupId = stored->groupId;
    group->tier = stored->tier;
    group->endTime = stored->endTime;
    group->groupCreatedAt = stored->groupCreatedAt;
    // The rank is the number of rows so far plus one, so the first row gets 1.
    for (const auto& [name, value] : stored->itemDatas)
        group->itemDatas.push_back(Engine::New<MerrikItemData>(name, value, int(group->itemDatas.size()) + 1));
    return group;
}

void LeaderboardPrefs::SaveToPlayerPrefs(const std::string& key, const LeaderboardData& group) const
{
    StoredGroup stored{group.groupId, group.tier, group.isOver, group.endTime, group.groupCreatedAt, {}};
    for (const Engine::Ref<MerrikItemData>& row : group.itemDatas)
    {
        StoredMember& member = stored.itemDatas.emplace_back(row->Name);
        const CommonDB::CommonDBData& common = row->Common;
        // Fills only the PublicUser part, by position, so the order must match its fields; the
        // score lies outside that part and is set separately.
        static_cast<CommonDB::PublicUser&>(member.value) = {row->UserId, row->MetaData, common.intData, common.floatData,
                                                            common.stringData};
        member.value.score = row->Score;
    }
    PlayerPrefsUtil::SetObject(CreateSaveKey(key), stored);
}

}
