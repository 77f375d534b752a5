/*
 * Runs the steps that popups share around each popup's own hooks. Entering takes the parameter,
 * sets up canvas, sorting group and blocker, then calls the popup's OnWillEnter; the back key and
 * taps outside lead to CloseWith, which hands the popup to PopupManager. A failure in taking the
 * parameter or in an entering hook sets hasFailed, which later lets the player out past the
 * popup's own overrides. The place taken in the shared sorting order is remembered in holdsOrder,
 * and Release gives it back once.
 */
#include "game/ui/BasePopupHandler.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/input/Input.h"
#include "engine/input/SecondTap.h"
#include "engine/store/Store.h"
#include "game/data/Define.h"
#include "game/data/SavedValue.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/UIBlocker.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(BasePopupHandler)

static ValueAt<DateTime> LastShown(std::string_view popupName) { return ValueAt<DateTime>(BasePopupHandler::GetShowCheckKey(popupName)); }
static ValueAt<bool> WasEverSeen(std::string_view popupName) { return ValueAt<bool>(BasePopupHandler::GetLifetimeShowCheckKey(popupName)); }

bool BasePopupHandler::DidShowToday(std::string_view popupName) { return LastShown(popupName).IsToday(); }
bool BasePopupHandler::DidShowThisWeek(std::string_view popupName) { return LastShown(popupName).IsThisWeek(); }
bool BasePopupHandler::HaveEverSeen(std::string_view popupName) { return WasEverSeen(popupName)(); }
void BasePopupHandler::SetHaveEverSeen(std::string_view popupName, bool value) { WasEverSeen(popupName) = value; }

void BasePopupHandler::DeleteShowPopupHistory(std::string_view popupName)
{
    if (!Define::IsTesting()) return;
    LastShown(popupName).Forget();
    WasEverSeen(popupName).Forget();
}

Ptr<Canvas> BasePopupHandler::Canvas()
{
    if (!canvas) canvas = GetNode().GetBelow<Engine::Canvas>(true);
    Assertion::Check(bool(canvas), "Canvas Is Null!! " + GetName());
    return canvas;
}

// ---- opening

/// One that nobody has asked for would take the tap that was meant for what lay below.
static Task<> LetLateTapsPass(Cancellation::Token whileOpen)
{
    // A press 0.3 s before the opening counts as the one that asked for the popup, so nothing is
    // locked; after one 2 s ago the screen is locked for half a second.
    constexpr double answersTap = 0.5, beforeTap = 0.5;
    if (Frame.RealTime - Input::LastPress() < answersTap) co_return;
    // The coroutine owns the lock, so it is let go when the delay ends or is cancelled with the
    // popup.
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await Frame.Delay(beforeTap, whileOpen);
}

void BasePopupHandler::OnWillEnter(const std::any& param)
{
    if (UseCommonSound()) SimpleSound::Play("popup");
    LetLateTapsPass(WhileInUse()).Start();
    // Assigned rather than combined, so a failure from an earlier opening does not stick.
    hasFailed = !Guard([&]
    {
        TakeParameter(param);
        return true;
    });
    // Runs even when the parameter could not be taken: the popup still needs its order and the
    // blocker, through which a tap outside can close it.
    Guard([&] { Initialize(); });
    if (hasFailed) return;
    hasFailed = !Guard([&]
    {
        OnWillEnter();
        return true;
    });
}

void BasePopupHandler::Initialize()
{
    // Each step has its own guard, so one that fails does not keep the others, or the count below,
    // from being done.
    Guard([&] { SetCanvas(); });
    Guard([&] { SetSortingGroup(); });
    Guard([&] { SetBlocker(); });
    // The answer is kept because Release must undo just what was done here. The count is raised
    // only after the steps above have read it, so canvas and group use the order from before the
    // raise.
    holdsOrder = AutoSetSortingOrder();
    if (holdsOrder) PopupUtility::IncreaseSortingOrder();
}

