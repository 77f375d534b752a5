/*
 * Shows the notice of an ended session and waits for its button. The click travels from the quit
 * popup's event to the root's completion, which lets Show go on and remove the root.
 */
#include "platform/consent/account/SessionExpiredHelper.h"

#include "engine/drawing/Window.h"

namespace Q7NModule::VQConsent
{

using namespace Engine;

REGISTER(SessionExpiredQuitPopup)
REGISTER(SessionExpiredRootPopup)

Task<bool> SessionExpiredHelper::Show()
{
    const Ref<SessionExpiredRootPopup> root = SessionExpiredRootPopup::Instantiate();
    const bool wasShown = co_await root->ShowQuitPopup();
    // Removed after either outcome, so a popup that could not be shown leaves no root behind.
    root->Remove();
    co_return wasShown;
}

void SessionExpiredQuitPopup::OnClickOkButton()
{
    Window::AskToClose(); // a maker may have unsaved work, and may be asked about it already, below this
    // The Ref holds the popup while its listener lets Show go on to remove the root.
    Ref<SessionExpiredQuitPopup>(this)->OnDidClickOk();
}

Ref<SessionExpiredRootPopup> SessionExpiredRootPopup::Instantiate()
{
    return MakeRoot<SessionExpiredRootPopup>("SessionExpired/SessionExpiredRoot", "SessionExpiredRootPopup.Instantiate");
}

Task<bool> SessionExpiredRootPopup::ShowQuitPopup()
{
    auto& popup = MakeWindow<SessionExpiredQuitPopup>("SessionExpired/SessionExpiredQuit", "SessionExpiredRootPopup.ShowQuitPopup");
    popup.OnDidClickOk.Add(*this, [this] { clicked.Set(true); });
    co_return co_await clicked.Wait();
}

}
