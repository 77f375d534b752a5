/*
 * Keeps nodes just for the stretch of a long list that the view shows. After each frame's update,
 * UpdateItems compares the view's edges with displayedMin and displayedMax, drops items that have
 * left at either end and asks the generator for those that have come in. createdObjects is a
 * gapless run starting at firstIndex, and the two edges must move together with it, or sizes would
 * be looked up for the wrong items.
 */
#include "ui_framework/spare/VerticalAutoContent.h"

#include "engine/core/Log.h"
#include "engine/scene/Node.h"

namespace Q7NModule::Utility
{

using namespace Engine;

REGISTER(VerticalAutoContent)

void VerticalAutoContent::SetGenerator(Ptr<IAutoContentGenerator> value)
{
    // Set before ClearCells, so the old items are released to the new generator, or destroyed when
    // there is none.
    generator = value;
    GetNode().SetSizeDelta({0, value ? value->GetTotalSize() : 0});
    ClearCells();
}

void VerticalAutoContent::ClearCells()
{
    // The list is emptied before the first release, so OnRelease already sees no created objects.
    for (const Weak<Node>& item : std::exchange(createdObjects, {})) Release(item);
    firstIndex = 0;
    displayedMin = displayedMax = 0;
}

void VerticalAutoContent::Release(const Weak<Node>& item)
{
    if (!item) return;
    if (generator) generator->OnRelease(*item);
    else item->Destroy(); // it would stay in sight
}

// ---- at its ends

void VerticalAutoContent::NewItemAtEnd()
{
    const int index = firstIndex + int(createdObjects.size());
    const float size = generator->GetSize(index);
    // Returning without moving the edge is what makes advance in UpdateItems throw instead of
    // looping forever.
    if (!(size > 0)) return;
    createdObjects.push_back(CreateItem(index, displayedMax));
    displayedMax += size;
}

void VerticalAutoContent::NewItemAtStart()
{
    if (createdObjects.empty()) return Log::Error("EmptyList Require Added Last.");
    if (firstIndex == 0) return Log::Error("Inserting Previous Zero is banned.");
    const float size = generator->GetSize(firstIndex - 1);
    if (!(size > 0)) return;
    createdObjects.push_front(CreateItem(firstIndex - 1, displayedMin - size));
    displayedMin -= size;
    --firstIndex;
}

void VerticalAutoContent::DeleteItemAtEnd()
{
    if (createdObjects.empty()) return Log::Error("EmptyList Cannot Delete.");
    // The size is read before pop_back, since GetLastSize finds its index from the length of the
    // list.
    displayedMax -= GetLastSize();
    Release(createdObjects.back());
    createdObjects.pop_back();
}

void VerticalAutoContent::DeleteItemAtStart()
{
    if (createdObjects.empty()) return Log::Error("EmptyList Cannot Delete.");
    displayedMin += GetFirstSize();
    Release(createdObjects.front());
    createdObjects.pop_front();
    ++firstIndex;
}

// ---- what is seen

/// With nothing built, walks to the item with which the view begins.
void VerticalAutoContent::GoTo(float viewMin)
{
    while (firstIndex > 0 && displayedMin > viewMin) displayedMin -= generator->GetSize(--firstIndex);
    // With items of 100 and a viewMin of 250, the walk from the top stops at index 2 with
    // displayedMin at 200, as that item reaches 300.
    for (float size = GetFirstSize(); displayedMin + size < viewMin; size = GetFirstSize())
    {
        if (!(size > 0)) throw std::logic_error(fmt::format("displayedMin Must Increase: {}", displayedMin));
        displayedMin += size;
        ++firstIndex;
    }
    displayedMax = displayedMin;
}

void VerticalAutoContent::UpdateItems()
{
    if (!generator) return;
    // The content's y is how far it has been scrolled. Clamping it keeps a pull beyond either end
    // from asking for items outside the list.
    const float total = generator->GetTotalSize(), viewMin = std::clamp(GetNode().AnchoredPosition().y, 0.f, total);
    const float viewMax = std::min(total, viewMin + viewRectTransform->Size().y);
    // a list whose items have no size would never end
    const auto advance = [&](const float& edge, void (VerticalAutoContent::*step)(), std::string_view complaint)
    {
        const float before = edge;
        (this->*step)();
        if (edge == before) throw std::logic_error(fmt::format(fmt::runtime(complaint), edge, viewMin));
    };

    // Removal comes first: after a long jump it empties the list, and GoTo can then skip the items
    // in between without building them.
    while (!createdObjects.empty() && displayedMax - GetLastSize() > viewMax)
        advance(displayedMax, &VerticalAutoContent::DeleteItemAtEnd, "displayedMax Must Decrease: {0}");
    while (!createdObjects.empty() && displayedMin + GetFirstSize() < viewMin)
        advance(displayedMin, &VerticalAutoContent::DeleteItemAtStart, "displayedMin Must Increase: {0}");
    if (createdObjects.empty() && viewMin < viewMax) GoTo(viewMin);
    while (displayedMax < viewMax) advance(displayedMax, &VerticalAutoContent::NewItemAtEnd, "displayedMax Must Increase: {0}");
    // The test of firstIndex ends the loop at item 0 even if rounding leaves displayedMin a little
    // above viewMin.
    while (displayedMin > viewMin && firstIndex > 0)
        advance(displayedMin, &VerticalAutoContent::NewItemAtStart, "displayedMin Must Decrease: {0}, {1}");
}

Weak<Node> VerticalAutoContent::CreateItem(int itemIndex, float top)
{
    const Ptr<Node> item = generator->OnInstantiate();
    if (!item) throw std::runtime_error(fmt::format("Cannot Instantiate: {}", itemIndex));
    item->SetParent(GetNode(), false);
    item->SetAnchors({0.5f, 1}, {0.5f, 1});
    item->SetPivot({0.5f, 0.5f});
    // The pivot is the item's middle and y points up: a top of 200 and a size of 100 give -250.
    item->SetAnchoredPosition({0, -top - generator->GetSize(itemIndex) / 2});
    item->SetScale(1);
    item->SetActive(true);
    generator->OnUpdateItemInfo(itemIndex, *item);
    return item;
}

}
