#include "game/ui/UIBlocker.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;
using Q7NModule::VQPool::Pool;

REGISTER(UIBlocker)

static std::map<int, Weak<UIBlocker>> instances;

static int lastHidden = 0; // whose it was,
static double lastHideTime = 0; // and when

void UIBlocker::Setup(int ownerId, std::function<void()> onClick, SortingLayer sortingLayer, int sortingOrder, bool enableBgBlack,
                      float darkness, float fadeSeconds)
{
    Weak<UIBlocker>& blocker = instances[ownerId];
    const bool isNew = !blocker;
    if (isNew) blocker = Pool::GetItem<UIBlocker>("UIBlocker");
    if (!blocker)
    {
        instances.erase(ownerId);
        Q7NLogger::LogError("(Setup) blocker is null!");
        return;
    }
    blocker->onClick = std::move(onClick);
    blocker->canvas->SetSorting(sortingLayer, sortingOrder);
    blocker->bgImage->SetColor({0, 0, 0, enableBgBlack ? darkness : 0.01f});
    blocker->lights->SetActive(enableBgBlack);
    if (!isNew) return;
    const bool isBackAtOnce = ownerId == lastHidden && Frame.Time - lastHideTime < 0.5; // then it does not flicker
    blocker->fade->SetTouchable(true);
    blocker->fade->SetAlpha(isBackAtOnce ? 1 : 0);
    if (!isBackAtOnce) blocker->fading = FadeTo(*blocker->fade, 1, fadeSeconds);
}

void UIBlocker::BeginToFade(int ownerId)
{
    if (const auto found = instances.find(ownerId); found != instances.end() && found->second)
        found->second->fading = FadeTo(*found->second->fade, 0, FadeSeconds);
}

/// Touches get through at once, also while it still fades.
void UIBlocker::Hide(int ownerId)
{
    const auto found = instances.extract(ownerId);
    if (!found || !found.mapped()) return;
    lastHidden = ownerId;
    lastHideTime = Frame.Time;
    UIBlocker& leaving = *found.mapped();
    leaving.onClick = {};
    leaving.fade->SetTouchable(false);
    leaving.fading =
        FadeTo(*leaving.fade, 0, FadeSeconds * leaving.fade->Alpha()).OnComplete([&leaving] { Pool::AbandonImmediate(leaving.GetNode()); });
}

bool UIBlocker::HasBlocker(int ownerId) { return instances.contains(ownerId); }
