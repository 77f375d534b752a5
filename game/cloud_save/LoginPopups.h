/*
 * Declares the popups around signing in and out. Those that offer a sign-in derive from
 * LoginPopupBase, which has the handlers of both buttons and the flag of a running attempt; the
 * others tell a result or sign out.
 */
#pragma once

#include "game/ui/Popup.h"
#include "platform/account/LoginBridge.h"

namespace DataSync
{

/// A popup from which the player signs in. When that has ended, all of its kind close, and another tells what came of it.
class LoginPopupBase : public BasePopupHandler, public IHoldsLobbyRedraw
{
    DESCRIBE(LoginPopupBase, BasePopupHandler, OnClickFacebookLogin, OnClickAppleLogin)

public:
    using LoginType = Q7NPlatform::Talvor::LoginBridge::TYPE;

    bool HandleClickOutside() const override { return true; }
    // No escape while an attempt runs; otherwise the base class decides.
    bool CanEscape() const override { return !isLoginProgress && BasePopupHandler::CanEscape(); }
    // Starts the task and returns at once. LoginInternal deals with the outcome itself, so nothing
    // is handed back to the button.
    void OnClickFacebookLogin() { LoginInternal(LoginType::FACEBOOK).Start(); }
    void OnClickAppleLogin() { LoginInternal(LoginType::APPLE).Start(); }

protected:
    virtual Task<> LoginInternal(LoginType bridgeType);

    // True from the tap until SocialLoginAsync has come back. Each popup has its own.
    bool isLoginProgress = false;
};

class SaveYourProgressPopup final : public Popup<Nothing, Nothing, LoginPopupBase>
{
    DESCRIBE(SaveYourProgressPopup, LoginPopupBase, appleLoginButton)

public:
    void OnWillEnter() override;

private:
    Weak<Node> appleLoginButton;
};

// TryAgainPopup picks its root and its description from this one value. A new reason needs its
// conditions in OnWillEnter, or the popup comes up with all its nodes off, and an entry in
// Samples.
enum class LoginFailReason { Network, AppleLoginFail, FacebookLoginFail, AppleTalvorLoginFail, FacebookTalvorLoginFail };

class TryAgainPopup final : public Popup<LoginFailReason, Nothing, LoginPopupBase>
{
    DESCRIBE(TryAgainPopup, LoginPopupBase, facebookRoot, appleRoot, networkRoot, facebookFailDescription,
             facebookTalvorLoginFailDescription, appleFailDescription, appleTalvorLoginFailDescription)

public:
    using FailReason = LoginFailReason;

    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    Weak<Node> facebookRoot, appleRoot, networkRoot;
    Weak<Node> facebookFailDescription, facebookTalvorLoginFailDescription;
    Weak<Node> appleFailDescription, appleTalvorLoginFailDescription;
};

// Not a LoginPopupBase, so the loop that closes the login popups does not wait for it.
class LoginSuccessPopup final : public Popup<>, public IHoldsLobbyRedraw
{
    DESCRIBE(LoginSuccessPopup, BasePopupHandler)

public:
    bool HandleClickOutside() const override { return true; }
};

class FailIosVersionPopup final : public Popup<>
{
    DESCRIBE(FailIosVersionPopup, BasePopupHandler)

public:
    bool HandleClickOutside() const override { return true; }
};

class SignOutPopup final : public Popup<>
{
    DESCRIBE(SignOutPopup, BasePopupHandler, OnClickSignOut)

public:
    bool HandleClickOutside() const override { return true; }
    Task<> OnClickSignOut();
};

}
