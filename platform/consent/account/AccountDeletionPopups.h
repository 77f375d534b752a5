#pragma once

#include "engine/interface/InputField.h"
#include "platform/consent/account/AccountDeletionHelper.h"
#include "platform/consent/ModalRoot.h"

namespace Q7NModule::VQConsent
{

/// On the helper's stack while it is shown. Its close button and the back key are the same.
class AccountDeletionPopupBase : public Engine::Component, public ICancelablePopup
{
    DESCRIBE(AccountDeletionPopupBase, Engine::Component, OnClickCloseButton)

public:
    Engine::Event<> OnDidClickAgree, OnDidClickClose;

    void OnClickCloseButton() { Engine::Ref<AccountDeletionPopupBase>(this)->OnDidClickClose(); }
    void Cancel() override { OnClickCloseButton(); }

protected:
    void OnEnabled() override { AccountDeletionHelper::AddCancelablePopup(*this); }
    void OnDisabled() override { AccountDeletionHelper::RemoveCancelablePopup(*this); }
};

/// Two notices, both of which must be ticked.
class AccountDeletionConsentPopup final : public AccountDeletionPopupBase
{
    DESCRIBE(AccountDeletionConsentPopup, AccountDeletionPopupBase, dataNoticeToggle, subscribeNoticeToggle, agreeBtnImage, btnSprites,
             CheckToggleStatus, OnClickAgreeButton)

public:
    void Initialize();
    void CheckToggleStatus();
    void OnClickAgreeButton();

private:
    bool AreBothTicked() const { return dataNoticeToggle->IsOn() && subscribeNoticeToggle->IsOn(); }

    Engine::Weak<Engine::Toggle> dataNoticeToggle, subscribeNoticeToggle;
    Engine::Weak<Engine::Image> agreeBtnImage;
    std::vector<Engine::Ref<Engine::Sprite>> btnSprites;
};

/// A word to be typed as it is shown. It is the same in every language, since only the letters A to Z are let in.
class AccountDeletionConfirmPopup final : public AccountDeletionPopupBase
{
    DESCRIBE(AccountDeletionConfirmPopup, AccountDeletionPopupBase, inputField, agreeBtn, confirmAnswer, OnClickAgreeButton)

public:
    void OnClickAgreeButton();

protected:
    void OnCreated() override;

private:
    void OnInputValueChanged();
    bool IsAnswered() const { return inputField->Value() == confirmAnswer->GetText(); }

    Engine::Weak<Engine::InputField> inputField;
    Engine::Weak<Engine::Button> agreeBtn;
    Engine::Weak<Engine::Text> confirmAnswer;
};

/// Its one button closes it.
class AccountDeletionCommonOkPopupBase : public AccountDeletionPopupBase
{
    DESCRIBE(AccountDeletionCommonOkPopupBase, AccountDeletionPopupBase, OnClickOkButton)

public:
    void OnClickOkButton() { OnClickCloseButton(); }
};

class AccountDeletionFailPopup final : public AccountDeletionCommonOkPopupBase
{
    DESCRIBE(AccountDeletionFailPopup, AccountDeletionCommonOkPopupBase)
};

class AccountDeletionCompletePopup final : public AccountDeletionCommonOkPopupBase
{
    DESCRIBE(AccountDeletionCompletePopup, AccountDeletionCommonOkPopupBase)
};

/// Holds the popups of one flow. Each Show ends with the player's answer, which is false when the popup cannot be made.
class AccountDeletionRootPopup final : public ModalRoot, public ICancelablePopup
{
    DESCRIBE(AccountDeletionRootPopup, ModalRoot)

public:
    static Engine::Ref<AccountDeletionRootPopup> Instantiate();
    static inline std::shared_ptr<VQConsent::FennixHandler> FennixHandler;

    Engine::Task<bool> ShowConsentPopup();
    Engine::Task<bool> ShowFailPopup()
    {
        return ShowOkPopup("AccountDeletion/AccountDeletionFail", "AccountDeletionRootPopup.ShowFailPopup");
    }
    Engine::Task<bool> ShowCompletePopup()
    {
        return ShowOkPopup("AccountDeletion/AccountDeletionComplete", "AccountDeletionRootPopup.ShowCompletePopup");
    }
    void Cancel() override { answer.Set(false); }
    void Close(); // its popups from the top, then itself

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnQuit() override { AccountDeletionHelper::Dispose(); }
    void OnBackKey() override { AccountDeletionHelper::ClosePopup(); }

private:
    void ShowConfirmPopup();
    Engine::Task<bool> ShowOkPopup(const char* path, const char* asker);
    static void HidePopup(Engine::Ptr<AccountDeletionPopupBase> popup);

    Engine::Weak<AccountDeletionPopupBase> firstPopup, confirmPopup;
    Engine::Completion<bool> answer{*this};
};

}
