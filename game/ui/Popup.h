#pragma once

#include "game/ui/BasePopupHandler.h"
#include "game/ui/PopupUtility.h"

/// What every popup derives from: it takes a P and answers with an R. See docs/add-a-screen.md.
///
///     class QuitPopup : public Popup<int, bool>
///     {
///         DESCRIBE(QuitPopup, BasePopupHandler, levelText, OnClickQuit)
///         void OnWillEnter() override { levelText->SetText(Localized("LEVEL_NUMBER", Param())); }
///         void OnClickQuit() { Close(true); }
///
///     if (co_await PopupUtility::ShowAsync<QuitPopup>(level)) …
///
/// Base is for a family that shares code and not its types.
template <class P = Nothing, class R = Nothing, class Base = BasePopupHandler>
class Popup : public Q7NModule::Thimbrel::TypedScreen<P, Base>
{
public:
    using ResultType = R;

    /// Closes this popup, wherever it lies and as soon as none is opening or closing. The close button, the back key and a tap outside
    /// answer R().
    void Close(R result = R()) { this->CloseWith(std::move(result)).Start(); }
};

/// A popup about something that has just been done, or is to be decided: the lobby behind it is drawn anew only when it has closed.
class IHoldsLobbyRedraw
{
public:
    virtual ~IHoldsLobbyRedraw() = default;
};
