/*
 * Keeps nodes only for the items of a long vertical list that are in view. The items in
 * createdObjects follow one another from firstIndex and cover the distances displayedMin to
 * displayedMax from the top, so all four must change together. UpdateItems releases what has left
 * the view, then adds items below and above.
 */
#include "ui_framework/widgets/VerticalAutoContent.h"

#include "engine/scene/Node.h"

namespace Q7NModule::Utility
{

using namespace Engine;

REGISTER(VerticalAutoContent)

void VerticalAutoContent::SetGenerator(Ptr<IAutoContentGenerator> value)
{
    // Must come before the new generator is set, since Release hands the items to the current one.
    ClearCells();
    generator = value;
    GetNode().SetSizeDelta({0, value ? value->GetTotalSize() : 0});
}

void VerticalAutoContent::ClearCells()
{
    for (const Weak<Node>& item : std::exchange(createdObjects, {})) Release(item);
    firstIndex = 0;
    displayedMin = displayedMax = 0;
}

void VerticalAutoContent::Release(const Weak<Node>& item)
{
    if (!item) return;
    if (generator) generator->OnRelease(*item);
    else item->Destroy();
}

/// A list without sizes would never end.
float VerticalAutoContent::SizeOf(int index) const
{
    const float size = generator->GetSize(index);
    // Written this way round, the test also catches NaN.
    if (!(size > 0)) throw std::logic_error(fmt::format("displayedMax Must Increase: {}", displayedMax));
    return size;
}

/// With nothing built, walks to the item with which the view begins.
void VerticalAutoContent::GoTo(float viewMin)
{
    while (firstIndex > 0 && displayedMin > viewMin) displayedMin -= SizeOf(--firstIndex);
    // With sizes of 100 and a viewMin of 250, it goes from 0 to item 2, which begins at 200.
    for (float size = SizeOf(firstIndex); displayedMin + size < viewMin; size = SizeOf(firstIndex))
    {
        displayedMin += size;
        ++firstIndex;
    }
    displayedMax = displayedMin;
}

void VerticalAutoContent::UpdateItems()
{
    if (!generator) return;
    const float total = generator->GetTotalSize(), viewMin = std::clamp(GetNode().AnchoredPosition().y, 0.f, total);
    const float viewMax = std::min(total, viewMin + viewRectTransform->Size().y);
    const auto lastIndex = [this] { return firstIndex + int(createdObjects.size()) - 1; };

    while (!createdObjects.empty() && displayedMax - SizeOf(lastIndex()) > viewMax)
    {
        displayedMax -= SizeOf(lastIndex());
        Release(createdObjects.back());
        createdObjects.pop_back();
    }
    while (!createdObjects.empty() && displayedMin + SizeOf(firstIndex) < viewMin)
    {
        displayedMin += SizeOf(firstIndex++);
        Release(createdObjects.front());
        createdObjects.pop_front();
    }
    // After a far jump nothing is left, and without this the loops below would create every item
    // on the way.
    if (createdObjects.empty() && viewMin < viewMax) GoTo(viewMin);
    while (displayedMax < viewMax)
    {
        // With an empty list lastIndex() is firstIndex - 1, so this starts at firstIndex.
        createdObjects.push_back(CreateItem(lastIndex() + 1, displayedMax));
        displayedMax += SizeOf(lastIndex());
    }
    while (displayedMin > viewMin && firstIndex > 0)
    {
        const float top = displayedMin - SizeOf(firstIndex - 1);
        createdObjects.push_front(CreateItem(firstIndex - 1, top));
        --firstIndex;
        displayedMin = top;
    }
}

Weak<Node> VerticalAutoContent::CreateItem(int itemIndex, float top)
{
    const Ptr<Node> item = generator->OnInstantiate();
    if (!item) throw std::runtime_error(fmt::format("Cannot Instantiate: {}", itemIndex));
    item->SetParent(GetNode(), false);
    item->SetAnchors({0.5f, 1}, {0.5f, 1});
    item->SetPivot({0.5f, 0.5f});
    // The anchor is the upper edge and the pivot the middle: a top of 200 and a size of 100 give
    // -250.
    item->SetAnchoredPosition({0, -top - SizeOf(itemIndex) / 2});
    item->SetScale(1);
    item->SetActive(true);
    generator->OnUpdateItemInfo(itemIndex, *item);
    return item;
}

}
