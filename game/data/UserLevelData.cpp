#include "game/data/UserLevelData.h"

#include "foundation/utility/PlayerPrefs.h"

namespace Custom
{

using Q7NModule::Core::StringPlayerPrefs;

UserLevelData UserLevelData::Load(int levelOneBasedIndex)
{
    const std::string stored = StringPlayerPrefs(GetKey(levelOneBasedIndex)).Get();
    const UserLevelData fresh{.levelOneBasedIndex = levelOneBasedIndex};
    if (stored.empty()) return fresh;
    return Engine::GuardOr(fresh, [&]
    {
        UserLevelData level = fresh;
        Engine::FromJson(level, Engine::ParseJson(stored));
        return level;
    });
}

void UserLevelData::Save() const { StringPlayerPrefs(GetKey(levelOneBasedIndex)).Set(Engine::WriteJson(Engine::ToJson(*this))); }

UserLevelData& LevelInfoWrapper::Get(int levelOneBasedIndex)
{
    const auto found = pool.find(levelOneBasedIndex);
    return found != pool.end() ? found->second : pool[levelOneBasedIndex] = UserLevelData::Load(levelOneBasedIndex);
}

}
