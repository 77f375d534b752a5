/*
 * Plays a list of steps one after another in a coroutine and closes the popup after the last. Each
 * step lifts its node, places the hand, fades the curtain and then waits for the player, with a
 * bubble if it has a message. All waits hang on the token of `open`, which is renewed on entering
 * and cancelled on leaving or destruction, so a run never outlives its popup. The player's tap,
 * trigger or back key reaches the waiting step through input and shared fields that are read each
 * frame.
 */
#include "game/ui/tutorial/UITutorialPopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "engine/drawing/Lift.h"
#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "game/data/Define.h"
#include "game/Prelude.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"

using namespace Custom;

namespace UITutorial
{

REGISTER(UITutorialPopup)

static constexpr Color dark{0, 0, 0, 0.7f}, clear{0, 0, 0, 0};
static constexpr float curtainSeconds = 0.3f, secondsBeforeTapsCount = 3;
// Both are added to the popup's own sorting order, so the hand lies above the lifted node.
static constexpr int liftedOrder = 1000, fingerOrder = 2000;
static constexpr float palmWidth = 100; // beside the fingertip

void UITutorialPopup::OnWillEnter()
{
    hasSteps = true;
    UITutorial::SetTrigger.Add(*this, &UITutorialPopup::SetTrigger);
    escapeTriggered = false;
    InitUI();
    // Has to come before the run starts, as the run takes its token from here.
    open.Renew();
    ShowAsyncAndClose(Param()).Start();
}

void UITutorialPopup::OnDidEnter()
{
    // it has no button, and its curtain takes every touch
    if (!Assertion::Check(hasSteps, "param must be List<Step>!")) Close();
}

void UITutorialPopup::OnWillLeave()
{
    UITutorial::SetTrigger.Remove(*this);
    hasSteps = false;
    open.Cancel();
    triggeredKey.clear();
}

void UITutorialPopup::OnDestroyed()
{
    // Also for a popup that is destroyed while it is open.
    open.Cancel();
    BasePopupHandler::OnDestroyed();
}

bool UITutorialPopup::CanEscape() const { return ::Define::IsTesting() && BasePopupHandler::CanEscape(); }

std::vector<UITutorialPopup::Sample> UITutorialPopup::Samples() const
{
    const Step step{.showCurtain = true,
                    .showTapToContinue = true,
                    .fingerPosition = Vector3(),
                    .message = Localized("ModelListHint"),
                    .messagePosition = {0, 200}};
    return {Sample({step})};
}

void UITutorialPopup::InitUI()
{
    curtain->SetColor(clear);
    finger->SetActive(false);
    tapToContinue->SetActive(false);
    shineEffect->SetActive(false);
}

// The steps are taken by value, since the coroutine goes on after its caller has returned.
Task<> UITutorialPopup::ShowAsyncAndClose(std::vector<Step> steps)
{
    // Taken once, so that a later opening, which renews `open`, can't revive this run.
    const Cancellation::Token token = open.GetToken();
    for (Step& step : steps)
    {
        co_await PlayAsync(std::move(step), token);
        // A cancelled run must not reach Close, which is for one that has played all its steps.
        if (token.IsCancelled()) co_return;
    }
    Close();
}

Task<> UITutorialPopup::PlayAsync(Step step, Cancellation::Token token)
{
    // Read before anything is awaited. A step that forbids other touches but has no node, or has
    // lost it, counts as pointing at something and so ends at once in WaitForPlayer.
    const bool pointsAtSomething = step.showOnMask || !step.allowedToTouchOtherPlace; // that may have gone before this opened
    tapToContinue->SetActive(step.showTapToContinue);
    // Declared out here so that the node stays lifted through all the waits; leaving early by an
    // exception puts it back too.
    Lift lift;
    if (step.showOnMask)
    {
        lift = Lift(*step.showOnMask, SortingLayer::Front, GetSortingOrder() + liftedOrder, step.enableTouchOnMask);
        PlaceShine(step);
    }
    PlaceFinger(step);
    if (step.callbackBefore) Guard(step.callbackBefore);
    co_await ChangeCurtain(step.showCurtain);
    token.ThrowIfCancelled();

    Cancellation stepOver; // a step whose bubble is dropped leaves no wait behind
    // Made before the bubble, which is given this same wait and so stays for as long as the player
    // takes.
    const Task<> player = OrCancelled(WaitForPlayer(step, pointsAtSomething, stepOver.GetToken()), token);
    if (step.message.empty()) co_await player;
    else
    {
        using namespace MessageBubble;
        co_await MessageBubbleHelper::ShowAsync(step.message, Location::Middle, 0, TailLocation::HideTail, BubbleLength::Long, messageRoot,
                                                step.messagePosition, player, false,
                                                step.fontSize > 0 ? step.fontSize : MessageBubbleHelper::DefaultFontSize);
    }
    co_await OrCancelled(step.waitFor, token);
    token.ThrowIfCancelled();

    // Forgotten only now, so a trigger that came during this step can't end the next one that
    // waits for the same key.
    triggeredKey.clear();
    // Put back before callbackAfter, which thus finds the node in its usual place.
    lift = {};
    if (step.callbackAfter) step.callbackAfter();
}

void UITutorialPopup::PlaceShine(const Step& step)
{
    shineEffect->SetActive(step.showShineEffect);
    // Needs showOnMask, which the caller has checked.
    if (step.showShineEffect) shineEffect->SetPosition(step.showOnMask->Position());
}

void UITutorialPopup::PlaceFinger(const Step& step)
{
    finger->SetActive(step.fingerPosition.has_value());
    Vector3 sign = tapToContinue->AnchoredPosition();
    sign.x = 0;
    // Moves the sign left, clear of the hand. With the fingertip at 50 and a sign 300 wide, it
    // goes to 50 - 100 - 150 = -200; with the fingertip at 400 the sum is 150, and the sign stays
    // in the middle at 0.
    if (step.fingerPosition && step.fingerRotation == 180) // a hand from above would lie on its end
        sign.x = std::min(0.f, tapToContinue->Parent()->ToLocal(*step.fingerPosition).x - palmWidth - tapToContinue->Size().x / 2);
    tapToContinue->SetAnchoredPosition(sign);
    if (!step.fingerPosition) return;
    finger->SetAngle(step.fingerRotation);
    finger->SetPosition(*step.fingerPosition);
    fingerCanvas->SetSorting(SortingLayer::Front, GetSortingOrder() + fingerOrder);
}

Task<> UITutorialPopup::ChangeCurtain(bool isShown)
{
    // Any alpha above 0 counts as shown. Steps in a row that want the same curtain go on without a
    // fade.
    if (isShown == (curtain->GetColor().a > 0)) return Task<>::Done();
    return ColorTo(*curtain, isShown ? dark : clear, curtainSeconds).SetId(CommonTweenKey()).Ended();
}

Task<> UITutorialPopup::WaitForPlayer(Step step, bool pointsAtSomething, Cancellation::Token token)
{
    // A step that starts to wait at second 10 lets taps end it from second 13.
    const double tapsCountFrom = Frame.RealTime + secondsBeforeTapsCount;
    // The order of the checks matters: a lost node ends any step, a step without a key takes any
    // tap, and the right trigger works at any time. Only steps that allow other touches get as far
    // as the back key and late taps.
    co_await Frame.Until([&]
    {
        if (pointsAtSomething && !(step.showOnMask && step.showOnMask->IsActive())) return true; // its screen has closed
        if (step.triggerKey.empty()) return Input::IsAnyDown();
        if (triggeredKey == step.triggerKey) return true;
        if (!step.allowedToTouchOtherPlace) return false;
        if (Frame.RealTime < tapsCountFrom) return escapeTriggered;
        // Shown even if the step didn't ask for it, since from now on a tap does continue.
        tapToContinue->SetActive(true);
        return escapeTriggered || Input::IsAnyDown();
    }, token);
    // A tap that ends the step may be on what is shown, which hears of it when the finger has left.
    if (!step.triggerKey.empty()) co_await Frame.Until([] { return !Keyboard::IsAnyHeld(); }, token);
}

}
