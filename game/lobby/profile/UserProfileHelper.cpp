/*
 * Keeps the player's picture and frame as two integers in CommonDBPrefs, opens the profile popup
 * for him or for a team member, and runs the lesson on the profile button. Looks are written
 * through SetUserProfile, which then raises OnChangeUserProfile. After an app update, OnAppUpdated
 * may send the whole record to the server and may set isNeedTutorial, on which CheckShowTutorial
 * acts later.
 */
#include "game/lobby/profile/UserProfileHelper.h"

#include "engine/core/Random.h"
#include "game/analytics/LogHelper.h"
#include "game/app/AppUpdateAssistant.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/profile/InputNamePopup.h"
#include "game/lobby/profile/ProfileTopUI.h"
#include "game/lobby/profile/UserProfileViewPopup.h"
#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "platform/account/TalvorHelper.h"
#include "platform/band/TeamDBController.h"
#include "platform/common_db/CommonDBPrefs.h"

namespace Custom::UserProfile
{

using Q7NPlatform::CommonDB::CommonDBData, Q7NPlatform::CommonDB::CommonDBPrefs;

// ClickUserProfileIcon sets this trigger and the lesson's step carries it as its key, so the two
// must stay the same.
static constexpr const char* TutorialTrigger = "ProfileTopUI";

static const ListEntry looksAtTheOldVersion(AppUpdateAssistant::UpdateHandlers, AppUpdateAssistant::Handler::UserProfile,
                                            UserProfileHelper::OnAppUpdated);
static const ListEntry pointsAtTheButton(EntryStep::UpdateNotices, 60, UserProfileHelper::CheckShowTutorial);

UserProfileInfo UserProfileHelper::GetUserProfileInfo()
{
    constexpr int NeverSet = -1;
    // A missing frame marks a player without a look, so this read can write: it stores a first
    // look and raises the event.
    if (CommonDBPrefs::GetInt(UserProfileFrameKey, NeverSet) == NeverSet) InitUserProfile();
    return {CommonDBPrefs::GetInt(UserProfileIconKey, UserProfileInfo::IconDefaultId),
            CommonDBPrefs::GetInt(UserProfileFrameKey, NeverSet)};
}

void UserProfileHelper::InitUserProfile()
{
    // The picture stays at the default, which OnAppUpdated and the editor take as never chosen.
    // Only the frame is drawn by lot.
    SetUserProfile(UserProfileInfo::IconDefaultId, Random::Range(0, int(UserProfileResourcesData::Instance()->FrameSprites.size())));
}

void UserProfileHelper::SetUserProfile(int icon, int frame)
{
    CommonDBPrefs::SetInt(UserProfileIconKey, icon);
    CommonDBPrefs::SetInt(UserProfileFrameKey, frame);
    CommonDBPrefs::Save();
    // Raised last, because ProfileTopUI answers by reading the look again. With the frame still
    // missing, that would start another InitUserProfile.
    OnChangeUserProfile({icon, frame});
}

UserProfileInfo UserProfileHelper::GetUserProfileInfo(CommonDBData* common)
{
    // For a record that is handed in, nothing is written: no record gives a default look, and a
    // missing entry its default id.
    if (!common) return {};
    return {common->GetInt(UserProfileIconKey, UserProfileInfo::IconDefaultId),
            common->GetInt(UserProfileFrameKey, UserProfileInfo::FrameDefaultId)};
}

Task<> UserProfileHelper::ClickUserProfileIcon()
{
    UITutorial::SetTrigger(TutorialTrigger);
    const auto& teams = Q7NPlatform::Band::TeamDBController::Instance();
    // Whoever has no user yet must first give a name. An empty answer means there is none, and no
    // profile opens. MyData is read only after this, so it is as it stands after the naming.
    if (!teams.IsMyUserExist() && (co_await PopupUtility::ShowAsync<InputNamePopup>(InputNameParam{.mustInput = true})).empty()) co_return;
    const Q7NPlatform::Band::User me = teams.MyData();
    ShowProfile({.UserId = me.UId, .UserName = me.Name, .Level = me.Level, .HelpCount = me.HelpCount}, teams.TeamData());
}

void UserProfileHelper::ShowProfile(const Q7NPlatform::Band::TeamMember& member, const Q7NPlatform::Band::Team& team)
{
    // The member is const, while GetUserProfileInfo takes a pointer to a record that is not, hence
    // the copy.
    CommonDBData common = member.Common;
    // His own look comes from the prefs, where SetUserProfile writes it, and not from the member's
    // record.
    const bool isMine = member.UserId == Q7NPlatform::Band::Band::MyUserId();
    PopupUtility::Show<UserProfileViewPopup>({.ProfileInfo = isMine ? GetUserProfileInfo() : GetUserProfileInfo(&common),
                                              .TeamId = team.UId,
                                              .UserName = member.UserName,
                                              .TeamName = team.Name,
                                              .BadgeIndex = team.UId.empty() ? -1 : team.BadgeIndex,
                                              .LevelCount = member.Level,
                                              .HelpCount = member.HelpCount});
}

void UserProfileHelper::OnAppUpdated(const Version& prevVersion, const Version&)
{
    const Version NeedCommonDBUpdateVersion("24.0328.00"), TutorialActiveVersion("24.0404.00");
    // Only an update from exactly 24.0328.00 sends the record. The lesson is for those from before
    // 24.0404.00, that version included, who still have the default picture.
    if (prevVersion == NeedCommonDBUpdateVersion) UpdateCommonDB().Start();
    if (prevVersion < TutorialActiveVersion && GetUserProfileInfo().IconId == UserProfileInfo::IconDefaultId) isNeedTutorial = true;
}

/// The whole record, whether it has changed or not.
Task<> UserProfileHelper::UpdateCommonDB()
{
    using Q7NPlatform::Talvor::TalvorHelper;
    constexpr std::string_view where = "UserProfileHelper.AppUpdateHandler";
    if (!co_await TalvorHelper::WaitReady()) co_return LogHelper::SendAssertLog(where, "Update fail. because Talvor is not ready");
    const auto response = co_await Q7NPlatform::CommonDB::Backend::Update(TalvorHelper::SessionKey(), CommonDBPrefs::ToReplaceRequest());
    if (response && response->IsSuccess()) co_return;
    // A missing response and an empty result both read "response is null" in the log.
    LogHelper::SendAssertLog(where,
                             "Update fail. result : " + (response && !response->result.empty() ? response->result : "response is null"));
}

Task<> UserProfileHelper::CheckShowTutorial()
{
    if (!isNeedTutorial) co_return;
    // Without a button the flag stays set, so a later run can still give the lesson.
    if (!ProfileTopUI::IconObject) co_return Q7NLogger::LogWarning("UserProfileHelper.CheckShowTutorial: there is no button to point at");
    const UITutorial::Step step{.showCurtain = true,
                                .showOnMask = ProfileTopUI::IconObject,
                                .enableTouchOnMask = true,
                                .fingerPosition = ProfileTopUI::IconObject->Position(),
                                .triggerKey = TutorialTrigger};
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({step});
    // Cleared only once the popup is over, so a lesson that was cut short before this stays due.
    isNeedTutorial = false;
}

}
