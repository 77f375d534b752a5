/*
 * Fills the settings popup on entry and passes the player's taps on to the helpers that do the
 * work. UpdatePopup is the full redraw, used on entry, after a social logout and after a
 * successful change of name; a completed login refreshes just the login buttons and the account
 * id. The account events are listened to between OnEnabled and OnDisabled. The debug block is
 * filled on entry and stays hidden unless Define::IsTesting() holds.
 */
#include "game/lobby/settings/SettingPopup.h"

#include "engine/device/Clipboard.h"
#include "engine/device/Phone.h"
#include "engine/interface/InputField.h"
#include "foundation/utility/UserUniqueIndex.h"
#include "game/app/diagnostics/LogFileUploadManager.h"
#include "game/cloud_save/LoginPopups.h"
#include "game/data/CheatData.h"
#include "game/data/Define.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/data/QualitySettingHandler.h"
#include "game/data/VibrationHelper.h"
#include "game/lobby/community/CommunityHelper.h"
#include "game/lobby/settings/AccountHelper.h"
#include "game/lobby/teams/BandMediator.h"
#include "game/Prelude.h"
#include "game/ui/ToastMessageAnim.h"
#include "platform/account/TalvorHelper.h"
#include "platform/consent/VQConsentHelper.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/Platform.h"
#include "platform/datasets/DataSetManager.h"

using namespace Custom;
using LogFileUploader::LogFileUploadManager;
using Q7NPlatform::Talvor::LoginBridge, Q7NPlatform::Talvor::LoginResult, Q7NPlatform::Talvor::TalvorHelper;

REGISTER(SettingPopup)

std::vector<SettingPopup::Sample> SettingPopup::Samples() const
{
    using Vorteq::Profile;
    // The flags are ORed into the user level, so bits that are already set stay set.
    return {Sample(), Sample({}, [] { Profile::SetUserLv(Profile::UserLv() | Profile::ENABLE_CHEAT | Profile::LOG_REMOTE); })};
}

void SettingPopup::OnEnabled()
{
    TalvorHelper::OnCompleteSocialLogin.Add(*this, [this](LoginResult result, LoginBridge::TYPE loginType)
    {
        // Any result but the two successes is drawn as signed out, whatever the login type says.
        UpdateLoginButton(result == LoginResult::Success || result == LoginResult::SuccessWithResolveDuplicateLogin, loginType);
        talvorIdText->SetText(TalvorHelper::UserId()); // it may be another account's now
    });
    TalvorHelper::OnCompleteSocialLogout.Add(*this, &SettingPopup::UpdatePopup);
}

void SettingPopup::OnDisabled()
{
    // Mirrors OnEnabled: the handlers there work on this popup, so one added there needs its
    // removal here.
    TalvorHelper::OnCompleteSocialLogin.Remove(*this);
    TalvorHelper::OnCompleteSocialLogout.Remove(*this);
}

void SettingPopup::OnWillEnter()
{
    vibrateButtonRoot->SetActive(VibrationHelper::IsAvailable());
    notificationButtonRoot->SetActive(!Optimization::QualitySettingHandler::IsLowSpecAndroidDevice());
    // Done here and not in UpdatePopup, so the FPS and memory figures are those of the moment of
    // entry.
    Guard([this] { InitializeDebugButtons(); });
    UpdatePopup();
}

void SettingPopup::UpdatePopup()
{
    InitChangeConsent();
    // No login result is at hand on this path, so the present state is asked of the helper.
    UpdateLoginButton(TalvorHelper::IsSocialLoggedIn(), TalvorHelper::LoggedInType());
    talvorIdText->SetText(TalvorHelper::UserId());
    // The name can be changed once, which is why a successful OnClickChangeName comes back here to
    // take the button away.
    changeNameButton->SetActive(!BandMediator::HaveEverChangedName());
    UpdateReportButton(true);
    Community::CommunityHelper::UpdateAlert();
}

void SettingPopup::UpdateLoginButton(bool isLoggedIn, LoginBridge::TYPE loginType)
{
    const std::string_view icon = loginType == LoginBridge::TYPE::FACEBOOK ? "icn_faceBook"
                                  : loginType == LoginBridge::TYPE::APPLE  ? "icn_apple"
                                                                           : "";
    loginFacebookButton->SetActive(!isLoggedIn);
    logoutButton->SetActive(isLoggedIn);
    loginBridgeIcon->SetActive(isLoggedIn && !icon.empty()); // signed out, it would name a provider whom he has left
    // Without a name the old sprite stays, which does not show, since the line above has hidden
    // the icon.
    if (!icon.empty()) loginBridgeIcon->Get<Image>()->SetSprite(GlobalDrawSpriteData::Get(icon));
}

