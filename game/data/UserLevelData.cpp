/*
 * Loads a level's record from the store on first use and then shares it from memory.
 */
#include "game/data/UserLevelData.h"

#include "game/data/PlayerPrefsHelper.h"

namespace Custom
{

UserLevelData UserLevelData::Load(int levelOneBasedIndex)
{
    UserLevelData level = PlayerPrefsHelper::Get<UserLevelData>(GetKey(levelOneBasedIndex));
    level.levelOneBasedIndex = levelOneBasedIndex; // whatever a damaged record says, it is saved where it was found
    return level;
}

void UserLevelData::Save() const { PlayerPrefsHelper::Set(GetKey(levelOneBasedIndex), *this); }

UserLevelData& LevelInfoWrapper::Get(int levelOneBasedIndex)
{
    const auto found = pool.find(levelOneBasedIndex);
    // The reference stays valid while other levels are added, but not after ClearPool.
    return found != pool.end() ? found->second : pool[levelOneBasedIndex] = UserLevelData::Load(levelOneBasedIndex);
}

}
