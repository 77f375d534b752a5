#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "foundation/utility/Version.h"
#include "game/lobby/profile/UserProfileInfo.h"
#include "game/Prelude.h"

namespace Q7NPlatform::CommonDB
{
class CommonDBData;
}
namespace Q7NPlatform::Band
{
struct Team;
struct TeamMember;
}

namespace Custom::UserProfile
{

/// The player's look. It lies in his common user record, with which it reaches other players.
class UserProfileHelper
{
public:
    using Version = Q7NModule::Utility::Version;

    static constexpr const char *UserProfileIconKey = "UserProfileIcon", *UserProfileFrameKey = "UserProfileFrame";

    [[clang::no_destroy]] static inline Event<UserProfileInfo> OnChangeUserProfile;

    /// The first time he is given some frame, and no picture.
    static UserProfileInfo GetUserProfileInfo();
    static void SetUserProfile(int icon, int frame);
    /// Another player's, from the record that came with him, if one did.
    static UserProfileInfo GetUserProfileInfo(Q7NPlatform::CommonDB::CommonDBData* common);

    static Task<> ClickUserProfileIcon(); // who has no name yet gives one first
    /// The profile of somebody in a team; the player himself may be in none.
    static void ShowProfile(const Q7NPlatform::Band::TeamMember& member, const Q7NPlatform::Band::Team& team);

    /// Those who update from before there were pictures are shown the button, once.
    static void OnAppUpdated(const Version& prevVersion, const Version& currentVersion);
    static Task<> CheckShowTutorial();

private:
    static void InitUserProfile();
    static Task<> UpdateCommonDB();

    static inline bool isNeedTutorial = false;
};

}
