#include "game/ui/UIBlocker.h"

#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;
using Q7NModule::VQPool::Pool;

REGISTER(UIBlocker)

static std::map<int, Weak<UIBlocker>> instances;

void UIBlocker::Setup(int ownerId, std::function<void()> onClick, SortingLayer sortingLayer, int sortingOrder, bool enableBgBlack)
{
    Weak<UIBlocker>& blocker = instances[ownerId];
    if (!blocker) blocker = Pool::GetItem<UIBlocker>("UIBlocker");
    if (!blocker)
    {
        instances.erase(ownerId);
        Q7NLogger::LogError("(Setup) blocker is null!");
        return;
    }
    blocker->onClick = std::move(onClick);
    blocker->canvas->SetSorting(sortingLayer, sortingOrder);
    blocker->bgImage->SetColor({0, 0, 0, enableBgBlack ? 0.7f : 0.01f});
    blocker->lights->SetActive(enableBgBlack);
}

void UIBlocker::Hide(int ownerId)
{
    const auto found = instances.extract(ownerId);
    if (!found || !found.mapped()) return;
    found.mapped()->onClick = {};
    Pool::AbandonImmediate(found.mapped()->GetNode());
}

bool UIBlocker::HasBlocker(int ownerId) { return instances.contains(ownerId); }
