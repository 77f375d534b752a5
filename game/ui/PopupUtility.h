#pragma once

#include "game/Prelude.h"
#include "ui_framework/popups/PopupManager.h"
#include "ui_framework/TypedScreen.h"

using Q7NModule::Thimbrel::Nothing;

/// How the game opens popups (Popup.h), by their classes:
///     PopupUtility::Show<AlarmPopup>(message);
///     if (co_await PopupUtility::ShowAsync<QuitPopup>(level)) …
/// The parameter may be left out where it is Nothing or optional. A popup that is closed without a result, is open already or cannot be
/// shown answers its result type's default.
class PopupUtility
{
public:
    template <class P> using Parameter = typename P::ParameterType;
    template <class P> using Result = typename P::ResultType;
    template <class P> using CloseCallback = std::function<void(const Result<P>&)>;
    static constexpr int BaseSortingOrder = -5000, OrderDifference = 1000;

    template <class P> static void Show(Parameter<P> param = std::nullopt, CloseCallback<P> closeCallback = {})
    {
        ShowUntyped(NameOf<P>(), std::move(param), Untyped<P>(std::move(closeCallback)));
    }
    template <class P> static Task<Result<P>> ShowAsync(Parameter<P> param = std::nullopt, CloseCallback<P> closeCallback = {})
    {
        return Typed<Result<P>>(ShowUntypedAsync(NameOf<P>(), std::move(param), Untyped<P>(std::move(closeCallback))));
    }
    template <class P> static Task<Result<P>> ShowWithoutAnimationAsync(Parameter<P> param = std::nullopt)
    {
        return Typed<Result<P>>(ShowUntypedWithoutAnimationAsync(NameOf<P>(), std::move(param)));
    }
    /// Shown when no other popup is, one after another.
    template <class P> static void Queue(Parameter<P> param = std::nullopt, CloseCallback<P> closeCallback = {})
    {
        QueueUntyped(NameOf<P>(), std::move(param), Untyped<P>(std::move(closeCallback)));
    }

    // For a name that comes from data or a link: with no parameter, or as one of the family P.
    static Task<> ShowByNameAsync(std::string popupName);
    static void QueueByName(std::string popupName) { QueueUntyped(std::move(popupName), {}, {}); }
    template <class P> static Task<Result<P>> ShowByNameAsync(std::string popupName, Parameter<P> param)
    {
        return Typed<Result<P>>(ShowUntypedAsync(std::move(popupName), std::move(param), {}));
    }

    // For those who close another's popup; a popup closes itself with its own Close. The first three wait while one opens or closes.
    static void Close() { CloseTop().Start(); }
    static void CloseByName(std::string popupName) { CloseNamed(std::move(popupName), {}).Start(); }
    template <class P> static void Close(Result<P> result = Result<P>()) { CloseNamed(NameOf<P>(), std::move(result)).Start(); }
    static void CloseForce() { Manager::CloseImmediate(); }
    static void CloseAll();

    static Ptr<Q7NModule::Thimbrel::PopupHandler> CurrentPopup() { return Manager::CurrentPopup(); }
    static int CurrentPopupCount() { return Manager::ActivePopupCount(); }
    static bool IsOpening(std::string_view popupName);
    template <class P> static bool IsOpening()
    {
        return std::ranges::any_of(Manager::GetOpenedPopups(), [](const auto* popup) { return dynamic_cast<const P*>(popup) != nullptr; });
    }
    static bool IsNoPopup() { return Manager::IsNoPopup(); } // and none opens or closes
    static Task<> WaitForPopupsToCloseAsync();

    // The order that the next popup takes.
    static int CurrentSortingOrder() { return currentSortingOrder; }
    static void SetCurrentSortingOrder(int value) { currentSortingOrder = value; }
    static void InitSortingOrder() { currentSortingOrder = BaseSortingOrder; }
    static void IncreaseSortingOrder() { currentSortingOrder += OrderDifference; }
    static void DecreaseSortingOrder() { currentSortingOrder -= OrderDifference; }

    static void OnSceneChange();
    static void OnAfterSceneChange() {}

    static void ResetPopupRecordsOnDebug(); // only for testers

private:
    using Manager = Q7NModule::Thimbrel::PopupManager;

    template <class P> static std::string NameOf()
    {
        static_assert(std::same_as<typename P::Described, P>, "a popup needs a DESCRIBE of its own");
        return P::DescribedName;
    }
    template <class R> static R As(const std::any& result)
    {
        const R* given = std::any_cast<R>(&result);
        return given ? *given : R();
    }
    template <class R> static Task<R> Typed(Task<std::any> shown) { co_return As<R>(co_await shown); }
    template <class P> static Manager::CloseCallback Untyped(CloseCallback<P> closeCallback)
    {
        if (!closeCallback) return {};
        return [closeCallback](const std::any& result) { closeCallback(As<Result<P>>(result)); };
    }

    static void ShowUntyped(std::string popupName, std::any param, Manager::CloseCallback closeCallback);
    static Task<std::any> ShowUntypedAsync(std::string popupName, std::any param, Manager::CloseCallback closeCallback);
    static Task<std::any> ShowUntypedWithoutAnimationAsync(std::string popupName, std::any param);
    static void QueueUntyped(std::string popupName, std::any param, Manager::CloseCallback closeCallback);
    static Task<> CloseTop();
    static Task<> CloseNamed(std::string popupName, std::any result);

    static inline int currentSortingOrder = BaseSortingOrder;
};
