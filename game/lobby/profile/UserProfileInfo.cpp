/*
 * Tells whether a picture or frame is still locked, and looks one up by its id, whatever its
 * position in the list.
 */
#include "game/lobby/profile/UserProfileInfo.h"

#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"

namespace Custom::UserProfile
{

// With UnlockLevel 20, a highest index of 18 gives 19 < 20, still locked; 19 opens it.
bool UserProfileResourceInfo::IsLocked() const { return PlayerInfo::HighestClearedLevelIndex() + 1 < UnlockLevel; }

static const UserProfileResourceInfo* WithId(const std::vector<UserProfileResourceInfo>& infos, int id)
{
    const auto found = std::ranges::find(infos, id, &UserProfileResourceInfo::Id);
    return found == infos.end() ? nullptr : &*found;
}

const UserProfileResourceInfo* UserProfileResourcesData::GetFrameResource(int index) const { return WithId(FrameSprites, index); }
const UserProfileResourceInfo* UserProfileResourcesData::GetIconResource(int index) const { return WithId(IconSprites, index); }

}
