/*
 * Drives the deletion popups for a caller and keeps the stack of those that can be cancelled.
 * Popups join and leave that stack as they are enabled and disabled, and the back key cancels its
 * last entry.
 */
#include "platform/consent/account/AccountDeletionHelper.h"

#include "platform/consent/account/AccountDeletionPopups.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

Task<bool> AccountDeletionHelper::Show()
{
    const Ref<AccountDeletionRootPopup> root = AccountDeletionRootPopup::Instantiate();
    const bool isAgreed = co_await root->ShowConsentPopup();
    // Empties the stack first, so the popups that Close destroys find themselves gone from it
    // already.
    if (isAgreed) Dispose();
    root->Close();
    co_return isAgreed;
}

Task<> AccountDeletionHelper::ShowFailPopup(ErrorReason)
{
    const Ref<AccountDeletionRootPopup> root = AccountDeletionRootPopup::Instantiate();
    co_await root->ShowFailPopup();
    root->Close();
}

Task<> AccountDeletionHelper::ShowCompleteAndQuitPopup()
{
    const Ref<AccountDeletionRootPopup> root = AccountDeletionRootPopup::Instantiate();
    // False means that no button ended it, so the root goes and does not keep the screen locked.
    if (!co_await root->ShowCompletePopup()) root->Close();
}

void AccountDeletionHelper::ClosePopup()
{
    if (!CancelablePopups.empty()) Guard([] { CancelablePopups.back()->Cancel(); });
}

void AccountDeletionHelper::RemoveCancelablePopup(const ICancelablePopup& popup)
{
    // Also makes sure that back() below has an entry to give.
    if (std::ranges::find(CancelablePopups, &popup) == CancelablePopups.end()) return;
    const ICancelablePopup& top = *CancelablePopups.back();
    Assertion::Check(&top == &popup, fmt::format("AccountDeletionHelper.RemoveCancelablePopup | {} is not {}!!", ShortName(typeid(popup)),
                                                 ShortName(typeid(top))));
    std::erase(CancelablePopups, &popup); // also from below the top: the popup is about to go
}

}
