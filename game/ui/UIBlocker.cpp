/*
 * Keeps one pooled sheet for each owner id, and changes it in place when its owner sets it up
 * again. A dark sheet that is hidden leaves the map at once but fades on as lastDark. The next
 * dark one takes over its opacity, which keeps the screen dark between two popups. Hiding another
 * sheet ends that fade first, so there is one such leftover at most.
 */
#include "game/ui/UIBlocker.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "engine/input/SecondTap.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

REGISTER(UIBlocker)

static std::map<int, Weak<UIBlocker>> instances;
static Weak<UIBlocker> lastDark; // of a popup that has closed: it still fades, so that no light falls between two that follow each other
static double lastHideTime = 0;

static void EndLastDark()
{
    // Emptied before the sheet goes back, so that a second call finds nothing to give back twice.
    if (const Weak<UIBlocker> gone = std::exchange(lastDark, nullptr)) Pool::AbandonImmediate(gone->GetNode());
}

void UIBlocker::Setup(int ownerId, std::function<void()> onClick, SortingLayer sortingLayer, int sortingOrder, bool enableBgBlack,
                      float darkness, float fadeSeconds)
{
    Weak<UIBlocker>& blocker = instances[ownerId];
    const bool isNew = !blocker;
    if (isNew) blocker = Pool::GetItem<UIBlocker>("UIBlocker");
    if (!blocker)
    {
        // The lookup above has made an entry; if it stayed, HasBlocker would report a sheet that
        // is not there.
        instances.erase(ownerId);
        Q7NLogger::LogError("(Setup) blocker is null!");
        return;
    }
    blocker->onClick = std::move(onClick);
    blocker->canvas->SetSorting(sortingLayer, sortingOrder);
    blocker->bgImage->SetColor({0, 0, 0, enableBgBlack ? darkness : 0.01f});
    blocker->lights->SetActive(enableBgBlack);
    // An owner that already has a sheet only changes its settings; fading in again would make it
    // flicker.
    if (!isNew) return;
    const bool fades = fadeSeconds > 0 && Frame.Time - lastHideTime >= 0.5; // one that is back at once does not flicker
    const bool follows = lastDark && enableBgBlack;
    blocker->fading.Stop();
    blocker->fade->SetTouchable(true);
    // If the last sheet has faded to 0.4, this one starts there and reaches 1 in 0.1 seconds. The
    // alpha must be read before EndLastDark gives that sheet back.
    blocker->fade->SetAlpha(follows ? lastDark->fade->Alpha() : fades ? 0 : 1);
    if (follows) EndLastDark();
    if (follows || fades) blocker->fading = FadeTo(*blocker->fade, 1, follows ? 0.1f : fadeSeconds);
}

void UIBlocker::Hide(int ownerId)
{
    // Out of the map at once, so the same owner can get a new sheet while this one still fades.
    const auto found = instances.extract(ownerId);
    if (!found || !found.mapped()) return;
    UIBlocker& blocker = *found.mapped();
    lastHideTime = Frame.Time;
    ForgetSecondTap(blocker.GetNode());
    blocker.onClick = {};
    blocker.fading.Stop();
    EndLastDark();
    if (!blocker.lights->IsActiveSelf()) return Pool::AbandonImmediate(blocker.GetNode()); // it was not dark
    lastDark = &blocker;
    blocker.fade->SetTouchable(false);
    blocker.fading = FadeTo(*blocker.fade, 0, 0.25f).SetEase(EaseKind::InQuad).OnComplete(EndLastDark);
}

bool UIBlocker::HasBlocker(int ownerId) { return instances.contains(ownerId); }
