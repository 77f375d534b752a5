#pragma once

#include "engine/core/Task.h"
#include "foundation/logging/Q7NResult.h"

namespace Q7NModule::VQConsent
{

using Q7NPlatform::Diagnostics::ErrorReason;

class ICancelablePopup
{
public:
    virtual ~ICancelablePopup() = default;
    virtual void Cancel() = 0; // as if the player had backed out
};

/// The caller's side of a deletion.
class IDeleteAccountProcessor
{
public:
    virtual ~IDeleteAccountProcessor() = default;
    virtual Engine::Task<ErrorReason> DeleteUser() = 0;
    virtual Engine::Task<ErrorReason> DeleteRemoteData() = 0;
    virtual Engine::Task<ErrorReason> DeleteLocalData() = 0;
    virtual ErrorReason LogEventDeleteAccount() = 0;
    virtual void OnFail(ErrorReason error) = 0;
};

/// Asks the player whether his account is to be deleted, and tells him how that went. It deletes nothing itself.
/// Its popups take the back key by themselves.
class AccountDeletionHelper
{
public:
    /// True when he has ticked both notices and typed the word.
    static Engine::Task<bool> Show();
    static Engine::Task<> ShowFailPopup(ErrorReason error);
    /// Ends with its button. The popup and its lock stay: the caller quits.
    static Engine::Task<> ShowCompleteAndQuitPopup();

    static void ClosePopup(); // cancels the one on top
    static void AddCancelablePopup(ICancelablePopup& popup) { CancelablePopups.push_back(&popup); }
    static void RemoveCancelablePopup(const ICancelablePopup& popup);
    static void Dispose() { CancelablePopups.clear(); }

private:
    static inline std::vector<ICancelablePopup*> CancelablePopups;
};

}
