#include "game/ui/UIBlocker.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;
using Q7NModule::VQPool::Pool;

REGISTER(UIBlocker)

static std::map<int, Weak<UIBlocker>> instances;
static double lastHideTime = 0;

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
    const bool fades = fadeSeconds > 0 && Frame.Time - lastHideTime >= 0.5; // one that is back at once does not flicker
    blocker->fade->SetAlpha(fades ? 0 : 1);
    if (fades) blocker->fading = FadeTo(*blocker->fade, 1, fadeSeconds);
}

void UIBlocker::Hide(int ownerId)
{
    const auto found = instances.extract(ownerId);
    if (!found || !found.mapped()) return;
    lastHideTime = Frame.Time;
    found.mapped()->onClick = {};
    found.mapped()->fading.Stop();
    Pool::AbandonImmediate(found.mapped()->GetNode());
}

bool UIBlocker::HasBlocker(int ownerId) { return instances.contains(ownerId); }
