/*
 * Ties the settings popup's widgets, click handlers and redraws together. Entering fills it,
 * leaving drops its toast, and it hears of account changes while it is enabled. The widgets are
 * held weakly, so the popup does not own them.
 */
#pragma once

#include "game/ui/Popup.h"
#include "platform/account/LoginBridge.h"

class ToastMessageAnim;

/// Behind the lobby's gear: the player's switches, his account, and the ways to those who make the game. It keeps nothing itself.
class SettingPopup : public Popup<>
{
    DESCRIBE(SettingPopup, BasePopupHandler, notificationButtonRoot, vibrateButtonRoot, reportButton, talvorIdCenterPos, talvorIdText,
             loginBridgeIcon, debugRoot, userIdText, useTestLevelData, versionText, characterBoosterDropdown, changeConsentButton,
             consentCurtain, loginFacebookButton, logoutButton, changeNameButton, OnClickChangeName, OnClickLogin, OnClickLogout,
             OnClickDeleteAccount, OnClickChangeConsentStatue, OnClickRateUs, OnClickSupport, OnClickTalvorId, OnClickCommunity,
             OnClickReportBug, OnUseTestLevelDataChanged, OnSetCharacterBooster)

public:
    void OnWillEnter() override;
    // The toast of a copied id would otherwise be left to run out its time after the popup has
    // begun to go.
    void OnWillLeave() override { AbandonToast(); }
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

    void OnClickLogin();
    void OnClickLogout();
    Task<> OnClickChangeName();
    void OnClickRateUs();
    void OnClickSupport();
    void OnClickDeleteAccount();
    void OnClickChangeConsentStatue();
    void OnClickTalvorId();
    void OnClickCommunity();
    void OnClickReportBug();
    void OnUseTestLevelDataChanged(bool isOn);
    void OnSetCharacterBooster(int idx); // 0 leaves the choice to the solver

protected:
    // Adds the account handlers that OnDisabled removes, so the two must change together.
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdatePopup();
    // The state is passed in, since a login event brings its own result and type.
    void UpdateLoginButton(bool isLoggedIn, Q7NPlatform::Talvor::LoginBridge::TYPE loginType);
    void InitChangeConsent();
    void UpdateReportButton(bool isActive);
    void InitializeDebugButtons();
    void AbandonToast();

    Weak<Node> notificationButtonRoot, vibrateButtonRoot, reportButton, talvorIdCenterPos, loginBridgeIcon, debugRoot, useTestLevelData,
        characterBoosterDropdown;
    Weak<Node> changeConsentButton, consentCurtain;
    Weak<Node> loginFacebookButton, logoutButton, changeNameButton;
    Weak<Text> talvorIdText, userIdText, versionText;
    // From the last tap on the id, or null. It is set at run time and so is not among the
    // described members.
    Weak<ToastMessageAnim> toastMessage;
};
