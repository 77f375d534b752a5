/*
 * Leads the player to the help desk, to the store page or through the deletion of his account.
 * Deletion goes in order: network check, question, the deletion itself under a screen lock, a
 * popup with the result, and quitting. CheckAccountDeletion belongs to the start instead, before
 * the splash, and clears the device if the account is found deleted.
 */
#include "game/lobby/settings/AccountHelper.h"

#include "engine/core/Program.h"
#include "engine/store/Store.h"
#include "game/app/Director.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/Define.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"
#include "platform/account/TalvorHelper.h"
#include "platform/ads/AdManager.h"
#include "platform/consent/account/AccountDeletionHelper.h"
#include "platform/help/Help.h"
#include "platform/store/Marrowby.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NPlatform::Diagnostics::ErrorReason, Q7NPlatform::Talvor::TalvorHelper;

static const AtStart wipesTheStore(StartStage::BeforeSplash, AccountHelper::CheckAccountDeletion, -1001);

void AccountHelper::ShowHelpshift()
{
    BeforeHelp.Run();
    Q7NPlatform::Help::ShowHelp();
}

void AccountHelper::ShowStoreRating()
{
    if (!Director::IsNetworkOK()) return PopupUtility::Show<NoConnectionPopup>();
    if (Define::IsEditor()) return void(MessageBoxAnim::Show("Open Store", 1000, 1));
    // There may be no ad manager; the store opens all the same.
    if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
    Q7NPlatform::Store::Marrowby::OpenStore(std::nullopt, true);
}

Task<> AccountHelper::ShowDeleteAccountPopup()
{
    using Q7NModule::VQConsent::AccountDeletionHelper;
    if (!Director::IsNetworkOK()) co_return PopupUtility::Show<NoConnectionPopup>();
    if (!co_await AccountDeletionHelper::Show()) co_return;

    ErrorReason outcome;
    {
        // Held only for this block, so the lock is gone before the popups below wait for the
        // player.
        const Q7NModule::Core::ScreenLock lock(true);
        outcome = co_await ProcessDeleteAccount();
    }
    // A failed deletion ends here, with the game still running.
    if (!outcome.isOk) co_return co_await AccountDeletionHelper::ShowFailPopup(outcome);
    co_await AccountDeletionHelper::ShowCompleteAndQuitPopup();
    Program::Quit();
}

Task<ErrorReason> AccountHelper::ProcessDeleteAccount() { return DataSyncMediator::DeleteAccount(); }

void AccountHelper::CheckAccountDeletion()
{
    if (DataSyncMediator::IsAccountDeleted()) TalvorHelper::ClearDevice();
}
