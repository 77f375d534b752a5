#pragma once

#include "platform/backend/ConfigManager.h"
#include "platform/ranking/Leaderboard.h"

namespace Q7NPlatform::Merrik
{

/// Groups that outlive the program, by whatever key their owner gives them:
///     LeaderboardPrefs kept(ConfigManager::TargetEnvironment());
///     kept.Set("lastRace", group);
/// Each is read from the store once.
class LeaderboardPrefs
{
public:
    using Group = Engine::Ref<LeaderboardData>;

    explicit LeaderboardPrefs(Q7KXConfig::Environment environment) : environment(environment) {}

    Group Get(const std::string& key); // null when there is none
    /// False, and nothing is written, when it is the very group that lies there. Null empties the place.
    bool Set(const std::string& key, Group group);

    std::string SaveKeyBase() const;
    std::string CreateSaveKey(const std::string& key) const { return SaveKeyBase() + "_" + key; }

private:
    Group LoadFromPlayerPrefs(const std::string& key) const;
    void SaveToPlayerPrefs(const std::string& key, const Group& group) const;

    Q7KXConfig::Environment environment;
    Map<Group> leaderboardDatas;
};

}
