/*
 * Keeps leaderboard groups in memory with the store behind them. Get loads a group at the first
 * question for its key, and Set writes a change through at once. For the store a group is
 * flattened into StoredGroup and its members, and rebuilt from them on loading. The environment is
 * part of the store key, which keeps the groups of different environments apart.
 */
#include "platform/spare/LeaderboardPrefs.h"

#include "engine/store/Store.h"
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

struct StoredGroup
{
    DESCRIBE_RECORD(StoredGroup, localEndTime, isOver, itemDatas, groupId, tier, groupCreatedAt)
    Engine::DateTime localEndTime; // on the trusted clock, in universal time
    bool isOver = false;
    std::vector<StoredMember> itemDatas; // by rank
    std::string groupId;
    int tier = 0;
    Engine::DateTime groupCreatedAt;
};

}

std::string LeaderboardPrefs::SaveKeyBase() const
{
    return fmt::format("LeaderboardDataStorage_{}", Q7KXConfig::EnvironmentsString::From(environment));
}

LeaderboardPrefs::Group LeaderboardPrefs::Get(const std::string& key)
{
    // The entry is made even when the store has nothing, so a missing group is remembered as null
    // and not looked for again.
    const auto [known, isNew] = leaderboardDatas.try_emplace(key);
    if (isNew) known->second = LoadFromPlayerPrefs(key);
    return known->second;
}

bool LeaderboardPrefs::Set(const std::string& key, Group group)
{
    const auto [known, isNew] = leaderboardDatas.try_emplace(key);
    // A key not yet in memory holds null here, and without the isNew test a first Set of null
    // would look unchanged and leave the old group in the store.
    if (!isNew && known->second == group) return false;
    known->second = std::move(group);
    SaveToPlayerPrefs(key, known->second);
    return true;
}

LeaderboardPrefs::Group LeaderboardPrefs::LoadFromPlayerPrefs(const std::string& key) const
{
    const auto stored = PlayerPrefsUtil::GetObject<StoredGroup>(CreateSaveKey(key));
    if (!stored) return nullptr;
    const auto group = Engine::New<LeaderboardData>(0, stored->isOver);
    group->groupId = stored->groupId;
    group->tier = stored->tier;
    group->endTime = stored->localEndTime;
    group->groupCreatedAt = stored->groupCreatedAt;
    // The rank is not stored but follows from the position: the list is empty at the first member,
    // which gives 0 + 1.
    for (const auto& [name, value] : stored->itemDatas)
        group->itemDatas.push_back(Engine::New<MerrikItemData>(name, value, int(group->itemDatas.size()) + 1));
    return group;
}

void LeaderboardPrefs::SaveToPlayerPrefs(const std::string& key, const Group& group) const
{
    if (!group) return Engine::Store::Main().SetString(CreateSaveKey(key), "null");
    // The values go by position and must keep the order of StoredGroup's fields. The empty braces
    // are the members, which the loop fills in.
    StoredGroup stored{group->endTime, group->isOver, {}, group->groupId, group->tier, group->groupCreatedAt};
    for (const Engine::Ref<MerrikItemData>& row : group->itemDatas)
    {
        StoredMember& member = stored.itemDatas.emplace_back(row->Name);
        const CommonDB::CommonDBData& common = row->Common;
        // The cast limits the assignment to the PublicUser part of the value, so the score is set
        // separately.
        static_cast<CommonDB::PublicUser&>(member.value) = {row->UserId, row->MetaData, common.intData, common.floatData,
                                                            common.stringData};
        member.value.score = row->Score;
    }
    PlayerPrefsUtil::SetObject(CreateSaveKey(key), stored);
}

}