void BasePopupHandler::SetCanvas()
{
    if (Canvas() && AutoSetSortingOrder()) canvas->SetSorting(SortingLayer::Front, PopupUtility::CurrentSortingOrder());
}

void BasePopupHandler::SetSortingGroup()
{
    auto* group = GetNode().Get<SortingGroup>();
    // With a current order of 50 the canvas gets 50, the group 60 and the blocker 49.
    if (group && AutoSetSortingOrder()) group->SetSortingOrder(PopupUtility::CurrentSortingOrder() + CanvasAndSortingGroupDifference);
}

void BasePopupHandler::SetBlocker()
{
    if (!UseBlocker() || !Canvas()) return;
    // Keyed by Id(), by which Release hides it again. The callback holds the popup weakly, since a
    // tap may arrive after it is gone.
    UIBlocker::Setup(Id(), [self = Weak<BasePopupHandler>(this)]
    {
        if (self) self->OnPressedOutside();
    }, canvas->GetSortingLayer(), canvas->SortingOrder() - 1, true);
}

void BasePopupHandler::OnDidEnter(const std::any&)
{
    if (CountsAsSeen())
    {
        LastShown(GetName()).SetToday();
        SetHaveEverSeen(GetName(), true);
    }
    // Combined with the earlier result, so that a failure in OnWillEnter is not forgotten when
    // this hook succeeds.
    hasFailed |= !Guard([&]
    {
        OnDidEnter();
        return true;
    });
}

// ---- closing

bool BasePopupHandler::CanEscape() const { return !Q7NModule::Core::IsScreenLocked() && PopupUtility::CurrentPopup().Get() == this; }

void BasePopupHandler::OnEscape()
{
    // After a failure HandleEscapeKey is passed over, since an override may refuse to close.
    if (hasFailed) CloseWith({}).Start();
    else HandleEscapeKey();
}

void BasePopupHandler::HandleEscapeKey()
{
    if (CanEscape()) CloseWith({}).Start();
}

void BasePopupHandler::OnPressedOutside()
{
    // The qualified call avoids an override of CanEscape, but the popup must still be on top and
    // the screen unlocked.
    if (hasFailed && BasePopupHandler::CanEscape()) CloseWith({}).Start();
    else OnClickOutside();
}

void BasePopupHandler::OnClickOutside()
{
    if (HandleClickOutside() && CanEscape()) CloseWith({}).Start();
}

void BasePopupHandler::OnClickClose() { CloseWith({}).Start(); }

Task<> BasePopupHandler::CloseWith(std::any result)
{
    using Q7NModule::Thimbrel::PopupManager;
    // A popup is not closed in the middle of another change; the wait ends early if this one goes
    // out of use.
    if (PopupManager::IsChanging()) co_await Frame.Until([] { return !PopupManager::IsChanging(); }, WhileInUse());
    PopupManager::ClosePopup(*this, std::move(result));
}

void BasePopupHandler::BeginLeaving()
{
    // Killed before the hook runs, so tweens that OnWillLeave starts under this key are not ended
    // here.
    Tweens::Kill(CommonTweenKey());
    Guard([&] { OnWillLeave(); });
}

void BasePopupHandler::EndLeaving()
{
    if (UseCommonSound()) SimpleSound::Play("popup");
    ForgetSecondTap(GetNode());
    Release();
    Guard([&] { OnDidLeave(); });
}

/// One whose opening failed is put away without leaving.
void BasePopupHandler::Hide()
{
    Release();
    PopupHandler::Hide();
}

void BasePopupHandler::Release()
{
    // The flag is cleared as it is read, so EndLeaving, Hide and OnDestroyed may all come here and
    // the shared count still falls only once.
    if (std::exchange(holdsOrder, false)) PopupUtility::DecreaseSortingOrder();
    UIBlocker::Hide(Id());
}
