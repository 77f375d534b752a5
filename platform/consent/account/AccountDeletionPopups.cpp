/*
 * Builds the popups of account deletion and carries the player's answer back to the task that
 * waits for it. The root makes a first popup, listens to its events and waits on one shared
 * answer; agreeing to the notices opens the confirm popup above it, and agreeing there sets the
 * answer to true. Close then takes down whatever is left.
 */
#include "platform/consent/account/AccountDeletionPopups.h"

#include "platform/consent/ConsentWindows.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

REGISTER(AccountDeletionPopupBase)
REGISTER(AccountDeletionConsentPopup)
REGISTER(AccountDeletionConfirmPopup)
REGISTER(AccountDeletionCommonOkPopupBase)
REGISTER(AccountDeletionFailPopup)
REGISTER(AccountDeletionCompletePopup)
REGISTER(AccountDeletionRootPopup)

void AccountDeletionConsentPopup::Initialize()
{
    // Both start unticked, whatever the prefab holds, and the button's look is brought in line
    // after that.
    dataNoticeToggle->SetOn(false);
    subscribeNoticeToggle->SetOn(false);
    CheckToggleStatus();
}

void AccountDeletionConsentPopup::CheckToggleStatus() { AllowButton(*agreeBtnImage, btnSprites, AreBothTicked()); }

void AccountDeletionConsentPopup::OnClickAgreeButton()
{
    // Tests the ticks again, so a click that arrives while the button looks disabled does nothing.
    if (AreBothTicked()) OnDidClickAgree();
}

void AccountDeletionConfirmPopup::OnCreated()
{
    agreeBtn->SetInteractable(false);
    inputField->Changed.Add(*this, [this](const std::string&) { OnInputValueChanged(); });
}

void AccountDeletionConfirmPopup::OnInputValueChanged()
{
    std::string letters = inputField->Value();
    // Writes back only when something was removed: "ab 1c" becomes "abc", while "abc" is left
    // alone. Bytes of letters outside ASCII are dropped too.
    if (std::erase_if(letters, [](char c) { return !(c >= 'a' && c <= 'z') && !(c >= 'A' && c <= 'Z'); }) > 0)
        inputField->SetValue(letters);
    agreeBtn->SetInteractable(IsAnswered());
}

void AccountDeletionConfirmPopup::OnClickAgreeButton()
{
    // The Ref holds the popup during the event, whose listener can lead to its being closed.
    if (IsAnswered()) Ref<AccountDeletionConfirmPopup>(this)->OnDidClickAgree();
}

// ---- the root

Ref<AccountDeletionRootPopup> AccountDeletionRootPopup::Instantiate()
{
    return MakeRoot<AccountDeletionRootPopup>("AccountDeletion/AccountDeletionConsentRoot", "AccountDeletionRootPopup.Instantiate");
}

void AccountDeletionRootPopup::OnEnabled()
{
    // The root enters the stack before it has made any popup, so it lies beneath them, and a
    // cancel that reaches it answers false.
    AccountDeletionHelper::AddCancelablePopup(*this);
    ModalRoot::OnEnabled();
    if (FennixHandler) FennixHandler->AddFennixView();
}

void AccountDeletionRootPopup::OnDisabled()
{
    AccountDeletionHelper::RemoveCancelablePopup(*this);
    ModalRoot::OnDisabled();
    if (FennixHandler) FennixHandler->RemoveFennixView();
}

Task<bool> AccountDeletionRootPopup::ShowConsentPopup()
{
    const std::string path = "AccountDeletion/AccountDeletionConsent." + PopupUtility::ConvertOrientationToNoDirectionName(Orientation());
    auto& popup = MakeWindow<AccountDeletionConsentPopup>(path, "AccountDeletionRootPopup.ShowConsentPopup");
    firstPopup = &popup;
    popup.Initialize();
    popup.OnDidClickAgree.Add(*this, &AccountDeletionRootPopup::ShowConfirmPopup);
    popup.OnDidClickClose.Add(*this, &AccountDeletionRootPopup::Cancel);
    // Waits through both popups; this one's close button or the confirm popup's agreement ends it.
    co_return co_await answer.Wait();
}

void AccountDeletionRootPopup::ShowConfirmPopup()
{
    confirmPopup =
        &MakeWindow<AccountDeletionConfirmPopup>("AccountDeletion/AccountDeletionConfirm", "AccountDeletionRootPopup.ShowConfirmPopup");
    confirmPopup->OnDidClickAgree.Add(*this, [this] { answer.Set(true); });
    // Sets no answer: the notices are still open below, and the player can agree again or back
    // out.
    confirmPopup->OnDidClickClose.Add(*this, [this] { HidePopup(confirmPopup); });
}

Task<bool> AccountDeletionRootPopup::ShowOkPopup(const char* path, const char* asker)
{
    firstPopup = &MakeWindow<AccountDeletionCommonOkPopupBase>(path, asker);
    // Closing counts as true here, by button or back key, since there is nothing to refuse.
    firstPopup->OnDidClickClose.Add(*this, [this] { answer.Set(true); });
    co_return co_await answer.Wait();
}

void AccountDeletionRootPopup::HidePopup(Ptr<AccountDeletionPopupBase> popup)
{
    // Empty when the popup was never made or is already gone.
    if (popup) popup->GetNode().DestroyNow();
}

void AccountDeletionRootPopup::Close()
{
    // The reverse of the order in which they joined the stack, so each is on top when it leaves.
    HidePopup(confirmPopup);
    HidePopup(firstPopup);
    Remove();
}

}
