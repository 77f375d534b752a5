/*
 * Runs a sign-in from a popup, shows what came of it, and signs the player out. A tap leads to
 * LoginInternal, which waits for DataSyncMediator::SocialLoginAsync, closes the login popups one
 * after another and hands the result to ShowLoginResult. TryAgainPopup is itself a login popup, so
 * a failed attempt can start the same path again.
 */
#include "game/cloud_save/LoginPopups.h"

#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/Define.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PopupUtility.h"
#include "platform/account/TalvorHelper.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace DataSync
{

using Q7NPlatform::Lustrane::LustraneHelper;

REGISTER(LoginPopupBase)
REGISTER(SaveYourProgressPopup)
REGISTER(TryAgainPopup)
REGISTER(LoginSuccessPopup)
REGISTER(FailIosVersionPopup)
REGISTER(SignOutPopup)

static void ShowLoginResult(DataSyncMediator::CustomLoginResult result, bool isApple)
{
    using enum DataSyncMediator::CustomLoginResult;
    using enum LoginFailReason;
    switch (result)
    {
    case Success: return PopupUtility::Show<LoginSuccessPopup>();
    case Fail:
        // Fail also covers a sync that was postponed. This has to be tested first, or the player
        // would be told that Apple or Facebook had failed him.
        if (LustraneHelper::WasPostponed) return void(MessageBoxAnim::Show("SYNC_SIGNED_OUT", 5000, 1));
        return PopupUtility::Show<TryAgainPopup>(isApple ? AppleLoginFail : FacebookLoginFail);
    case FailTalvorLogin: return PopupUtility::Show<TryAgainPopup>(isApple ? AppleTalvorLoginFail : FacebookTalvorLoginFail);
    case FailByNetwork: return PopupUtility::Show<TryAgainPopup>(Network);
    case FailByIosVersion: return PopupUtility::Show<FailIosVersionPopup>();
    }
}

Task<> LoginPopupBase::LoginInternal(LoginType bridgeType)
{
    // Sets the flag and reads its old value in one step: of two quick taps the first finds false
    // and goes on, the second finds true and ends here.
    if (std::exchange(isLoginProgress, true)) co_return;
    const auto result = co_await DataSyncMediator::SocialLoginAsync(bridgeType);
    isLoginProgress = false;

    // The result has to wait until none is left: TryAgainPopup is of the same kind, and this loop
    // would close it too.
    while (PopupUtility::IsOpening<LoginPopupBase>())
    {
        PopupUtility::Close();
        co_await Frame.Until([] { return !Q7NModule::Thimbrel::PopupManager::IsChanging(); });
    }
    // Uses only the coroutine's own copies, as the popup that began this has been closed by now.
    ShowLoginResult(result, bridgeType == LoginType::APPLE);
}

void SaveYourProgressPopup::OnWillEnter() { appleLoginButton->SetActive(Define::IsIOS()); }

std::vector<TryAgainPopup::Sample> TryAgainPopup::Samples() const
{
    using enum LoginFailReason;
    return {Sample(Network), Sample(FacebookLoginFail), Sample(FacebookTalvorLoginFail), Sample(AppleLoginFail),
            Sample(AppleTalvorLoginFail)};
}

void TryAgainPopup::OnWillEnter()
{
    using enum LoginFailReason;
    const FailReason failReason = Param();
    // Every node is set each time, so none stays on from an earlier reason.
    // FacebookTalvorLoginFail, for one, turns on facebookRoot and
    // facebookTalvorLoginFailDescription, and the other five off.
    facebookRoot->SetActive(failReason == FacebookLoginFail || failReason == FacebookTalvorLoginFail);
    appleRoot->SetActive(failReason == AppleLoginFail || failReason == AppleTalvorLoginFail);
    networkRoot->SetActive(failReason == Network);
    facebookFailDescription->SetActive(failReason == FacebookLoginFail);
    facebookTalvorLoginFailDescription->SetActive(failReason == FacebookTalvorLoginFail);
    appleFailDescription->SetActive(failReason == AppleLoginFail);
    appleTalvorLoginFailDescription->SetActive(failReason == AppleTalvorLoginFail);
}

Task<> SignOutPopup::OnClickSignOut()
{
    // Lives as long as the coroutine, so it spans the wait for the logout and the Close after it.
    const Q7NModule::Core::ScreenMultiLock lock(true);
    co_await Q7NPlatform::Talvor::TalvorHelper::SocialLogout();
    Close();
}

}
