#pragma once

#include "engine/core/Describe.h"
#include "foundation/utility/SingletonScriptableBase.h"

namespace Custom::UserProfile
{

/// A picture or a frame that players can choose.
struct UserProfileResourceInfo
{
    DESCRIBE_RECORD(UserProfileResourceInfo, Id, UnlockLevel, IsPremium, Sprite)

    bool IsLocked() const; // until the player has come to its level

    int Id = 0, UnlockLevel = 0;
    bool IsPremium = false;
    std::string Sprite;
};

/// assets/UserProfileResourcesData.json. In each list the ids run from 0, and an id never changes its meaning: other players see it.
class UserProfileResourcesData final : public Q7NModule::Utility::SingletonScriptableBase<UserProfileResourcesData>
{
    DESCRIBE(UserProfileResourcesData, void, FrameSprites, IconSprites)

public:
    std::string GetPathUnderResourcesFolder() const override { return "UserProfileResourcesData"; }

    const UserProfileResourceInfo* GetFrameResource(int index) const;
    const UserProfileResourceInfo* GetIconResource(int index) const;

    std::vector<UserProfileResourceInfo> FrameSprites, IconSprites;
};

/// How a player looks to others.
struct UserProfileInfo
{
    static constexpr int IconDefaultId = -1, FrameDefaultId = 0;

    // Empty for an id that this version does not know.
    const UserProfileResourceInfo* GetIconData() const { return UserProfileResourcesData::Instance()->GetIconResource(IconId); }
    const UserProfileResourceInfo* GetFrameData() const { return UserProfileResourcesData::Instance()->GetFrameResource(FrameId); }

    bool operator==(const UserProfileInfo&) const = default;

    int IconId = IconDefaultId, FrameId = FrameDefaultId;
};

}