void SettingPopup::InitChangeConsent()
{
    // Button and curtain are checked apart, so that a missing button does not keep the curtain
    // from being hidden.
    if (Assertion::Check(bool(changeConsentButton), "changeConsentButton is null!"))
        changeConsentButton->SetActive(Vorteq::Platform::IsNeedTargetingAdsAgree());
    // Lowers a curtain that may still be up from an earlier click, which otherwise waits for the
    // consent callback.
    if (Assertion::Check(bool(consentCurtain), "consentCurtain is null!")) consentCurtain->SetActive(false);
}

// True is no more than a permission: the button also needs a log that can be sent. False hides it
// in any case.
void SettingPopup::UpdateReportButton(bool isActive) { reportButton->SetActive(isActive && LogFileUploadManager::CanSendLog()); }

void SettingPopup::OnClickLogin() { PopupUtility::Show<DataSync::SaveYourProgressPopup>(); }
void SettingPopup::OnClickLogout() { PopupUtility::Show<DataSync::SignOutPopup>(); }

Task<> SettingPopup::OnClickChangeName()
{
    if (co_await BandMediator::TryChangeName()) UpdatePopup();
}

void SettingPopup::OnClickRateUs() { AccountHelper::ShowStoreRating(); }

void SettingPopup::OnClickSupport() { AccountHelper::ShowHelpshift(); }

void SettingPopup::OnClickDeleteAccount() { AccountHelper::ShowDeleteAccountPopup().Start(); }

void SettingPopup::OnClickChangeConsentStatue()
{
    consentCurtain->SetActive(true);
    // The callback holds the weak curtain and not the popup, so it may come after both are gone
    // and then does nothing.
    Q7NModule::VQConsent::VQConsentHelper::ShowOptOutAdsSetting([curtain = consentCurtain]
    {
        if (curtain) curtain->SetActive(false);
    });
}

void SettingPopup::OnClickTalvorId()
{
    Clipboard::Get().SetText(TalvorHelper::UserId());
    // A second tap while the first toast is still up replaces it instead of laying another over
    // it.
    AbandonToast();
    toastMessage = ToastMessageAnim::ShowOnPopup(Localized("Copied!"), talvorIdCenterPos, ToastMessageAnim::TextColor::Purple, 1);
}

void SettingPopup::AbandonToast()
{
    // The toast may have ended by itself while it is still held here, so only an active one is
    // told to leave.
    if (toastMessage && toastMessage->GetNode().IsActiveSelf()) toastMessage->Abandon();
    toastMessage = nullptr;
}

void SettingPopup::OnClickCommunity() { Community::CommunityHelper::OnClickCommunityButtonAsync().Start(); }

void SettingPopup::OnClickReportBug()
{
    LogFileUploadManager::Instance().Dispatch();
    // Keeps a second tap from sending again, until the next UpdatePopup asks CanSendLog anew.
    UpdateReportButton(false);
}

void SettingPopup::InitializeDebugButtons()
{
    using Q7NModule::Utility::UserUniqueIndex, Vorteq::Profile;
    debugRoot->SetActive(Define::IsTesting());
    if (!Define::IsTesting()) return;

    int portions = 0;
    // The sum is the divisor in the version text and the range handed to GetUniqueIndex: portions
    // of 50, 30 and 20 give 100.
    for (const auto& set : Q7NModule::DataSetManager::DataSetManager::Sets()) portions += set.portion;
    const auto& hash = UserUniqueIndex::HashedVid();
    // Reads the first four hash bytes as one signed 32-bit number in the machine's byte order. It
    // is kept in 64 bits for the std::abs below: -2147483648 becomes 2147483648, which 32 bits
    // cannot hold.
    const int64_t number = std::bit_cast<int32_t>(std::array{hash[0], hash[1], hash[2], hash[3]});

    userIdText->SetText("VID: " + Profile::VID());
    useTestLevelData->Get<Toggle>()->SetOn(bool(CheatData::UseTestLevelData), false);
    // The list is shifted by one against the stored value, so that -1 stands at entry 0;
    // OnSetCharacterBooster shifts it back.
    characterBoosterDropdown->Get<DropDown>()->Select(CheatData::CharacterOnSolver + 1, false);
    versionText->SetText(fmt::format("{0} {1} / FPS: {2:.1f} / Memory: {3:.1f}MB", Phone::Get().AppVersion(),
                                     Define::IsDeploy() ? "(Deploy)" : "(Develop)", Profile::FPS(), Profile::UsedMemory()) +
                         fmt::format(" Available Ram : {0:.1f}MB", Vorteq::NativeInterface::GetAvailableMemoryByMegabytes()) +
                         fmt::format("\nVID: {0} \n({1} % {2} -> {3})", Profile::VID(), std::abs(number), portions,
                                     UserUniqueIndex::GetUniqueIndex(portions)));
}

void SettingPopup::OnUseTestLevelDataChanged(bool isOn) { CheatData::UseTestLevelData.Set(isOn); }

// Entry 0 becomes -1 and entry 3 becomes 2. An entry beyond the range is held at its end: 7 gives
// 6, which is clamped to 2.
void SettingPopup::OnSetCharacterBooster(int idx) { CheatData::CharacterOnSolver = std::clamp(idx - 1, -1, 2); }
